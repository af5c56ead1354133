// The oldest form of a cell and of its item. Screens use InventorySlot and SO_ItemEquip.
#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

// Things to wear are in items/equipment.h.
class ItemEquip : public engine::Asset {
 public:
  engine::Ref<engine::Picture> icon;
};

// The cell of a bag is InventorySlot. Shows the icon of its item in its own image.
class InvSlot : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Ref<ItemEquip> item;

  void DisplaySlot();
  void created() override;
};

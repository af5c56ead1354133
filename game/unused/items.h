#pragma once

#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "game/items/forward.h"

// The oldest version of equipment. Replaced by SO_ItemEquip in items/equipment.h.
class ItemEquip : public engine::Asset {
 public:
  engine::Ref<engine::Picture> icon;
};

// A cell of the bag that shows the icon of its item. Replaced by InventorySlot.
class InvSlot : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Ref<ItemEquip> item;

  void DisplaySlot();
  void created() override;
};

struct ItemChanceTrash {
  engine::Ref<SO_ItemTrash> item;
  int chance = 5;
};

struct ItemChanceArmor {
  engine::Ref<SO_ItemBody> item;
  int chance = 5;
};

struct ItemChanceUsable {
  engine::Ref<SO_ItemUsable> item;
  int chance = 5;
};

// A table of loot. Replaced by `dropItems` and `dropTrash` in Mob.
class DropList : public engine::Asset {
 public:
  std::vector<ItemChanceTrash> trash;
  std::vector<ItemChanceArmor> equipment;
  std::vector<ItemChanceUsable> usables;

  void SortTrashIndex();
  void SortTrashName();
  void SortTrashPrice();
  void SortTrashChance();
  void SortEqupIndex();
  void SortEquipName();
  void SortEquipPrice();
  void SortEquipChance();
  void SortUsableIndex();
  void SortUsableName();
  void SortUsablePrice();
  void SortUsableChance();
};

// Replaced by CraftingForgeUI::CopyEffectsLvls.
struct SO_ItemEquipExtensions {
  static void CopyEffects(engine::Ref<SO_ItemEquip> item,
                          engine::Ref<SO_ItemEquip> effectsItem);  // appends the effects to `item`
};

/*
 * Declares a table of possible items in three lists, each entry pairing an item with a chance. The
 * sort methods reorder one list at a time and keep each chance with its item, since whole entries
 * are moved.
 */
#pragma once

#include <vector>

#include "engine/core/asset.h"
#include "game/items/forward.h"

struct ItemChanceTrash {
  engine::Ref<SO_ItemTrash> item;
  // A new entry starts at 5 in each of the three structs.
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

// A creature's loot is in its Mob, `dropItems` and `dropTrash`. A table for authors.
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

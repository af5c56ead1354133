#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/dungeon/kinds.h"
#include "game/items/forward.h"

// An item that a container or monster leaves for certain.
struct QD_ContainerGuaranteedLootEntryData {
  std::string itemName;      // empty: ignored
  int weight = 1;            // 1 to 9999
  int usableStackCount = 1;  // 1 to 99
  int equipQuality = -1;     // -1: rolled as usual, else 0 to 4
};

// What containers and monsters do alike with such lists.
struct QD_ContainerGuaranteedLootUtility {
  using Entry = QD_ContainerGuaranteedLootEntryData;

  static bool TryPickWeightedEntryIndex(const std::vector<Entry>& pool, int& pickedIndex);
  static void ApplyEntryToRuntimeItem(engine::Ref<SO_Item> item, const Entry& entry);
  // Those that fall this time; none twice.
  static std::vector<Entry> Choose(const std::vector<Entry>& entries, GuaranteedLootPickMode mode,
                                   int fixedCount);
  static int Count(GuaranteedLootPickMode mode, int fixedCount, int poolSize);
};

#pragma once

#include <string>

// An item that a container of a map holds for certain.
struct QDMapContainerLootEntryData {
  std::string ItemName;
  int Weight = 1;
  int UsableStackCount = 1;
  int EquipQuality = -1;
};

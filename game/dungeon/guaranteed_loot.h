#pragma once

#include <string>

#include "game/dungeon/kinds.h"

// An item that a container or monster leaves for certain.
struct QD_ContainerGuaranteedLootEntryData {
  std::string itemName;      // empty: ignored
  int weight = 1;            // 1 to 9999
  int usableStackCount = 1;  // 1 to 99
  int equipQuality = -1;     // -1: rolled as usual, else 0 to 4
};

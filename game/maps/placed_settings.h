#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/objects/guaranteed_loot.h"

// What a map's author has put into a container.
class EditorProperties_Container : public engine::Component {
 public:
  bool useGuaranteedLootOverride = false;
  GuaranteedLootPickMode guaranteedLootPickMode = GuaranteedLootPickMode::DropAll;
  int guaranteedLootFixedCount = 1;
  std::vector<QD_ContainerGuaranteedLootEntryData> guaranteedLootEntries;
  std::vector<std::string> guaranteedLootItemNames;  // older maps: names only
};

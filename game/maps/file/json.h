#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/storage/json.h"
#include "game/foundation/constants.h"

class QuarrydeepMap;

// Maps and their scenarios are written with json::saveMap, in this layout or that of map files.
// They are read with json::loadMap, which supports colours and EnumForm::TolerantName.
struct QuarrydeepMapSerialization {
  static constexpr auto SharedDeepGraphSettings = engine::json::Layout::Compact;

  // Stores pending changes from the editor's scenario window in the map.
  static void FlushScenarioEventTreeFromOpenEditorWindow(QuarrydeepMap& map);
};

// The list of classes that a map offers, by name.
struct QD_AllowedClassesJsonConverter {
  // Skips unknown classes and normalises the list. Throws json::Error if it is not a list.
  static std::vector<CharacterClasses> ReadJson(std::string_view text);
  static std::string WriteJson(const std::vector<CharacterClasses>& classes);
};

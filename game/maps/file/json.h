#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/storage/json.h"
#include "game/foundation/constants.h"

class QuarrydeepMap;

// Maps and their scenarios are written with json::saveMap, in this layout or in that of map files,
// and read with json::loadMap, which knows colours and tolerant enums.
struct QuarrydeepMapSerialization {
  static constexpr auto SharedDeepGraphSettings = engine::json::Layout::Compact;

  // What the editor's open scenario window has not stored yet.
  static void FlushScenarioEventTreeFromOpenEditorWindow(QuarrydeepMap& map);
};

// The classes that a map offers, as a list of their names.
struct QD_AllowedClassesJsonConverter {
  // Skips what is no known class, and normalises the rest. Throws json::Error at what is no list.
  static std::vector<CharacterClasses> ReadJson(std::string_view text);
  static std::string WriteJson(const std::vector<CharacterClasses>& classes);
};

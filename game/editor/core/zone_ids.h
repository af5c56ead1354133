#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/component.h"

class QD_ScenarioZone;

// The scenario zones of the open map, for lists in the editor.
struct QD_MapEditorZoneIds {
  using Ids = std::vector<std::string>;

  static Ids CollectSpawnZoneIds();  // only "No zones" if there are none
  static bool HasRealZones(const Ids& zoneIds);
  static bool ContainsZoneId(const Ids& zoneIds, const std::string& zoneId);
  // To be called after a zone's id has changed. Updates everything that used the old id.
  static void follow(const QD_ScenarioZone& zone, const std::string& formerId);
  static std::set<std::string> named();  // used by scenario or rules, even if they do not exist
};

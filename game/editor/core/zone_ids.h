#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/component.h"

class QD_ScenarioZone;

// The scenario zones of the open map, as the editor's lists offer them.
struct QD_MapEditorZoneIds {
  using Ids = std::vector<std::string>;

  static Ids CollectSpawnZoneIds();  // only "No zones" when there is none
  static bool HasRealZones(const Ids& zoneIds);
  static bool ContainsZoneId(const Ids& zoneIds, const std::string& zoneId);
  // Due when a zone has got another id: whatever named it goes on doing so.
  static void follow(const QD_ScenarioZone& zone, const std::string& formerId);
  static std::set<std::string> named();  // by a scenario or the map's rules, also if there is none
};

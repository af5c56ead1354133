#pragma once

#include <string>
#include <vector>

// The scenario zones of the open map, as the editor's lists offer them.
struct QD_MapEditorZoneIds {
  using Ids = std::vector<std::string>;

  static Ids CollectSpawnZoneIds();  // only "No zones" when there is none
  static bool HasRealZones(const Ids& zoneIds);
  static bool ContainsZoneId(const Ids& zoneIds, const std::string& zoneId);
};

#pragma once

#include <optional>
#include <string>

#include "engine/core/types/values.h"
#include "game/maps/file/settings.h"

class QuarrydeepMap;

// Where a hero comes back to life.
struct QD_CustomMapRespawnLocationResolver {
  struct ResolvedSpawn {
    engine::Vec2 Position;
    float Rotation = 0;  // degrees
  };

  // Where the asked place is not to be had, it is the start of the map. map: or none.
  static ResolvedSpawn Resolve(QD_MapRespawnLocationMode mode, const std::string& customZoneId,
                               const QuarrydeepMap* map, engine::Vec2 deathPosition,
                               float deathRotation);
  static ResolvedSpawn ResolveMapStart(const QuarrydeepMap* map);
  static std::optional<ResolvedSpawn> TryResolveCustomZone(const std::string& zoneId);
};

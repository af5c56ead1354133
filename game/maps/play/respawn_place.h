#pragma once

#include <optional>
#include <string>

#include "engine/core/types/values.h"
#include "game/maps/file/settings.h"

class QuarrydeepMap;

// Finds the place where a hero respawns.
struct QD_CustomMapRespawnLocationResolver {
  struct ResolvedSpawn {
    engine::Vec2 Position;
    float Rotation = 0;  // degrees
  };

  // Uses the map's start if the requested place is not available. `map` may be null.
  static ResolvedSpawn Resolve(QD_MapRespawnLocationMode mode, const std::string& customZoneId,
                               const QuarrydeepMap* map, engine::Vec2 deathPosition,
                               float deathRotation);
  static ResolvedSpawn ResolveMapStart(const QuarrydeepMap* map);
  static std::optional<ResolvedSpawn> TryResolveCustomZone(const std::string& zoneId);
};

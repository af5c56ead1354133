/*
 * Turns a respawn setting into a position and a rotation. Resolve tries the requested place and
 * drops to the map's start if the zone is not found or the hero died outside the map. The start is
 * the position stored for the current play, else a random one of the map's valid starts.
 */
#include "game/maps/play/respawn_place.h"

#include "engine/core/random.h"
#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"

using engine::Vec2;
using Places = QD_CustomMapRespawnLocationResolver;
using Spawn = Places::ResolvedSpawn;
using Mode = QD_MapRespawnLocationMode;

// The edges count as inside: on a map of width 10, x = 10 passes and x = 10.1 does not.
static bool IsPositionInsideMap(const QuarrydeepMap& map, Vec2 p) {
  return p.x >= 0 && p.x <= float(map.SizeX()) && p.y >= 0 && p.y <= float(map.SizeY());
}

Spawn Places::Resolve(Mode mode, const std::string& customZoneId, const QuarrydeepMap* map,
                      Vec2 deathPosition, float deathRotation) {
  if (mode == Mode::CustomZone)
    if (const auto spawn = TryResolveCustomZone(customZoneId))
      return {QD_ScenarioRuntime::onGround(map, spawn->Position), spawn->Rotation};
  // Without an initialised map there are no bounds to compare with, so the place of death is
  // accepted.
  const bool isPossible = !map || !map->isInitialized() || IsPositionInsideMap(*map, deathPosition);
  if (mode == Mode::SamePosition && isPossible) return {deathPosition, deathRotation};
  return ResolveMapStart(map);
}

// Returns the hero's own start position, but with the rotation of the map's first start.
Spawn Places::ResolveMapStart(const QuarrydeepMap* map) {
  const auto angleOf = [&](std::size_t start) {
    return map && start < map->SpawnRotation.size() ? map->SpawnRotation[start] : 0;
  };
  const auto play = CustomMapManager::Current();
  // A vector of almost no length counts as "not set" and leads on to the random choice.
  if (play && play->CurrentPlayerSpawnPosition.length() >= 1e-5f)
    return {play->CurrentPlayerSpawnPosition, angleOf(0)};
  std::vector<int> starts;
  QuarrydeepMap::CollectValidPlayerSpawnIndices(map, starts);
  // With no valid start the result is the default one, with rotation 0.
  if (starts.empty()) return {};
  const auto start = std::size_t(engine::random().pick(starts));
  return {map->SpawnPosition[start], angleOf(start)};
}

std::optional<Spawn> Places::TryResolveCustomZone(const std::string& zoneId) {
  const std::string id(engine::texts::trimmed(zoneId));
  if (id.empty()) return {};
  // Inactive zones count too, and the first one with a matching id is taken.
  for (const auto& zone :
       engine::findAll<QD_ScenarioZone>(engine::SceneObject::Inactive::Include)) {
    if (zone->GetZoneId() != id) continue;
    Spawn spawn{.Rotation = zone->object().angle()};
    zone->TryGetRandomPoint(spawn.Position);
    return spawn;
  }
  return {};
}

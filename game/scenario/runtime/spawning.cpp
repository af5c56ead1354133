// QD_ScenarioRuntime: spawns creatures and objects.
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/maths.h"
#include "engine/core/random.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/heroes/character.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/object_override.h"
#include "game/maps/placed/spawn_entry.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/chosen_level.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/scenario/model/spawn_list.h"
#include "game/scenario/model/zone_variables.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"

using Runtime = QD_ScenarioRuntime;
using engine::Ref;
using engine::Routine;
using engine::SceneObject;
using engine::Vec2;
using engine::texts::trimmed;
using Inactive = SceneObject::Inactive;
using Lists = QD_ScenarioSpawnCreatureDataUtility;
using Targets = QD_SpawnCreatureTargetTypes;

namespace {

constexpr float widestSpread = 10;

// Distance by which a spawn may stray from its point: a floatParam of 25 counts as 10 and -2 as 0.
// Custom zones get none, because the zone itself already gives a random point.
float spreadOf(const QD_ActionData& action) {
  return action.spawnTarget == Targets::InCustomZone
             ? 0
             : std::clamp(action.floatParam, 0.f, widestSpread);
}

Vec2 scattered(Vec2 point, const QD_ActionData& action) {
  const float spread = spreadOf(action);
  return spread > 0 ? point + engine::random().inDisc() * spread : point;
}

// Without a delay it still waits one frame, so a long list is spread over frames instead of
// spawning all at once.
engine::Wait pauseAfterSpawn(const QD_ActionData& action) {
  return action.spawnDelaySeconds > 0 ? engine::seconds(action.spawnDelaySeconds)
                                      : engine::nextFrame();
}

// Angle in degrees, counted from the x axis toward the y axis: from (0, 0) to (0, 5) is 90, to
// (-5, 0) is 180. Points that almost coincide have no direction and give 0.
float DirectionToAngleZ(Vec2 from, Vec2 to) {
  const Vec2 way = to - from;
  return way.squaredLength() < 1e-8f ? 0 : std::atan2(way.y, way.x) * 57.29578f;
}

// Forgets things that no longer exist if there are too many. Returns whether that was enough.
bool tryMakingRoom(std::vector<Ref<SceneObject>>& things, int most) {
  // Below the limit nothing is scanned, so the list may still hold references to things that are
  // gone.
  if (std::ssize(things) >= most) std::erase_if(things, [](const auto& thing) { return !thing; });
  return std::ssize(things) < most;
}

struct ObjectRow {
  Ref<SceneObject> prefab;
  std::shared_ptr<QD_SpawnObjectEntryData> entry;
};

// Empty entries and blank paths are passed over silently, while a path that does not load is
// logged. One bad row therefore does not stop the others.
std::vector<ObjectRow> loadObjectRows(const QD_List<QD_SpawnObjectEntryData>& entries) {
  std::vector<ObjectRow> rows;
  for (const auto& entry : entries) {
    const std::string path(entry ? trimmed(entry->prefabPath) : "");
    if (path.empty()) continue;
    if (const auto prefab = SavingObject::LoadPrefabFromStoredPath(path))
      rows.push_back({prefab, entry});
    else
      engine::log::warning("[SCENARIO] SpawnObject failed: prefab not found in Resources: " + path);
  }
  return rows;
}

}  // namespace

// --- Creatures ---

Routine Runtime::SpawnCreatureCoroutine(Trigger trigger, Action action) {
  const auto skip = [](const std::string& reason) {
    engine::log::warning("[SCENARIO] SpawnCreature skipped: " + reason + ".");
  };
  auto resolved = Lists::BuildResolvedSpawnList(*action, _map->scenarioData);
  if (resolved.entries.empty()) {
    skip(resolved.failureReason.empty() ? "no valid creature rows" : resolved.failureReason);
    co_return;
  }
  for (const auto& line : resolved.selectionLog)
    DebugTrace("SpawnCreature selection: " + Lists::FormatSelectionLogLine(line));
  // Unusable rows must go before counting, because left has to match the spawns that the loops
  // really make. Rows with counts 3, 0 and 2 leave a total of 5.
  std::erase_if(resolved.entries, [](const auto& row) { return !row.prefab || row.count < 1; });
  int left = 0;
  for (const auto& row : resolved.entries) left += row.count;
  if (left == 0) {
    skip("resolved creature list is empty after validation");
    co_return;
  }

  const CreatureGroup group = beginSpawn(action->spawnCreatureGroupKey, left);
  // Closes the group's operation on every way out of the coroutine, including the early co_return
  // at the limit. It must be declared after group, which it refers to and which therefore outlives
  // it.
  const engine::OnExit finish([&] { endSpawn(group); });
  for (const auto& row : resolved.entries)
    for (int i = 0; i < row.count; ++i) {
      // Asked anew before each creature, since others can appear or vanish during the pauses. At
      // the limit the rest of the list is dropped, not postponed.
      if (!tryMakingRoom(creatures_, mostSpawnedCreatures)) {
        skip("too many of its creatures live");
        co_return;
      }
      spawnCreature(trigger, action, row.prefab, row.entry, group);
      if (--left == 0) co_return;
      co_await pauseAfterSpawn(*action);
    }
}

// Counts running operations instead of setting a flag, because several actions can fill the same
// group at once: two of them raise it to 2, and the first to finish lowers it to 1. The count goes
// up before the first creature exists. A missing group is returned as it is, and endSpawn accepts
// that.
Runtime::CreatureGroup Runtime::beginSpawn(const std::string& groupKey, int total) {
  const CreatureGroup group = GetOrCreateCreatureGroupState(groupKey);
  if (!group) return group;
  group->clearedEmitted = false;
  ++group->activeSpawnOperations;
  EmitScenarioDebugLine("Creature group spawn begin: '" + group->groupKey +
                        "', totalSpawns=" + std::to_string(total) +
                        ", activeSpawnOperations=" + std::to_string(group->activeSpawnOperations));
  return group;
}

void Runtime::endSpawn(const CreatureGroup& group) {
  if (!group) return;
  group->activeSpawnOperations = std::max(0, group->activeSpawnOperations - 1);
  EmitScenarioDebugLine("Creature group spawn end: '" + group->groupKey +
                        "', activeSpawnOperations=" + std::to_string(group->activeSpawnOperations));
}

// The creature is initialised in the next frame, after all these settings.
void Runtime::spawnCreature(const Trigger& trigger, const Action& action,
                            const Ref<SceneObject>& prefab,
                            const std::shared_ptr<QD_SpawnCreatureEntryData>& entry,
                            const CreatureGroup& group) {
  // The point is final before the rotation is worked out, so the creature faces its target from
  // where it really stands, not from the unscattered point.
  const Vec2 point =
      onGround(_map.get(), scattered(GetCreatureSpawnPosition(trigger, action), *action));
  const auto spawned = engine::spawn(
      prefab, {engine::Vec3(point), GetCreatureSpawnRotation(trigger, action, point)});
  // Listed at once, so it counts toward the limit even if it has no mob or AI.
  creatures_.push_back(spawned);
  DisableMercenaryControllerForCustomMapSpawn(spawned);
  QD_ScenarioSpawnCreatureEntryPropertiesUtility::ApplyEntryToSpawnedCreature(spawned, *entry);
  if (const auto mob = spawned->getInChildren<Mob>()) {
    ChosenLevel::takeUsual(*mob);
    QD_ScenarioSpawnCreatureEntryLootUtility::ApplyEntryToMob(mob, *entry);
  }
  // Done before the AI check: a creature without an AIController is still registered here, but
  // joins neither the group nor the GameManager's mobs.
  RegisterSpawnedMapCreature(spawned, trigger, entry);
  const auto ai = spawned->getInChildren<AIController>();
  if (!ai) return;
  // Behaviours that modify parameters come before the AI is registered, the others after it.
  ApplyParameterModifyingSpawnBehaviors(trigger, ai, action);
  RegisterCreatureGroupMember(group, ai);
  RegisterSpawnedMob(ai);
  ApplySpawnBehaviors(ai, action);
}

void Runtime::RegisterSpawnedMob(const Ref<AIController>& ai) {
  if (GameManager::Instance) GameManager::Instance->AddMob(ai, true);
}

// --- Objects ---

Routine Runtime::SpawnObjectCoroutine(Trigger trigger, Action action) {
  if (action->spawnObjectEntries.empty()) {
    engine::log::warning("[SCENARIO] SpawnObject failed: no object entries");
    co_return;
  }
  const auto rows = loadObjectRows(action->spawnObjectEntries);
  if (rows.empty()) {
    engine::log::warning("[SCENARIO] SpawnObject failed: no valid prefab paths in object entries");
    co_return;
  }
  int left = 0;
  // Uses the same NormalizeCount as the loop below, so that left reaches 0 exactly at the last
  // object.
  for (const ObjectRow& row : rows) left += Lists::NormalizeCount(row.entry->count);
  for (const ObjectRow& row : rows)
    for (int i = 0; i < Lists::NormalizeCount(row.entry->count); ++i) {
      if (!tryMakingRoom(objects_, mostSpawnedObjects)) {
        engine::log::warning("[SCENARIO] SpawnObject skipped: too many of its objects stand.");
        co_return;
      }
      spawnObject(trigger, action, row.prefab, *row.entry);
      if (--left == 0) co_return;
      co_await pauseAfterSpawn(*action);
    }
}

void Runtime::spawnObject(const Trigger& trigger, const Action& action,
                          const Ref<SceneObject>& prefab, const QD_SpawnObjectEntryData& entry) {
  const Vec2 point =
      onGround(_map.get(), scattered(GetCreatureSpawnPosition(trigger, action), *action));
  const auto spawned = engine::spawn(prefab, {engine::Vec3(point)});
  objects_.push_back(spawned);
  // The search includes inactive children, so a container that starts switched off gets its
  // settings too.
  if (const auto container = spawned->getInChildren<Container>(Inactive::Include))
    QD_ObjectScenarioPropertiesSnapshotUtility::ApplyEntryToContainer(container, entry);
  const std::string& variable = entry.savedObjectVariableId;
  const QD_VariableScopes scope = entry.savedObjectVariableScope;
  const bool isBound = !engine::texts::isBlank(variable);
  std::string id(trimmed(entry.scenarioSpawnObjectId));
  QD_ScenarioValue value;
  // The entry's own id wins; only without one is the id taken from the bound variable. An entry id
  // of "chest" is used and stored in the variable, while an empty one with a variable holding
  // "gate" registers the object as "gate".
  if (id.empty() && isBound && TryGetVariableValue(trigger, scope, variable, value))
    id = textOf(value);
  RegisterSpawnedScenarioObject(spawned, id);
  // Written straight into the store, so no OnVariableChanged event follows from here.
  if (isBound && !id.empty()) SetVariableValue(trigger, scope, variable, id);
  WorldGrid::RegenerateArea(*spawned);
  RegisterSpawnedMob(spawned->getInChildren<AIController>());
}

// --- Positions ---

Vec2 Runtime::GetCreatureSpawnPosition(const Trigger& trigger, const Action& action) {
  // Used for objects as well. If the target gives no point, the centre of the map stands in.
  Vec2 point;
  const bool isKnown =
      action &&
      TryResolveSpawnReferencePoint(trigger, action->spawnTarget, action->spawnCustomZoneSource,
                                    action->spawnCustomZoneId, action->spawnCustomZoneVariableScope,
                                    action->spawnCustomZoneVariableId, point);
  return isKnown ? point : GetMapCenterPoint();
}

bool Runtime::TryResolveSpawnReferencePoint(const Trigger& trigger, Targets target,
                                            QD_CompareValueSources customZoneSource,
                                            const std::string& customZoneId,
                                            QD_VariableScopes customZoneVariableScope,
                                            const std::string& customZoneVariableId, Vec2& point) {
  point = {};
  switch (target) {
    case Targets::InCustomZone:
      return TryGetCustomZonePoint(
          QD_ScenarioCustomZoneVariableUtility::ResolveCustomZoneId(
              trigger.get(), customZoneSource, customZoneId, customZoneVariableScope,
              customZoneVariableId,
              [&](const QD_TriggerData*, QD_VariableScopes scope, const std::string& id) {
                QD_ScenarioValue value;
                TryGetVariableValue(trigger, scope, id, value);
                return value;
              }),
          point);
    case Targets::RandomPoint:
      return TryGetRandomWalkablePoint(point);
    case Targets::NearestPlayer:
      return TryGetNearestPlayerPoint(point);
    default:
      return TryGetPlayerSpawnPoint(point);
  }
}

bool Runtime::TryGetCustomZonePoint(const std::string& zoneId, Vec2& point) {
  if (zoneId.empty()) return false;
  Ref<QD_ScenarioZone> zone = findZone(zoneId);
  if (!zone) {  // may have been added later
    cacheZones();
    zone = findZone(zoneId);
  }
  // A known zone has the last word: if it finds no point, this fails, and a spawn then falls back
  // to the map centre. An unknown zone uses the player's spawn point instead.
  if (zone) return zone->TryGetRandomPoint(point);
  std::string known;
  for (const auto& [id, one] : _spawnZonesById) known += (known.empty() ? "" : ", ") + id;
  DebugTrace("SpawnCreature InCustomZone: zone '" + zoneId + "' not found. Known zones: " + known +
             ". Fallback to player spawn point.");
  return TryGetPlayerSpawnPoint(point);
}

bool Runtime::TryGetRandomWalkablePoint(Vec2& point) {
  // The points are gathered on first use and then reused. If there are none, each call tries again
  // before it fails.
  if (_cachedRandomSpawnPoints.empty()) cacheRandomSpawnPoints();
  if (_cachedRandomSpawnPoints.empty()) return false;
  point = engine::random().pick(_cachedRandomSpawnPoints);
  return true;
}

bool Runtime::TryGetNearestPlayerPoint(Vec2& point) const {
  const auto run = GameManager::Instance;
  const auto hero = soleHero();
  if (!hero) return false;
  point = run->GetPositionAround(hero->object().position(), 0, 0.5f, 0);
  return true;
}

// A point resolved earlier wins over the map; otherwise the first player spawn in SpawnPosition
// order is taken.
bool Runtime::TryGetPlayerSpawnPoint(Vec2& point) const {
  if (_hasResolvedPlayerSpawnPoint) return point = _resolvedPlayerSpawnPoint, true;
  if (!_map) return false;
  for (int i = 0; i < int(_map->SpawnPosition.size()); ++i)
    if (QuarrydeepMap::IsPlayerSpawnPoint(_map.get(), i))
      return point = _map->SpawnPosition[std::size_t(i)], true;
  return false;
}

Vec2 Runtime::GetMapCenterPoint() const {
  return _map && _map->isInitialized() ? Vec2{float(_map->SizeX()), float(_map->SizeY())} * 0.5f
                                       : Vec2{};
}

// Needed because zones and scattered points can be inside walls, in deep water or outside the map.
Vec2 Runtime::onGround(const QuarrydeepMap* map, Vec2 point) {
  if (!map || !map->isInitialized()) return point;
  // Layer i has its tiles at index i + 1, since index 0 is checked separately and blocks wherever
  // it holds a tile. Cells in row or column 0 count as closed, like those outside the map.
  const auto isOpen = [&](int x, int y) {
    if (x < 1 || y < 1 || x >= map->SizeX() || y >= map->SizeY()) return false;
    if (map->GetQdTile(x, y, 0)) return false;
    for (int i = 0; i < map->LayersCountCurrent(); ++i)
      if (!map->layersData[std::size_t(i)]->canMove && map->GetQdTile(x, y, i + 1)) return false;
    return true;
  };
  // Only the test is rounded: (3.4, 7.6) is judged by cell (3, 8) but returned unchanged if that
  // is open.
  if (isOpen(engine::toIntNearest(point.x), engine::toIntNearest(point.y))) return point;
  Vec2 nearest = point;
  float way = engine::infinity;
  for (int x = 1; x < map->SizeX(); ++x)
    for (int y = 1; y < map->SizeY(); ++y) {
      const Vec2 cell{float(x), float(y)};
      const float range = (cell - point).squaredLength();
      // The distance test comes first, which spares the tile lookups for cells no nearer than the
      // best so far; of equally near cells the first one found stays. A cell must also have a tile
      // in the topmost layer here. If no cell qualifies, the original point is returned.
      if (range >= way || !isOpen(x, y) || !map->GetQdTile(x, y, QuarrydeepMap::topmostLayer))
        continue;
      nearest = cell;
      way = range;
    }
  return nearest;
}

// --- Rotation ---

float Runtime::GetCreatureSpawnRotation(const Trigger& trigger, const Action& action,
                                        Vec2 spawnPoint) {
  using enum QD_SpawnCreatureRotationModes;
  // A missing action is treated as ToMapCenter, so the cases that read action are reached with a
  // real one.
  switch (action ? action->spawnRotationMode : ToMapCenter) {
    case ToOtherPoint: {
      Vec2 other;
      const bool isKnown = TryResolveSpawnReferencePoint(
          trigger, action->spawnRotationLookAtTarget, action->spawnRotationLookAtCustomZoneSource,
          action->spawnRotationLookAtCustomZoneId,
          action->spawnRotationLookAtCustomZoneVariableScope,
          action->spawnRotationLookAtCustomZoneVariableId, other);
      return isKnown ? DirectionToAngleZ(spawnPoint, other) : 0;
    }
    case Random:
      return engine::random().range(0.f, 360.f);
    case ToMapCenter:
      return DirectionToAngleZ(spawnPoint, GetMapCenterPoint());
    default: {
      const float angle = action->spawnRotationFixedAngle;
      // Brings an angle into one turn: 725 becomes 5, and -90 becomes 270 because floor(-0.25) is
      // -1. The clamp holds the range if rounding puts the result just outside it.
      return std::clamp(angle - std::floor(angle / 360) * 360, 0.f, 360.f);
    }
  }
}

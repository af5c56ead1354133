// QD_ScenarioRuntime: finds things on the map by id.
#include <algorithm>

#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/usables/hiring.h"
#include "game/maps/placed/object_id.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"

using Runtime = QD_ScenarioRuntime;
using engine::Ref;
using engine::SceneObject;
using engine::texts::trimmed;
using Inactive = SceneObject::Inactive;

// --- Objects ---

void Runtime::cacheUniqueObjects() {
  _uniqueObjectsById.clear();
  for (const auto& identity : engine::findAll<UniqueObjOnScene>(Inactive::Include)) {
    const std::string& id = identity->persistedScenarioId;
    if (!id.empty() && !_uniqueObjectsById.try_emplace(id, identity).second)
      engine::log::warning("[SCENARIO] Duplicate UniqueObjOnScene uniqueID on map: '" + id +
                           "' — keeping first instance.");
  }
  DebugTrace("Unique object cache built: " + std::to_string(_uniqueObjectsById.size()) +
             " entries.");
}

bool Runtime::TryGetUniqueObjectForScenario(const std::string& persistedId,
                                            Ref<UniqueObjOnScene>& found) {
  const auto entry = _uniqueObjectsById.find(persistedId);
  found = entry == _uniqueObjectsById.end() ? nullptr : entry->second;
  if (!found && entry != _uniqueObjectsById.end()) _uniqueObjectsById.erase(entry);
  return bool(found);
}

void Runtime::RegisterSpawnedScenarioObject(const Ref<SceneObject>& spawned,
                                            const std::string& scenarioObjectId) {
  if (!spawned || scenarioObjectId.empty()) return;
  UniqueObjOnScene::EnsureOnRootWithPersistedId(spawned, scenarioObjectId);
  std::string id;
  if (const auto identity = UniqueObjOnScene::ResolveForUsableHost(spawned);
      identity && identity->TryGetPersistedId(id))
    _uniqueObjectsById[id] = identity;
}

// --- Creatures ---

void Runtime::RegisterSpawnedMapCreature(const Ref<SceneObject>& spawned, const Trigger& trigger,
                                         const std::shared_ptr<QD_SpawnCreatureEntryData>& entry) {
  if (!spawned || !entry) return;
  const std::string& variable = entry->savedCreatureVariableId;
  const QD_VariableScopes scope = entry->savedCreatureVariableScope;
  const bool isBound = !engine::texts::isBlank(variable);
  std::string id(trimmed(entry->scenarioSpawnMapCreatureId));
  QD_ScenarioValue value;
  if (id.empty() && isBound && TryGetVariableValue(trigger, scope, variable, value))
    id = textOf(value);
  if (!id.empty())
    QD_ScenarioMapCreatureIdentity::GetOrCreate(spawned)->SetScenarioMapCreatureId(id);
  if (const auto creature = spawned->getInChildren<Creature>(); creature && isBound)
    SetVariableValue(trigger, scope, variable, creature);
}

void Runtime::DisableMercenaryControllerForCustomMapSpawn(const Ref<SceneObject>& spawned) {
  if (const auto offer = spawned->getInChildren<MercenaryController>(Inactive::Include))
    offer->setEnabled(false);
}

// --- Groups ---

void Runtime::registerPlacedGroups() {
  for (const auto& marker : engine::findAll<QD_ScenarioCreatureGroupMarker>(Inactive::Include))
    RegisterCreatureGroupMember(GetOrCreateCreatureGroupState(marker->GroupKey()),
                                marker->object().getInChildren<AIController>(Inactive::Include));
}

Runtime::CreatureGroup Runtime::GetOrCreateCreatureGroupState(std::string_view rawGroupKey) {
  const std::string key(trimmed(rawGroupKey));
  if (key.empty()) return {};
  CreatureGroup& group = _creatureGroups[key];
  if (!group) group = std::make_shared<CreatureGroupRuntimeState>();
  group->groupKey = key;
  return group;
}

void Runtime::RegisterCreatureGroupMember(const CreatureGroup& group,
                                          const Ref<AIController>& controller) {
  if (!group || !controller) return;
  group->members.insert(controller);
  group->hasEverHadMembers = true;
}

bool Runtime::IsControllerAlive(const Ref<AIController>& ai) {
  return ai && ai->object().isActiveInHierarchy() && ai->_creature && ai->_creature->alive;
}

int Runtime::PruneDeadMembersAndCountAlive(const CreatureGroup& group) {
  if (!group) return 0;
  std::erase_if(group->members, [](const auto& member) { return !IsControllerAlive(member); });
  return int(group->members.size());
}

int Runtime::GetAliveMembersCount(std::string_view rawGroupKey) const {
  const auto group = _creatureGroups.find(trimmed(rawGroupKey));
  return group == _creatureGroups.end() ? 0 : PruneDeadMembersAndCountAlive(group->second);
}

// --- Zones ---

void Runtime::cacheZones() {
  _spawnZonesById.clear();
  for (const auto& zone : engine::findAll<QD_ScenarioZone>(Inactive::Include))
    if (const std::string id = zone->GetZoneId(); !id.empty())
      _spawnZonesById.try_emplace(id, zone);
  DebugTrace("Spawn zones cached: " + std::to_string(_spawnZonesById.size()));
}

Ref<QD_ScenarioZone> Runtime::findZone(std::string_view id) {
  if (_spawnZonesById.empty()) cacheZones();
  const auto zone = _spawnZonesById.find(id);
  return zone == _spawnZonesById.end() ? nullptr : zone->second;
}

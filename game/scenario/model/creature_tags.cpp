/*
 * Gives creatures a stable id and a group key as components on their scene object, and finds a
 * creature's object again by that id. A new identity starts with an empty id, so getting the
 * component and ensuring its id are two separate steps.
 */
#include "game/scenario/model/creature_tags.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "game/maps/lists/catalogues.h"

using engine::texts::trimmed;

COMPONENT(QD_ScenarioMapCreatureIdentity, scenarioMapCreatureId)
COMPONENT(QD_ScenarioCreatureGroupMarker, scenarioCreatureGroupKey)

engine::Ref<QD_ScenarioMapCreatureIdentity> QD_ScenarioMapCreatureIdentity::GetOrCreate(
    const engine::Ref<engine::SceneObject>& creatureRoot) {
  if (!creatureRoot) return {};
  const auto identity = creatureRoot->get<QD_ScenarioMapCreatureIdentity>();
  return identity ? identity : &creatureRoot->add<QD_ScenarioMapCreatureIdentity>();
}

void QD_ScenarioMapCreatureIdentity::EnsureScenarioMapCreatureId() {
  // An existing id is kept, so whatever refers to the creature by it still finds it.
  if (scenarioMapCreatureId.empty()) GenerateScenarioMapCreatureId();
}

void QD_ScenarioMapCreatureIdentity::GenerateScenarioMapCreatureId() {
  // Replaces any id already set; lookups by the old one then fail.
  scenarioMapCreatureId = engine::newLongGuid();
}

bool QD_ScenarioMapCreatureIdentity::TryGetScenarioMapCreatureId(std::string& id) const {
  id = scenarioMapCreatureId;
  return !id.empty();
}

bool QD_ScenarioMapCreatureIdentity::TryGetUserConfiguredDisplayId(std::string& displayId) const {
  // The name counts only for a creature that has an id; without one the result is empty and false.
  displayId = scenarioMapCreatureId.empty() ? "" : readableName(&object());
  return !displayId.empty();
}

bool QD_ScenarioMapCreatureIdentity::TryFindHostByMapCreatureId(
    const std::string& mapCreatureId, engine::Ref<engine::SceneObject>& host,
    engine::SceneObject::Inactive includeInactive) {
  host = {};
  // Without this check, an empty id would match any identity that has no id yet.
  if (mapCreatureId.empty()) return false;
  for (const auto& identity : engine::findAll<QD_ScenarioMapCreatureIdentity>(includeInactive)) {
    if (identity->scenarioMapCreatureId != mapCreatureId) continue;
    host = &identity->object();
    return true;
  }
  return false;
}

std::string QD_ScenarioCreatureGroupMarker::GroupKey() const {
  // Trimmed on reading too, because the public field can be set without the setter.
  return std::string(trimmed(scenarioCreatureGroupKey));
}

void QD_ScenarioCreatureGroupMarker::GroupKey(const std::string& key) {
  scenarioCreatureGroupKey = trimmed(key);
}

#include "game/editor/actions/edit_properties.h"

#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"
#include "game/editor/actions/previews.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/spawn_entry.h"
#include "game/monsters/saveable.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/model/flow_tree.h"

using engine::Ref;
using engine::SceneObject;
using Creatures = QD_ScenarioEditCreaturePropertiesUtility;
using Objects = QD_ScenarioEditObjectPropertiesUtility;
using Action = Creatures::Action;
using FindVariable = Creatures::FindVariable;
using Types = QD_ActionData::ActionTypes;
using Host = Ref<SceneObject>;

namespace {

std::string trimmed(const std::string& text) { return std::string(engine::texts::trimmed(text)); }

// What a variable holds when play begins.
std::string valueOf(const FindVariable& find, QD_VariableScopes scope, const std::string& id,
                    QD_ScenarioVariable::ValueTypes type) {
  if (!find || trimmed(id).empty()) return {};
  const auto variable = find(scope, id);
  return variable && variable->valueType == type ? trimmed(variable->defaultValue) : "";
}

// The first row of all spawn lists of one kind that fits. A pool's rows make no particular
// creature.
template <class Entry>
bool findEntry(const QD_ScenarioData* scenario, Types type, QD_List<Entry> QD_ActionData::*list,
               const auto& fits, std::shared_ptr<Entry>& found) {
  found = {};
  if (!scenario) return false;
  for (const auto& trigger : scenario->triggers) {
    if (!trigger) continue;
    forEachFlowNode(trigger->actionFlowRoots, [&](QD_ActionNode& node) {
      const auto& action = node.leafAction;
      if (found || node.kind != QD_ActionNodeKind::Leaf || !action || action->type != type) return;
      for (const auto& entry : (*action).*list)
        if (!found && entry && fits(*entry)) found = entry;
    });
    if (found) return true;
  }
  return false;
}

bool findCreature(const QD_ScenarioData* scenario, const auto& fits, Creatures::Entry& found) {
  return findEntry(scenario, Types::SpawnCreature, &QD_ActionData::spawnCreatureEntries, fits,
                   found);
}
bool findObject(const QD_ScenarioData* scenario, const auto& fits, Objects::Entry& found) {
  return findEntry(scenario, Types::SpawnObject, &QD_ActionData::spawnObjectEntries, fits, found);
}

// The template of what a row makes, else that of a placed thing.
std::string pathOf(const auto& entry, const Host& host) {
  if (const std::string path = entry ? trimmed(entry->prefabPath) : ""; !path.empty()) return path;
  const auto saved = host ? host->get<SavingObject>() : nullptr;
  return saved ? trimmed(saved->path) : "";
}

Host placedCreature(const std::string& id) {
  Host host;
  QD_ScenarioMapCreatureIdentity::TryFindHostByMapCreatureId(trimmed(id), host,
                                                             SceneObject::Inactive::Include);
  return host;
}

Host placedObject(const std::string& id) {
  Host host;
  QD_ScenarioObjectCommandDiscovery::TryFindHostByScenarioObjectId(trimmed(id), host);
  return host;
}

bool editsCreature(const Action& action) {
  return action && action->type == Types::EditCreature &&
         action->editCreatureOperation == QD_EditCreatureOperations::EditProperties;
}
bool editsObject(const Action& action) {
  return action && action->type == Types::EditObject &&
         action->editObjectOperation == QD_EditObjectOperation::EditProperties;
}

}  // namespace

// --- Creatures ---

std::string Creatures::ResolveEditorMapCreatureId(const Action& action, const FindVariable& find) {
  using enum QD_CreatureSelectionSource;
  if (!action) return {};
  if (action->editCreatureSource == MapCreature) return trimmed(action->editCreatureMapCreatureId);
  if (action->editCreatureSource != Variable) return {};
  return valueOf(find, action->editCreatureVariableScope, action->editCreatureVariableId,
                 QD_ScenarioVariable::ValueTypes::Creature);
}

bool Creatures::TryFindSpawnEntryByScenarioMapCreatureId(const QD_ScenarioData* scenarioData,
                                                         const std::string& id, Entry& entry) {
  const std::string key = trimmed(id);
  const auto fits = [&](const QD_SpawnCreatureEntryData& row) {
    return !key.empty() && trimmed(row.scenarioSpawnMapCreatureId) == key;
  };
  return findCreature(scenarioData, fits, entry);
}

bool Creatures::TryFindSpawnEntryByVariableBinding(const QD_ScenarioData* scenarioData,
                                                   QD_VariableScopes scope,
                                                   const std::string& variableId, Entry& entry) {
  const std::string key = trimmed(variableId);
  const auto fits = [&](const QD_SpawnCreatureEntryData& row) {
    return !key.empty() && row.savedCreatureVariableScope == scope &&
           row.savedCreatureVariableId == key;
  };
  return findCreature(scenarioData, fits, entry);
}

bool Creatures::TryFindSpawnEntryForAction(const Action& action,
                                           const QD_ScenarioData* scenarioData,
                                           const FindVariable& find, Entry& entry) {
  entry = {};
  if (!action) return false;
  return TryFindSpawnEntryByScenarioMapCreatureId(
             scenarioData, ResolveEditorMapCreatureId(action, find), entry) ||
         (action->editCreatureSource == QD_CreatureSelectionSource::Variable &&
          TryFindSpawnEntryByVariableBinding(scenarioData, action->editCreatureVariableScope,
                                             action->editCreatureVariableId, entry));
}

bool Creatures::TryResolvePreviewPrefabPath(const Action& action,
                                            const QD_ScenarioData* scenarioData,
                                            const FindVariable& find, std::string& prefabPath) {
  Entry entry;
  TryFindSpawnEntryForAction(action, scenarioData, find, entry);
  prefabPath = pathOf(entry, placedCreature(ResolveEditorMapCreatureId(action, find)));
  return !prefabPath.empty() &&
         QD_ScenarioSpawnCreatureEntryLootUtility::PrefabHasCreature(prefabPath);
}

bool Creatures::CanOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                        const FindVariable& find) {
  using enum QD_CreatureSelectionSource;
  std::string path;
  return editsCreature(action) &&
         (action->editCreatureSource == MapCreature || action->editCreatureSource == Variable) &&
         TryResolvePreviewPrefabPath(action, scenarioData, find, path);
}

bool Creatures::TryOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                        const FindVariable& find,
                                        const std::function<void()>& onPropertiesChanged) {
  std::string path;
  if (!CanOpenEditorProperties(action, scenarioData, find) ||
      !TryResolvePreviewPrefabPath(action, scenarioData, find, path))
    return false;
  const bool isPlaced = action->editCreatureSource == QD_CreatureSelectionSource::MapCreature;
  return QD_ScenarioEditCreaturePropertiesPreviewSession::TryOpen(
      path, {action, &action->editCreaturePropertiesSnapshot}, onPropertiesChanged,
      isPlaced ? placedCreature(action->editCreatureMapCreatureId) : Host());
}

bool Creatures::TryCopyTargetIntoSnapshot(const Action& action, const QD_ScenarioData* scenarioData,
                                          const FindVariable& find) {
  using Overrides = QD_CreatureScenarioPropertiesSnapshotUtility;
  if (!editsCreature(action)) return false;
  auto& snapshot = action->editCreaturePropertiesSnapshot;
  if (Entry entry; TryFindSpawnEntryForAction(action, scenarioData, find, entry)) {
    Overrides::CopyFromEntry(*entry, snapshot);
    return true;
  }
  const Host host = placedCreature(ResolveEditorMapCreatureId(action, find));
  if (host) Overrides::CopyFromMapHost(host, snapshot);
  return bool(host);
}

// --- Objects ---

std::string Objects::ResolveEditorObjectUniqueId(const Action& action, const FindVariable& find) {
  if (!action) return {};
  if (action->editObjectSource != QD_ObjectSelectionSource::Variable)
    return trimmed(action->editObjectUniqueId);
  return valueOf(find, action->editObjectVariableScope, action->editObjectVariableId,
                 QD_ScenarioVariable::ValueTypes::Object);
}

bool Objects::TryFindSpawnEntryByScenarioObjectId(const QD_ScenarioData* scenarioData,
                                                  const std::string& id, Entry& entry) {
  const std::string key = trimmed(id);
  const auto fits = [&](const QD_SpawnObjectEntryData& row) {
    return !key.empty() && trimmed(row.scenarioSpawnObjectId) == key;
  };
  return findObject(scenarioData, fits, entry);
}

bool Objects::TryFindSpawnEntryByVariableBinding(const QD_ScenarioData* scenarioData,
                                                 QD_VariableScopes scope,
                                                 const std::string& variableId, Entry& entry) {
  const std::string key = trimmed(variableId);
  const auto fits = [&](const QD_SpawnObjectEntryData& row) {
    return !key.empty() && row.savedObjectVariableScope == scope &&
           row.savedObjectVariableId == key;
  };
  return findObject(scenarioData, fits, entry);
}

bool Objects::TryFindSpawnEntryForAction(const Action& action, const QD_ScenarioData* scenarioData,
                                         const FindVariable& find, Entry& entry) {
  entry = {};
  if (!action) return false;
  return TryFindSpawnEntryByScenarioObjectId(scenarioData,
                                             ResolveEditorObjectUniqueId(action, find), entry) ||
         (action->editObjectSource == QD_ObjectSelectionSource::Variable &&
          TryFindSpawnEntryByVariableBinding(scenarioData, action->editObjectVariableScope,
                                             action->editObjectVariableId, entry));
}

bool Objects::TryResolvePreviewPrefabPath(const Action& action, const QD_ScenarioData* scenarioData,
                                          const FindVariable& find, std::string& prefabPath) {
  Entry entry;
  TryFindSpawnEntryForAction(action, scenarioData, find, entry);
  prefabPath = pathOf(entry, placedObject(ResolveEditorObjectUniqueId(action, find)));
  return !prefabPath.empty() && SavingObject::LoadPrefabFromStoredPath(prefabPath);
}

bool Objects::CanOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& find) {
  using enum QD_ObjectSelectionSource;
  std::string path;
  return editsObject(action) &&
         (action->editObjectSource == MapObject || action->editObjectSource == Variable) &&
         TryResolvePreviewPrefabPath(action, scenarioData, find, path);
}

bool Objects::TryOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& find,
                                      const std::function<void()>& onPropertiesChanged) {
  std::string path;
  if (!CanOpenEditorProperties(action, scenarioData, find) ||
      !TryResolvePreviewPrefabPath(action, scenarioData, find, path))
    return false;
  const bool isPlaced = action->editObjectSource == QD_ObjectSelectionSource::MapObject;
  return QD_ScenarioEditObjectPropertiesPreviewSession::TryOpen(
      path, {action, &action->editObjectPropertiesSnapshot}, onPropertiesChanged,
      isPlaced ? placedObject(action->editObjectUniqueId) : Host());
}

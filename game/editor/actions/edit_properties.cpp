#include "game/editor/actions/edit_properties.h"

#include <algorithm>
#include <optional>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"
#include "game/editor/actions/previews.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/spawn_entry.h"
#include "game/monsters/saveable.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/model/parse.h"

using engine::Ref;
using engine::SceneObject;
using engine::texts::trimmedCopy;
using Creatures = QD_ScenarioEditCreaturePropertiesUtility;
using Objects = QD_ScenarioEditObjectPropertiesUtility;
using Action = Creatures::Action;
using FindVariable = Creatures::FindVariable;
using Types = QD_ActionData::ActionTypes;
using Host = Ref<SceneObject>;

namespace {

// Describes the fields of actions for either creatures or objects.
template <class Entry>
struct Kind {
  // For actions that spawn them
  Types spawns;
  QD_List<Entry> QD_ActionData::*list;
  std::string Entry::*id;
  QD_VariableScopes Entry::*scope;
  std::string Entry::*variableId;
  // For actions that edit them
  QD_VariableScopes QD_ActionData::*editedScope;
  std::string QD_ActionData::*editedVariableId, QD_ActionData::*placedId;
  QD_ScenarioVariable::ValueTypes type;
};

constexpr Kind<QD_SpawnCreatureEntryData> creature{
    Types::SpawnCreature,
    &QD_ActionData::spawnCreatureEntries,
    &QD_SpawnCreatureEntryData::scenarioSpawnMapCreatureId,
    &QD_SpawnCreatureEntryData::savedCreatureVariableScope,
    &QD_SpawnCreatureEntryData::savedCreatureVariableId,
    &QD_ActionData::editCreatureVariableScope,
    &QD_ActionData::editCreatureVariableId,
    &QD_ActionData::editCreatureMapCreatureId,
    QD_ScenarioVariable::ValueTypes::Creature};
constexpr Kind<QD_SpawnObjectEntryData> object{Types::SpawnObject,
                                               &QD_ActionData::spawnObjectEntries,
                                               &QD_SpawnObjectEntryData::scenarioSpawnObjectId,
                                               &QD_SpawnObjectEntryData::savedObjectVariableScope,
                                               &QD_SpawnObjectEntryData::savedObjectVariableId,
                                               &QD_ActionData::editObjectVariableScope,
                                               &QD_ActionData::editObjectVariableId,
                                               &QD_ActionData::editObjectUniqueId,
                                               QD_ScenarioVariable::ValueTypes::Object};

// How an action selects what it edits. Other: only known in the game.
enum class Source { Placed, Variable, Other };

Source sourceOf(const QD_ActionData& action, const Kind<QD_SpawnCreatureEntryData>&) {
  using enum QD_CreatureSelectionSource;
  if (action.editCreatureSource == MapCreature) return Source::Placed;
  return action.editCreatureSource == Variable ? Source::Variable : Source::Other;
}
Source sourceOf(const QD_ActionData& action, const Kind<QD_SpawnObjectEntryData>&) {
  return action.editObjectSource == QD_ObjectSelectionSource::Variable ? Source::Variable
                                                                       : Source::Placed;
}

bool editsProperties(const Action& action, const Kind<QD_SpawnCreatureEntryData>&) {
  return action && action->type == Types::EditCreature &&
         action->editCreatureOperation == QD_EditCreatureOperations::EditProperties;
}
bool editsProperties(const Action& action, const Kind<QD_SpawnObjectEntryData>&) {
  return action && action->type == Types::EditObject &&
         action->editObjectOperation == QD_EditObjectOperation::EditProperties;
}

Host placed(const std::string& id, const Kind<QD_SpawnCreatureEntryData>&) {
  Host host;
  QD_ScenarioMapCreatureIdentity::TryFindHostByMapCreatureId(trimmedCopy(id), host,
                                                             SceneObject::Inactive::Include);
  return host;
}
Host placed(const std::string& id, const Kind<QD_SpawnObjectEntryData>&) {
  Host host;
  QD_ScenarioObjectCommandDiscovery::TryFindHostByScenarioObjectId(trimmedCopy(id), host);
  return host;
}

bool isTemplate(const std::string& path, const Kind<QD_SpawnCreatureEntryData>&) {
  return QD_ScenarioSpawnCreatureEntryLootUtility::PrefabHasCreature(path);
}
bool isTemplate(const std::string& path, const Kind<QD_SpawnObjectEntryData>&) {
  return bool(SavingObject::LoadPrefabFromStoredPath(path));
}

// Returns the id. For a variable, it is the initial value.
template <class Entry>
std::string idOf(const Action& action, const FindVariable& find, const Kind<Entry>& kind) {
  if (sourceOf(*action, kind) == Source::Placed) return trimmedCopy((*action).*kind.placedId);
  const std::string& name = (*action).*kind.editedVariableId;
  if (!find || trimmedCopy(name).empty()) return {};
  const auto variable = find((*action).*kind.editedScope, name);
  return variable && variable->valueType == kind.type ? trimmedCopy(variable->defaultValue) : "";
}

// Returns the first matching row in the spawn lists of all actions. Pools are not searched, because
// their rows do not spawn a particular creature.
template <class Entry>
std::shared_ptr<Entry> findEntry(const QD_ScenarioData* scenario, const Kind<Entry>& kind,
                                 const auto& fits) {
  std::shared_ptr<Entry> found;
  if (!scenario) return found;
  for (const auto& trigger : scenario->triggers) {
    if (!trigger || found) continue;
    forEachFlowNode(trigger->actionFlowRoots, [&](QD_ActionNode& node) {
      const auto& action = node.leafAction;
      if (node.kind != QD_ActionNodeKind::Leaf || !action || action->type != kind.spawns) return;
      for (const auto& entry : (*action).*kind.list)
        if (!found && entry && fits(*entry)) found = entry;
    });
  }
  return found;
}

// Returns the row that spawns what the action edits: it has the same id or uses the same variable.
template <class Entry>
std::shared_ptr<Entry> makerOf(const Action& action, const QD_ScenarioData* scenario,
                               const FindVariable& find, const Kind<Entry>& kind) {
  const std::string id = idOf(action, find, kind);
  const auto hasId = [&](const Entry& row) { return trimmedCopy(row.*kind.id) == id; };
  const auto made = id.empty() ? nullptr : findEntry(scenario, kind, hasId);
  const std::string variable = trimmedCopy((*action).*kind.editedVariableId);
  if (made || sourceOf(*action, kind) != Source::Variable || variable.empty()) return made;
  return findEntry(scenario, kind, [&](const Entry& row) {
    return row.*kind.scope == (*action).*kind.editedScope && row.*kind.variableId == variable;
  });
}

// Finds the template of what a row spawns, or else of the creature or object on the map.
template <class Entry>
bool findTemplate(const Action& action, const QD_ScenarioData* scenario, const FindVariable& find,
                  const Kind<Entry>& kind, std::string& path) {
  const auto entry = makerOf(action, scenario, find, kind);
  path = entry ? trimmedCopy(entry->prefabPath) : "";
  if (path.empty()) {
    const Host host = placed(idOf(action, find, kind), kind);
    const auto saved = host ? host->get<SavingObject>() : nullptr;
    path = saved ? trimmedCopy(saved->path) : "";
  }
  return !path.empty() && isTemplate(path, kind);
}

template <class Entry>
bool canOpen(const Action& action, const QD_ScenarioData* scenario, const FindVariable& find,
             const Kind<Entry>& kind, std::string& path) {
  return editsProperties(action, kind) && sourceOf(*action, kind) != Source::Other &&
         findTemplate(action, scenario, find, kind, path);
}

// Returns the faction that the row's action gives to its creatures, or nothing if unchanged.
std::optional<c::Factions> sideOf(const QD_SpawnCreatureEntryData& row,
                                  const QD_ScenarioData& scenario) {
  std::optional<c::Factions> side;
  const auto isRow = [&](const auto& entry) { return entry.get() == &row; };
  const auto read = [&](const QD_ActionNode& node) {
    if (!node.leafAction || std::ranges::none_of(node.leafAction->spawnCreatureEntries, isRow))
      return;
    for (const auto& behaviour : node.leafAction->spawnBehaviors) {
      if (!behaviour) continue;
      if (behaviour->type == QD_SpawnBehaviorTypes::SetAsFollower) side = c::Factions::Human;
      if (behaviour->type != QD_SpawnBehaviorTypes::ModifyParameter ||
          behaviour->parameter != QD_SpawnBehaviorParameters::Faction)
        continue;
      const auto faction = parseMember(engine::enumTable<c::Factions>(),
                                       trimmedCopy(behaviour->parameterConstantValue));
      if (faction) side = c::Factions(*faction);
    }
  };
  for (const auto& trigger : scenario.triggers)
    if (trigger) forEachFlowNode(trigger->actionFlowRoots, read);
  return side;
}

void makeLike(const Host& copy, const QD_SpawnCreatureEntryData& row,
              const QD_ScenarioData* scenario) {
  using Overrides = QD_CreatureScenarioPropertiesSnapshotUtility;
  QD_CreatureScenarioPropertiesSnapshot made;
  Overrides::CopyFromEntry(row, made);
  const auto settings = Overrides::PreparePreviewEditorProperties(copy, made);
  if (const auto side = scenario ? sideOf(row, *scenario) : std::nullopt; side && settings)
    settings->faction = *side;
}

template <class Preview, class Entry>
bool open(const Action& action, const QD_ScenarioData* scenario, const FindVariable& find,
          const Kind<Entry>& kind, auto QD_ActionData::*snapshot,
          const std::function<void()>& onChanged) {
  std::string path;
  if (!canOpen(action, scenario, find, kind, path)) return false;
  const auto maker = makerOf(action, scenario, find, kind);
  if constexpr (std::is_same_v<Entry, QD_SpawnCreatureEntryData>)
    if (maker)
      return Preview::TryOpen(path, {action, &((*action).*snapshot)}, onChanged, {},
                              [&](const Host& copy) { makeLike(copy, *maker, scenario); });
  return Preview::TryOpen(path, {action, &((*action).*snapshot)}, onChanged,
                          maker ? Host() : placed(idOf(action, find, kind), kind));
}

}  // namespace

bool Creatures::CanOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                        const FindVariable& getVariableByScopeAndId) {
  std::string path;
  return canOpen(action, scenarioData, getVariableByScopeAndId, creature, path);
}

bool Creatures::TryOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                        const FindVariable& getVariableByScopeAndId,
                                        const std::function<void()>& onPropertiesChanged) {
  return open<QD_ScenarioEditCreaturePropertiesPreviewSession>(
      action, scenarioData, getVariableByScopeAndId, creature,
      &QD_ActionData::editCreaturePropertiesSnapshot, onPropertiesChanged);
}

bool Objects::CanOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId) {
  std::string path;
  return canOpen(action, scenarioData, getVariableByScopeAndId, object, path);
}

bool Objects::TryOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId,
                                      const std::function<void()>& onPropertiesChanged) {
  return open<QD_ScenarioEditObjectPropertiesPreviewSession>(
      action, scenarioData, getVariableByScopeAndId, object,
      &QD_ActionData::editObjectPropertiesSnapshot, onPropertiesChanged);
}

#include "game/editor/actions/binding.h"

#include <algorithm>

#include "engine/core/random.h"
#include "engine/storage/trimmed.h"

using engine::texts::trimmed;
using Types = QD_ScenarioVariable::ValueTypes;
using Variables = QD_List<QD_ScenarioVariable>;
using Variable = Variables::value_type;

namespace {

// The fields of a row that identify what it spawns.
template <class Entry>
struct Identity {
  Types type;
  const char* typeName;
  std::string Entry::*id;
  QD_VariableScopes Entry::*scope;
  std::string Entry::*variableId;
};

template <class Entry>
constexpr Identity<Entry> has{};
template <>
constexpr Identity<QD_SpawnCreatureEntryData> has<QD_SpawnCreatureEntryData>{
    Types::Creature, "Creature", &QD_SpawnCreatureEntryData::scenarioSpawnMapCreatureId,
    &QD_SpawnCreatureEntryData::savedCreatureVariableScope,
    &QD_SpawnCreatureEntryData::savedCreatureVariableId};
template <>
constexpr Identity<QD_SpawnObjectEntryData> has<QD_SpawnObjectEntryData>{
    Types::Object, "Object", &QD_SpawnObjectEntryData::scenarioSpawnObjectId,
    &QD_SpawnObjectEntryData::savedObjectVariableScope,
    &QD_SpawnObjectEntryData::savedObjectVariableId};

// Returns null if there is no such list.
const Variables* listOf(const QD_ScenarioData* scenario, const QD_TriggerData* trigger,
                        QD_VariableScopes scope) {
  if (!scenario) return nullptr;
  if (scope == QD_VariableScopes::Global) return &scenario->variables;
  return trigger ? &trigger->localVariables : nullptr;
}

Variable find(const Variables* variables, std::string_view id) {
  if (!variables || id.empty()) return {};
  const auto found = std::ranges::find_if(
      *variables, [&](const Variable& variable) { return variable && variable->id == id; });
  return found == variables->end() ? Variable() : *found;
}

template <class Entry>
std::string typeMistake(const Variable& variable) {
  if (!variable || variable->valueType == has<Entry>.type) return {};
  return "Variable '" + variable->id + "' is not " + has<Entry>.typeName + " type.";
}

// Returns an error message, or an empty text if it succeeded.
template <class Entry>
std::string save(Entry& entry, QD_ScenarioData* scenario, QD_TriggerData* trigger,
                 QD_VariableScopes scope, const std::string& variableId, bool createIfMissing) {
  if (!scenario) return "Scenario data is not available.";
  if (scope == QD_VariableScopes::Local && !trigger)
    return "Select an event in the scenario tree to use local variables.";
  const std::string id(trimmed(variableId));
  if (id.empty()) return "Variable ID is empty.";
  Variables& variables =
      scope == QD_VariableScopes::Global ? scenario->variables : trigger->localVariables;
  Variable variable = find(&variables, id);
  if (!variable && !createIfMissing) return "Variable '" + id + "' was not found.";
  if (!variable)
    variable = variables.emplace_back(std::make_shared<QD_ScenarioVariable>(
        QD_ScenarioVariable{.id = id, .valueType = has<Entry>.type}));
  if (std::string mistake = typeMistake<Entry>(variable); !mistake.empty()) return mistake;
  if (trimmed(entry.*has<Entry>.id).empty()) entry.*has<Entry>.id = engine::newLongGuid();
  variable->defaultValue = trimmed(entry.*has<Entry>.id);
  entry.*has<Entry>.variableId = id;
  entry.*has<Entry>.scope = scope;
  return {};
}

}  // namespace

template <class Row>
bool QD_SpawnVariableBinding<Row>::HasVariableBinding(const Entry& entry) {
  return !trimmed(entry.*has<Row>.variableId).empty();
}

template <class Row>
const std::string& QD_SpawnVariableBinding<Row>::linkedId(const Entry& entry) {
  return entry.*has<Row>.variableId;
}

template <class Row>
QD_VariableScopes QD_SpawnVariableBinding<Row>::linkedScope(const Entry& entry) {
  return entry.*has<Row>.scope;
}

template <class Row>
void QD_SpawnVariableBinding<Row>::ClearSpawnEntryVariableBinding(Entry& entry) {
  entry.*has<Row>.variableId = "";
}

template <class Row>
void QD_SpawnVariableBinding<Row>::CopySpawnIdentityFields(const Entry& source, Entry& target) {
  target.*has<Row>.id = source.*has<Row>.id;
  target.*has<Row>.scope = source.*has<Row>.scope;
  target.*has<Row>.variableId = source.*has<Row>.variableId;
}

template <class Row>
std::vector<std::string> QD_SpawnVariableBinding<Row>::variableIds(
    const QD_ScenarioData* scenario, const QD_TriggerData* localTrigger, QD_VariableScopes scope) {
  std::vector<std::string> ids;
  const Variables* variables = listOf(scenario, localTrigger, scope);
  if (!variables) return ids;
  for (const Variable& variable : *variables)
    if (variable && variable->valueType == has<Row>.type && !variable->id.empty() &&
        !variable->editorIsScenarioEventContextVar)  // overwritten by the next event
      ids.push_back(variable->id);
  std::ranges::sort(ids);
  return ids;
}

template <class Row>
Variable QD_SpawnVariableBinding<Row>::findVariable(const QD_ScenarioData* scenario,
                                                    const QD_TriggerData* localTrigger,
                                                    QD_VariableScopes scope,
                                                    const std::string& variableId) {
  return find(listOf(scenario, localTrigger, scope), trimmed(variableId));
}

template <class Row>
std::string QD_SpawnVariableBinding<Row>::mistakeOf(const Variable& variable) {
  return typeMistake<Row>(variable);
}

template <class Row>
bool QD_SpawnVariableBinding<Row>::TrySaveSpawnEntryToVariable(
    Entry& entry, QD_ScenarioData* scenario, QD_TriggerData* localTrigger, QD_VariableScopes scope,
    const std::string& variableId, bool createIfMissing, std::string& errorMessage) {
  errorMessage = save(entry, scenario, localTrigger, scope, variableId, createIfMissing);
  return errorMessage.empty();
}

template struct QD_SpawnVariableBinding<QD_SpawnCreatureEntryData>;
template struct QD_SpawnVariableBinding<QD_SpawnObjectEntryData>;

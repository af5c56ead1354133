#include "game/editor/actions/binding.h"

#include <algorithm>

#include "engine/core/random.h"
#include "engine/storage/trimmed.h"

using engine::texts::trimmed;
using Creatures = QD_ScenarioCreatureVariableEditorUtility;
using Objects = QD_ScenarioObjectVariableEditorUtility;
using Types = QD_ScenarioVariable::ValueTypes;
using Variables = QD_List<QD_ScenarioVariable>;
using Variable = Variables::value_type;

namespace {

// The members of a row that name what it makes.
template <class Entry>
struct Identity {
  Types type;
  const char* typeName;
  std::string Entry::*id;
  QD_VariableScopes Entry::*scope;
  std::string Entry::*variableId;
};

constexpr Identity<QD_SpawnCreatureEntryData> creature{
    Types::Creature, "Creature", &QD_SpawnCreatureEntryData::scenarioSpawnMapCreatureId,
    &QD_SpawnCreatureEntryData::savedCreatureVariableScope,
    &QD_SpawnCreatureEntryData::savedCreatureVariableId};
constexpr Identity<QD_SpawnObjectEntryData> object{
    Types::Object, "Object", &QD_SpawnObjectEntryData::scenarioSpawnObjectId,
    &QD_SpawnObjectEntryData::savedObjectVariableScope,
    &QD_SpawnObjectEntryData::savedObjectVariableId};

template <class Entry>
std::string ensureId(Entry& entry, const Identity<Entry>& has) {
  const std::string own(trimmed(entry.*has.id));
  return own.empty() ? entry.*has.id = engine::newLongGuid() : own;
}

template <class Entry>
void copyIdentity(const Entry& from, Entry& to, const Identity<Entry>& has) {
  to.*has.id = from.*has.id;
  to.*has.scope = from.*has.scope;
  to.*has.variableId = from.*has.variableId;
}

// None: there is no such list.
const Variables* listOf(const QD_ScenarioData* scenario, const QD_TriggerData* trigger,
                        QD_VariableScopes scope) {
  if (!scenario) return nullptr;
  if (scope == QD_VariableScopes::Global) return &scenario->variables;
  return trigger ? &trigger->localVariables : nullptr;
}

std::vector<std::string> idsOf(const Variables* variables, Types type) {
  std::vector<std::string> ids;
  if (!variables) return ids;
  for (const Variable& variable : *variables)
    if (variable && variable->valueType == type && !variable->id.empty())
      ids.push_back(variable->id);
  std::ranges::sort(ids);
  return ids;
}

Variable find(const Variables* variables, std::string_view id) {
  if (!variables || id.empty()) return {};
  const auto found = std::ranges::find_if(
      *variables, [&](const Variable& variable) { return variable && variable->id == id; });
  return found == variables->end() ? Variable() : *found;
}

// Empty: it is saved.
template <class Entry>
std::string save(Entry& entry, const Identity<Entry>& has, QD_ScenarioData* scenario,
                 QD_TriggerData* trigger, QD_VariableScopes scope, const std::string& variableId,
                 bool createIfMissing) {
  if (!scenario) return "Scenario data is not available.";
  if (scope == QD_VariableScopes::Local && !trigger)
    return "Select an event in the scenario tree to use local variables.";
  const std::string id(trimmed(variableId));
  if (id.empty()) return "Variable ID is empty.";
  const std::string made = ensureId(entry, has);
  Variables& variables =
      scope == QD_VariableScopes::Global ? scenario->variables : trigger->localVariables;
  Variable variable = find(&variables, id);
  if (!variable && !createIfMissing) return "Variable '" + id + "' was not found.";
  if (!variable)
    variable = variables.emplace_back(std::make_shared<QD_ScenarioVariable>(
        QD_ScenarioVariable{.id = id, .valueType = has.type}));
  if (variable->valueType != has.type)
    return "Variable '" + id + "' is not " + has.typeName + " type.";
  variable->defaultValue = made;
  entry.*has.variableId = id;
  entry.*has.scope = scope;
  return {};
}

}  // namespace

// --- Creatures ---

std::string Creatures::EnsureSpawnMapCreatureId(Entry& entry) { return ensureId(entry, creature); }

bool Creatures::HasVariableBinding(const Entry& entry) {
  return !trimmed(entry.savedCreatureVariableId).empty();
}

void Creatures::CopySpawnIdentityFields(const Entry& source, Entry& target) {
  copyIdentity(source, target, creature);
}

std::vector<std::string> Creatures::GetCreatureVariableIds(const QD_ScenarioData* scenario,
                                                           const QD_TriggerData* localTrigger,
                                                           QD_VariableScopes scope) {
  return idsOf(listOf(scenario, localTrigger, scope), Types::Creature);
}

Variable Creatures::FindCreatureVariable(const QD_ScenarioData* scenario,
                                         const QD_TriggerData* localTrigger,
                                         QD_VariableScopes scope, const std::string& variableId) {
  return find(listOf(scenario, localTrigger, scope), trimmed(variableId));
}

bool Creatures::TrySaveSpawnEntryToVariable(Entry& entry, QD_ScenarioData* scenario,
                                            QD_TriggerData* localTrigger, QD_VariableScopes scope,
                                            const std::string& variableId, bool createIfMissing,
                                            std::string& errorMessage) {
  errorMessage = save(entry, creature, scenario, localTrigger, scope, variableId, createIfMissing);
  return errorMessage.empty();
}

// --- Objects ---

std::string Objects::EnsureSpawnObjectUniqueId(Entry& entry) { return ensureId(entry, object); }

bool Objects::HasVariableBinding(const Entry& entry) {
  return !trimmed(entry.savedObjectVariableId).empty();
}

void Objects::CopySpawnIdentityFields(const Entry& source, Entry& target) {
  copyIdentity(source, target, object);
}

std::vector<std::string> Objects::GetObjectVariableIds(const QD_ScenarioData* scenario,
                                                       const QD_TriggerData* localTrigger,
                                                       QD_VariableScopes scope) {
  return idsOf(listOf(scenario, localTrigger, scope), Types::Object);
}

Variable Objects::FindObjectVariable(const QD_ScenarioData* scenario,
                                     const QD_TriggerData* localTrigger, QD_VariableScopes scope,
                                     const std::string& variableId) {
  return find(listOf(scenario, localTrigger, scope), trimmed(variableId));
}

bool Objects::TrySaveSpawnEntryToVariable(Entry& entry, QD_ScenarioData* scenario,
                                          QD_TriggerData* localTrigger, QD_VariableScopes scope,
                                          const std::string& variableId, bool createIfMissing,
                                          std::string& errorMessage) {
  errorMessage = save(entry, object, scenario, localTrigger, scope, variableId, createIfMissing);
  return errorMessage.empty();
}

/*
 * Ties event types to the local variables that carry their details, and keeps both declared locals
 * and runtime values in line with that pairing. A single table drives it: syncing a trigger,
 * locking variables in the editor and purging old runtime values all look up ids there. Respawn
 * details take their own path, from a snapshot into the runtime locals or a trace line. The
 * functions keep no state between calls; they change just the lists and maps they are given.
 */
#include "game/scenario/model/context.h"

#include <algorithm>

#include "engine/core/maths.h"
#include "engine/storage/texts.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/switch_rules.h"

namespace {

using Vars = QD_ScenarioEventContextVars;
using Types = QD_ScenarioVariable::ValueTypes;
using EventTypes = QD_EventData::EventTypes;
using VarDef = QD_ScenarioEventContext::VarDef;

// Lookup by event stops at the first matching row, so an event type needs a single row here. An id
// added to any row becomes reserved in all triggers, because the known-id check scans the whole
// table.
const struct {
  EventTypes event;
  std::vector<VarDef> variables;
} definitions[] = {
    {EventTypes::OnTimerElapsed, {{Vars::TimerId, Types::String}}},
    {EventTypes::OnUnitDied,
     {{Vars::DeadCreature, Types::Creature}, {Vars::KillerCreature, Types::Creature}}},
    {EventTypes::OnObjectDestroyed, {{Vars::DestroyedObjectId, Types::String}}},
    {EventTypes::OnCreatureGroupCleared, {{Vars::CreatureGroupKey, Types::String}}},
    {EventTypes::OnVariableChanged,
     {{Vars::ChangedVariableId, Types::String},
      {Vars::ChangedVariableScope, Types::String},
      {Vars::OldValue, Types::String},
      {Vars::NewValue, Types::String}}},
    {EventTypes::OnEnterZone,
     {{Vars::EnteredCreature, Types::Creature}, {Vars::EnteredZoneId, Types::String}}},
    {EventTypes::OnCustomEvent, {{Vars::CustomEventName, Types::String}}},
    {EventTypes::OnCustomMenuChoice,
     {{Vars::PanelId, Types::String},
      {Vars::ButtonId, Types::String},
      {Vars::ButtonIndex, Types::Int},
      {Vars::ButtonText, Types::String},
      {Vars::SourceZoneId, Types::String},
      {Vars::SourceObjectId, Types::String}}},
    {EventTypes::OnPlayerRespawned,
     {{Vars::DeathCount, Types::Int},
      {Vars::RespawnCount, Types::Int},
      {Vars::DefeatAfterDeaths, Types::Int},
      {Vars::RemainingRespawns, Types::Int},
      {Vars::HasInfiniteRespawns, Types::Bool},
      {Vars::RespawnLocation, Types::String}}},
};

// Defaults are stored as text, so even numbers and flags need a string that parses back to their
// type.
std::string managedDefault(Types type) {
  if (type == Types::Bool) return "false";
  return type == Types::String || type == Types::Creature ? "" : "0";
}

// Resets the first local with this id in place, or appends a new one. Writing into the existing
// record keeps its address for other holders of the pointer, but replaces all its fields, so an
// edited default does not survive.
void upsert(QD_List<QD_ScenarioVariable>& locals, const VarDef& definition) {
  const auto hasId = [&](const auto& local) { return local && local->id == definition.Id; };
  const auto found = std::ranges::find_if(locals, hasId);
  const auto variable = found == locals.end() ? std::make_shared<QD_ScenarioVariable>() : *found;
  *variable = {.id = definition.Id,
               .valueType = definition.ValueType,
               .defaultValue = managedDefault(definition.ValueType),
               .editorIsScenarioEventContextVar = true};
  // For ids [A, B, A] and definition A, index 0 has been reset and index 2 is erased here, which
  // leaves [A, B].
  if (found == locals.end())
    locals.push_back(variable);
  else
    locals.erase(std::remove_if(found + 1, locals.end(), hasId), locals.end());
}

// Keeps the last variable with each id.
void removeDuplicates(QD_List<QD_ScenarioVariable>& locals) {
  QD_ScenarioEventContext::Ids seen;
  // Going backwards makes the last occurrence the first one seen: for ids [a, b, a], index 2 stays
  // and index 0 is erased. Erasing at i moves only entries already visited, so the index stays
  // right. Null entries and empty ids are left alone.
  for (int i = int(locals.size()) - 1; i >= 0; --i)
    if (locals[i] && !locals[i]->id.empty() && !seen.insert(locals[i]->id).second)
      locals.erase(locals.begin() + i);
}

}  // namespace

std::span<const VarDef> QD_ScenarioEventContext::GetDefinitionsForEventType(EventTypes eventType) {
  // The row must be bound by reference. The returned span points into the table's vector, and a
  // copied row would be gone after the return.
  for (const auto& [event, variables] : definitions)
    if (event == eventType) return variables;
  return {};
}

bool QD_ScenarioEventContext::IsKnownManagedContextVariableId(std::string_view variableId) {
  // Comparing with a string_view compares the text, not the pointers.
  for (const auto& [event, variables] : definitions)
    for (const VarDef& one : variables)
      if (one.Id == variableId) return true;
  return false;
}

QD_ScenarioEventContext::Ids QD_ScenarioEventContext::SnapshotManagedIdsForEventType(
    EventTypes eventType) {
  Ids ids;
  for (const VarDef& one : GetDefinitionsForEventType(eventType)) ids.insert(one.Id);
  return ids;
}

// The order matters: ids of other events go first, then the current ones are reset or added, and
// duplicates are removed last, when the managed ids are already unique.
void QD_ScenarioEventContext::SyncLocalVariablesForTrigger(QD_TriggerData& trigger) {
  QD_List<QD_ScenarioVariable>& locals = trigger.localVariables;
  const Ids current = SnapshotManagedIdsForEventType(trigger.eventData.type);
  // Switching a trigger from OnUnitDied to OnTimerElapsed removes event_deadCreature and
  // event_killerCreature here, and event_timerId is added below. Variables with ids outside the
  // table fail the first test and stay.
  std::erase_if(locals, [&](const auto& local) {
    return local && IsKnownManagedContextVariableId(local->id) && !current.contains(local->id);
  });
  for (const VarDef& one : GetDefinitionsForEventType(trigger.eventData.type)) upsert(locals, one);
  removeDuplicates(locals);
}

bool QD_ScenarioEventContext::IsEventContextUiLocked(const QD_ScenarioVariable& variable,
                                                     const QD_TriggerData& trigger) {
  // The id alone decides, not the variable's editorIsScenarioEventContextVar flag.
  return SnapshotManagedIdsForEventType(trigger.eventData.type).contains(variable.id);
}

std::string QD_ScenarioEventContext::GetPreferredCreatureVariableIdForTrigger(
    const QD_TriggerData* trigger) {
  // A null trigger is allowed and gets the entered creature's id, as does any event type other
  // than OnUnitDied.
  const bool ofDeath = trigger && trigger->eventData.type == EventTypes::OnUnitDied;
  return ofDeath ? Vars::DeadCreature : Vars::EnteredCreature;
}

void QD_ScenarioEventContext::ApplyPlayerRespawnContextToLocals(
    QD_ScenarioValues& local, const QD_CustomMapRulesRespawnEventValues::Snapshot& snapshot) {
  // The value types written here have to match the OnPlayerRespawned row of the table. Other
  // entries in the map are not touched.
  local[Vars::DeathCount] = snapshot.DeathCount;
  local[Vars::RespawnCount] = snapshot.RespawnCount;
  local[Vars::DefeatAfterDeaths] = snapshot.DefeatAfterDeaths;
  local[Vars::RemainingRespawns] = snapshot.RemainingRespawns;
  local[Vars::HasInfiniteRespawns] = snapshot.HasInfiniteRespawns;
  local[Vars::RespawnLocation] = snapshot.RespawnLocation;
}

void QD_ScenarioEventContext::PurgeStaleManagedRuntimeLocals(QD_ScenarioValues& local,
                                                             EventTypes activeEventRuntimeType) {
  // For an event type without a row this set is empty, so all managed values are removed.
  const Ids current = SnapshotManagedIdsForEventType(activeEventRuntimeType);
  std::erase_if(local, [&](const auto& entry) {
    return IsKnownManagedContextVariableId(entry.first) && !current.contains(entry.first);
  });
}

std::string QD_ScenarioEventContext::FormatValueForContextString(Types valueType,
                                                                 const QD_ScenarioValue& value) {
  const std::string text = textOf(value);
  const bool* flag = std::get_if<bool>(&value);
  if (flag && valueType == Types::Bool) return *flag ? "true" : "false";
  const bool isNumber = valueType == Types::Int || valueType == Types::Float;
  // Text for non-numeric types, empty values and ints is already final. What remains is a number
  // variable that holds a bool, a float, a string or another kind of value.
  if (!isNumber || isNothing(value) || std::holds_alternative<int>(value)) return text;
  // Parsing and printing again normalises the text, so "+5" becomes "5". Text that is no whole
  // number is shown unchanged.
  if (valueType == Types::Int && std::holds_alternative<std::string>(value)) {
    int whole;
    return QD_ScenarioNumberParse::TryParseIntConstant(text, whole) ? std::to_string(whole) : text;
  }
  // A bool in a number variable counts as 1 or 0, and skips the conversion below.
  float number = flag && *flag;
  if (!flag && !QD_SwitchCaseFormValidation::TryConvertToFloat(value, number)) return text;
  if (valueType == Types::Float) return engine::texts::plainNumber(number, "0.###");
  // Both bounds are powers of two, which a float holds exactly; 2147483647 would round up to
  // 2147483648. NaN fails both comparisons and so keeps its text instead of reaching the integer
  // conversion.
  const bool fits = number >= -2147483648.f && number < 2147483648.f;
  return fits ? std::to_string(engine::toIntNearest(number)) : text;
}

QD_CustomMapRulesRespawnEventValues::Snapshot QD_CustomMapRulesRespawnEventValues::BuildSnapshot(
    int deathCount, int respawnCount, int defeatAfterDeaths,
    QD_MapRespawnLocationMode respawnLocationMode) {
  // A limit below 1 means that deaths never lead to defeat. Otherwise the death that reaches the
  // limit brings no respawn, hence the extra minus 1: with a limit of 3, the first death leaves 1
  // further respawn and the second leaves 0. The lower bound of 0 keeps a count past the limit
  // from looking like the -1 for unlimited.
  const bool isEndless = defeatAfterDeaths < 1;
  return {.DeathCount = deathCount,
          .RespawnCount = respawnCount,
          .DefeatAfterDeaths = defeatAfterDeaths,
          .RemainingRespawns = isEndless ? -1 : std::max(0, defeatAfterDeaths - deathCount - 1),
          .HasInfiniteRespawns = isEndless,
          .RespawnLocation = engine::enumName(respawnLocationMode)};
}

std::string QD_CustomMapRulesRespawnEventValues::FormatTraceContext(const Snapshot& snapshot) {
  QD_ScenarioValues values;
  QD_ScenarioEventContext::ApplyPlayerRespawnContextToLocals(values, snapshot);
  // Replaces the bool by text, so the trace reads true or false however textOf writes a bool.
  values[Vars::HasInfiniteRespawns] = snapshot.HasInfiniteRespawns ? "true" : "false";
  std::string text;
  // This list fixes the order of the output, which starts like "event_deathCount=1
  // event_respawnCount=1". A new respawn variable has to be added here as well.
  for (const char* id : {Vars::DeathCount, Vars::RespawnCount, Vars::DefeatAfterDeaths,
                         Vars::RemainingRespawns, Vars::HasInfiniteRespawns, Vars::RespawnLocation})
    text += (text.empty() ? "" : " ") + std::string(id) + "=" + textOf(values[id]);
  return text;
}

engine::Ref<Creature> QD_ScenarioEventContext::TryResolveKillerCreature(
    const engine::Ref<engine::Object>& killerSource) {
  // A controller stands for the creature it holds, so it is tested first. A null source, or an
  // object that is neither kind, fails both casts and gives a null result.
  if (const auto* controller = dynamic_cast<const Controller*>(killerSource.get()))
    return controller->_creature;
  return dynamic_cast<Creature*>(killerSource.get());
}

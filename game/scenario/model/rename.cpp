/*
 * Walks the triggers of a scenario to rewrite variable ids and to visit zone ids in place. Rename
 * carries one scope and one pair of ids through conditions, flow nodes, actions and texts; the
 * public functions check the ids and then choose which triggers and pools it walks. ZoneUses first
 * gathers the ids of zone variables, because a constant counts as a zone id only beside such a
 * variable. It then passes references to its callback, which may overwrite them.
 */
#include "game/scenario/model/rename.h"

#include <utility>

#include "game/maps/model/map_model.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/context.h"
#include "game/scenario/model/parse.h"

namespace {

using Scopes = QD_VariableScopes;

// References are also renamed in records that do not currently use them. Otherwise, the old id
// would return when a setting is changed.
struct Rename {
  // The ids are held by reference. They must outlive the Rename and must not be strings that the
  // walk itself rewrites, or oldId would change at the first match and later references would be
  // missed.
  const Scopes scope;
  const std::string& oldId;
  const std::string& newId;

  // Scope and id must both match: renaming the global "hp" to "health" leaves a reference to a
  // local "hp" as it is.
  void reference(Scopes itsScope, std::string& id) const {
    if (itsScope == scope && id == oldId) id = newId;
  }
  // Takes no scope, so a caller that has to tell global from local checks that before the call.
  void tokens(std::string& text) const {
    text = QD_ScenarioMessageTokens::rename(text, oldId, newId);
  }

  void conditions(const QD_List<QD_ConditionData>& list) const;
  void creatures(const QD_List<QD_SpawnCreatureEntryData>& rows) const;
  void spawnPlace(QD_ActionData& action) const;
  void menu(const QD_ActionData& action) const;
  void action(QD_ActionData& action) const;
  void trigger(QD_TriggerData& trigger) const;
};

// The list is const, but its elements are pointers, so the conditions behind them can still be
// changed.
void Rename::conditions(const QD_List<QD_ConditionData>& list) const {
  using Types = QD_ConditionData::ConditionTypes;
  for (const auto& one : list) {
    // A null entry counts as AlwaysTrue, which matches no branch below, so it is never
    // dereferenced.
    const Types type = one ? one->GetEffectiveConditionType() : Types::AlwaysTrue;
    if (type == Types::VariableCompare) {
      reference(one->variableScope, one->variableId);
      reference(one->rightVariableScope, one->rightVariableId);
    } else if (type == Types::CreaturePropertiesCompare) {
      reference(one->creatureVariableScope, one->creatureVariableId);
      reference(one->creatureRightVariableScope, one->creatureRightVariableId);
    } else if (type == Types::ObjectStateCompare) {
      reference(one->objectStateCompareVariableScope, one->objectStateCompareVariableId);
    }
  }
}

// Shared by spawn actions and the map's spawn pools, which use the same kind of row.
void Rename::creatures(const QD_List<QD_SpawnCreatureEntryData>& rows) const {
  for (const auto& row : rows)
    if (row) reference(row->savedCreatureVariableScope, row->savedCreatureVariableId);
}

void Rename::spawnPlace(QD_ActionData& action) const {
  reference(action.spawnCustomZoneVariableScope, action.spawnCustomZoneVariableId);
  reference(action.spawnRotationLookAtCustomZoneVariableScope,
            action.spawnRotationLookAtCustomZoneVariableId);
}

// Costs and conditions belong to a button, so a null button skips them as well. The conditions go
// through the same code as those of a trigger.
void Rename::menu(const QD_ActionData& action) const {
  for (const auto& button : action.showCustomButtonsEntries) {
    if (!button) continue;
    tokens(button->textRaw);
    tokens(button->disabledReasonRaw);
    for (const auto& cost : button->costs) {
      if (!cost) continue;
      reference(cost->resourceVariableScope, cost->resourceVariableId);
      tokens(cost->labelRaw);
    }
    conditions(button->showConditions);
    conditions(button->enableConditions);
  }
}

// The switch has no default, so a compiler with the matching warning enabled reports an action
// type that is added without a case here.
void Rename::action(QD_ActionData& action) const {
  using Types = QD_ActionData::ActionTypes;
  switch (action.type) {
    case Types::SpawnCreature:
      spawnPlace(action);
      creatures(action.spawnCreatureEntries);
      for (const auto& behaviour : action.spawnBehaviors)
        if (behaviour) reference(behaviour->parameterVariableScope, behaviour->parameterVariableId);
      break;
    case Types::SpawnObject:
      spawnPlace(action);
      for (const auto& row : action.spawnObjectEntries)
        if (row) reference(row->savedObjectVariableScope, row->savedObjectVariableId);
      break;
    case Types::VariableOperation:
      reference(action.variableScope, action.variableId);
      reference(action.rightVariableScope, action.rightVariableId);
      reference(action.variableOpRandomRangeMinVariableScope,
                action.variableOpRandomRangeMinVariableId);
      reference(action.variableOpRandomRangeMaxVariableScope,
                action.variableOpRandomRangeMaxVariableId);
      break;
    case Types::ShowMessage:
    case Types::ShowNotification:
      tokens(action.stringParam);
      break;
    case Types::EditCreature:
      reference(action.editCreatureVariableScope, action.editCreatureVariableId);
      break;
    case Types::AddPerkProgress:
      reference(action.addPerkProgressVariableScope, action.addPerkProgressVariableId);
      break;
    case Types::EditObject:
      reference(action.editObjectVariableScope, action.editObjectVariableId);
      reference(action.editObjectBoolVariableScope, action.editObjectBoolVariableId);
      break;
    case Types::ScenarioObjectiveOperation:
      // Objectives outlast their trigger, so they only know global variables.
      if (scope == Scopes::Global) tokens(action.scenarioObjectiveText);
      break;
    case Types::ShowCustomButtons:
      tokens(action.showCustomButtonsTitleRaw);
      tokens(action.showCustomButtonsDescriptionRaw);
      menu(action);
      break;
    case Types::Wait:
    case Types::StartTimer:
    case Types::Victory:
    case Types::Defeat:
    case Types::EmitCustomEvent:
    case Types::StopExecution:
    case Types::Break:
    case Types::Continue:
      break;
  }
}

// Leaves localVariables alone: whoever renames a declaration changes it separately.
void Rename::trigger(QD_TriggerData& trigger) const {
  conditions(trigger.conditions);
  forEachFlowNode(trigger.actionFlowRoots, [&](QD_ActionNode& node) {
    // Only the fields of the node's own kind are renamed. A Leaf can have a null action, so that
    // is checked too.
    if (node.kind == QD_ActionNodeKind::Leaf && node.leafAction) action(*node.leafAction);
    if (node.kind == QD_ActionNodeKind::If) conditions(node.ifConditions);
    if (node.kind == QD_ActionNodeKind::Loop) conditions(node.loopWhileConditions);
    if (node.kind == QD_ActionNodeKind::Switch)
      reference(node.switchVariableScope, node.switchVariableId);
  });
  // Events do not specify the scope.
  QD_EventData& event = trigger.eventData;
  // For other events stringParam names something else, such as a timer or a zone. An equal text
  // there is a coincidence and must stay.
  if (event.type == QD_EventData::EventTypes::OnVariableChanged && event.stringParam == oldId)
    event.stringParam = newId;
}

}  // namespace

// An empty oldId would match each reference that is not set and fill it with newId. Whether newId
// is free is not checked here.
bool QD_ScenarioVariableRename::Validate(const std::string& oldId, const std::string& newId) {
  return !oldId.empty() && !newId.empty() && oldId != newId;
}

void QD_ScenarioVariableRename::ApplyGlobal(QuarrydeepMap& map, const std::string& oldId,
                                            const std::string& newId) {
  if (!Validate(oldId, newId)) return;
  const Rename rename{Scopes::Global, oldId, newId};
  for (const auto& trigger : map.scenarioData.triggers)
    if (trigger) rename.trigger(*trigger);
  // Pools lie outside the triggers, so walking the triggers does not reach the variables in which
  // their creatures are saved.
  for (const auto& pool : map.scenarioData.creatureSpawnPools)
    if (pool) rename.creatures(pool->entries);
}

// Renames references to a global variable in this trigger alone; other triggers and the pools keep
// the old id.
void QD_ScenarioVariableRename::ApplyGlobal(QD_TriggerData& trigger, const std::string& oldId,
                                            const std::string& newId) {
  if (Validate(oldId, newId)) Rename{Scopes::Global, oldId, newId}.trigger(trigger);
}

// Global references with the same id stay unchanged, since the scope differs. Pools are not
// visited.
void QD_ScenarioVariableRename::ApplyLocal(QD_TriggerData& ownerTrigger, const std::string& oldId,
                                           const std::string& newId) {
  if (Validate(oldId, newId)) Rename{Scopes::Local, oldId, newId}.trigger(ownerTrigger);
}

// --- Zones ---

namespace {

constexpr auto zoneType = QD_ScenarioVariable::ValueTypes::CustomZone;

// Visits the global variables first, then those of each trigger. The map is const, but the
// variables are reached through pointers, so the visitor may take them as non-const and change
// them.
void forEachVariable(const QuarrydeepMap& map, const auto& visit) {
  const auto visitAll = [&](const QD_List<QD_ScenarioVariable>& variables) {
    for (const auto& variable : variables)
      if (variable) visit(*variable);
  };
  visitAll(map.scenarioData.variables);
  for (const auto& trigger : map.scenarioData.triggers)
    if (trigger) visitAll(trigger->localVariables);
}

}  // namespace

// The set is filled once, here. A variable that becomes a zone variable later is not recognised
// until a new ZoneUses is built. The two context ids are put in by hand, so they count even if no
// variable declares them.
ZoneUses::ZoneUses(const QuarrydeepMap& map, Visit visit)
    : visit_(std::move(visit)),
      zoneVariables_{QD_ScenarioEventContextVars::EnteredZoneId,
                     QD_ScenarioEventContextVars::SourceZoneId} {
  forEachVariable(map, [this](const QD_ScenarioVariable& variable) {
    if (variable.valueType == zoneType) zoneVariables_.insert(variable.id);
  });
}

// With a zone variable "target", the constant in target == "z1" is visited; the "5" in hp == "5"
// is not, unless hp is a zone variable too.
void ZoneUses::value(const std::string& variableId, std::string& constant) const {
  if (zoneVariables_.contains(variableId)) visit_(constant);
}

void ZoneUses::conditions(const QD_List<QD_ConditionData>& list) const {
  for (const auto& one : list) {
    if (!one) continue;
    // Passed on without a look at the condition's type or at whether the id is empty, so the
    // callback has to cope with both.
    visit_(one->creatureCountZoneId);
    value(one->variableId, one->compareValue);
  }
}

// Unlike Rename::action, this ignores the action's type and also visits zone ids that the current
// type may not use.
void ZoneUses::action(QD_ActionData& action) const {
  // The loop runs over pointers so that the callback changes the action's own fields and not
  // copies.
  for (std::string* id : {&action.spawnCustomZoneId, &action.spawnRotationLookAtCustomZoneId,
                          &action.editCreatureZoneId, &action.variableOpCreatureCountZoneId})
    visit_(*id);
  for (const auto& behaviour : action.spawnBehaviors)
    if (behaviour) visit_(behaviour->zoneId);
  value(action.variableId, action.value);
  for (const auto& button : action.showCustomButtonsEntries) {
    if (!button) continue;
    conditions(button->showConditions);
    conditions(button->enableConditions);
  }
}

// Does not visit the default values of the trigger's local variables; the overload for the whole
// map does.
void ZoneUses::visit(QD_TriggerData& trigger) const {
  if (trigger.eventData.type == QD_EventData::EventTypes::OnEnterZone)
    visit_(trigger.eventData.stringParam);
  conditions(trigger.conditions);
  // The kind of the node is not checked, so conditions left in an If node's loop fields are
  // visited as well.
  forEachFlowNode(trigger.actionFlowRoots, [this](QD_ActionNode& node) {
    if (node.leafAction) action(*node.leafAction);
    conditions(node.ifConditions);
    conditions(node.loopWhileConditions);
    for (const auto& one : node.switchCases)
      if (one) value(node.switchVariableId, one->matchConstant);
  });
}

void ZoneUses::visit(QuarrydeepMap& map) const {
  for (const auto& trigger : map.scenarioData.triggers)
    if (trigger) visit(*trigger);
  // A default value is judged by the variable's own type, so no lookup by id is needed.
  forEachVariable(map, [this](QD_ScenarioVariable& variable) {
    if (variable.valueType == zoneType) visit_(variable.defaultValue);
  });
  // MapSettings() repairs the settings before returning them, so this call may change the map even
  // if the callback changes nothing.
  visit_(map.scenarioData.MapSettings().rulesSettings.respawnCustomZoneId);
}

// Checks of actions. Spawns and menus have their own files.
#include <algorithm>

#include "game/maps/lists/dropdowns.h"
#include "game/maps/play.h"
#include "game/scenario/check/checks.h"
#include "game/scenario/model/parse.h"

using engine::enumName;
using Actions = QD_ActionData::ActionTypes;
using Operations = QD_VariableOperationTypes;
using Sources = QD_CompareValueSources;
using Types = QD_ScenarioVariable::ValueTypes;

namespace {

// --- Variables ---

void ValidateRandomRangeBound(const ScenarioFacts& facts, const IssuePlace& place, Sources source,
                              const std::string& constant, QD_VariableScopes scope,
                              const std::string& id) {
  if (!isMember(source)) return place.warning(" has unknown value source.");
  if (source == Sources::Constant) {
    if (!CanParseByType(constant, Types::Float) && !CanParseByType(constant, Types::Int))
      place.error(" has invalid constant '" + constant + "'.");
    return;
  }
  const auto* variable = facts.TryResolveVariable(scope, id);
  if (!variable)
    place.error(" references missing variable '" + id + "'.");
  else if (!isNumeric(variable->valueType))
    place.error(" variable must be Int or Float.");
}

void ValidateVariableOperationRandomRangeQuery(const ScenarioFacts& facts, const IssuePlace& place,
                                               const QD_ActionData& action) {
  ValidateRandomRangeBound(
      facts, place.within(" Random Range min"), action.variableOpRandomRangeMinSource,
      action.variableOpRandomRangeMinConstant, action.variableOpRandomRangeMinVariableScope,
      action.variableOpRandomRangeMinVariableId);
  ValidateRandomRangeBound(
      facts, place.within(" Random Range max"), action.variableOpRandomRangeMaxSource,
      action.variableOpRandomRangeMaxConstant, action.variableOpRandomRangeMaxVariableScope,
      action.variableOpRandomRangeMaxVariableId);
}

void ValidateVariableOperationCreatureCountQuery(const ScenarioFacts& facts, const IssuePlace& at,
                                                 const QD_ActionData& action) {
  const IssuePlace place = at.within(" VariableOperation Creature Count");
  validateCountEnums(place, action.variableOpCreatureCountScope,
                     action.variableOpCreatureCountFactionFilter);
  validateCountedPlace(facts, place, action.variableOpCreatureCountScope,
                       action.variableOpCreatureCountZoneId,
                       action.variableOpCreatureCountGroupKey);
}

void validateQuery(const ScenarioFacts& facts, const IssuePlace& place, const QD_ActionData& action,
                   Types targetType) {
  if (!isNumeric(targetType))
    place.warning(
        " VariableOperation Query requires Int/Float target variable (skipped at runtime).");
  if (!isMember(action.variableOperationQueryType))
    place.warning(" VariableOperation Query has unknown query type.");
  else if (action.variableOperationQueryType == QD_VariableOperationQueryType::RandomRange)
    ValidateVariableOperationRandomRangeQuery(facts, place, action);
  else
    ValidateVariableOperationCreatureCountQuery(facts, place, action);
}

void validateVariableOperation(const ScenarioFacts& facts, const IssuePlace& place,
                               const QD_ActionData& action) {
  using From = QD_VariableOperationValueSource;
  const auto* target = facts.TryResolveVariable(action.variableScope, action.variableId);
  if (!target) return place.error(" references missing variable '" + action.variableId + "'.");
  if (!isMember(action.valueSource))
    place.warning(" VariableOperation has unknown value source enum value.");
  const Types type = target->valueType;
  if (action.valueSource == From::Query) return validateQuery(facts, place, action, type);

  const Operations operation = action.variableOperation;
  const std::string name = "operation '" + enumName(operation) + "'";
  if (operation != Operations::Set && !isNumeric(type))
    return place.error(" " + name + " requires Int/Float target variable.");

  if (action.valueSource == From::Constant) {
    const bool divides = operation == Operations::Divide || operation == Operations::Modulo;
    if (!CanParseByType(action.value, type))
      place.error(" has invalid value '" + action.value + "' for " + enumName(type) + ".");
    else if (divides && isZero(action.value))
      place.error(" cannot use zero for " + name + ".");
  } else if (action.valueSource == From::Variable) {
    const auto* right = facts.TryResolveVariable(action.rightVariableScope, action.rightVariableId);
    if (!right)
      place.error(" references missing right variable '" + action.rightVariableId + "'.");
    else if (operation == Operations::Set && right->valueType != type)
      place.error(" Set operation uses incompatible types: " + enumName(type) + " and " +
                  enumName(right->valueType) + ".");
    else if (operation != Operations::Set && !isNumeric(right->valueType))
      place.error(" " + name + " requires numeric variables.");
  }
}

void ValidateAddPerkProgressAction(const ScenarioFacts& facts, const IssuePlace& at,
                                   const QD_ActionData& action) {
  if (action.addPerkProgressFullUpgrade) return;
  const IssuePlace place = at.within(" AddPerkProgress");
  if (action.addPerkProgressValueSource != Sources::Variable) {
    if (!CanParseByType(action.addPerkProgressValue, Types::Int))
      place.error(" constant value must be integer.");
    return;
  }
  const std::string& id = action.addPerkProgressVariableId;
  const auto* variable = facts.TryResolveVariable(action.addPerkProgressVariableScope, id);
  if (!variable)
    place.error(" references missing variable '" + id + "'.");
  else if (!isNumeric(variable->valueType))
    place.error(" variable must be Int/Float.");
}

// --- Texts ---

void forEachMissingToken(const std::string& text, auto isKnown, auto report) {
  QD_ScenarioMessageTokens::replaceAll(text, [&](std::string_view id) {
    if (!isKnown(id)) report("'{{" + std::string(id) + "}}'");
    return std::string();
  });
}

void ValidateShowMessageTokens(const ScenarioFacts& facts, const IssuePlace& place,
                               const std::string& text) {
  forEachMissingToken(
      text,
      [&](std::string_view id) {
        return facts.localVars.contains(id) || facts.globalVars.contains(id);
      },
      [&](const std::string& token) {
        place.lost(" ShowMessage references missing variable token " + token + ".");
      });
}

void ValidateScenarioObjectiveTextTokensGlobalsOnly(const ScenarioFacts& facts,
                                                    const IssuePlace& place,
                                                    const std::string& text) {
  forEachMissingToken(
      text, [&](std::string_view id) { return facts.globalVars.contains(id); },
      [&](const std::string& token) {
        place.lost(" Scenario objective text references missing global variable token " + token +
                   " (HUD v1 expands globals only).");
      });
}

void ValidateScenarioObjectiveAction(const ScenarioFacts& facts, const IssuePlace& place,
                                     const QD_ActionData& action) {
  using Objectives = QD_ScenarioObjectiveOperationType;
  const Objectives operation = action.scenarioObjectiveOperation;
  if (!isMember(operation))
    return place.warning(" ScenarioObjectiveOperation has unknown operation enum value.");
  if (!CustomMapManager::Current())
    place.warning(
        " ScenarioObjectiveOperation has effect only during an active custom map "
        "(CustomMapManager.Current).");
  if (operation == Objectives::ClearAllObjectives) return;
  const int slot = action.scenarioObjectiveSlot;
  if (slot < 0 || slot > 2)
    place.warning(" Scenario objective slot must be in range 0..2 (UI: Slot 1..3), got " +
                  std::to_string(slot) + ".");
  if (operation != Objectives::SetObjective) return;
  if (action.scenarioObjectiveText.empty()) place.warning(" SetObjective has empty text.");
  ValidateScenarioObjectiveTextTokensGlobalsOnly(facts, place, action.scenarioObjectiveText);
}

// --- Edits ---

void ValidateEditCreatureAction(const ScenarioFacts& facts, const IssuePlace& at,
                                const QD_ActionData& action) {
  using From = QD_CreatureSelectionSource;
  using Edits = QD_EditCreatureOperations;
  const IssuePlace place = at.within(" EditCreature");
  const bool fromVariable = action.editCreatureSource == From::Variable;
  const bool fromMap = action.editCreatureSource == From::MapCreature;
  if (fromVariable) {
    const std::string& id = action.editCreatureVariableId;
    const auto* creature = facts.TryResolveVariable(action.editCreatureVariableScope, id);
    if (id.empty()) return place.error(" has empty creature variable id.");
    if (!creature || creature->valueType != Types::Creature)
      return place.error(" requires a Creature variable, got '" + id + "'.");
  }
  if (fromMap && action.editCreatureMapCreatureId.empty())
    place.error(" MapCreature has empty creature id.");
  validateMapCreature(facts, place, action.editCreatureSource, action.editCreatureMapCreatureId);

  if (action.editCreatureOperation == Edits::TeleportToZone) {
    const std::string& zone = action.editCreatureZoneId;
    if (zone.empty())
      place.error(" TeleportToZone has empty zone id.");
    else if (!facts.spawnZoneIds.contains(zone))
      place.lost(" zone '" + zone + "' not found among map zones.");
  }
  if (action.editCreatureOperation == Edits::EditProperties) {
    if (!fromMap && !fromVariable)
      place.warning(" Edit Properties supports Map Creature or Variable source only.");
    else if (!action.editCreaturePropertiesSnapshot.HasAnyConfigured())
      place.warning(
          " Edit Properties has empty snapshot (configure via Open creature properties).");
  }
}

void validateSetActive(const ScenarioFacts& facts, const IssuePlace& place,
                       const QD_ActionData& action) {
  if (action.editObjectSetActiveMode != QD_EditObjectSetActiveMode::Variable) return;
  const std::string& id = action.editObjectBoolVariableId;
  const auto* flag = facts.TryResolveVariable(action.editObjectBoolVariableScope, id);
  if (id.empty())
    place.error(" SetActive Variable mode has empty bool variable id.");
  else if (!flag)
    place.error(" SetActive references missing variable '" + id + "'.");
  else if (flag->valueType != Types::Bool)
    place.error(" SetActive variable '" + id + "' must be Bool.");
}

// Commands are only known for objects in the loaded scene.
void validateObjectCommand(const IssuePlace& place, const QD_ActionData& action) {
  using Discovery = QD_ScenarioObjectCommandDiscovery;
  const std::string& id = action.editObjectCommandId;
  if (id.empty()) return place.lost(" RunObjectCommand has empty command id.");
  Discovery::Host host;
  if (action.editObjectSource == QD_ObjectSelectionSource::Variable ||
      !Discovery::TryFindHostByScenarioObjectId(action.editObjectUniqueId, host))
    return;
  const auto commands = Discovery::CollectCommands(host);
  if (!std::ranges::count(commands, id, &QD_ScenarioObjectCommandDescriptor::commandId))
    place.warning(" RunObjectCommand command id '" + id +
                  "' was not found among provider commands on the scene instance of object '" +
                  action.editObjectUniqueId + "'.");
}

void ValidateEditObjectAction(const ScenarioFacts& facts, const IssuePlace& at,
                              const QD_ActionData& action) {
  const IssuePlace place = at.within(" EditObject");
  if (!validateObjectSource(facts, place, action.editObjectSource, action.editObjectVariableScope,
                            action.editObjectVariableId, action.editObjectUniqueId))
    return;
  switch (action.editObjectOperation) {
    case QD_EditObjectOperation::SetActive:
      return validateSetActive(facts, place, action);
    case QD_EditObjectOperation::RunObjectCommand:
      return validateObjectCommand(place, action);
    case QD_EditObjectOperation::EditProperties:
      if (!isMember(action.editObjectSource))
        place.warning(" Edit Properties supports Map Object or Variable source only.");
      else if (!action.editObjectPropertiesSnapshot.HasAnyConfigured())
        place.warning(
            " Edit Properties has empty snapshot (configure via Open object properties).");
      return;
    default:
      return;
  }
}

}  // namespace

void ValidateSingleAction(const ScenarioFacts& facts, const std::string& actionSlotTag,
                          QD_ActionData& action, QD_ActionFlowAncestorContext ancestors) {
  const IssuePlace place = facts.atTag(actionSlotTag);
  switch (action.type) {
    case Actions::Wait:
      if (action.floatParam < 0) place.error(" Wait has negative duration.");
      return;
    case Actions::StartTimer:
      if (action.stringParam.empty()) place.error(" StartTimer has empty timer id.");
      if (action.floatParam <= 0 && action.intParam < 1)
        place.error(" StartTimer duration must be > 0.");
      return;
    case Actions::SpawnCreature:
      return validateSpawnCreatureAction(facts, place, action);
    case Actions::SpawnObject:
      return validateSpawnObjectAction(facts, place, action);
    case Actions::VariableOperation:
      return validateVariableOperation(facts, place, action);
    case Actions::ShowNotification:
      if (action.stringParam.empty()) place.warning(" ShowNotification has empty text.");
      return ValidateShowMessageTokens(facts, place, action.stringParam);
    case Actions::ShowMessage:
      return ValidateShowMessageTokens(facts, place, action.stringParam);
    case Actions::EditCreature:
      return ValidateEditCreatureAction(facts, place, action);
    case Actions::EditObject:
      return ValidateEditObjectAction(facts, place, action);
    case Actions::ScenarioObjectiveOperation:
      return ValidateScenarioObjectiveAction(facts, place, action);
    case Actions::AddPerkProgress:
      return ValidateAddPerkProgressAction(facts, place, action);
    case Actions::ShowCustomButtons:
      return ValidateShowCustomButtonsAction(facts, actionSlotTag, action);
    case Actions::Break:
      if (!ancestors.InsideCompositeBlock)
        place.error(
            " Break must be inside If, Switch, or Loop. Use Stop Execution to stop the whole "
            "trigger run.");
      return;
    case Actions::Continue:
      if (!ancestors.InsideLoop) place.error(" Continue must be inside a Loop.");
      return;
    case Actions::Victory:
    case Actions::Defeat:
    case Actions::EmitCustomEvent:
    case Actions::StopExecution:
      return;
  }
}

// What the validator's files share.
#pragma once

#include <functional>
#include <set>
#include <string>

#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/check/validator.h"
#include "game/scenario/model/texts.h"

// A spot in the scenario at which issues are reported.
class IssuePlace {
 public:
  using Report = QD_ScenarioValidator::ValidationReport;

  IssuePlace(Report& report, std::string before, std::string after = "")
      : report_(&report), before_(std::move(before)), after_(std::move(after)) {}
  IssuePlace within(const std::string& more) const { return {*report_, before_ + more, after_}; }

  void error(const std::string& text) const { report_->AddError(before_ + text + after_); }
  void warning(const std::string& text) const { report_->AddWarning(before_ + text + after_); }
  void lost(const std::string& text) const { report_->addLost(before_ + text + after_); }

 private:
  Report* report_;
  std::string before_, after_;
};

// What the scenario has, and the trigger that is being checked.
struct ScenarioFacts {
  using Ids = std::set<std::string>;
  using Variables = QD_ScenarioLogicFormatContext::Variables;

  QD_ScenarioData& scenario;
  QD_CustomMenuCostUse costUse;
  QD_ScenarioValidator::ValidationReport& report;
  Ids spawnZoneIds, mapObjectUniqueIds, mapCreatureIds, producerGroupKeys, allTriggerIds;
  Ids objectTemplates, startedTimers, emittedEvents;
  Variables globalVars;

  std::string triggerLabel;
  Variables localVars;

  const QD_ScenarioVariable* TryResolveVariable(QD_VariableScopes scope,
                                                const std::string& id) const;  // or none

  // "label: tag text", or "label | Место: location | text [ref: path]".
  IssuePlace atTag(const std::string& tag) const { return {report, triggerLabel + ": " + tag}; }
  IssuePlace atLocation(const std::string& location, std::string_view technicalPath) const;
};

template <class Enum>
bool isMember(Enum value) {
  return engine::enumTable<Enum>().name(int(value)) != nullptr;
}
bool CanParseByType(const std::string& value, QD_ScenarioVariable::ValueTypes type);
bool isNumeric(QD_ScenarioVariable::ValueTypes type);  // Int or Float
bool isZero(const std::string& constant);              // no number: false

// Around the name of what is gone.
struct LostText {
  const char *before, *after;
};
constexpr LostText objectLost{
    " object id '", "' was not found among map objects (savingObjects scenarioObjectId)."};
constexpr LostText groupLost{" Group key '",
                             "' is not produced by map-placed creatures or SpawnCreature actions."};

// A creature of the map, when it is named so.
void validateMapCreature(const ScenarioFacts& facts, const IssuePlace& place,
                         QD_CreatureSelectionSource source, const std::string& id);
// How creatures are counted. The place's text names who counts.
void validateCountEnums(const IssuePlace& place, QD_CreatureCountScopes scope,
                        QD_CreatureCountFactionFilters filter);
void validateCountedPlace(const ScenarioFacts& facts, const IssuePlace& place,
                          QD_CreatureCountScopes scope, const std::string& zoneId,
                          const std::string& groupKey);
// An object of the map, or a variable that holds one. False: neither is named, or no such variable.
bool validateMapObjectId(const ScenarioFacts& facts, const IssuePlace& place,
                         const std::string& id);
bool validateObjectSource(const ScenarioFacts& facts, const IssuePlace& place,
                          QD_ObjectSelectionSource source, QD_VariableScopes scope,
                          const std::string& variableId, const std::string& objectId);

// Conditions. Where the owner is known, a condition that waits for it is noticed.
void ValidateConditions(const ScenarioFacts& facts, const std::string& ownerTriggerId,
                        const QD_List<QD_ConditionData>& conditions,
                        const std::function<std::string(int index)>& describe);
// Those of an If or a While loop. Null and creature counts pass.
void validateFlowCondition(const ScenarioFacts& facts, const std::string& ownerTriggerId,
                           const QD_ConditionData& condition, const std::string& location,
                           const std::string& technicalPath);

// Flows and actions
void ValidateActionFlow(const ScenarioFacts& facts, const QD_TriggerData& trigger);
void ValidateSingleAction(const ScenarioFacts& facts, const std::string& actionSlotTag,
                          QD_ActionData& action, QD_ActionFlowAncestorContext ancestors);
void ValidateShowCustomButtonsAction(const ScenarioFacts& facts, const std::string& location,
                                     QD_ActionData& action);

// Spawns
void ValidateCreatureSpawnPools(const ScenarioFacts& facts);
void validateSpawnCreatureAction(const ScenarioFacts& facts, const IssuePlace& place,
                                 const QD_ActionData& action);
void validateSpawnObjectAction(const ScenarioFacts& facts, const IssuePlace& place,
                               const QD_ActionData& action);

// Shared by the files of the validator.
#pragma once

#include <functional>
#include <set>
#include <string>

#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/check/validator.h"
#include "game/scenario/model/texts.h"

// A place in the scenario for which issues are reported.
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

// Facts about the scenario, and the trigger that is being checked.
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
                                                const std::string& id) const;  // or null

  // Gives "label: tag text", or "label | Место: location | text [ref: path]".
  IssuePlace atTag(const std::string& tag) const { return {report, triggerLabel + ": " + tag}; }
  IssuePlace atLocation(const std::string& location, std::string_view technicalPath) const;
};

template <class Enum>
bool isMember(Enum value) {
  return engine::enumTable<Enum>().name(int(value)) != nullptr;
}
bool CanParseByType(const std::string& value, QD_ScenarioVariable::ValueTypes type);
bool isNumeric(QD_ScenarioVariable::ValueTypes type);  // Int or Float
bool isZero(const std::string& constant);              // false if it is not a number

// Texts around the name of a missing thing.
struct LostText {
  const char *before, *after;
};
constexpr LostText objectLost{
    " object id '", "' was not found among map objects (savingObjects scenarioObjectId)."};
constexpr LostText groupLost{" Group key '",
                             "' is not produced by map-placed creatures or SpawnCreature actions."};

// Checks the id of a map creature, if `source` says that there is one.
void validateMapCreature(const ScenarioFacts& facts, const IssuePlace& place,
                         QD_CreatureSelectionSource source, const std::string& id);
// Checks how creatures are counted. `place` says who counts them.
void validateCountEnums(const IssuePlace& place, QD_CreatureCountScopes scope,
                        QD_CreatureCountFactionFilters filter);
void validateCountedPlace(const ScenarioFacts& facts, const IssuePlace& place,
                          QD_CreatureCountScopes scope, const std::string& zoneId,
                          const std::string& groupKey);
// Checks an object of the map, or a variable that contains one. Returns false if neither is given
// or there is no such variable.
bool validateMapObjectId(const ScenarioFacts& facts, const IssuePlace& place,
                         const std::string& id);
bool validateObjectSource(const ScenarioFacts& facts, const IssuePlace& place,
                          QD_ObjectSelectionSource source, QD_VariableScopes scope,
                          const std::string& variableId, const std::string& objectId);

// Conditions. They get a warning if they wait for their own trigger.
void ValidateConditions(const ScenarioFacts& facts, const std::string& ownerTriggerId,
                        const QD_List<QD_ConditionData>& conditions,
                        const std::function<std::string(int index)>& describe);
// Checks a condition of an If or While, but not creature counts, which only ValidateConditions
// does.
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

/*
 * Declares the texts that describe a scenario's logic, and the context that they check variables
 * against. The caller builds a context from a map and a trigger, either of which may be missing,
 * and passes it by pointer to the static functions. These hand the colouring of variables over to
 * the context, or do it without a check if the pointer is null. The formatting struct has no state
 * of its own, so one context can serve many calls.
 */
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/scenario/model/records.h"

// A declaration is enough, because only pointers to the map are used here.
class QuarrydeepMap;

// The values are also the positions in the dropdown: the label at index 3 belongs to LoopWhile.
// Keep them consecutive from 0, and keep the table of labels in the same order.
ENUM(QD_ActionFlowAddNodeChoice, If = 0, Switch = 1, LoopCount = 2, LoopWhile = 3)

// Knows the existing variables, so that texts can show others in red. Valid until the map changes.
class QD_ScenarioLogicFormatContext {
 public:
  // If variables share an id, the first one counts.
  using Variables = std::map<std::string, std::shared_ptr<QD_ScenarioVariable>, std::less<>>;
  // Null entries and variables without an id are left out.
  static Variables variablesById(const QD_List<QD_ScenarioVariable>& list);

  // Takes the maps by value and moves them in, so a caller that no longer needs its maps can move
  // them too. The scenario is only pointed to.
  QD_ScenarioLogicFormatContext(Variables globalVars, Variables localVars,
                                const QD_ScenarioData* scenario);
  // Both may be null.
  static QD_ScenarioLogicFormatContext ForMapAndTrigger(const QuarrydeepMap* map,
                                                        const QD_TriggerData* trigger);

  const QD_ScenarioData* ScenarioData() const { return scenario_; }  // or null
  // An id must be looked up in its own scope. The same id may exist in both scopes and then means
  // two different variables.
  bool TryResolveVariable(QD_VariableScopes scope, std::string_view id) const;
  // Null if the scope has no such id. The variable belongs to the shared pointers in the maps, so
  // do not delete the result or keep it longer than the context.
  const QD_ScenarioVariable* TryGetVariable(QD_VariableScopes scope, std::string_view id) const;

  std::string FormatScopedVariable(QD_VariableScopes scope, const std::string& id) const;
  // An empty id gives an empty text here, while FormatScopedVariable shows a "?" for it.
  std::string HighlightVariableId(QD_VariableScopes scope, const std::string& id) const;
  std::string HighlightVariableTokens(const std::string& raw) const;
  // Red for an empty constant or one that does not fit the variable's type. If the variable is
  // missing, the constant stays uncoloured, as there is no type to compare it with.
  std::string FormatSwitchCaseMatchConstant(const std::string& matchConstant,
                                            QD_VariableScopes switchScope,
                                            const std::string& switchVariableId) const;
  // False for other kinds of nodes and for a Switch whose variable is not chosen yet.
  bool SwitchHasCaseValidationIssues(const QD_ActionNode& switchNode) const;

 private:
  // The pointers are shared, so a variable removed from the map stays alive here and would still
  // be shown as existing.
  Variables _globalVars, _localVars;
  // Not owned, unlike the variables: the scenario must live at least as long as the context is
  // asked for it.
  const QD_ScenarioData* scenario_;
};

// Describes a scenario's logic in single lines. Tags colour names and values yellow, and missing
// things red. These texts are not translated. Without a context, all variables count as existing.
struct QD_ScenarioLogicFormatting {
  using Context = QD_ScenarioLogicFormatContext;
  using Condition = std::shared_ptr<QD_ConditionData>;
  using Action = std::shared_ptr<QD_ActionData>;

  // Removes everything from a "<" to the next ">" on the same line. A "<" without a ">" on its
  // line stays in the text.
  static std::string withoutTags(std::string_view rich);  // also trims

  // Kinds
  static std::string EventTypeDisplayName(QD_EventData::EventTypes type);
  // These names depend on the order of the enum. A value without a name is shown as its number.
  static std::string ConditionTypeDisplayName(QD_ConditionData::ConditionTypes type);
  static std::string ActionTypeDisplayName(QD_ActionData::ActionTypes type);
  static std::string ActionFlowCompositeChoiceDisplayName(QD_ActionFlowAddNodeChoice choice);
  static std::vector<std::string> ActionFlowCompositeChoiceDropdownLabels();
  static std::string CompareTypeToSymbol(QD_CompareTypes compareType);
  static std::string FormatCreatureCountFactionSummaryLabel(QD_CreatureCountFactionFilters filter);

  // Events that have happened
  static std::string FormatEmittedEventSummary(QD_EventData::EventTypes eventType,
                                               const std::string& stringParam, int intParam,
                                               float floatParam);
  // Shows either the labelled text or the numbers, not both. The result is empty if there is
  // nothing to show.
  static std::string FormatEmittedEventParamSummary(QD_EventData::EventTypes eventType,
                                                    const std::string& stringParam, int intParam,
                                                    float floatParam);
  static std::string FormatEmittedEventNumericParams(int intParam, float floatParam);

  // Variables
  static std::string FormatScopedVariable(const Context* context, QD_VariableScopes scope,
                                          const std::string& id);
  // For an empty id the context returns an empty text. Without a context, the id is coloured
  // yellow as it is.
  static std::string HighlightVariableId(const Context* context, QD_VariableScopes scope,
                                         const std::string& id);
  static std::string HighlightVariableTokens(const std::string& raw, const Context* context);

  // Conditions
  static std::string ConditionSummary(const Condition& condition, const Context* context);
  // Marked as wrong if a variable is missing or the caller has found another mistake.
  static std::string ConditionSummaryRich(const Condition& condition, const Context* context,
                                          bool markValidationError = false);
  // Keeps the "[!]" of a missing variable but none of the colours. Mistakes known only to the
  // caller cannot be passed in here.
  static std::string ConditionSummaryPlain(const Condition& condition, const Context* context);
  // False without a context, since nothing can be looked up then. A variable that is not chosen
  // yet does not count as missing.
  static bool ConditionHasMissingVariableReferences(const Condition& condition,
                                                    const Context* context);

  // Actions
  static std::string ActionSummary(const Action& action, const Context* context);
  static std::string VariableOperationSummary(const QD_ActionData& action, const Context* context);
  static std::string FormatVariableOperationQueryRhs(const QD_ActionData& action,
                                                     const Context* context);
  static std::string FormatVariableOperationCreatureCountSummary(const QD_ActionData& action);
  static std::string FormatVariableOperationRandomRangeSummary(const QD_ActionData& action,
                                                               const Context* context);
  static std::string FormatRandomRangeBoundSummary(const Context* context,
                                                   QD_CompareValueSources source,
                                                   const std::string& constantValue,
                                                   QD_VariableScopes variableScope,
                                                   const std::string& variableId);
  static std::string FormatSpawnCreatureRotationSummary(const QD_ActionData& action,
                                                        const Context* context);
  static std::string EditCreatureSummary(const QD_ActionData& action, const Context* context);
  static std::string EditObjectSummary(const QD_ActionData& action, const Context* context);
  static std::string ScenarioObjectiveActionSummary(const QD_ActionData& action,
                                                    const Context* context);

  // Triggers
  static std::string TriggerTitleForDisplay(const QD_TriggerData* trigger,
                                            int triggerIndexOneBased);
  // Falls back to the id if the scenario is null or has no such trigger, and to "?" if the id is
  // empty.
  static std::string ResolveTriggerDisplayLabel(const QD_ScenarioData* scenario,
                                                const std::string& triggerId);
};

/*
 * Turns the conditions, emitted events, variables and trigger names of a scenario into single
 * lines of text, and tells whether the variables they use exist. A context holds the global and
 * local variables by id. Its lookups end in TryGetVariable, and the result decides between yellow
 * and red. The static functions take the context as a pointer and show ids in yellow, without a
 * check, if it is null. ConditionSummary builds the text, ConditionSummaryRich may put a mark
 * before it, and ConditionSummaryPlain removes the tags at the end. Nothing here changes the
 * scenario.
 */
#include "game/scenario/model/texts.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/text/rich_text.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/actions/action_catalog.h"
#include "game/scenario/model/marks.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/queries.h"
#include "game/scenario/model/switch_rules.h"

using Context = QD_ScenarioLogicFormatContext;
using Texts = QD_ScenarioLogicFormatting;
using Scopes = QD_VariableScopes;
using Sources = QD_CompareValueSources;
using Rules = QD_SwitchCaseFormValidation;
using engine::coloured;
using engine::enumName;
using engine::texts::trimmed;

namespace {

std::string red(const std::string& text) { return coloured("red", text); }

// Returns the number if the value is outside the enum.
template <class Enum>
std::string nameIn(std::span<const char* const> names, Enum value) {
  // A negative value becomes a huge index here, so the one comparison below catches values on both
  // sides of the table. With 4 names, 3 gives the last name, and 4 gives the text "4".
  const auto index = std::size_t(value);
  return index < names.size() ? names[index] : std::to_string(int(value));
}

// The position is the value of QD_ActionFlowAddNodeChoice: entry 2 is the text of LoopCount. The
// dropdown shows the same table, so a new choice needs its text at the matching place.
constexpr const char* nodeChoices[] = {"If — ветки Then / Else", "Switch — по значению переменной",
                                       "Loop — повторить N раз", "Loop While — пока условие"};

}  // namespace

// --- Context ---

Context::Variables Context::variablesById(const QD_List<QD_ScenarioVariable>& list) {
  Variables variables;
  // Entries that are null or have no id are left out, so the lookups can use what they find
  // without a null check. emplace keeps an entry that is already there, which is why the first of
  // two equal ids wins.
  for (const auto& variable : list)
    if (variable && !variable->id.empty()) variables.emplace(variable->id, variable);
  return variables;
}

Context::QD_ScenarioLogicFormatContext(Variables globalVars, Variables localVars,
                                       const QD_ScenarioData* scenario)
    : _globalVars(std::move(globalVars)), _localVars(std::move(localVars)), scenario_(scenario) {}

Context Context::ForMapAndTrigger(const QuarrydeepMap* map, const QD_TriggerData* trigger) {
  // The maps are built at this moment. A variable added to the map or the trigger later is unknown
  // to this context and would be shown in red, so make a new context after such a change.
  return {map ? variablesById(map->scenarioData.variables) : Variables(),
          trigger ? variablesById(trigger->localVariables) : Variables(),
          map ? &map->scenarioData : nullptr};
}

bool Context::TryResolveVariable(Scopes scope, std::string_view id) const {
  return TryGetVariable(scope, id) != nullptr;
}

const QD_ScenarioVariable* Context::TryGetVariable(Scopes scope, std::string_view id) const {
  // Any scope other than Global is looked up among the local variables. There is no fallback from
  // one scope to the other: a local id asked for as Global is missing.
  const Variables& variables = scope == Scopes::Global ? _globalVars : _localVars;
  // Variables uses std::less<>, so the string_view is compared directly and no temporary string is
  // needed.
  const auto found = variables.find(id);
  return found == variables.end() ? nullptr : found->second.get();
}

std::string Context::FormatScopedVariable(Scopes scope, const std::string& id) const {
  // Three results are possible after the scope: a red "?" if no variable is chosen, the id in red
  // if it is chosen but missing, and the id in yellow if it exists.
  return "[" + enumName(scope) + "] " + (id.empty() ? red("?") : HighlightVariableId(scope, id));
}

std::string Context::HighlightVariableId(Scopes scope, const std::string& id) const {
  if (id.empty()) return {};
  return TryResolveVariable(scope, id) ? yellow(id) : red(id);
}

std::string Context::HighlightVariableTokens(const std::string& raw) const {
  // A token names no scope, so an id that exists in either scope counts as found. The braces are
  // put back around the id, because the text should show the token as it was typed.
  return QD_ScenarioMessageTokens::replaceAll(raw, [&](std::string_view id) {
    const std::string token = "{{" + std::string(id) + "}}";
    const bool exists =
        TryResolveVariable(Scopes::Global, id) || TryResolveVariable(Scopes::Local, id);
    return exists ? yellow(token) : red(token);
  });
}

std::string Context::FormatSwitchCaseMatchConstant(const std::string& matchConstant,
                                                   Scopes switchScope,
                                                   const std::string& switchVariableId) const {
  // The brackets are written as entities, because a plain "<empty>" could be read as a tag and
  // disappear from the shown text.
  if (matchConstant.empty()) return red("&lt;empty&gt;");
  const QD_ScenarioVariable* variable = TryGetVariable(switchScope, switchVariableId);
  // Without the variable there is no type to check against, so the constant stays uncoloured. The
  // missing variable itself is reported by SwitchHasCaseValidationIssues.
  const bool fits =
      !variable || Rules::IsCaseCompatibleWithVariableType(matchConstant, variable->valueType);
  return fits ? matchConstant : red(matchConstant);
}

// A Switch with no variable chosen yet has no issues here, whatever its cases contain. If a
// variable is chosen but is missing or has an unsupported type, the answer is true even without
// any cases. Only after that are the cases checked one by one: one empty or unsuitable constant is
// enough, and null blocks are skipped.
bool Context::SwitchHasCaseValidationIssues(const QD_ActionNode& switchNode) const {
  if (switchNode.kind != QD_ActionNodeKind::Switch || switchNode.switchVariableId.empty())
    return false;
  const QD_ScenarioVariable* variable =
      TryGetVariable(switchNode.switchVariableScope, switchNode.switchVariableId);
  // This must come before the loop over the cases, which reads the variable's type through the
  // pointer.
  if (!variable || !Rules::IsSupportedSwitchVariableType(variable->valueType)) return true;
  return std::ranges::any_of(switchNode.switchCases, [&](const auto& block) {
    return block &&
           (block->matchConstant.empty() ||
            !Rules::IsCaseCompatibleWithVariableType(block->matchConstant, variable->valueType));
  });
}

// --- Kinds ---

std::string Texts::withoutTags(std::string_view rich) {
  // Each round copies the text before the next "<" and then drops the tag up to its ">". For "a
  // <b>x</b>" the rounds add "a ", "x" and nothing, so the result is "a x".
  std::string text;
  while (true) {
    // find returns npos if there is no "<". min turns that into the length, so the whole rest is
    // copied, the view becomes empty and the search below ends the loop.
    const std::size_t open = std::min(rich.find('<'), rich.size());
    text += rich.substr(0, open);
    rich.remove_prefix(open);
    // A tag must end on the same line. Otherwise, the "<" is part of the text.
    const std::size_t end = rich.find_first_of(">\n");
    if (end == rich.npos) break;
    // For "1 < 2" followed by a line break, the "<" has no ">" on its line, so the text up to and
    // including the break is kept, and the search goes on in the next line.
    if (rich[end] == '\n') text += rich.substr(0, end + 1);
    rich.remove_prefix(end + 1);
  }
  // If the loop ended at a "<" with neither ">" nor a line break after it, rich still holds that
  // rest, which is ordinary text and must be added.
  return std::string(trimmed(text.append(rich)));
}

std::string Texts::EventTypeDisplayName(QD_EventData::EventTypes type) {
  // Sorted by the value of the enum, as in the tables below. A name inserted at the wrong place
  // would shift all the names after it without any error.
  constexpr const char* names[] = {
      "On Map Start",          "On Timer Elapsed",          "On Unit Died",
      "On Object Destroyed",   "On Creature Group Cleared", "On Variable Changed",
      "On Enter Zone",         "On Custom Event",           "On Object Interacted",
      "On Custom Menu Choice", "On Player Respawned"};
  return nameIn(names, type);
}

std::string Texts::ConditionTypeDisplayName(QD_ConditionData::ConditionTypes type) {
  constexpr const char* names[] = {
      "Всегда истина",   "Сравнение переменной", "Параметры существа",  "Creature Count Compare",
      "Прошедшее время", "Триггер уже выполнен", "Object State Compare"};
  return nameIn(names, type);
}

std::string Texts::ActionTypeDisplayName(QD_ActionData::ActionTypes type) {
  return QD_ScenarioActionCatalog::GetDisplayName(type);
}

std::string Texts::ActionFlowCompositeChoiceDisplayName(QD_ActionFlowAddNodeChoice choice) {
  return nameIn(nodeChoices, choice);
}

std::vector<std::string> Texts::ActionFlowCompositeChoiceDropdownLabels() {
  return {std::begin(nodeChoices), std::end(nodeChoices)};
}

std::string Texts::CompareTypeToSymbol(QD_CompareTypes compareType) {
  return QD_ScenarioCompareUtility::CompareTypeToSymbol(compareType);
}

std::string Texts::FormatCreatureCountFactionSummaryLabel(QD_CreatureCountFactionFilters filter) {
  return filter == QD_CreatureCountFactionFilters::PlayerCharacter ? "Player" : enumName(filter);
}

// --- Events that have happened ---

std::string Texts::FormatEmittedEventSummary(QD_EventData::EventTypes eventType,
                                             const std::string& stringParam, int intParam,
                                             float floatParam) {
  const std::string params =
      FormatEmittedEventParamSummary(eventType, stringParam, intParam, floatParam);
  // The dash appears only if there is something after it. An event with an empty text and both
  // numbers zero is shown by its name alone.
  return EventTypeDisplayName(eventType) + (params.empty() ? "" : " — " + params);
}

std::string Texts::FormatEmittedEventParamSummary(QD_EventData::EventTypes eventType,
                                                  const std::string& stringParam, int intParam,
                                                  float floatParam) {
  // In the order of the enum. Events without a text have an empty label.
  constexpr const char* labels[] = {
      "",         "Timer ID", "Unit ID",         "Object ID", "Creature Group Key",
      "Variable", "Zone ID",  "Custom Event ID", "Object",    "Callback Event ID"};
  // Only group keys are trimmed. A key made of spaces thus counts as empty and leads to the
  // numbers, while spaces in other ids stay visible between the quotes.
  const bool isGroup = eventType == QD_EventData::EventTypes::OnCreatureGroupCleared;
  const std::string text(isGroup ? trimmed(stringParam) : stringParam);
  const auto index = std::size_t(eventType);
  // The range check must stand before the access to labels, since the enum has values beyond this
  // table: OnPlayerRespawned, for example, would need index 10, but the last label has index 9. If
  // a labelled text is shown, the numbers are left out.
  if (text.empty() || index >= std::size(labels) || !*labels[index])
    return FormatEmittedEventNumericParams(intParam, floatParam);
  return std::string(labels[index]) + ": '" + text + "'";
}

std::string Texts::FormatEmittedEventNumericParams(int intParam, float floatParam) {
  // Zero counts as not set and is omitted. The values 3 and 2 give "int=3, float=2", the values 0
  // and 2 give "float=2", and two zeros give an empty text, which FormatEmittedEventSummary relies
  // on.
  std::string text = intParam ? "int=" + std::to_string(intParam) : "";
  if (std::abs(floatParam) > 0.0001f)
    text += (text.empty() ? "float=" : ", float=") + engine::texts::number(floatParam, "0.###");
  return text;
}

// --- Variables ---

std::string Texts::FormatScopedVariable(const Context* context, Scopes scope,
                                        const std::string& id) {
  if (context) return context->FormatScopedVariable(scope, id);
  // Without a context an id cannot be called missing, so red is not used here, not even for the
  // "?".
  return "[" + enumName(scope) + "] " + (id.empty() ? "?" : yellow(id));
}

std::string Texts::HighlightVariableId(const Context* context, Scopes scope,
                                       const std::string& id) {
  return context ? context->HighlightVariableId(scope, id) : yellow(id);
}

std::string Texts::HighlightVariableTokens(const std::string& raw, const Context* context) {
  if (context) return context->HighlightVariableTokens(raw);
  std::string text;
  for (std::size_t i = 0; i < raw.size(); ++i) {
    // At the last character, substr returns a single character, which matches neither pair and is
    // copied as it is.
    const std::string_view pair = std::string_view(raw).substr(i, 2);
    if (pair == "{{")
      text += "<color=yellow>{{";
    else if (pair == "}}")
      text += "}}</color>";
    else
      text += raw[i];
    // A pair takes up two characters, so its second brace must be skipped or it would be copied
    // again. "hp {{x}}" becomes "hp <color=yellow>{{x}}</color>".
    if (pair == "{{" || pair == "}}") ++i;
  }
  return text;
}

// --- Conditions ---

namespace {

// Only the source decides whether the right side is a variable or the constant. The unused one may
// still be filled in and is ignored.
std::string comparedVariable(const QD_ConditionData& condition, const Context* context) {
  return "Если " +
         Texts::FormatScopedVariable(context, condition.variableScope, condition.variableId) + " " +
         enumName(condition.compareType) + " " +
         (condition.compareValueSource == Sources::Variable
              ? Texts::FormatScopedVariable(context, condition.rightVariableScope,
                                            condition.rightVariableId)
              : condition.compareValue);
}

std::string comparedCreature(const QD_ConditionData& condition, const Context* context) {
  using Params = QD_CreatureConditionParams;
  const std::string subject =
      condition.creatureSource == QD_CreatureSelectionSource::Variable
          ? Texts::FormatScopedVariable(context, condition.creatureVariableScope,
                                        condition.creatureVariableId)
          : enumName(condition.creatureSource);
  // Ends with a space, so the texts below add the compared value directly.
  const std::string compare = enumName(condition.compareType) + " ";
  switch (condition.creatureParam) {
    case Params::SpecialProperty:
      return subject + " property " + compare + enumName(condition.creatureSpecialProperty);
    case Params::Type:
      return subject + " type " + compare + enumName(condition.creatureKind);
    case Params::SameCreature:
      return subject + " " + compare +
             Texts::FormatScopedVariable(context, condition.creatureRightVariableScope,
                                         condition.creatureRightVariableId);
    // The other parameters are compared with the typed constant, so a new parameter that needs its
    // own field also needs its own case above.
    default:
      return subject + " " + enumName(condition.creatureParam) + " " + compare +
             condition.compareValue;
  }
}

std::string countedPlace(const QD_ConditionData& condition) {
  switch (condition.creatureCountScope) {
    case QD_CreatureCountScopes::WholeMap:
      return "on Whole Map";
    case QD_CreatureCountScopes::Zone:
      return "in Zone " + orEmpty(trimmed(condition.creatureCountZoneId));
    case QD_CreatureCountScopes::Group:
      return "in Group " + orEmpty(trimmed(condition.creatureCountGroupKey));
  }
  // Reached only if the stored number matches none of the scopes above.
  return "on Unknown Scope";
}

std::string comparedObject(const QD_ConditionData& condition, const Context* context) {
  const std::string object =
      condition.objectStateCompareSource == QD_ObjectSelectionSource::Variable
          ? Texts::FormatScopedVariable(context, condition.objectStateCompareVariableScope,
                                        condition.objectStateCompareVariableId)
          : QD_ScenarioMapObjectDropdown::FormatScenarioObjectIdForDisplay(
                condition.objectStateCompareObjectId);
  // For a variable, the text already has tags from FormatScopedVariable, so they are nested in the
  // yellow ones. withoutTags copes with this, as it removes each tag by itself.
  return "Object " + yellow(object) + " " + enumName(condition.objectStateCompareKind) + " is " +
         (condition.objectStateCompareExpectTrue ? "True" : "False");
}

}  // namespace

std::string Texts::ConditionSummary(const Condition& condition, const Context* context) {
  using Types = QD_ConditionData::ConditionTypes;
  if (!condition) return "Условие <null>";
  const std::string symbol = CompareTypeToSymbol(condition->compareType);
  // The effective type chooses the text, while the default case names the stored type.
  switch (condition->GetEffectiveConditionType()) {
    case Types::VariableCompare:
      return comparedVariable(*condition, context);
    case Types::CreaturePropertiesCompare:
      return comparedCreature(*condition, context);
    case Types::CreatureCountCompare:
      return "Creature Count: " + enumName(condition->creatureCountFactionFilter) + " " +
             countedPlace(*condition) + " " + symbol + " " + std::to_string(condition->intParam);
    case Types::ElapsedTimeCompare:
      return "Elapsed time " + symbol + " " +
             engine::texts::number(
                 QD_ScenarioElapsedTimeCompareUtility::ResolveTargetSeconds(*condition), "0.##") +
             "s since map start";
    case Types::TriggerCompleted:
      return "Trigger completed: " + yellow(orEmpty(condition->stringParam));
    case Types::ObjectStateCompare:
      return comparedObject(*condition, context);
    default:
      return ConditionTypeDisplayName(condition->type);
  }
}

std::string Texts::ConditionSummaryRich(const Condition& condition, const Context* context,
                                        bool markValidationError) {
  // A null condition or a null context gives no missing variables, so then only the caller's flag
  // can set the mark.
  const bool isMarked =
      markValidationError || ConditionHasMissingVariableReferences(condition, context);
  return (isMarked ? red("[!]") + " " : "") + ConditionSummary(condition, context);
}

std::string Texts::ConditionSummaryPlain(const Condition& condition, const Context* context) {
  // Only tags are removed, so the "[!]" for a missing variable remains in the plain text as well.
  return withoutTags(ConditionSummaryRich(condition, context));
}

bool Texts::ConditionHasMissingVariableReferences(const Condition& condition,
                                                  const Context* context) {
  using Types = QD_ConditionData::ConditionTypes;
  if (!condition || !context) return false;
  const auto isMissing = [&](Scopes scope, const std::string& id) {
    // An empty id means that nothing is chosen, which is not a missing reference. The summary
    // shows a red "?" for it, but this alone does not add the "[!]".
    return !id.empty() && !context->TryResolveVariable(scope, id);
  };
  const QD_ConditionData& c = *condition;
  const Types type = c.GetEffectiveConditionType();
  // The right variable counts only if it is really compared. An id left over from an earlier
  // choice must not mark a condition that now uses a constant.
  if (type == Types::VariableCompare)
    return isMissing(c.variableScope, c.variableId) ||
           (c.compareValueSource == Sources::Variable &&
            isMissing(c.rightVariableScope, c.rightVariableId));
  if (type != Types::CreaturePropertiesCompare) return false;
  return (c.creatureSource == QD_CreatureSelectionSource::Variable &&
          isMissing(c.creatureVariableScope, c.creatureVariableId)) ||
         (c.creatureParam == QD_CreatureConditionParams::SameCreature &&
          isMissing(c.creatureRightVariableScope, c.creatureRightVariableId));
}

// --- Triggers ---

std::string Texts::TriggerTitleForDisplay(const QD_TriggerData* trigger, int triggerIndexOneBased) {
  if (!trigger) return "?";
  if (!trigger->title.empty()) return trigger->title;
  // An index below 1 means that the position is unknown, so no number is added. Index 3 gives
  // "Событие 3".
  return triggerIndexOneBased < 1 ? "Событие" : "Событие " + std::to_string(triggerIndexOneBased);
}

std::string Texts::ResolveTriggerDisplayLabel(const QD_ScenarioData* scenario,
                                              const std::string& triggerId) {
  if (triggerId.empty()) return "?";
  // A null scenario ends the loop at once, and the id itself is returned. Null entries are skipped
  // but still take up a number, so an untitled trigger in the third place is "Событие 3" even if
  // the second entry is null.
  for (std::size_t i = 0; scenario && i < scenario->triggers.size(); ++i)
    if (const auto& trigger = scenario->triggers[i]; trigger && trigger->id == triggerId)
      return TriggerTitleForDisplay(trigger.get(), int(i) + 1);
  return triggerId;
}

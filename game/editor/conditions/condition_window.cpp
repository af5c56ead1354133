/*
 * Edits one scenario condition as a form whose rows depend on the condition's type. ShowEditor
 * takes the condition and the opener's callbacks, and RebuildForm creates the rows, which write
 * straight into the condition. Each edit ends in changed(), which rebuilds the form if other rows
 * depend on it and then tells the opener. During such a rebuild choosesFirst_ is set, and only
 * then do empty fields receive their first option, so merely opening a condition doesn't fill them
 * in. Variables are known only through the opener's lookups, any of which may be unset.
 */
#include "game/editor/conditions/condition_window.h"

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/rows/param_row.h"
#include "game/foundation/lists.h"
#include "game/foundation/players_language.h"
#include "game/scenario/model/context.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/texts.h"

COMPONENT(InEditor_UI_ScenarioConditionWindow, Btn_TryDeleteCondition)

using Window = InEditor_UI_ScenarioConditionWindow;
using Numbers = InEditor_DynamicFormNumberUtil;
using ValueTypes = QD_ScenarioVariable::ValueTypes;

void Window::ShowEditor(const Condition& data, const Opener& opener) {
  _data = data;
  // Must be set before RebuildForm, whose rows fetch their variables through it.
  opener_ = opener;
  RebuildForm();
  Show("Condition properties");
}

// Makes a ready comparison with the first global variable. If there is none, or a lookup is unset,
// the result is a plain VariableCompare without a chosen variable.
QD_ConditionData Window::firstComparison(const VariablesByScope& getVariables,
                                         const VariableByScopeAndId& getVariable) {
  QD_ConditionData condition;
  condition.type = Types::VariableCompare;
  constexpr auto scope = QD_VariableScopes::Global;
  const Texts ids = getVariables ? getVariables(scope) : Texts();
  const QD_ScenarioVariable* const first =
      ids.empty() || !getVariable ? nullptr : getVariable(scope, ids.front());
  if (!first) return condition;
  condition.variableId = first->id;
  // The constant has to suit the type. Numbers keep the value a new condition starts with, Bool
  // starts with "false", and the other types start empty.
  if (first->valueType == ValueTypes::Bool)
    condition.compareValue = "false";
  else if (first->valueType != ValueTypes::Int && first->valueType != ValueTypes::Float)
    condition.compareValue.clear();
  return condition;
}

void Window::RebuildForm() {
  if (!_data) return;
  // The type selects both the dropdown entry and the rows, so it is repaired before either is
  // read.
  _data->RepairAmbiguousAlwaysTrueConditionType();
  // Stays on for the whole build and is lifted at the end, so a new case in the switch must not
  // return early.
  SuppressFormCallbacks(true);
  ClearDynamicRows();
  Texts labels;
  // The labels follow the enum table, while the row treats a position as the type's value and
  // back. This only works as long as the values run from 0 in the table's order.
  for (const auto& type : engine::enumTable<Types>().members)
    labels.push_back(QD_ScenarioLogicFormatting::ConditionTypeDisplayName(Types(type.value)));
  AddDynamicComboboxRow("Condition type:", labels, int(_data->type),
                        [this](int index) { changeType(Types(index)); });
  switch (_data->type) {
    case Types::VariableCompare:
      BuildVariableCompareRows();
      break;
    case Types::CreaturePropertiesCompare:
      BuildCreatureRows();
      break;
    case Types::CreatureCountCompare:
      BuildCreatureCountRows();
      break;
    case Types::ElapsedTimeCompare:
      BuildElapsedTimeCompareRows();
      break;
    case Types::TriggerCompleted:
      BuildTriggerCompletedRows();
      break;
    case Types::ObjectStateCompare:
      BuildObjectStateCompareRows();
      break;
    default:
      AddDynamicPreviewRow("Info:", "Condition type is not configured yet.");
  }
  SuppressFormCallbacks(false);
}

void Window::changeType(Types type) {
  // Choosing the current type again must not overwrite its settings with the defaults below.
  if (type == _data->type) return;
  _data->type = type;
  switch (type) {
    // The types share fields such as compareType, so each one sets the fields that could carry
    // over something unsuitable from the type before.
    case Types::VariableCompare:
      _data->compareType = QD_CompareTypes::Equal;
      _data->compareValueSource = QD_CompareValueSources::Constant;
      break;
    case Types::CreaturePropertiesCompare: {
      const std::string preferred = opener_.getPreferredCreatureContextVariableId
                                        ? opener_.getPreferredCreatureContextVariableId()
                                        : std::string();
      // An empty id or an unknown variable resolves to null. The condition then starts with the
      // player character instead of pointing at a variable that isn't there.
      const bool isThere = ResolveVariable(QD_VariableScopes::Local, preferred);
      _data->creatureSource = isThere ? QD_CreatureSelectionSource::Variable
                                      : QD_CreatureSelectionSource::PlayerCharacter;
      _data->creatureVariableScope = QD_VariableScopes::Local;
      _data->creatureVariableId = isThere ? preferred : "";
      _data->compareType = QD_CompareTypes::Equal;
      _data->creatureParam = QD_CreatureConditionParams::Type;
      _data->creatureKind = QD_CreatureConditionKinds::Enemy;
      _data->RepairCreaturePropertiesCompareStaleCompareValue();
      break;
    }
    case Types::ElapsedTimeCompare:
      _data->compareType = QD_CompareTypes::GreaterOrEqual;
      // A time that is already stored is kept: an intParam of 7 remains the 7 seconds that the row
      // shows. Only if neither field holds one does it start at 5.
      if (_data->floatParam <= 0 && _data->intParam < 1) _data->floatParam = 5;
      break;
    case Types::TriggerCompleted:
      _data->stringParam.clear();
      break;
    case Types::ObjectStateCompare:
      _data->objectStateCompareObjectId.clear();
      _data->objectStateCompareKind = QD_ObjectStateCompareKind::Exists;
      _data->objectStateCompareExpectTrue = true;
      break;
    case Types::AlwaysTrue:
      _data->variableId.clear();  // otherwise, it would count as a VariableCompare
      break;
    default:
      break;
  }
  // The rebuild also fills the fields just cleared, such as the object id, with the first option.
  changed(Then::Rebuild);
}

void Window::changed(Then then) {
  if (then == Then::Rebuild) {
    // Set only around this rebuild, so that a later opening of the form leaves empty fields empty.
    choosesFirst_ = true;
    RebuildForm();
    choosesFirst_ = false;
  }
  // Comes after the rebuild, so the opener already sees the options it filled in.
  if (opener_.onChanged) opener_.onChanged();
}

void Window::Btn_TryDeleteCondition() {
  const auto host = InEditor_UI_ScenarioWindow::TryGetInstance();
  if (!host || !host->confirmPopup || !_data) return;
  // An opener with its own question takes over entirely, including the deletion and the closing.
  if (opener_.askToDelete) return opener_.askToDelete();
  using Summaries = QD_ScenarioLogicFormatting;
  // The summary goes into a sentence of the popup, so its tags are removed.
  const std::string name =
      Summaries::withoutTags(inPlayersLanguage(Summaries::ConditionSummary(_data, nullptr)));
  host->confirmPopup->Show(
      "Удалить Условие «" + name + "»?", "Удалить", "Отмена",
      [this] {
        // The window closes even if the opener has no onDelete.
        if (opener_.onDelete) opener_.onDelete();
        Btn_Close();
      },
      {}, InEditor_ConfirmPopupStyle::DestructiveConfirm);
}

// --- Rows ---

void Window::addChoiceRow(const std::string& label, Texts options, TextField field,
                          const std::string& placeholder, Then then, const Action& alsoDo) {
  // A trimmed copy for comparing. The condition's own text is not touched unless an option is
  // chosen.
  std::string stored(engine::texts::trimmed(_data.get()->*field));
  // Written without calling changed(), because this happens inside the rebuild of changed(), which
  // notifies the opener afterwards.
  if (stored.empty() && !options.empty() && choosesFirst_)
    _data.get()->*field = stored = options.front();
  // The list must contain what is stored, or the row would show something else. With the options
  // "a" and "b", a stored "x" gives "x", "a", "b", and an empty value that may not be filled in
  // gives an empty first entry. Only if there is nothing at all does the placeholder stand alone.
  if (stored.empty() && options.empty())
    options = {placeholder};
  else if (!contains(options, stored))
    options.insert(options.begin(), stored);
  // An empty value is not found beside the lone placeholder, and the search would then give 1,
  // past the end of the list. Position 0 is right for both empty cases.
  const int selected =
      stored.empty() ? 0 : int(std::ranges::find(options, stored) - options.begin());
  const bool areMembers = field == &QD_ConditionData::compareValue;  // members of an enum
  const auto shown =
      areMembers ? InEditor_Choices(options) : InEditor_Choices::names(options, placeholder);
  AddDynamicComboboxRow(label, shown, selected, [=, this, data = _data](int index) {
    const std::string& chosen = options[std::size_t(index)];
    // The placeholder is not a value and must never be stored. Choosing the same value again has
    // no effect.
    if (chosen == placeholder || std::exchange(data.get()->*field, chosen) == chosen) return;
    // Runs after the new value is stored and before changed(), so that it sees the choice and the
    // rebuild sees its result.
    if (alsoDo) alsoDo();
    // Comes last, because a rebuild clears the rows, including this one.
    changed(then);
  });
}

// Like addChoiceRow, but the ids stored differ from the lines shown. The two lists run in
// parallel, and an index into one must always fit the other.
void Window::addMapChoiceRow(const std::string& label, QD_ScenarioMapChoices choices,
                             const std::string& placeholder, TextField field, const Action& pick,
                             const Action& ping) {
  // A reference, so the first choice below goes directly into the condition.
  std::string& stored = _data.get()->*field;
  // The placeholder stands for an empty id, so the lists are never empty and front() is valid.
  // Choosing it just stores the empty id.
  if (choices.ids.empty()) choices = {{""}, {placeholder}};
  if (stored.empty() && choosesFirst_) stored = choices.ids.front();
  if (!contains(choices.ids, stored)) {
    // Both lists grow at the same place, or every later line would belong to the wrong id. A
    // vanished object has no line of its own, so its id is shown.
    choices.ids.insert(choices.ids.begin(), stored);
    choices.displayLines.insert(choices.displayLines.begin(), stored);
  }
  const int selected = int(std::ranges::find(choices.ids, stored) - choices.ids.begin());
  AddDynamicComboboxRow(
      label, InEditor_Choices::names(choices.displayLines, placeholder), selected,
      [=, this, data = _data](int index) {
        data.get()->*field = choices.ids[std::size_t(index)];
        changed();
      },
      bool(pick), bool(ping), pick, ping);
}

void Window::addTextRow(const std::string& label, const std::function<std::string()>& shown,
                        const std::string& placeholder, const TextAction& store) {
  // The callback needs the row that is only returned by the call it is passed to. The shared
  // holder is captured empty and filled afterwards.
  const auto row = std::make_shared<Made<InEditor_UI_ScenarioActionParamRow>>();
  *row = AddDynamicInputRow(label, shown(), placeholder, [=, this](const std::string& typed) {
    store(typed);
    // Reads the value again, because store may have adapted it, and sets it silently so that it
    // doesn't trigger another edit.
    if (*row && (*row)->Input()) (*row)->Input()->setSilent(shown());
    changed();
  });
}

// --- Variables ---

Window::Texts Window::variablesOf(QD_VariableScopes scope) const {
  return opener_.getVariablesByScope ? opener_.getVariablesByScope(scope) : Texts();
}

Window::Texts Window::variablesOf(QD_VariableScopes scope, ValueTypes type) const {
  Texts ids = variablesOf(scope);
  // Also drops ids that can't be resolved, since their type is unknown.
  std::erase_if(ids, [&](const std::string& id) {
    const QD_ScenarioVariable* const variable = ResolveVariable(scope, id);
    return !variable || variable->valueType != type;
  });
  return ids;
}

// Null means that there is no lookup, no id or no such variable, so callers must test the result.
// An empty id never reaches the opener.
const QD_ScenarioVariable* Window::ResolveVariable(QD_VariableScopes scope,
                                                   const std::string& id) const {
  return opener_.getVariableByScopeAndId && !id.empty() ? opener_.getVariableByScopeAndId(scope, id)
                                                        : nullptr;
}

// Fills the gaps of a comparison from left to right, because the left variable decides which
// constant and which right variables fit.
void Window::TrySyncVariableCompareSelection() {
  if (_data->GetEffectiveConditionType() != Types::VariableCompare) return;
  const auto choose = [](Texts ids, std::string& id) {
    std::erase(ids, "");
    // Only an empty id is filled; a stored one stays even if it is not in the list.
    if (id.empty() && !ids.empty()) id = ids.front();
  };
  choose(variablesOf(_data->variableScope), _data->variableId);
  EnsureVariableCompareConstantByType();
  if (_data->compareValueSource != QD_CompareValueSources::Variable) return;
  const auto* left = ResolveVariable(_data->variableScope, _data->variableId);
  const auto* right = ResolveVariable(_data->rightVariableScope, _data->rightVariableId);
  // Cleared so that the last step can choose a variable of the right type. If either side doesn't
  // resolve, the types can't be compared and the id stays.
  if (left && right && left->valueType != right->valueType) _data->rightVariableId.clear();
  // Prefers another variable, because the left one always equals itself.
  Texts others = comparableVariables();
  // With "hp" on the left and "hp" and "mana" on offer, the right one becomes "mana". If "hp" is
  // the only one, it is used on both sides.
  if (_data->variableScope == _data->rightVariableScope && others.size() > 1)
    std::erase(others, _data->variableId);
  choose(others, _data->rightVariableId);
}

// The types must be equal, so an Int on the left doesn't offer a Float. While the left variable is
// unknown, the whole scope is offered.
Window::Texts Window::comparableVariables() const {
  const auto* left = ResolveVariable(_data->variableScope, _data->variableId);
  return left ? variablesOf(_data->rightVariableScope, left->valueType)
              : variablesOf(_data->rightVariableScope);
}

// Brings the constant into the form that the variable's type expects. It is called after each
// change of variable, source or text, and leaves the other condition types and sources alone.
void Window::EnsureVariableCompareConstantByType() {
  if (_data->GetEffectiveConditionType() != Types::VariableCompare ||
      _data->compareValueSource != QD_CompareValueSources::Constant)
    return;
  std::string& text = _data->compareValue;
  const QD_ScenarioVariable* const variable =
      ResolveVariable(_data->variableScope, _data->variableId);
  if (!variable) {
    // Without a variable there is no type to convert to, so only an empty text is replaced and any
    // other is kept for later.
    if (text.empty()) text = "0";
    return;
  }
  double number = 0;  // stays 0 if the text is invalid
  bool isTrue = false;
  switch (variable->valueType) {
    case ValueTypes::Int:
      Numbers::TryParse(text, true, number);
      text = std::to_string(int(number));
      break;
    case ValueTypes::Float:
      Numbers::TryParse(text, false, number);
      text = engine::texts::plainNumber(number, "0.###");
      break;
    case ValueTypes::Bool:
      // Everything that doesn't parse as true ends as "false", unreadable text included.
      text = QD_ScenarioNumberParse::tryParseBool(text, isTrue) && isTrue ? "true" : "false";
      break;
    // Other types are compared as text or ids, so what was typed stays as it is.
    default:
      break;
  }
}

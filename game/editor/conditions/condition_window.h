#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/editor/forms/form_window.h"
#include "game/maps/lists/dropdowns.h"
#include "game/scenario/model/condition_data.h"
#include "game/scenario/model/zone_variables.h"

// The window for editing one condition of a trigger, an If, a While loop or a menu's button. It
// changes the condition immediately; the code that opened it is responsible for undo.
class InEditor_UI_ScenarioConditionWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  using Condition = std::shared_ptr<QD_ConditionData>;
  using VariablesByScope = QD_ScenarioCustomZoneVariableUtility::VariablesByScope;
  using VariableByScopeAndId = QD_ScenarioCustomZoneVariableUtility::VariableByScopeAndId;

  // Supplied by the code that opens the window. All members may be empty.
  struct Opener {
    VariablesByScope getVariablesByScope;
    VariableByScopeAndId getVariableByScopeAndId;
    Action onChanged;  // after every change
    Action onDelete;   // after the author has confirmed it
    // The creature provided by the trigger's event
    std::function<std::string()> getPreferredCreatureContextVariableId;
    Action askToDelete;  // replaces the usual question, if more than the condition would be deleted
  };
  void ShowEditor(const Condition& data, const Opener& opener);
  // Returns a new condition that compares the map's first variable, if any, with a suitable value.
  static QD_ConditionData firstComparison(const VariablesByScope& getVariables,
                                          const VariableByScopeAndId& getVariable);
  void RebuildForm();
  void Btn_TryDeleteCondition();
  const Condition& shown() const { return _data; }  // may be null

 private:
  using Types = QD_ConditionData::ConditionTypes;
  using TextField = std::string QD_ConditionData::*;
  enum class Then { Stay, Rebuild };

  void changeType(Types type);
  void changed(Then then = Then::Stay);

  // Rows by type (condition_rows.cpp, creature_condition_rows.cpp)
  void BuildVariableCompareRows();
  void BuildCreatureRows();
  void BuildCreatureValueRow();
  void BuildCreatureCountRows();
  void BuildElapsedTimeCompareRows();
  void BuildTriggerCompletedRows();
  void BuildObjectStateCompareRows();
  void BuildMapObjectRow();

  // Rows change the condition for which they were created.
  template <class Enum>
  void addEnumRow(const std::string& label, Enum QD_ConditionData::*field, Then then = Then::Stay,
                  const Action& alsoDo = {}) {
    const Texts names = GetEnumNames<Enum>();
    const int last = int(names.size()) - 1;
    AddDynamicComboboxRow(label, names, std::clamp(int(_data.get()->*field), 0, last),
                          [=, this, data = _data](int index) {
                            if (std::exchange(data.get()->*field, Enum(index)) == Enum(index))
                              return;
                            if (alsoDo) alsoDo();
                            changed(then);
                          });
  }
  template <class Enum>
  void AddStringEnumValueCombobox(const std::string& label) {
    addChoiceRow(label, GetEnumNames<Enum>(), &QD_ConditionData::compareValue, "<none>");
  }
  // Adds the stored value to the options, even if it is empty or no longer on the map. An empty
  // list shows the placeholder, which cannot be chosen.
  void addChoiceRow(const std::string& label, Texts options, TextField field,
                    const std::string& placeholder, Then then = Then::Stay,
                    const Action& alsoDo = {});
  // For something on the map. If both actions are given, it can also be picked and shown there.
  void addMapChoiceRow(const std::string& label, QD_ScenarioMapChoices choices,
                       const std::string& placeholder, TextField field, const Action& pick = {},
                       const Action& ping = {});
  // After `store`, the field shows the stored value.
  void addTextRow(const std::string& label, const std::function<std::string()>& shown,
                  const std::string& placeholder, const TextAction& store);

  // Variables
  void TrySyncVariableCompareSelection();
  void TrySyncCreatureVariableSelection();
  void EnsureVariableCompareConstantByType();
  Texts variablesOf(QD_VariableScopes scope) const;
  Texts variablesOf(QD_VariableScopes scope, QD_ScenarioVariable::ValueTypes type) const;
  Texts comparableVariables() const;  // in rightVariableScope, with the left variable's type
  const QD_ScenarioVariable* ResolveVariable(QD_VariableScopes scope, const std::string& id) const;

  Condition _data;
  Opener opener_;
  bool choosesFirst_ = false;  // only after a change, not when the window opens
};

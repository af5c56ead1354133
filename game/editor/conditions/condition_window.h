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

// The window in which an author sets up one condition: of a trigger, of an If or a While loop, or
// of a menu's button. It writes into the condition at once; undoing is the opener's business.
class InEditor_UI_ScenarioConditionWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  using Condition = std::shared_ptr<QD_ConditionData>;
  using VariablesByScope = QD_ScenarioCustomZoneVariableUtility::VariablesByScope;
  using VariableByScopeAndId = QD_ScenarioCustomZoneVariableUtility::VariableByScopeAndId;

  // What whoever opens the window knows, and wants to hear. Any may be none.
  struct Opener {
    VariablesByScope getVariablesByScope;
    VariableByScopeAndId getVariableByScopeAndId;
    Action onChanged;  // after every change
    Action onDelete;   // the author has confirmed that the condition shall go
    // The creature that the trigger's event provides
    std::function<std::string()> getPreferredCreatureContextVariableId;
    Action askToDelete;  // in place of the question about the condition: more than that would go
  };
  void ShowEditor(const Condition& data, const Opener& opener);
  // A new one: compares the first variable of the map, if any, with a value that fits it.
  static QD_ConditionData firstComparison(const VariablesByScope& getVariables,
                                          const VariableByScopeAndId& getVariable);
  void RebuildForm();
  void Btn_TryDeleteCondition();
  const Condition& shown() const { return _data; }  // or none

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

  // A row writes into the condition for which it was made.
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
  // What is stored stays on offer, also when the map has lost it or nothing was chosen. An empty
  // list shows the placeholder, which cannot be chosen.
  void addChoiceRow(const std::string& label, Texts options, TextField field,
                    const std::string& placeholder, Then then = Then::Stay,
                    const Action& alsoDo = {});
  // Something that stands on the map. With both actions it can also be picked and shown there.
  void addMapChoiceRow(const std::string& label, QD_ScenarioMapChoices choices,
                       const std::string& placeholder, TextField field, const Action& pick = {},
                       const Action& ping = {});
  // The field then shows what was stored.
  void addTextRow(const std::string& label, const std::function<std::string()>& shown,
                  const std::string& placeholder, const TextAction& store);

  // Variables
  void TrySyncVariableCompareSelection();
  void TrySyncCreatureVariableSelection();
  void EnsureVariableCompareConstantByType();
  Texts variablesOf(QD_VariableScopes scope) const;
  Texts variablesOf(QD_VariableScopes scope, QD_ScenarioVariable::ValueTypes type) const;
  Texts comparableVariables() const;  // with the left one, in the right scope
  const QD_ScenarioVariable* ResolveVariable(QD_VariableScopes scope, const std::string& id) const;

  Condition _data;
  Opener opener_;
  bool choosesFirst_ = false;  // after a change, which can ask for more; not when one only looks
};

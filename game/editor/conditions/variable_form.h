#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/editor/forms/form_window.h"
#include "game/scenario/model/records.h"

// The form for a variable. It changes the variable immediately, except the id of an existing one.
struct QD_ScenarioVariableFormUi {
  using Window = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
  using Variable = std::shared_ptr<QD_ScenarioVariable>;
  using Action = std::function<void()>;

  // Supplied by the code that opens the form. All callbacks may be empty.
  struct Options {
    bool isNewVariable = false;                // not in the scenario yet
    std::function<bool()> tryFinishCreateNew;  // adds it to the scenario
    Action onDataMutated;                      // called after a change of type or default value
    Action onDeleteExisting;
    std::function<bool(const std::string& newId)> tryRenameExistingId;  // false: not renamed (yet)
    std::string windowTitle;
    bool lockVariableIdAndTypeForEventContext = false;
    InEditor_EditableTextFieldIcons editableIdIcons;
    InEditor_DynamicFormSpecialButtonIcons specialButtonIcons;
    Action onIdCopied;
    std::function<std::vector<std::string>()> getSpawnZoneIds;
  };
  static void ShowEditor(const Window& form, const Variable& data, const Options& options);

  // Rows for the default value, depending on the variable's type.
  static void AddDefaultValueEditorRow(InEditor_UI_DynamicEditorFormWindow& form,
                                       const Variable& data, const Options& options);
  static void AddCustomZoneDefaultValueRow(InEditor_UI_DynamicEditorFormWindow& form,
                                           const Variable& data, const Options& options);
  // Adjusts the default value to a new type.
  static void CoerceDefaultValueForType(QD_ScenarioVariable& data);
};

// Descriptions of variables for lists and rows.
struct VariableScenarioUiLabels {
  using ValueTypes = QD_ScenarioVariable::ValueTypes;

  static std::string GetValueTypeShortName(ValueTypes type);
  static std::vector<std::string> GetValueTypeDropdownLabels();
  static std::string GetDefaultPlaceholder(ValueTypes type);
  static std::string BuildVariableListSummary(const QD_ScenarioVariable* variable);
};

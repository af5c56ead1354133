#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/editor/forms/form_window.h"
#include "game/scenario/model/records.h"

// The form of one variable. It writes into the variable at once, but for the id of one that the
// scenario already has.
struct QD_ScenarioVariableFormUi {
  using Window = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
  using Variable = std::shared_ptr<QD_ScenarioVariable>;
  using Action = std::function<void()>;

  // What the opener does; each may be none.
  struct Options {
    bool isNewVariable = false;                // the scenario does not have it yet
    std::function<bool()> tryFinishCreateNew;  // adds it there
    Action onDataMutated;                      // type or default value
    Action onDeleteExisting;
    std::function<bool(const std::string& newId)> tryRenameExistingId;  // false: not (yet)
    std::string windowTitle;
    bool lockVariableIdAndTypeForEventContext = false;
    InEditor_EditableTextFieldIcons editableIdIcons;
    InEditor_DynamicFormSpecialButtonIcons specialButtonIcons;
    Action onIdCopied;
    std::function<std::vector<std::string>()> getSpawnZoneIds;
  };
  static void ShowEditor(const Window& form, const Variable& data, const Options& options);

  // The rows of the default value, each for the variable's type.
  static void AddDefaultValueEditorRow(InEditor_UI_DynamicEditorFormWindow& form,
                                       const Variable& data, const Options& options);
  static void AddCustomZoneDefaultValueRow(InEditor_UI_DynamicEditorFormWindow& form,
                                           const Variable& data, const Options& options);
  // Fits the default value to a newly chosen type.
  static void CoerceDefaultValueForType(QD_ScenarioVariable& data);
};

// Of variables in lists and rows.
struct VariableScenarioUiLabels {
  using ValueTypes = QD_ScenarioVariable::ValueTypes;

  static std::string GetValueTypeShortName(ValueTypes type);
  static std::vector<std::string> GetValueTypeDropdownLabels();
  static std::string GetDefaultPlaceholder(ValueTypes type);
  static std::string BuildVariableListSummary(const QD_ScenarioVariable* variable);
};

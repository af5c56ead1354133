#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/editor/forms/form_window.h"
#include "game/scenario/model/forward.h"

class InEditor_UI_ConfirmPopup;
class InEditor_UI_ScenarioVariablesPanel;
class InEditor_UI_ScenarioWindow;
class QuarrydeepMap;
struct QD_ScenarioVariable;
struct QD_TriggerData;

// Shows the global variables of a map, or the local ones of the selected event. Variables are
// edited in a form; only one can be open at a time.
class InEditor_UI_ScenarioVariablesWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  NESTED_ENUM(VariableScopes, Global = 0, LocalForSelectedEvent = 1)
  using Host = engine::Ref<InEditor_UI_ScenarioWindow>;
  using Variable = std::shared_ptr<QD_ScenarioVariable>;

  // Authored
  engine::Ref<InEditor_UI_ScenarioVariablesPanel> _scenarioVariablesPanel;
  engine::Ref<engine::Label> txt_variableScopeInfo;
  engine::Ref<engine::Image> img_variableScopeAccent;
  engine::Colour scopeGlobalColor{0.35f, 0.75f, 1, 0.9f}, scopeLocalColor{1, 0.75f, 0.35f, 0.9f};
  engine::Ref<engine::Label> txt_status;  // same text as the scenario window, which may be hidden
  Made<InEditor_UI_DynamicEditorFormWindow> _scenarioVariableFormPrefab;
  Root _scenarioVariableFormParent;  // empty: this window
  InEditor_EditableTextFieldIcons _variableIdRowIcons;
  InEditor_DynamicFormSpecialButtonIcons _specialButtonIcons;

  void ShowForScenario(const Host& host);
  // Called by the host's RefreshScenarioVariableDependentUi while the window is open.
  void RefreshBrowserUi();
  VariableScopes GetCurrentScope() const { return _variableUiScope; }
  bool askAboutNewVariable() {
    return !tryCloseNewVariable();
  }                        // true: the author must answer first
  void keepNewVariable();  // adds it without asking

  // Buttons
  void Btn_SelectGlobalVariablesScope();
  void Btn_SelectLocalVariablesScope();
  void Btn_AddScenarioVariableClicked();

 private:
  // The owner of variables. A form keeps the owner with which it was opened, even if the window now
  // shows another one.
  struct Owner {
    std::shared_ptr<QuarrydeepMap> map;
    VariableScopes scope = VariableScopes::Global;
    std::shared_ptr<QD_TriggerData> event;  // for local variables; null if no event is selected

    bool isMissing() const { return scope != VariableScopes::Global && !event; }
    bool isOpen(const Host& host) const;  // false if the map was closed or the event deleted
    QD_List<QD_ScenarioVariable>& variables() const;
    const char* GetCurrentScopeLabel() const;
    bool isTaken(const std::string& id, const Variable& except = {}) const;
    bool isContextLocked(const Variable& variable) const;
  };
  Owner shownOwner() const;

  void UpdateVariableScopeInfo(const Owner& owner);
  void showRows(const Owner& owner);
  void selectScope(VariableScopes scope);
  void setStatus(const std::string& text);
  void refreshAll();
  void notifyEditors();  // so that open editors offer the changed variables

  // Form
  Made<InEditor_UI_DynamicEditorFormWindow> EnsureScenarioVariableFormWindow();
  bool isFormOpen() const;
  bool tryCloseNewVariable();
  void closeOrphanedForm();
  void OpenScenarioVariableEditor(const Owner& owner, const Variable& variable);
  void ShowScenarioVariableEditorForm(const Owner& owner, const Variable& variable, bool isNew);

  // Creating, deleting and renaming variables
  static std::string SuggestNewScenarioVariableId(const Owner& owner);
  bool TryCommitNewScenarioVariable(const Owner& owner, const Variable& draft);
  bool TryConfirmCloseNewVariableForm(const Owner& owner, const Variable& draft);
  void ConfirmDeleteScenarioVariable(const Owner& owner, const Variable& variable);
  void RemoveScenarioVariableAndRefresh(const Owner& owner, const Variable& variable);
  bool TryRenameScenarioVariableId(const Owner& owner, const Variable& variable,
                                   const std::string& requestedId);
  bool TryValidateRenameScenarioVariableId(const Owner& owner, const Variable& variable,
                                           const std::string& newId);
  void ApplyRenameScenarioVariableId(const Owner& owner, const Variable& variable,
                                     const std::string& newId);
  engine::Ref<InEditor_UI_ConfirmPopup> ResolveConfirmPopup() const;

  Host _host;
  VariableScopes _variableUiScope = VariableScopes::Global;
  Made<InEditor_UI_DynamicEditorFormWindow> _scenarioVariableFormInstance;
  Variable _scenarioVariableFormTarget;
  Owner formOwner_;
  bool formIsNew_ = false;
};

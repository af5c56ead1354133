#include "game/editor/conditions/variables_window.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/editor/actions/shown_rows.h"
#include "game/editor/conditions/variable_form.h"
#include "game/editor/conditions/variables_panel.h"
#include "game/editor/events/list_rows.h"
#include "game/editor/events/scenario_window.h"
#include "game/foundation/lists.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/context.h"

RECORD(InEditor_EditableTextFieldIcons, edit, copy, accept, cancel)
RECORD(InEditor_DynamicFormSpecialButtonIcons, delete_)
COMPONENT(InEditor_UI_ScenarioVariablesWindow, _scenarioVariablesPanel, txt_variableScopeInfo,
          img_variableScopeAccent, scopeGlobalColor, scopeLocalColor, txt_status,
          _scenarioVariableFormPrefab, _scenarioVariableFormParent, _variableIdRowIcons,
          _specialButtonIcons, Btn_SelectGlobalVariablesScope, Btn_SelectLocalVariablesScope,
          Btn_AddScenarioVariableClicked)

using engine::Ref;
using Window = InEditor_UI_ScenarioVariablesWindow;
using Event = std::shared_ptr<QD_TriggerData>;

// --- Owner of the variables ---

QD_List<QD_ScenarioVariable>& Window::Owner::variables() const {
  return event ? event->localVariables : map->scenarioData.variables;
}

const char* Window::Owner::GetCurrentScopeLabel() const {
  return scope == VariableScopes::Global ? "Global" : "Local";
}

bool Window::Owner::isTaken(const std::string& id, const Variable& except) const {
  return std::ranges::any_of(variables(), [&](const Variable& variable) {
    return variable && variable != except && variable->id == id;
  });
}

bool Window::Owner::isOpen(const Host& host) const {
  return map && map == host->Scenario_GetMap() &&
         (!event || contains(map->scenarioData.triggers, event));
}

bool Window::Owner::isContextLocked(const Variable& variable) const {
  return variable && event && QD_ScenarioEventContext::IsEventContextUiLocked(*variable, *event);
}

Window::Owner Window::shownOwner() const {
  const bool isGlobal = _variableUiScope == VariableScopes::Global;
  return {_host->Scenario_GetMap(), _variableUiScope,
          isGlobal ? Event() : _host->GetTriggerForLocalVariableQueries()};
}

// --- List of variables ---

void Window::ShowForScenario(const Host& host) {
  _host = host;
  setStatus("");
  Show("Variables");
  refreshAll();
}

void Window::RefreshBrowserUi() {
  if (!_host || !_host->Scenario_GetMap()) return;
  closeOrphanedForm();
  const Owner owner = shownOwner();
  if (_scenarioVariablesPanel) showRows(owner);
  UpdateVariableScopeInfo(owner);
}

void Window::showRows(const Owner& owner) {
  InEditor_UI_ScenarioVariablesPanel& panel = *_scenarioVariablesPanel;
  panel.SetScopeVisual(owner.scope == VariableScopes::Global);
  if (panel.AddButton())
    panel.AddButton()->interactable(!owner.isMissing() && _host->Scenario_CanEditVariables());
  const auto hint = [&](const char* text) {
    if (panel.HintLabel()) panel.HintLabel()->text(inPlayersLanguage(text));
  };
  if (!panel.ListRoot() || !panel.RowPrefab())
    return hint("Assign the list root and the row template on the variables panel.");
  QD_List<QD_ScenarioVariable> variables;
  if (!owner.isMissing()) variables = owner.variables();
  std::erase_if(variables, [](const Variable& one) { return !one || one->id.empty(); });
  const auto rows = shown_rows::make<InEditor_UI_ScenarioLogicRowItem>(
      panel.ListRoot(), panel.RowPrefab(), variables.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    rows[i]->Setup(
        VariableScenarioUiLabels::BuildVariableListSummary(variables[i].get()), {1, 1, 1, 1},
        [=, this, variable = variables[i]] { OpenScenarioVariableEditor(owner, variable); },
        [=, this, variable = variables[i]] { ConfirmDeleteScenarioVariable(owner, variable); });
    rows[i]->SetDeleteButtonVisible(!owner.isContextLocked(variables[i]));  // would be added again
  }
  hint(owner.isMissing() ? "Local variables require selecting an event in the tree."
       : variables.empty()
           ? "No variables in this scope. Use Add."
           : "Click a row to edit; delete from the editor or the row delete button.");
}

void Window::UpdateVariableScopeInfo(const Owner& owner) {
  const bool isGlobal = owner.scope == VariableScopes::Global;
  if (img_variableScopeAccent)
    img_variableScopeAccent->colour = isGlobal ? scopeGlobalColor : scopeLocalColor;
  if (!txt_variableScopeInfo) return;
  std::string info = isGlobal ? "Global — shared across all events on this map."
                              : "Local — select an event in the tree.";
  if (!isGlobal && owner.event) {
    const std::string& title = owner.event->title;
    info = "Local — only for event \"" + (title.empty() ? owner.event->id : title) + "\".";
  }
  txt_variableScopeInfo->text(inPlayersLanguage(info));
}

void Window::Btn_SelectGlobalVariablesScope() { selectScope(VariableScopes::Global); }
void Window::Btn_SelectLocalVariablesScope() { selectScope(VariableScopes::LocalForSelectedEvent); }

void Window::selectScope(VariableScopes scope) {
  _variableUiScope = scope;
  refreshAll();
}

void Window::setStatus(const std::string& text) {
  if (txt_status) txt_status->text(inPlayersLanguage(text));
  if (_host) _host->Scenario_SetStatus(text);
}

void Window::refreshAll() {
  if (_host) _host->RefreshScenarioVariableDependentUi();
}

// --- Form ---

Window::Made<InEditor_UI_DynamicEditorFormWindow> Window::EnsureScenarioVariableFormWindow() {
  if (_scenarioVariableFormInstance) return _scenarioVariableFormInstance;
  if (!_scenarioVariableFormPrefab) {
    setStatus("Assign the variable form template on the variables window.");
    return {};
  }
  const Root parent = _scenarioVariableFormParent ? _scenarioVariableFormParent : Root(&object());
  const Root form = engine::spawn(Root(&_scenarioVariableFormPrefab->object()), parent);
  form->setActive(false);
  return _scenarioVariableFormInstance = form->get<InEditor_UI_DynamicEditorFormWindow>();
}

bool Window::isFormOpen() const {
  return _scenarioVariableFormInstance && _scenarioVariableFormInstance->object().isActive();
}

// Closes the form if it shows a new variable. Returns false if it stays open, because the author is
// being asked what to do with the variable.
bool Window::tryCloseNewVariable() {
  if (isFormOpen() && formIsNew_) _scenarioVariableFormInstance->Btn_Close();
  return !isFormOpen() || !formIsNew_;
}

// Closes the form if its variable was deleted, possibly with its event or the whole map.
void Window::closeOrphanedForm() {
  if (!isFormOpen()) return;
  if (formOwner_.isOpen(_host) &&
      (formIsNew_ || contains(formOwner_.variables(), _scenarioVariableFormTarget)))
    return;
  _scenarioVariableFormInstance->CloseUnconditionally();
}

void Window::OpenScenarioVariableEditor(const Owner& owner, const Variable& variable) {
  if (_host->Scenario_CanEditVariables() && tryCloseNewVariable())
    ShowScenarioVariableEditorForm(owner, variable, false);
}

void Window::ShowScenarioVariableEditorForm(const Owner& owner, const Variable& variable,
                                            bool isNew) {
  const auto form = EnsureScenarioVariableFormWindow();
  if (!form) return;
  _host->Scenario_RegisterSubWindow(form);
  OpenSubWindow(form);
  _scenarioVariableFormTarget = variable;
  formOwner_ = owner;
  formIsNew_ = isNew;

  const bool isLocked = !isNew && owner.isContextLocked(variable);
  QD_ScenarioVariableFormUi::Options options;
  options.isNewVariable = isNew;
  options.windowTitle =
      isNew ? "New variable" : (isLocked ? "[Context] \"" : "Variable \"") + variable->id + "\"";
  options.lockVariableIdAndTypeForEventContext = isLocked;
  options.editableIdIcons = _variableIdRowIcons;
  options.specialButtonIcons = _specialButtonIcons;
  options.onDataMutated = [this] { notifyEditors(); };
  options.onIdCopied = [=, this] {
    setStatus(variable->id.empty() ? "Variable ID copied" : "Variable ID copied: " + variable->id);
  };
  options.getSpawnZoneIds = [this] { return _host->Scenario_GetSpawnZoneIds(); };
  if (isNew)
    options.tryFinishCreateNew = [=, this] {
      return TryCommitNewScenarioVariable(owner, variable);
    };
  else
    options.onDeleteExisting = [=, this] { ConfirmDeleteScenarioVariable(owner, variable); };
  if (!isNew && !isLocked)
    options.tryRenameExistingId = [=, this](const std::string& id) {
      return TryRenameScenarioVariableId(owner, variable, id);
    };
  QD_ScenarioVariableFormUi::ShowEditor(form, variable, options);

  form->ClearCloseInterceptor();
  if (isNew)
    form->SetCloseInterceptor(
        [=, this] { return TryConfirmCloseNewVariableForm(owner, variable); });
}

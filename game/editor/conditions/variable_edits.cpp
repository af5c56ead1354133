// InEditor_UI_ScenarioVariablesWindow: adding, renaming and deleting variables.
#include "engine/core/random.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/action_flow/scenario_commands.h"
#include "game/editor/conditions/variables_window.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/scenario/model/records.h"
#include "game/scenario/model/rename.h"

using Window = InEditor_UI_ScenarioVariablesWindow;
using Style = InEditor_ConfirmPopupStyle;

namespace {

constexpr char isTakenStatus[] = "A variable with this ID already exists in this scope";
constexpr char noIdStatus[] = "Enter a variable ID";

std::string inQuotes(const std::string& text) { return "\"" + text + "\""; }

}  // namespace

// May return null if neither the host nor the scene has a popup. Callers then go ahead without
// asking.
engine::Ref<InEditor_UI_ConfirmPopup> Window::ResolveConfirmPopup() const {
  if (_host && _host->confirmPopup) return _host->confirmPopup;
  return engine::findFirst<InEditor_UI_ConfirmPopup>(engine::SceneObject::Inactive::Include);
}

// --- Adding ---

void Window::Btn_AddScenarioVariableClicked() {
  if (!_host || !_host->Scenario_CanEditVariables()) return;
  const Owner owner = shownOwner();
  if (owner.isMissing()) return setStatus("Select an event first for local variables");
  // Stops if a new variable in the open form is still unsettled, because showing the next draft
  // would replace it.
  if (!tryCloseNewVariable()) return;
  // This is a draft: it isn't in the owner's list until TryCommitNewScenarioVariable accepts it.
  const auto variable = std::make_shared<QD_ScenarioVariable>();
  variable->id = SuggestNewScenarioVariableId(owner);
  ShowScenarioVariableEditorForm(owner, variable, true);
}

// Takes the lowest free number: with var_1 and var_3 taken, the result is var_2. If all numbers up
// to 9998 are taken, part of a new GUID is used, which ends the search.
std::string Window::SuggestNewScenarioVariableId(const Owner& owner) {
  constexpr int last = 9998;
  for (int number = 1; number <= last; ++number)
    if (const std::string id = "var_" + std::to_string(number); !owner.isTaken(id)) return id;
  return "var_" + engine::newGuid().substr(0, 8);
}

// Returns false with the draft and the list untouched if the id is blank or taken, and the status
// tells why. On success the list shares the draft object, so a form that is still open goes on
// editing the added variable.
bool Window::TryCommitNewScenarioVariable(const Owner& owner, const Variable& draft) {
  if (!_host->Scenario_CanEditVariables()) return false;
  const std::string id(engine::texts::trimmed(draft->id));
  if (id.empty() || owner.isTaken(id)) {
    setStatus(id.empty() ? noIdStatus : isTakenStatus);
    return false;
  }
  draft->id = id;
  owner.variables().push_back(draft);
  // From here on keepNewVariable no longer sees a draft, so the variable can't be added twice.
  formIsNew_ = false;
  notifyEditors();
  setStatus("Variable added: " + id + " (" + owner.GetCurrentScopeLabel() + ")");
  return true;
}

// Adds the draft without asking. A taken id is replaced by a free suggestion, so a clash doesn't
// lose the variable.
void Window::keepNewVariable() {
  if (!isFormOpen() || !formIsNew_) return;
  QD_ScenarioVariable& draft = *_scenarioVariableFormTarget;
  if (formOwner_.isTaken(std::string(engine::texts::trimmed(draft.id))))
    draft.id = SuggestNewScenarioVariableId(formOwner_);
  TryCommitNewScenarioVariable(formOwner_, _scenarioVariableFormTarget);
}

// True means the form can close now: there is no id worth asking about, or no popup to ask with.
// False means the popup is open and its buttons decide.
bool Window::TryConfirmCloseNewVariableForm(const Owner& owner, const Variable& draft) {
  const auto popup = ResolveConfirmPopup();
  if (engine::texts::isBlank(draft->id) || !popup) return true;
  const auto form = _scenarioVariableFormInstance;
  popup->ShowThreeChoice(
      "You entered a variable ID (" + inQuotes(std::string(engine::texts::trimmed(draft->id))) +
          ") in " + owner.GetCurrentScopeLabel() +
          " scope but haven't added it yet.\n\nAdd the variable, discard your input, or stay in "
          "this form.",
      "Add variable", "Discard", "Cancel",
      [=, this] {
        // Closes the form only if the variable was added. With a taken id it stays open, so the
        // author can correct the input.
        if (TryCommitNewScenarioVariable(owner, draft)) form->CloseUnconditionally();
      },
      [form] { form->CloseUnconditionally(); });
  return false;
}

// --- Deleting ---

void Window::ConfirmDeleteScenarioVariable(const Owner& owner, const Variable& variable) {
  if (!_host->Scenario_CanEditVariables()) return;
  // The form is checked when this runs, not when the question is asked, since another variable may
  // be shown by then. It closes before the removal, so it doesn't go on editing a variable that
  // has left the list.
  const auto remove = [=, this] {
    if (isFormOpen() && _scenarioVariableFormTarget == variable) {
      _scenarioVariableFormInstance->CloseUnconditionally();
      _scenarioVariableFormTarget.reset();
    }
    RemoveScenarioVariableAndRefresh(owner, variable);
  };
  const auto popup = ResolveConfirmPopup();
  if (!popup) return remove();
  popup->Show("Delete variable " + inQuotes(variable->id) + " (" + owner.GetCurrentScopeLabel() +
                  " scope)?\n\nThis cannot be undone. Conditions, actions, Switch branches, "
                  "Variable Operation, {{variable}} tokens, and other references to this variable "
                  "may stop working until you update them.",
              "Delete", "Cancel", remove, {}, Style::DestructiveConfirm);
}

void Window::RemoveScenarioVariableAndRefresh(const Owner& owner, const Variable& variable) {
  // Removes by object, not by id. References to the variable elsewhere on the map are left as they
  // are, as the question warns.
  std::erase(owner.variables(), variable);
  notifyEditors();
  setStatus("Variable removed: " + variable->id + " (" + owner.GetCurrentScopeLabel() + ")");
}

// --- Renaming ---

bool Window::TryValidateRenameScenarioVariableId(const Owner& owner, const Variable& variable,
                                                 const std::string& newId) {
  if (!_host->Scenario_CanEditVariables()) return false;
  // The first reason that applies is reported. Passing `variable` to isTaken leaves its own id out
  // of the comparison. An Event Context variable is refused even if its id is unchanged, because
  // this runs before the check for an equal id.
  const char* const refusal = newId.empty() ? noIdStatus
                              : owner.isContextLocked(variable)
                                  ? "Rename is disabled for Event Context variables."
                              : owner.isTaken(newId, variable) ? isTakenStatus
                                                               : nullptr;
  if (refusal) setStatus(refusal);
  return !refusal;
}

// True means that the id is now the requested one. False means that it was refused or that the
// popup is still waiting for an answer, so callers can't take false for a failure.
bool Window::TryRenameScenarioVariableId(const Owner& owner, const Variable& variable,
                                         const std::string& requestedId) {
  const std::string newId(engine::texts::trimmed(requestedId));
  if (!TryValidateRenameScenarioVariableId(owner, variable, newId)) return false;
  if (newId == variable->id) return true;
  const auto popup = ResolveConfirmPopup();
  if (!popup) {
    ApplyRenameScenarioVariableId(owner, variable, newId);
    return true;
  }
  popup->Show("Rename variable " + inQuotes(variable->id) + " to " + inQuotes(newId) + " (" +
                  owner.GetCurrentScopeLabel() +
                  " scope)?\n\nStructured references on this map will be updated: conditions, "
                  "actions, Switch, Variable Operation, {{variable}} tokens in messages, and "
                  "similar picker-based links.\n\nPlaces that mention the old name as plain text "
                  "(typed manually, without the variable picker or {{...}} tokens) are not updated "
                  "and may stop working after rename.",
              "Rename", "Cancel", [=, this] {
                ApplyRenameScenarioVariableId(owner, variable, newId);
                // The caller was told false long ago, so the form is shown again here to display
                // the new id.
                ShowScenarioVariableEditorForm(owner, variable, false);
              });
  return false;
}

void Window::notifyEditors() {
  _host->get<InEditor_ActionFlowPanel>()->renewEditors();
  refreshAll();
}

void Window::ApplyRenameScenarioVariableId(const Owner& owner, const Variable& variable,
                                           const std::string& newId) {
  // Has to be a copy, since `variable->id` is overwritten below while the status still needs the
  // old id.
  const std::string oldId = variable->id;
  using Rename = QD_ScenarioVariableRename;
  // A local variable belongs to one event, so references in that event alone are renamed. Another
  // event may have its own variable with the same id, which must stay as it is.
  if (owner.event)
    Rename::ApplyLocal(*owner.event, oldId, newId);
  else
    Rename::ApplyGlobal(*owner.map, oldId, newId);
  // Events in the command history get the same rename; otherwise going back would restore
  // references to the old id.
  ScenarioCommand::changeHistory(owner.event ? owner.event->id : "", [&](QD_TriggerData& event) {
    owner.event ? Rename::ApplyLocal(event, oldId, newId)
                : Rename::ApplyGlobal(event, oldId, newId);
  });
  variable->id = newId;
  notifyEditors();
  setStatus("Variable renamed: " + oldId + " -> " + newId);
  // Updates the title if the form shows this variable; a form showing another one is left alone.
  if (isFormOpen() && _scenarioVariableFormTarget == variable)
    _scenarioVariableFormInstance->Show("Variable " + inQuotes(newId));
}

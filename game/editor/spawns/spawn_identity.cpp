#include "game/editor/spawns/spawn_identity.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"
#include "game/editor/actions/binding.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/maps/model/map_model.h"

using Builder = QD_ScenarioSpawnCreatureEntryIdentityFormBuilder;
using Variables = QD_ScenarioCreatureVariableEditorUtility;
using Ids = std::vector<std::string>;

namespace {

enum Target : int { Existing, New };

Builder::Context currentContext() {
  Builder::Context context;
  const auto editor = InEditor_Manager::Instance;
  context.map = editor ? editor->CurrentMap : nullptr;
  context.scenarioWindow = InEditor_UI_ScenarioWindow::TryGetInstance();
  if (context.scenarioWindow)
    context.localTrigger = context.scenarioWindow->GetTriggerForLocalVariableQueries();
  return context;
}

QD_ScenarioData* scenarioOf(const Builder::Context& context) {
  return context.map ? &context.map->scenarioData : nullptr;
}

void markChanged(const Builder::Context& context) {
  if (context.map) context.map->MarkEditorSessionDirty();
  QD_ScenarioSpawnCreatureEntryPreviewSession::NotifyBoundEntryChanged();
}

// What the author has typed, what the row is linked with, or the first.
int chosenOf(const Ids& ids, const std::string& draft, const std::string& linked) {
  const auto found = std::ranges::find(ids, draft.empty() ? linked : draft);
  return found == ids.end() ? 0 : int(found - ids.begin());
}

}  // namespace

void Builder::Build(const Window& window, const engine::Ref<engine::SceneObject>& rowsRoot,
                    const Row& entry, State& state, const Refresh& refreshForm) {
  if (!window || !entry) return;
  const engine::OnExit restore(
      [window, before = window->FormRowsRoot()] { window->SetFormRowsRootOverride(before); });
  if (rowsRoot) window->SetFormRowsRootOverride(rowsRoot);

  const std::string& linked = entry->savedCreatureVariableId;
  const bool isLinked = Variables::HasVariableBinding(*entry);
  const QD_VariableScopes linkedScope = entry->savedCreatureVariableScope;
  if (state.row.lock() != entry)
    state = {.DraftVariableId = linked, .scope = linkedScope, .row = entry};
  window->AddDynamicSectionHeaderRow("Spawn Creature / Events");
  window->AddDynamicPreviewRow("Scenario map creature ID", entry->scenarioSpawnMapCreatureId);
  if (isLinked)
    window->AddDynamicPreviewRow("Linked variable", engine::enumName(linkedScope) + " / " + linked);

  const Context context = currentContext();
  window->AddDynamicComboboxRow("Variable scope", {"Global", "Local"}, int(state.scope),
                                [&state, refreshForm](int index) {
                                  state.scope = QD_VariableScopes(index);
                                  refreshForm();
                                });
  state.VariableTargetMode = std::clamp(state.VariableTargetMode, int(Existing), int(New));
  window->AddDynamicComboboxRow("Variable target", {"Existing variable", "New variable"},
                                state.VariableTargetMode, [&state, refreshForm](int index) {
                                  state.VariableTargetMode =
                                      std::clamp(index, int(Existing), int(New));
                                  refreshForm();
                                });

  const Ids ids = Variables::GetCreatureVariableIds(scenarioOf(context), context.localTrigger.get(),
                                                    state.scope);
  if (state.VariableTargetMode == New) {
    if (engine::texts::trimmed(state.DraftVariableId).empty())
      state.DraftVariableId = "spawned_creature";
    window->AddDynamicInputRow("New variable ID", state.DraftVariableId, "creature_var_name",
                               [&state, refreshForm](const std::string& text) {
                                 state.DraftVariableId = text;
                                 refreshForm();
                               });
    const std::string mistake = Variables::mistakeOf(Variables::FindCreatureVariable(
        scenarioOf(context), context.localTrigger.get(), state.scope, state.DraftVariableId));
    if (!mistake.empty())
      window->AddDynamicInfoBoxRow(mistake, InEditor_DynamicFormInfoBoxType::Error);
  } else if (!ids.empty()) {
    const int chosen = chosenOf(ids, state.DraftVariableId, linked);
    state.DraftVariableId = ids[std::size_t(chosen)];
    window->AddDynamicComboboxRow("Creature variable", InEditor_Choices::names(ids), chosen,
                                  [&state, ids, refreshForm](int index) {
                                    if (index < 0 || index >= int(ids.size())) return;
                                    state.DraftVariableId = ids[std::size_t(index)];
                                    refreshForm();
                                  });
  } else {
    window->AddDynamicInfoBoxRow(
        "No Creature variables in this scope. Choose New variable or create one in Variables "
        "window.");
  }

  const auto apply = [=, &state] {
    TryApplyVariableLink(entry, context, state.DraftVariableId, state.VariableTargetMode == New,
                         ids, state, refreshForm);
  };
  const bool isFound = bool(Variables::FindCreatureVariable(
      scenarioOf(context), context.localTrigger.get(), linkedScope, linked));
  if (!isLinked)
    window->AddDynamicButtonRow("Save as variable", apply);
  else if (isFound && state.scope == linkedScope &&
           engine::texts::trimmed(state.DraftVariableId) == linked)
    window->AddDynamicInfoBoxRow(
        "Variable link is active. Change scope or variable above to re-link, or remove the link "
        "below.");
  else
    window->AddDynamicButtonRow("Update variable link", apply);
  if (isLinked)
    window->AddDynamicDestructiveButtonRow("Remove variable link", [=, &state] {
      Variables::ClearSpawnEntryVariableBinding(*entry);
      state = {.scope = state.scope, .row = entry};
      markChanged(context);
      refreshForm();
    });
  window->AddDynamicInfoBoxRow(
      "This map creature ID is assigned when the creature spawns at runtime. In Edit Creature or "
      "conditions, choose source Variable and pick the linked Creature variable.");
}

void Builder::TryApplyVariableLink(const Row& entry, const Context& context,
                                   const std::string& variableId, bool createIfMissing,
                                   const Ids& existingIds, State& state,
                                   const Refresh& refreshForm) {
  const std::string id(engine::texts::trimmed(variableId));
  std::string error;
  if (!context.map)
    error = "Cannot save Creature variable: scenario data is unavailable.";
  else if (id.empty())
    error = "Variable ID is empty.";
  else if (!createIfMissing && existingIds.empty())
    error = "No existing Creature variables in selected scope.";
  else
    Variables::TrySaveSpawnEntryToVariable(*entry, scenarioOf(context), context.localTrigger.get(),
                                           state.scope, id, createIfMissing, error);
  if (!error.empty()) return engine::log::warning("[CreatureProperties] " + error);
  if (context.scenarioWindow) context.scenarioWindow->RefreshScenarioVariableDependentUi();
  state = {.DraftVariableId = id, .scope = state.scope, .row = entry};
  markChanged(context);
  refreshForm();
}

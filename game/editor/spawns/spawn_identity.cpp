#include "game/editor/spawns/spawn_identity.h"

#include "game/editor/forms/form_window.h"

using Builder = QD_ScenarioSpawnCreatureEntryIdentityFormBuilder;

static VariableLink<QD_SpawnCreatureEntryData> linkOf(const Builder::Row& entry,
                                                      const Builder::Context& context,
                                                      Builder::State& state,
                                                      const Builder::Refresh& refresh) {
  return {entry, context, state.VariableTargetMode, state.DraftVariableId, state.scope, refresh};
}

void Builder::Build(const Window& window, const engine::Ref<engine::SceneObject>& rowsRoot,
                    const Row& entry, State& state, const Refresh& refreshForm) {
  if (!window || !entry) return;
  const engine::OnExit restore(
      [window, before = window->FormRowsRoot()] { window->SetFormRowsRootOverride(before); });
  if (rowsRoot) window->SetFormRowsRootOverride(rowsRoot);
  if (state.row.lock() != entry)
    state = {.DraftVariableId = entry->savedCreatureVariableId,
             .scope = entry->savedCreatureVariableScope,
             .row = entry};
  window->AddDynamicSectionHeaderRow("Spawn Creature / Events");
  window->AddDynamicPreviewRow("Scenario map creature ID", entry->scenarioSpawnMapCreatureId);
  const Context context = Context::current();
  linkOf(entry, context, state, refreshForm)
      .addRows(*window, [=, &state](const auto& id, bool isNew, const auto& known) {
        TryApplyVariableLink(entry, context, id, isNew, known, state, refreshForm);
      });
}

void Builder::TryApplyVariableLink(const Row& entry, const Context& context,
                                   const std::string& variableId, bool createIfMissing,
                                   const std::vector<std::string>& existingIds, State& state,
                                   const Refresh& refreshForm) {
  linkOf(entry, context, state, refreshForm).save(variableId, createIfMissing, existingIds);
}

#pragma once

#include "game/editor/spawns/variable_link.h"

// The author's choices for linking a row to a variable. Only applied with the button.
struct QD_ScenarioSpawnCreatureEntryIdentityFormState {
  int VariableTargetMode = 0;  // 0: existing variable, 1: new one
  std::string DraftVariableId;
  QD_VariableScopes scope = QD_VariableScopes::Local;
  std::weak_ptr<QD_SpawnCreatureEntryData> row;  // the row for which they were made
};

// Adds rows to a creature's window that link a row of a spawn list to a variable.
struct QD_ScenarioSpawnCreatureEntryIdentityFormBuilder {
  using Row = std::shared_ptr<QD_SpawnCreatureEntryData>;
  using State = QD_ScenarioSpawnCreatureEntryIdentityFormState;
  using Window = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
  using Refresh = std::function<void()>;
  using Context = VariableOwners;

  // The state must live as long as the window.
  static void Build(const Window& window, const engine::Ref<engine::SceneObject>& rowsRoot,
                    const Row& entry, State& state, const Refresh& refreshForm);
  static void TryApplyVariableLink(const Row& entry, const Context& context,
                                   const std::string& variableId, bool createIfMissing,
                                   const std::vector<std::string>& existingIds, State& state,
                                   const Refresh& refreshForm);
};

#pragma once

#include "game/editor/spawns/variable_link.h"

// What the author has chosen so far. The row changes once he presses the button.
struct QD_ScenarioSpawnCreatureEntryIdentityFormState {
  int VariableTargetMode = 0;  // 0: an existing variable, 1: a new one
  std::string DraftVariableId;
  QD_VariableScopes scope = QD_VariableScopes::Local;
  std::weak_ptr<QD_SpawnCreatureEntryData> row;  // that it is about
};

// The rows of a creature's window that link a row of a spawn list with a variable.
struct QD_ScenarioSpawnCreatureEntryIdentityFormBuilder {
  using Row = std::shared_ptr<QD_SpawnCreatureEntryData>;
  using State = QD_ScenarioSpawnCreatureEntryIdentityFormState;
  using Window = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
  using Refresh = std::function<void()>;
  using Context = VariableOwners;

  // The state belongs to the window, and must live as long.
  static void Build(const Window& window, const engine::Ref<engine::SceneObject>& rowsRoot,
                    const Row& entry, State& state, const Refresh& refreshForm);
  static void TryApplyVariableLink(const Row& entry, const Context& context,
                                   const std::string& variableId, bool createIfMissing,
                                   const std::vector<std::string>& existingIds, State& state,
                                   const Refresh& refreshForm);
};

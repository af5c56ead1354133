#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/scenario/model/records.h"

class InEditor_UI_DynamicEditorFormWindow;
class InEditor_UI_ScenarioWindow;
class QuarrydeepMap;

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

  // What the variables belong to; parts of it may be missing.
  struct Context {
    std::shared_ptr<QuarrydeepMap> map;
    std::shared_ptr<QD_TriggerData> localTrigger;
    engine::Ref<InEditor_UI_ScenarioWindow> scenarioWindow;
  };

  // The state belongs to the window, and must live as long.
  static void Build(const Window& window, const engine::Ref<engine::SceneObject>& rowsRoot,
                    const Row& entry, State& state, const Refresh& refreshForm);
  static void TryApplyVariableLink(const Row& entry, const Context& context,
                                   const std::string& variableId, bool createIfMissing,
                                   const std::vector<std::string>& existingIds, State& state,
                                   const Refresh& refreshForm);
};

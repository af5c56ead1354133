#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "engine/core/unbuilt.h"
#include "engine/core/values.h"
#include "game/scenario/model/action_data.h"

class InEditor_UI_DynamicEditorFormWindow;
class InEditor_UI_Window;

// The form of one behaviour that an action gives to all creatures it spawns. Changes are written
// at once.
struct QD_ScenarioSpawnBehaviorFormUi {
  using Form = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
  using Behaviour = std::shared_ptr<QD_SpawnBehaviorData>;
  using Ids = std::vector<std::string>;
  using GetZones = std::function<Ids()>;
  using GetVariables = std::function<Ids(QD_VariableScopes)>;
  using Action = std::function<void()>;

  static void ShowEditor(const Form& form, const Behaviour& data, const GetZones& getSpawnZoneIds,
                         const GetVariables& getNumericVariablesByScope, const Action& onChanged,
                         const Action& onDelete, const std::string& windowTitle);
  // In the colours that the scenario window offers; a form may be any window.
  static void OpenScenarioColorPickerDialog(const engine::Ref<InEditor_UI_Window>& form,
                                            engine::Colour initial,
                                            const std::function<void(engine::Colour)>& onSelect);
};

#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "engine/core/types/values.h"
#include "game/scenario/actions/action_data.h"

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

  // Any function may be missing.
  static void ShowEditor(const Form& form, const Behaviour& data, const GetZones& getSpawnZoneIds,
                         const GetVariables& getNumericVariablesByScope, const Action& onChanged,
                         const Action& onDelete, const std::string& windowTitle);

  // The rows of each type; rebuild is due when a choice changes which rows there are.
  static void BuildMoveToZoneRows(const Form& form, const Behaviour& data,
                                  const GetZones& getSpawnZoneIds, const Action& onChanged);
  static void BuildFollowPlayerSelectionRows(const Form& form, const Behaviour& data,
                                             const std::string& modeLabel, const Action& onChanged,
                                             const Action& rebuild);
  static void BuildModifyParameterRows(const Form& form, const Behaviour& data,
                                       const GetVariables& getNumericVariablesByScope,
                                       const Action& onChanged, const Action& rebuild);

  static bool IsNumericModifyParameter(QD_SpawnBehaviorParameters parameter);
  static std::string GetParameterPlaceholder(QD_SpawnBehaviorParameters parameter,
                                             QD_VariableOperationTypes operation);
  static bool TryResolveColorForUi(const std::string& raw, engine::Colour& color);  // else white
  // With the dialog of the scenario window, for any window.
  static void OpenScenarioColorPickerDialog(const engine::Ref<InEditor_UI_Window>& form,
                                            engine::Colour initial,
                                            const std::function<void(engine::Colour)>& onSelect);
};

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

// The form for a behaviour of all creatures spawned by an action. Changes apply immediately.
struct QD_ScenarioSpawnBehaviorFormUi {
  using Form = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
  using Behaviour = std::shared_ptr<QD_SpawnBehaviorData>;
  using Ids = std::vector<std::string>;
  using GetZones = std::function<Ids()>;
  using GetVariables = std::function<Ids(QD_VariableScopes)>;
  using Action = std::function<void()>;

  // All functions may be empty.
  static void ShowEditor(const Form& form, const Behaviour& data, const GetZones& getSpawnZoneIds,
                         const GetVariables& getNumericVariablesByScope, const Action& onChanged,
                         const Action& onDelete, const std::string& windowTitle);

  // Rows for each type. `rebuild` is called after changes that need other rows.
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
  // Sets `color` to white on failure.
  static bool TryResolveColorForUi(const std::string& raw, engine::Colour& color);
  // Uses the scenario window's colour dialog, for any window.
  static void OpenScenarioColorPickerDialog(const engine::Ref<InEditor_UI_Window>& form,
                                            engine::Colour initial,
                                            const std::function<void(engine::Colour)>& onSelect);
};

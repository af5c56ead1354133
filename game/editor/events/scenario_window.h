#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/unbuilt.h"
#include "game/editor/forms/editor_window.h"
#include "game/scenario/model/enums.h"

class ICommand;
class InEditor_ActionFlowPanel;
class InEditor_ScenarioWidgetsContextMenuPresenter;
class InEditor_UI_ConfirmPopup;
class InEditor_UI_CreatureSpawnPoolsWindow;
class InEditor_UI_ScenarioActionWindow;
class InEditor_UI_ScenarioConditionWindow;
class InEditor_UI_ScenarioVariablesWindow;
class QuarrydeepMap;
struct QD_ConditionData;
struct QD_ScenarioLogicFormatContext;
struct QD_ScenarioVariable;
struct QD_TriggerData;

// The window in which an author writes the scenario of his map: a tree of events, and what the
// selected one waits for, asks and does. Its flow of actions is a component of its own on the same
// object, InEditor_ActionFlowPanel.
class InEditor_UI_ScenarioWindow : public InEditor_UI_Window {
 public:
  using Trigger = std::shared_ptr<QD_TriggerData>;  // none: no event is selected
  using Condition = std::shared_ptr<QD_ConditionData>;
  using Texts = std::vector<std::string>;

  // --- The window and its map (scenario_window.cpp) ---

  engine::Ref<engine::Label> txt_status;
  engine::Ref<InEditor_UI_ConfirmPopup> confirmPopup;
  engine::Ref<InEditor_ScenarioWidgetsContextMenuPresenter> _scenarioContextMenuPresenter;

  static engine::Ref<InEditor_UI_ScenarioWindow> TryGetInstance();  // none, with a warning

  void ShowScenario(const std::shared_ptr<QuarrydeepMap>& map);
  const std::shared_ptr<QuarrydeepMap>& Scenario_GetMap() const { return _map; }  // or none
  bool CanEditScenario();  // false: there is no map, as the status tells
  void SetStatus(const std::string& text);
  bool EnsureConfirmPopupReady() { return UNBUILT(); }
  // Into the history of the map.
  void ExecuteScenarioCommand(std::unique_ptr<ICommand> command, const std::string& successStatus,
                              bool showStatus = true);
  // Whatever can look different after a command; each one calls it when it has changed something.
  void RefreshScenarioUiAfterCommand() { UNBUILT(); }

  // --- The selected event ---

  Trigger GetSelectedTrigger() const;
  Trigger GetTriggerById(const std::string& triggerId) const { return UNBUILT(); }
  int GetTriggerIndexById(const std::string& triggerId) const { return UNBUILT(-1); }
  void SelectTriggerByIndex(int index) { UNBUILT(); }
  // Variables of the selected event by id, for summaries. Without one: none.
  std::shared_ptr<const QD_ScenarioLogicFormatContext> CreateLogicFormatContextForSelectedTrigger()
      const {
    return UNBUILT();
  }

  // --- Conditions (conditions.cpp) ---

  engine::Ref<InEditor_UI_ScenarioConditionWindow> window_conditionEditor;

  void RefreshLogicListUi() { UNBUILT(); }
  void EndConditionEditSession() { UNBUILT(); }

  // --- For other windows (services.cpp) ---

  engine::Ref<InEditor_UI_ScenarioActionWindow> window_actionEditor;
  engine::Ref<InEditor_UI_ScenarioVariablesWindow> window_scenarioVariables;
  engine::Ref<InEditor_UI_CreatureSpawnPoolsWindow> window_creatureSpawnPools;

  // Variables. Local ones are those of the event whose action or condition is being edited, or else
  // of the selected one.
  Trigger GetTriggerForLocalVariableQueries() const { return UNBUILT(); }
  Texts GetVariableIdsByScope(QD_VariableScopes scope) const { return UNBUILT(); }
  std::shared_ptr<QD_ScenarioVariable> GetVariableByScopeAndId(
      QD_VariableScopes scope, const std::string& variableId) const {
    return UNBUILT();
  }
  void RefreshScenarioVariableDependentUi() { UNBUILT(); }  // due after any change of variables

  // Ids to choose from
  static Texts GetSpawnZoneIds() { return UNBUILT(); }
  Texts GetCustomEventIdsForPicker() const { return UNBUILT(); }
  Texts GetCustomMenuCallbackIdsForPicker() const { return UNBUILT(); }
  Texts GetStartTimerIdsForPicker() const { return UNBUILT(); }

  // A host for windows that it opens
  engine::Ref<engine::SceneObject> Scenario_GetTreeColorPickerDialogTemplate() { return UNBUILT(); }
  void Scenario_SetStatus(const std::string& text) { SetStatus(text); }
  bool Scenario_CanEditVariables() { return CanEditScenario(); }
  Texts Scenario_GetSpawnZoneIds() const { return GetSpawnZoneIds(); }
  void Scenario_EnsureScenarioDataForVariables() {}  // a map always has its scenario
  void Scenario_RegisterSubWindow(const Window& window) { OpenSubWindow(window); }

  // Editors that the map's properties open, too. False: the reason tells why.
  bool HasScenarioVariablesEditorReference() { return UNBUILT(); }
  bool CanOpenScenarioVariablesEditorFromHub() { return UNBUILT(); }
  bool TryOpenScenarioVariablesEditor(std::string& failureReason) { return UNBUILT(); }
  bool CanOpenCreatureSpawnPoolsEditorFromHub() { return UNBUILT(); }
  bool TryGetCreatureSpawnPoolsUnavailableReason(std::string& reason) { return UNBUILT(true); }
  bool TryOpenCreatureSpawnPoolsEditor(std::string& failureReason) { return UNBUILT(); }

 private:
  std::shared_ptr<QuarrydeepMap> _map;
  int _selectedTriggerIndex = -1;  // in the scenario's list; -1: none
};

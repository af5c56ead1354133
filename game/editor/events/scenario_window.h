#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/editor/forms/editor_window.h"
#include "game/scenario/check/validator.h"

class ICommand;
class InEditor_ActionFlowPanel;
class InEditor_ScenarioConditionsList;
class InEditor_ScenarioEventDetails;
class InEditor_ScenarioEventsTree;
class InEditor_ScenarioWidgetsContextMenuPresenter;
class InEditor_UI_ConfirmPopup;
class InEditor_UI_CreatureSpawnPoolsWindow;
class InEditor_UI_ScenarioActionWindow;
class InEditor_UI_ScenarioConditionWindow;
class InEditor_UI_ScenarioVariablesWindow;
class QD_ScenarioLogicFormatContext;

// The window for editing a map's scenario. Its parts are components of the same object: the tree of
// events, and the selected event's settings, conditions and actions. The window itself knows the
// map and the selection, and provides data to other windows.
class InEditor_UI_ScenarioWindow : public InEditor_UI_Window {
 public:
  using Map = std::shared_ptr<QuarrydeepMap>;
  using Trigger = std::shared_ptr<QD_TriggerData>;  // null: no event is selected
  using Report = QD_ScenarioValidator::ValidationReport;
  using Texts = std::vector<std::string>;

  // --- The window and its map (scenario_window.cpp) ---

  engine::Ref<engine::Label> txt_status;
  engine::Ref<engine::Toggle> tgl_scenarioEnabled;
  engine::Ref<InEditor_UI_ConfirmPopup> confirmPopup;
  engine::Ref<InEditor_ScenarioWidgetsContextMenuPresenter> _scenarioContextMenuPresenter;
  engine::Ref<engine::SceneObject> treeColorPickerDialogTemplate;

  static engine::Ref<InEditor_UI_ScenarioWindow> TryGetInstance();  // warns if there is none

  void created() override;
  void ShowScenario(const Map& map);
  void followOpenMap();  // to be called after opening or closing a map
  // To be called before saving a map. Completes unfinished text.
  void FlushScenarioEventTreeToMapIfEditing(const QuarrydeepMap& map) const;
  const Map& Scenario_GetMap() const { return _map; }  // may be null
  bool CanEditScenario();                              // false: there is no map; the status says so
  bool EnsureConfirmPopupReady() const { return bool(confirmPopup); }
  void SetStatus(const std::string& text);
  // For success messages. An error in the selected event is more important and stays visible.
  void setStatusUnlessWrong(const std::string& text);
  // Adds a step to the map's history.
  void ExecuteScenarioCommand(std::unique_ptr<ICommand> command, const std::string& successStatus,
                              bool showStatus = true);
  void RefreshScenarioUiAfterCommand();  // also after undo
  // To be called before opening the condition editor for something else.
  void EndConditionEditSession();

  // Result for the whole scenario, from the last refresh of the tree.
  const Report& scenarioValidationReport() const { return _scenarioValidationReport; }
  void RefreshScenarioValidationState();
  std::string GetFirstValidationErrorForTrigger(const Trigger& trigger) const;  // may be empty

  // --- The selected event ---

  Trigger GetSelectedTrigger() const;
  Trigger GetTriggerById(const std::string& triggerId) const;   // or null
  int GetTriggerIndexById(const std::string& triggerId) const;  // or -1
  int selectedTriggerIndex() const { return _selectedTriggerIndex; }
  void SelectTrigger(int index);         // the nearest existing event; does not update the window
  void SelectTriggerByIndex(int index);  // also updates the window
  void deselectTrigger();                // when a folder is selected
  // Knows the existing variables, for summaries. Null if no event is selected.
  std::shared_ptr<const QD_ScenarioLogicFormatContext> CreateLogicFormatContextForSelectedTrigger()
      const;

  // --- For other windows (services.cpp) ---

  engine::Ref<InEditor_UI_ScenarioConditionWindow> window_conditionEditor;
  engine::Ref<InEditor_UI_ScenarioActionWindow> window_actionEditor;
  engine::Ref<InEditor_UI_ScenarioVariablesWindow> window_scenarioVariables;
  engine::Ref<InEditor_UI_CreatureSpawnPoolsWindow> window_creatureSpawnPools;

  // Variables. Local ones belong to the event whose action or condition is being edited, or else to
  // the selected event.
  Trigger GetTriggerForLocalVariableQueries() const;
  Texts GetVariableIdsByScope(QD_VariableScopes scope) const;
  std::shared_ptr<QD_ScenarioVariable> GetVariableByScopeAndId(QD_VariableScopes scope,
                                                               const std::string& variableId) const;
  void RefreshScenarioVariableDependentUi();  // after any change of variables

  // Ids for lists
  static Texts GetSpawnZoneIds();
  Texts GetCustomEventIdsForPicker() const;
  Texts GetCustomMenuCallbackIdsForPicker() const;
  Texts GetStartTimerIdsForPicker() const;

  // For windows opened from this one
  const auto& Scenario_GetTreeColorPickerDialogTemplate() const {
    return treeColorPickerDialogTemplate;
  }
  void Scenario_SetStatus(const std::string& text) { SetStatus(text); }
  bool Scenario_CanEditVariables() { return CanEditScenario(); }
  Texts Scenario_GetSpawnZoneIds() const { return GetSpawnZoneIds(); }
  void Scenario_RegisterSubWindow(const Window& window) { OpenSubWindow(window); }

  // Editors that can also be opened from the map's properties. If this fails, the reason says why.
  void Btn_OpenScenarioVariablesWindow();
  bool HasScenarioVariablesEditorReference() const { return bool(window_scenarioVariables); }
  bool CanOpenScenarioVariablesEditorFromHub() const;
  bool TryOpenScenarioVariablesEditor(std::string& failureReason);
  bool TryGetCreatureSpawnPoolsUnavailableReason(std::string& reason) const;
  bool CanOpenCreatureSpawnPoolsEditorFromHub() const;
  bool TryOpenCreatureSpawnPoolsEditor(std::string& failureReason);

 private:
  void setMap(const Map& map);
  void BindToCurrentMap();
  bool bindToOpenMap();  // false: no map is open
  void endEditSessions();
  void OnScenarioEnabledChanged(bool value);
  void RefreshScenarioVariablesBrowserIfOpen();

  InEditor_ScenarioEventsTree& tree() const;
  InEditor_ScenarioEventDetails& details() const;
  InEditor_ScenarioConditionsList& conditions() const;
  InEditor_ActionFlowPanel& flow() const;

  Map _map;
  int _selectedTriggerIndex = -1;  // in the scenario; -1: none
  Report _scenarioValidationReport;
};

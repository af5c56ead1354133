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

// The window in which an author writes the scenario of his map. Its parts are components on the
// same object: the tree of events, and of the selected event its settings, its conditions and its
// actions. The window itself knows the map and the selection, and serves other windows.
class InEditor_UI_ScenarioWindow : public InEditor_UI_Window {
 public:
  using Map = std::shared_ptr<QuarrydeepMap>;
  using Trigger = std::shared_ptr<QD_TriggerData>;  // none: no event is selected
  using Report = QD_ScenarioValidator::ValidationReport;
  using Texts = std::vector<std::string>;

  // --- The window and its map (scenario_window.cpp) ---

  engine::Ref<engine::Label> txt_status;
  engine::Ref<engine::Toggle> tgl_scenarioEnabled;
  engine::Ref<InEditor_UI_ConfirmPopup> confirmPopup;
  engine::Ref<InEditor_ScenarioWidgetsContextMenuPresenter> _scenarioContextMenuPresenter;
  engine::Ref<engine::SceneObject> treeColorPickerDialogTemplate;

  static engine::Ref<InEditor_UI_ScenarioWindow> TryGetInstance();  // none, with a warning

  void created() override;
  void ShowScenario(const Map& map);
  void followOpenMap();  // due when the editor has opened another one, or closed it
  // Before a map is written: what is still being typed belongs to it.
  void FlushScenarioEventTreeToMapIfEditing(const QuarrydeepMap& map) const;
  const Map& Scenario_GetMap() const { return _map; }  // or none
  bool CanEditScenario();  // false: there is no map, as the status tells
  bool EnsureConfirmPopupReady() const { return bool(confirmPopup); }
  void SetStatus(const std::string& text);
  // For what went well: a mistake in the selected event, just shown, matters more.
  void setStatusUnlessWrong(const std::string& text);
  // Into the history of the map.
  void ExecuteScenarioCommand(std::unique_ptr<ICommand> command, const std::string& successStatus,
                              bool showStatus = true);
  void RefreshScenarioUiAfterCommand();  // also when it is undone
  // Due before the editor of conditions opens for something else.
  void EndConditionEditSession();

  // Of the whole scenario, as it was at the last refresh of the tree.
  const Report& scenarioValidationReport() const { return _scenarioValidationReport; }
  void RefreshScenarioValidationState();
  std::string GetFirstValidationErrorForTrigger(const Trigger& trigger) const;  // or empty

  // --- The selected event ---

  Trigger GetSelectedTrigger() const;
  Trigger GetTriggerById(const std::string& triggerId) const;   // or none
  int GetTriggerIndexById(const std::string& triggerId) const;  // or -1
  int selectedTriggerIndex() const { return _selectedTriggerIndex; }
  void SelectTrigger(int index);         // the nearest that there is; shows nothing yet
  void SelectTriggerByIndex(int index);  // and shows it
  void deselectTrigger();                // for a folder
  // For summaries: which variables exist. None: no event is selected.
  std::shared_ptr<const QD_ScenarioLogicFormatContext> CreateLogicFormatContextForSelectedTrigger()
      const;

  // --- For other windows (services.cpp) ---

  engine::Ref<InEditor_UI_ScenarioConditionWindow> window_conditionEditor;
  engine::Ref<InEditor_UI_ScenarioActionWindow> window_actionEditor;
  engine::Ref<InEditor_UI_ScenarioVariablesWindow> window_scenarioVariables;
  engine::Ref<InEditor_UI_CreatureSpawnPoolsWindow> window_creatureSpawnPools;

  // Variables. Local ones are those of the event whose action or condition is being edited, or else
  // of the selected one.
  Trigger GetTriggerForLocalVariableQueries() const;
  Texts GetVariableIdsByScope(QD_VariableScopes scope) const;
  std::shared_ptr<QD_ScenarioVariable> GetVariableByScopeAndId(QD_VariableScopes scope,
                                                               const std::string& variableId) const;
  void RefreshScenarioVariableDependentUi();  // due after any change of variables

  // Ids to choose from
  static Texts GetSpawnZoneIds();
  Texts GetCustomEventIdsForPicker() const;
  Texts GetCustomMenuCallbackIdsForPicker() const;
  Texts GetStartTimerIdsForPicker() const;

  // A host for windows that it opens
  const auto& Scenario_GetTreeColorPickerDialogTemplate() const {
    return treeColorPickerDialogTemplate;
  }
  void Scenario_SetStatus(const std::string& text) { SetStatus(text); }
  bool Scenario_CanEditVariables() { return CanEditScenario(); }
  Texts Scenario_GetSpawnZoneIds() const { return GetSpawnZoneIds(); }
  void Scenario_RegisterSubWindow(const Window& window) { OpenSubWindow(window); }

  // Editors that the map's properties open, too. False: the reason tells why.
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
  bool bindToOpenMap();  // false: there is none
  void endEditSessions();
  void OnScenarioEnabledChanged(bool value);
  void RefreshScenarioVariablesBrowserIfOpen();

  InEditor_ScenarioEventsTree& tree() const;
  InEditor_ScenarioEventDetails& details() const;
  InEditor_ScenarioConditionsList& conditions() const;
  InEditor_ActionFlowPanel& flow() const;

  Map _map;
  int _selectedTriggerIndex = -1;  // in the scenario's list; -1: none
  Report _scenarioValidationReport;
};

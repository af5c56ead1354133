/*
 * Ties the scenario editor to one map and one selected event, and keeps the parts on the same
 * object in step with both. Binding a map ends the edit sessions, fits the selection to the map's
 * events and refreshes the parts. Selecting an event takes the same closing and refreshing steps
 * but leaves the map alone. The validation report is stored, not computed on demand, so success
 * messages are checked against the latest stored result. Sessions have to end before the selection
 * moves, and the map has to be set before anything is refreshed.
 */
#include "game/editor/events/scenario_window.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/conditions/condition_window.h"
#include "game/editor/conditions/variables_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/conditions_list.h"
#include "game/editor/events/event_details.h"
#include "game/editor/events/events_tree.h"
#include "game/editor/events/marks.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/forms/scenario_menu.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/find_trigger.h"
#include "game/scenario/model/texts.h"

COMPONENT(InEditor_UI_ScenarioWindow, txt_status, tgl_scenarioEnabled, confirmPopup,
          _scenarioContextMenuPresenter, treeColorPickerDialogTemplate, window_conditionEditor,
          window_actionEditor, window_scenarioVariables, window_creatureSpawnPools,
          Btn_OpenScenarioVariablesWindow)

using Window = InEditor_UI_ScenarioWindow;

engine::Ref<Window> Window::TryGetInstance() {
  const auto system = InEditor_System::Instance;
  if (system && system->Window_Scenario) return system->Window_Scenario;
  engine::log::warning("[ScenarioPick] Editor system or scenario window missing.");
  return {};
}

// This and the three lookups after it dereference the result at once, so the object must carry
// each of these parts before any of them is used.
InEditor_ScenarioEventsTree& Window::tree() const { return *get<InEditor_ScenarioEventsTree>(); }
InEditor_ScenarioEventDetails& Window::details() const {
  return *get<InEditor_ScenarioEventDetails>();
}
InEditor_ScenarioConditionsList& Window::conditions() const {
  return *get<InEditor_ScenarioConditionsList>();
}
InEditor_ActionFlowPanel& Window::flow() const { return *get<InEditor_ActionFlowPanel>(); }

void Window::created() {
  tgl_scenarioEnabled->onChanged.add(this, &InEditor_UI_ScenarioWindow::OnScenarioEnabledChanged);
}

// --- Map ---

static void finishTyping() {
  // The selection may be empty or something other than a text field. In both cases there is
  // nothing to complete.
  const auto selected = engine::selection::get();
  if (const auto field = selected ? selected->get<engine::TextInput>() : nullptr) field->endEdit();
}

void Window::ShowScenario(const Map& map) {
  Show();
  setMap(map);
}

// Completes or closes everything that belongs to the previous map first.
void Window::setMap(const Map& map) {
  // Typing is completed while _map still holds the former map. Maps are compared by identity, so
  // showing the same map again leaves inner windows open but still binds afresh.
  if (_map && map != _map) {
    finishTyping();
    closeInnerWindows();
  }
  _map = map;
  BindToCurrentMap();
}

void Window::FlushScenarioEventTreeToMapIfEditing(const QuarrydeepMap& map) const {
  // Text being typed belongs to the map shown here, so saving a different map leaves it
  // unfinished.
  if (&map == _map.get()) finishTyping();
}

void Window::BindToCurrentMap() {
  confirmPopup->ForceClose();
  endEditSessions();
  flow().DismissActionFlowAddNodeFormIfAny();
  flow().ClearActionFlowTreeExpansionCache();
  // The index from the former map may not fit this one. Index 5 in a map with three events becomes
  // 2, and -1 becomes 0, so binding selects the first event if nothing was selected.
  SelectTrigger(_selectedTriggerIndex);
  // Set silently, because the change handler would write the value back to the map and replace the
  // status text.
  tgl_scenarioEnabled->setSilent(_map && _map->scenarioData.enabled);
  RefreshScenarioUiAfterCommand();
  // Without a map, CanEditScenario has already written its own message. Otherwise this hint
  // replaces the "loaded" message, unless the selected event has an error.
  if (CanEditScenario()) setStatusUnlessWrong("Выбери событие слева или создай новое");
}

bool Window::CanEditScenario() {
  if (!_map) SetStatus("Сначала создай или загрузи карту");
  return bool(_map);
}

void Window::OnScenarioEnabledChanged(bool value) {
  if (!_map) return;
  _map->scenarioData.enabled = value;
  SetStatus(value ? "Система сценариев на карте включена (отдельные события по-прежнему учитывают "
                    "свой переключатель)."
                  : "Система сценариев на карте выключена — рантайм не запускается; отдельные "
                    "«Событие вкл» в данных сохранены.");
  tree().RefreshEventsList();
}

void Window::SetStatus(const std::string& text) { txt_status->text(inPlayersLanguage(text)); }

void Window::setStatusUnlessWrong(const std::string& text) {
  // With no event selected the error is empty, so the text is shown. The answer comes from the
  // stored report and is only as recent as the last validation.
  if (GetFirstValidationErrorForTrigger(GetSelectedTrigger()).empty()) SetStatus(text);
}

// --- Mistakes ---

void Window::RefreshScenarioValidationState() {
  // Emptied first, so that losing the map also removes the errors of the former one.
  _scenarioValidationReport = {};
  if (!_map) return;
  // The repair changes the map's own triggers and comes before validation, so the report describes
  // the repaired data.
  for (const Trigger& trigger : _map->scenarioData.triggers)
    if (trigger) QD_ScenarioData::RepairAmbiguousAlwaysTrueConditionTypesInTrigger(*trigger);
  _scenarioValidationReport =
      QD_ScenarioValidator::Validate(_map.get(), QD_CustomMenuCostUse::Editing);
}

std::string Window::GetFirstValidationErrorForTrigger(const Trigger& trigger) const {
  if (!trigger) return "";
  return QD_ScenarioEditorValidationUi::GetFirstErrorForTrigger(
      _scenarioValidationReport, GetTriggerIndexById(trigger->id), trigger.get());
}

// --- History ---

void Window::ExecuteScenarioCommand(std::unique_ptr<ICommand> command,
                                    const std::string& successStatus, bool showStatus) {
  // A null command is ignored together with its status text, so nothing is reported as done.
  if (!command) return;
  // The manager takes ownership of the command and keeps it for the history. Without a manager the
  // command is executed here and then destroyed, so there is no step to undo.
  if (const auto manager = InEditor_Manager::Instance)
    manager->Command_Push(std::move(command));
  else
    command->Execute();
  if (showStatus) setStatusUnlessWrong(successStatus);
}

void Window::RefreshScenarioUiAfterCommand() {
  // Written before the refresh, because the refresh may replace it with the event's first error.
  if (GetSelectedTrigger()) SetStatus("Событие загружено");
  RefreshScenarioVariableDependentUi();
}

void Window::EndConditionEditSession() {
  conditions().EndConditionEditSession();
  flow().forgetConditionEditor();
}

// --- The selected event ---

Window::Trigger Window::GetSelectedTrigger() const {
  const auto index = std::size_t(_selectedTriggerIndex);  // -1 is past the end
  // An entry of the list can itself be null, so a valid index does not guarantee an event.
  return _map && index < _map->scenarioData.triggers.size() ? _map->scenarioData.triggers[index]
                                                            : nullptr;
}

int Window::GetTriggerIndexById(const std::string& triggerId) const {
  // An empty id is rejected here, otherwise it would match an event whose id is still empty. If
  // several events share an id, the first one in the list is found.
  if (!_map || triggerId.empty()) return -1;
  const auto& triggers = _map->scenarioData.triggers;
  const auto isIt = [&](const Trigger& trigger) { return trigger && trigger->id == triggerId; };
  const auto found = std::ranges::find_if(triggers, isIt);
  return found == triggers.end() ? -1 : int(found - triggers.begin());
}

Window::Trigger Window::GetTriggerById(const std::string& triggerId) const {
  return _map && !triggerId.empty() ? findTrigger(_map->scenarioData, triggerId) : nullptr;
}

void Window::SelectTrigger(int index) {
  const int count = _map ? int(_map->scenarioData.triggers.size()) : 0;
  // An empty list is handled apart because the upper limit would be -1, below the lower one, which
  // std::clamp does not allow. With three events, 7 becomes 2 and -1 becomes 0, so clearing the
  // selection needs deselectTrigger.
  _selectedTriggerIndex = count == 0 ? -1 : std::clamp(index, 0, count - 1);
}

void Window::SelectTriggerByIndex(int index) {
  endEditSessions();
  SelectTrigger(index);
  RefreshScenarioUiAfterCommand();
}

void Window::deselectTrigger() {
  // Only the state changes here. The caller has to refresh whatever still shows the former event.
  endEditSessions();
  _selectedTriggerIndex = -1;
}

std::shared_ptr<const QD_ScenarioLogicFormatContext>
Window::CreateLogicFormatContextForSelectedTrigger() const {
  const Trigger trigger = GetSelectedTrigger();
  if (!trigger) return {};
  return std::make_shared<QD_ScenarioLogicFormatContext>(
      QD_ScenarioLogicFormatContext::ForMapAndTrigger(_map.get(), trigger.get()));
}

void Window::endEditSessions() {
  EndConditionEditSession();
  window_conditionEditor->CloseUnconditionally();  // may be open for a block of the flow
  flow().EndActionEditSession();
  flow().DismissActionFlowSwitchFormIfAny();
  _scenarioContextMenuPresenter->CloseIfOpen();
}

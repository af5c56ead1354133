// InEditor_UI_ScenarioWindow: data and functions for other windows of the editor.
#include "engine/ui/text/label.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/conditions/pools_window.h"
#include "game/editor/conditions/variables_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/open_map.h"
#include "game/editor/core/zone_ids.h"
#include "game/editor/events/conditions_list.h"
#include "game/editor/events/event_details.h"
#include "game/editor/events/events_tree.h"
#include "game/editor/events/marks.h"
#include "game/editor/events/scenario_window.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/context.h"

using Texts = std::vector<std::string>;
using Window = InEditor_UI_ScenarioWindow;

// --- Variables ---

Window::Trigger Window::GetTriggerForLocalVariableQueries() const {
  // An open action editor comes first, then an open condition editor, then the selection. An empty
  // id, or one whose event no longer exists, gives null and falls through to the next choice.
  if (const Trigger edited = GetTriggerById(flow().activeActionTriggerId())) return edited;
  if (const Trigger edited = GetTriggerById(conditions().activeConditionTriggerId())) return edited;
  return GetSelectedTrigger();
}

namespace {

// Returns null if there is no map or no event.
const QD_List<QD_ScenarioVariable>* variablesOf(const Window& window, QD_VariableScopes scope) {
  // The result points into the map's own data and is not a copy. It must not be kept beyond a
  // change of the map, the event or the list.
  if (!window.Scenario_GetMap()) return nullptr;
  if (scope == QD_VariableScopes::Global) return &window.Scenario_GetMap()->scenarioData.variables;
  // The local pointer ends with this function, but the map's list still owns the event, so the
  // returned address stays valid.
  const auto trigger = window.GetTriggerForLocalVariableQueries();
  return trigger ? &trigger->localVariables : nullptr;
}

}  // namespace

Texts Window::GetVariableIdsByScope(QD_VariableScopes scope) const {
  Texts ids;
  // Ids come in the order of the list, and duplicates are kept. Null entries and variables without
  // an id are left out.
  if (const auto* variables = variablesOf(*this, scope))
    for (const auto& variable : *variables)
      if (variable && !variable->id.empty()) ids.push_back(variable->id);
  return ids;
}

std::shared_ptr<QD_ScenarioVariable> Window::GetVariableByScopeAndId(
    QD_VariableScopes scope, const std::string& variableId) const {
  const auto* variables = variablesOf(*this, scope);
  // An empty id finds nothing, even if the list has a variable without an id. For duplicates the
  // first match is returned.
  if (!variables || variableId.empty()) return {};
  const auto isIt = [&](const auto& variable) { return variable && variable->id == variableId; };
  const auto found = std::ranges::find_if(*variables, isIt);
  return found == variables->end() ? nullptr : *found;
}

// Returns the event's first error without its label, as the status line is about this event anyway.
static std::string mistakeOf(const Window& window, const Window::Trigger& trigger) {
  std::string text = inPlayersLanguage(window.GetFirstValidationErrorForTrigger(trigger));
  if (text.empty()) return text;
  const std::string label = QD_ScenarioEditorValidationUi::BuildTriggerLabel(
      window.GetTriggerIndexById(trigger->id), trigger.get());
  // The separators after the label go too: with label "A", the text "A: | no name" loses five
  // characters and becomes "no name". If nothing follows the label, the search returns npos and
  // the whole text is erased. A text that does not start with the label stays as it is.
  if (text.starts_with(label)) text.erase(0, text.find_first_not_of(":| ", label.size()));
  return text;
}

void Window::RefreshScenarioVariableDependentUi() {
  const Trigger trigger = GetSelectedTrigger();
  // Read before the refresh, which renews the report. The comparison at the end needs to know what
  // was wrong until now.
  const std::string formerMistake = mistakeOf(*this, trigger);
  // Local variables are brought up to date before any part reads them for its lists.
  if (trigger) QD_ScenarioEventContext::SyncLocalVariablesForTrigger(*trigger);
  details().RefreshDetails();  // first, because it may repair the event
  tree().RefreshEventsList();
  conditions().RefreshLogicListUi();
  flow().RefreshActionFlowPanelVisibility();
  RefreshScenarioVariablesBrowserIfOpen();
  const std::string mistake = mistakeOf(*this, trigger);
  // A current error replaces any status. If the error is gone, the status changes only while it
  // still shows that error, so other messages survive. SetStatus passes its text through
  // inPlayersLanguage, so the comparison does the same.
  if (!mistake.empty())
    SetStatus(mistake);
  else if (!formerMistake.empty() && txt_status->text() == inPlayersLanguage(formerMistake))
    SetStatus("Событие загружено");
}

// --- Ids for lists ---

Texts Window::GetSpawnZoneIds() {
  const Texts ids = QD_MapEditorZoneIds::CollectSpawnZoneIds();
  // If HasRealZones rejects the collected ids, callers get an empty list instead of those entries.
  return QD_MapEditorZoneIds::HasRealZones(ids) ? ids : Texts();
}

Texts Window::GetCustomEventIdsForPicker() const {
  // This query and the two after it read the whole scenario, not just the selected event. Without
  // a map they return an empty list.
  return _map ? QD_ScenarioCustomEventIdQueries::CollectAllReferencedIds(_map->scenarioData)
              : Texts();
}

Texts Window::GetCustomMenuCallbackIdsForPicker() const {
  return _map ? QD_ScenarioCustomMenuCallbackQueries::CollectCallbackEventIds(_map->scenarioData)
              : Texts();
}

Texts Window::GetStartTimerIdsForPicker() const {
  return _map ? QD_ScenarioTimerIdQueries::CollectStartTimerIds(_map->scenarioData) : Texts();
}

// --- Variables and pools, also opened from the map's properties ---

// Otherwise, the tree could show events of a map that is no longer open.
bool Window::bindToOpenMap() {
  const Map map = openMap();
  // The same map is not bound again, so its selection and edit sessions stay as they are. The
  // result tells whether a map is open, not whether the binding changed.
  if (map && map != _map) setMap(map);
  return bool(map);
}

// Does nothing if the window has not been used yet.
void Window::followOpenMap() {
  const bool isUsed = _map || object().isActiveInHierarchy();
  // A null map is passed on here, unlike in bindToOpenMap, so that the window lets go of a map
  // that was closed.
  if (const Map map = openMap(); isUsed && map != _map) setMap(map);
}

void Window::Btn_OpenScenarioVariablesWindow() {
  std::string reason;
  if (!TryOpenScenarioVariablesEditor(reason))
    SetStatus(reason.empty() ? "Не удалось открыть окно переменных сценария." : reason);
}

bool Window::CanOpenScenarioVariablesEditorFromHub() const {
  // Only asks and binds nothing, so the map shown in this window does not change.
  return HasScenarioVariablesEditorReference() && openMap();
}

bool Window::TryOpenScenarioVariablesEditor(std::string& failureReason) {
  // Cleared first, because an empty reason is what counts as success below.
  failureReason.clear();
  if (!window_scenarioVariables)
    failureReason = "Назначь окно переменных сценария (window_scenarioVariables).";
  else if (!bindToOpenMap())
    failureReason = "Сначала создай или загрузи карту.";
  if (!failureReason.empty()) return false;
  OpenSubWindow(window_scenarioVariables);
  window_scenarioVariables->ShowForScenario(this);
  return true;
}

void Window::RefreshScenarioVariablesBrowserIfOpen() {
  if (window_scenarioVariables && window_scenarioVariables->object().isActiveInHierarchy())
    window_scenarioVariables->RefreshBrowserUi();
}

bool Window::TryGetCreatureSpawnPoolsUnavailableReason(std::string& reason) const {
  // True means unavailable, the opposite of the functions that try to open an editor. The text is
  // empty exactly when the result is false.
  reason.clear();
  if (!window_creatureSpawnPools)
    reason =
        "Creature Spawn Pools editor prefab is not assigned (_creatureSpawnPoolsWindowPrefab on "
        "the Scenario window).";
  else if (!openMap())
    reason = "Create or load a map to open Creature Spawn Pools from Map Properties.";
  return !reason.empty();
}

bool Window::CanOpenCreatureSpawnPoolsEditorFromHub() const {
  std::string reason;
  return !TryGetCreatureSpawnPoolsUnavailableReason(reason);
}

bool Window::TryOpenCreatureSpawnPoolsEditor(std::string& failureReason) {
  if (TryGetCreatureSpawnPoolsUnavailableReason(failureReason)) return false;
  // The result can be ignored, since the check above has already found an open map. The call is
  // still needed to move this window to that map.
  bindToOpenMap();
  // The pools window receives the action window before it is opened and shown.
  window_creatureSpawnPools->ValidateAndResolveBindings(window_actionEditor);
  OpenSubWindow(window_creatureSpawnPools);
  window_creatureSpawnPools->ShowForCurrentMap();
  return true;
}

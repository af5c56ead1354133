/*
 * Fills and runs a window that lists, in five tabs, what a session has recorded and what a runtime
 * reports about its state. Bind supplies both sources; without them, frame does nothing and rows
 * returns an empty list. While the window is open, frame calls refresh at an interval. There, rows
 * builds the whole list of the current tab anew, and the lines on screen are replaced if it
 * differs from shown_. The debug pause works through the engine's time scale and does not depend
 * on the window being open.
 */
#include "game/scenario/debug/debug_console.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/children.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "game/dungeon/run/game_manager.h"
#include "game/maps/file/settings.h"
#include "game/scenario/debug/debug_line.h"
#include "game/scenario/debug/debug_session.h"
#include "game/scenario/runtime/runtime.h"
#include "game/ui/kit/window_layer.h"

using Console = QD_ScenarioDebugConsoleUI;
using engine::Ref;

COMPONENT(QD_ScenarioDebugConsoleUI, _toggleKey, rootPanel, openButton, scrollRect, contentRoot,
          linePrefab, buttonOverview, buttonTrace, buttonVariables, buttonCreatureGroups,
          buttonValidation, buttonClearTrace, buttonPause, buttonClose, autoScroll, refreshInterval,
          validationLineMaxCollapsedChars, colorInfo, colorWarning, colorError, colorHeader,
          ClearTrace, ToggleDebugPause, ToggleConsole)

namespace {

// A new tab must be added here too: created connects the buttons of the listed tabs, and SetTab
// updates their marks.
constexpr Console::Tab tabs[] = {Console::Tab::Overview, Console::Tab::Trace,
                                 Console::Tab::Variables, Console::Tab::CreatureGroups,
                                 Console::Tab::Validation};

const char* yesNo(bool value) { return value ? "true" : "false"; }

// Replaces the trigger's id, used in logs, by its title.
std::string readable(const std::string& line, const QD_ScenarioRuntime& runtime) {
  // For example, "[SCENARIO][TRACE] Fired — trigger 'a1'" becomes "Fired — trigger '", the label
  // of a1 and the closing quote. A line that does not end this way only loses the prefix.
  constexpr std::string_view start = "[SCENARIO][TRACE] ", name = " — trigger '";
  std::string text = line.starts_with(start) ? line.substr(start.size()) : line;
  // The last match counts, since the id is expected at the end and the text before it could
  // contain the same words.
  const std::size_t found = text.rfind(name);
  if (found == text.npos || !text.ends_with('\'')) return text;
  const std::size_t from = found + name.size();
  // If the text ends with the opening quote, that quote has also passed as the closing one. from
  // then equals the size, and the length below would wrap around to a huge number.
  if (from + 1 > text.size()) return text;
  const std::string id = text.substr(from, text.size() - from - 1);
  // With a quote inside, the part is not taken for an id and stays as it is.
  if (id.find('\'') == id.npos)
    text.replace(from, id.size(), runtime.ResolveTriggerDisplayLabel(id));
  return text;
}

}  // namespace

// --- The panel ---

Ref<engine::Button> Console::buttonOf(Tab tab) const {
  // Indexed by the number of the tab, so the order must match the enum: Trace = 1 gives
  // buttonTrace.
  const Ref<engine::Button> buttons[] = {buttonOverview, buttonTrace, buttonVariables,
                                         buttonCreatureGroups, buttonValidation};
  return buttons[int(tab)];
}

void Console::created() {
  // Each handler holds its own copy of tab, because the loop variable is gone by the time of a
  // click.
  for (const Tab tab : tabs)
    buttonOf(tab)->onClick.add(this, std::function<void()>([this, tab] { SetTab(tab); }));
}

// Both sources are stored before SetTab, which reads them to fill the rows. The window ends up
// closed, and the tab chosen earlier is kept.
void Console::Bind(const Ref<QD_ScenarioDebugSession>& session,
                   const Ref<QD_ScenarioRuntime>& runtime) {
  _session = session;
  _runtime = runtime;
  addOpenButton();
  SetTab(_currentTab);
  CloseConsole();
}

void Console::addOpenButton() {
  const auto run = GameManager::Instance;
  // Bind may run again, but one button is enough. Without a run or its pause menu nothing is
  // created, and the next Bind tries again.
  if (opener_ || !openButton || !run || !run->PauseMenuContainer) return;
  opener_ = engine::spawn(openButton, run->PauseMenuContainer)->get<engine::Button>();
  opener_->onClick.add(this, &Console::OpenConsole);
}

void Console::SetTestModeEnabled(bool enabled) {
  if (!enabled) {
    // The pause must end here: once the sources are dropped, frame returns early and no longer
    // reads the toggle key.
    SetDebugPaused(false);
    _session = {};
    _runtime = {};
    CloseConsole();
  }
  // This button was spawned in the container of the pause menu, so it is switched separately.
  if (opener_) opener_->object().setActive(enabled);
  object().setActive(enabled);
}

void Console::ApplyTestModeDebugOptions(const QD_MapDebugSettings& debugSettings) {
  buttonVariables->object().setActive(debugSettings.showVariablesPanelInTestMode);
}

void Console::frame() {
  if (!_session || !_runtime) return;
  // Comes before the visibility check, because the key must also open a closed console.
  if (!_toggleKey.empty() && engine::input::keyPressed(_toggleKey)) ToggleConsole();
  // Closing a menu has resumed the game.
  if (engine::time::scale() > 0) _debugPauseActive = false;
  if (!IsConsoleVisible()) return;
  // Repeated in each frame, since a menu can open or close while the console is visible.
  shareDevices();
  // Unscaled time goes on while the debug pause holds the scale at 0. With an interval of 0.5, a
  // refresh at 10.0 is followed by one in the first frame from 10.5 on.
  if (engine::time::unscaledNow() < _nextRefreshUnscaled) return;
  _nextRefreshUnscaled = engine::time::unscaledNow() + refreshInterval;
  refresh();
}

// Above a menu, the console has keyboard and gamepad to itself. In the game, they control the hero,
// so the console only uses the pointer. Only there can the game be paused.
void Console::shareDevices() {
  const bool isOverGame = GameManager::isInGame();
  WindowLayer& layer = *rootPanel->get<WindowLayer>();
  layer.isDialog = !isOverGame;
  layer.firstSelected = isOverGame ? nullptr : &buttonOf(_currentTab)->object();
  buttonPause->interactable(isOverGame);
  const auto selected = engine::selection::get();
  // A button of the console may still be selected, for example from a click. Dropping the
  // selection keeps keys meant for the hero from acting on it.
  if (isOverGame && selected && selected->isBelow(*rootPanel)) engine::selection::clear();
}

bool Console::IsConsoleVisible() const { return rootPanel->isActive(); }

void Console::ToggleConsole() { IsConsoleVisible() ? CloseConsole() : OpenConsole(); }

void Console::OpenConsole() {
  // Done before the panel becomes active, so that its layer already has the right dialog flag and
  // first selection.
  shareDevices();
  rootPanel->setActive(true);
  SetTab(_currentTab);
}

void Console::CloseConsole() { rootPanel->setActive(false); }

void Console::SetTab(Tab tab) {
  _currentTab = tab;
  // Every tab button needs a child named "mark".
  for (const Tab one : tabs) buttonOf(one)->object().child("mark")->setActive(one == tab);
  buttonClearTrace->interactable(tab == Tab::Trace);
  refresh();
}

void Console::ClearTrace() {
  _session->ClearTrace();
  refresh();
}

// The game stays paused when the console is closed.
void Console::SetDebugPaused(bool paused) {
  // A second pause must not store the scale again: it is 0 by then, so the value to return to
  // would be replaced by 1.
  if (paused == _debugPauseActive) return;
  _debugPauseActive = paused;
  const float scale = engine::time::scale();
  // A scale of 0.5 is restored as 0.5. If time already stands still, 1 is stored, so that ending
  // the pause sets it running.
  if (paused) _timeScaleBeforeDebugPause = scale > 0 ? scale : 1;
  engine::time::scale(paused ? 0 : _timeScaleBeforeDebugPause);
}

// --- Rows ---

void Console::refresh() {
  Rows now = rows();
  // With equal rows the lines are left alone, so an unfolded issue stays open. A difference in a
  // single text or colour replaces all of them.
  if (now == shown_) return;
  shown_ = std::move(now);
  engine::destroyChildren(*contentRoot);
  for (const Row& row : shown_) {
    const auto line = engine::spawn(linePrefab, contentRoot)->get<QD_ScenarioDebugLineUI>();
    if (_currentTab == Tab::Validation)
      line->SetExpandableText(row.text, row.colour, validationLineMaxCollapsedChars);
    else
      line->SetText(row.text, row.colour);
  }
  // The new lines must be laid out before scrolling, as the end of the list depends on their
  // heights.
  engine::layout::rebuild(contentRoot->get<engine::RectTransform>());
  if (autoScroll && _currentTab == Tab::Trace) scrollRect->value({0, 0});
}

Console::Rows Console::rows() const {
  Rows rows;
  if (!_session || !_runtime) return rows;
  switch (_currentTab) {
    case Tab::Overview:
      addOverview(rows);
      break;
    case Tab::Trace:
      addTrace(rows);
      break;
    case Tab::Variables:
      addVariables(rows);
      break;
    case Tab::CreatureGroups:
      addGroups(rows);
      break;
    case Tab::Validation:
      addIssues(rows);
      break;
  }
  return rows;
}

void Console::addOverview(Rows& rows) const {
  // The scenario's counts come from one snapshot of the runtime; the validation counts and the
  // last event come from the session.
  const auto now = _runtime->GetDebugOverviewSnapshot();
  const auto count = [&](const char* what, int number) {
    rows.push_back({what + std::to_string(number), colorInfo});
  };
  // An empty text makes the line a low separator that cannot be selected.
  const Row gap{"", colorInfo};
  rows.push_back({"Overview", colorHeader});
  rows.push_back({std::string("Initialized: ") + yesNo(now.initialized), colorInfo});
  rows.push_back(gap);
  count("Triggers (data): ", now.triggerCount);
  count("Global variables: ", now.globalVariableCount);
  count("Local variable groups: ", now.localVariableGroupCount);
  count("Completed triggers: ", now.completedTriggersCount);
  count("Once-executed triggers: ", now.onceExecutedTriggersCount);
  count("Active repeat loops: ", now.activeRepeatLoopsCount);
  rows.push_back(gap);
  count("Validation errors: ", _session->ValidationErrorCount());
  count("Validation warnings: ", _session->ValidationWarningCount());
  rows.push_back(gap);
  rows.push_back({"Last emitted event:", colorHeader});
  const std::string& event = _session->LastEmittedEventSummary();
  rows.push_back({event.empty() ? "(none yet)" : event, colorInfo});
}

void Console::addTrace(Rows& rows) const {
  for (const std::string& line : _session->TraceLines())
    rows.push_back({readable(line, *_runtime), colorInfo});
  // The list arrives empty and gets no header here, so it is still empty only if the trace has no
  // lines.
  if (rows.empty()) rows.push_back({"(trace empty)", colorInfo});
}

void Console::addVariables(Rows& rows) const {
  rows.push_back({"Global variables (read-only; v1: locals не показаны)", colorHeader});
  rows.push_back({"", colorInfo});
  const auto variables = _runtime->GetDebugGlobalVariableRows();
  // The id gold with type Int and value 5 gives "gold [Int] = 5".
  for (const auto& one : variables)
    rows.push_back({one.id + " [" + one.valueType + "] = " + one.valueDisplay, colorInfo});
  if (variables.empty()) rows.push_back({"(no global variables)", colorInfo});
}

void Console::addGroups(Rows& rows) const {
  rows.push_back({"Creature groups (read-only)", colorHeader});
  rows.push_back({"", colorInfo});
  const auto groups = _runtime->GetDebugCreatureGroupRows();
  for (const auto& group : groups) {
    rows.push_back({"Group \"" + group.groupKey + "\"", colorHeader});
    rows.push_back({"  members=" + std::to_string(group.membersCount) +
                        " alive=" + std::to_string(group.aliveCount) +
                        " hasEverHadMembers=" + (group.hasEverHadMembers ? "True" : "False") +
                        " activeSpawnOps=" + std::to_string(group.activeSpawnOperations) +
                        " clearedEmitted=" + yesNo(group.clearedEmitted),
                    colorInfo});
    rows.push_back({"", colorInfo});
  }
  if (groups.empty()) rows.push_back({"(no creature groups tracked)", colorInfo});
}

void Console::addIssues(Rows& rows) const {
  rows.push_back({"Validation (read-only)", colorHeader});
  rows.push_back({"", colorInfo});
  const auto& issues = _session->ValidationIssues();
  // Issues keep the session's order; errors are not moved to the front.
  for (const auto& issue : issues)
    rows.push_back({(issue.isError ? "[ERROR] " : "[WARN] ") + issue.message,
                    issue.isError ? colorError : colorWarning});
  if (issues.empty()) rows.push_back({"(no validation issues recorded)", colorInfo});
}

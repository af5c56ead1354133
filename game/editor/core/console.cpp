/*
 * Drives the bottom panel, which shows either the log or the list of undo steps, and the rows of
 * that list. The saved mode and size are read back in started(); a change of mode goes through
 * showMod(), which clears the log rows and then fills the view that has become visible. Log lines
 * are kept in logsList, while the steps are not copied: each row is filled from the command list
 * and index of InEditor_Manager, so changes of the history have to be reported here before the
 * list shows them.
 */
#include "game/editor/core/console.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/widgets/recycling_list.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/view/tool_looks.h"
#include "game/foundation/players_language.h"
#include "game/foundation/prefs.h"

COMPONENT(InEditor_Console, maxConsoleLines, consoleRect, logView, consoleContainer,
          consoleLinePrefab, historyList, btn_changeState_up, btn_changeState_down, btn_debugLog,
          btn_undoHistory, ChangeConsoleMod, ChangeConsoleSize)
COMPONENT(InEditorConsole_HistoryButton, _btn_selectStep, _tmp_description,
          ButtonAction_SelectThisStep)

using engine::Colour;
using HistoryButton = InEditorConsole_HistoryButton;

namespace {

// Preference keys
constexpr char modKey[] = "inEditor_consoleMod", sizeKey[] = "inEditor_consoleSize";

}  // namespace

engine::Ref<InEditor_Console> InEditor_Console::Instance;

// --- Rows of steps ---

void HistoryButton::Initialize(const std::string& description, int index) {
  // Kept as given, before translation, because UpdateState() translates it again each time it sets
  // the marked or unmarked text.
  _description = description;
  _commandIndex = index;
  _tmp_description->text(inPlayersLanguage(description));
}

void HistoryButton::UpdateState(ButtonState state) {
  struct Look {
    float face, text;
  };
  // The current step is brightest, the steps before it are dimmer, and undone steps are darkest.
  const Look look = state == ButtonState::currentStep  ? Look{1, 0.95f}
                    : state == ButtonState::activeStep ? Look{0.7f, 0.85f}
                                                       : Look{0.35f, 0.6f};
  _btn_selectStep->get<engine::Image>()->colour = {look.face, look.face, look.face, 1};
  _tmp_description->text((state == ButtonState::currentStep ? " >> " : "") +
                         inPlayersLanguage(_description));
  _tmp_description->colour = {look.text, look.text, look.text, 1};
}

void HistoryButton::ButtonAction_SelectThisStep() {
  const auto manager = InEditor_Manager::Instance;
  // A row does nothing while the map is locked, even for scenario steps, which Btn_Undo() would
  // still allow.
  if (!manager || manager->isMapLocked()) return;
  engine::log::info("[UNDO-DEBUG][Button] Click cmdIndex=" + std::to_string(_commandIndex) +
                    " currentHistoryIndex=" + std::to_string(manager->HistoryIndex()) +
                    " cmdCount=" + std::to_string(manager->HistoryCommands().size()));
  // An index of -1 is passed on as it is and stands for the map before the first step.
  manager->Command_ForcedMoveTo(_commandIndex);
}

// --- Panel ---

void InEditor_Console::created() {
  Instance = this;
  // Connected here because started() may already reload the list, which needs this handler to fill
  // its rows.
  historyList->onFill.add(this, &InEditor_Console::fillHistoryRow);
}

void InEditor_Console::destroyed() {
  // If a newer panel has already taken over Instance, the old one must not clear it.
  if (Instance == this) Instance = {};
}

void InEditor_Console::started() {
  // Needed although the next line sets the mode: ChangeConsoleMod() returns early if the saved
  // mode is 0, the initial one, and the buttons and views would then stay unset.
  showMod();
  ChangeConsoleMod(FileBasedPrefs::GetInt(modKey, 0));
  const int last = int(ConsoleStates::FullScreen);
  // The saved number becomes an index into heights, so it is forced into the range of the enum: 7
  // becomes 3 and -2 becomes 0.
  resizeTo(ConsoleStates(std::clamp(FileBasedPrefs::GetInt(sizeKey, 1), 0, last)));
}

void InEditor_Console::ChangeConsoleSize(bool up) {
  const int last = int(ConsoleStates::FullScreen);
  resizeTo(ConsoleStates(std::clamp(int(_curState) + (up ? 1 : -1), 0, last)));
}

void InEditor_Console::resizeTo(ConsoleStates state) {
  // One target per ConsoleStates value, in the order of the enum.
  constexpr float heights[] = {-70, 0, 320, 580};
  _curState = state;
  btn_changeState_down->setActive(state != ConsoleStates::Hidded);
  btn_changeState_up->setActive(state != ConsoleStates::FullScreen);
  // Two slides at once would pull the panel towards different targets, so the earlier one is
  // stopped first.
  stop(sliding);
  sliding = start(SwipeConsoleRect(heights[int(state)]));
  FileBasedPrefs::SetInt(sizeKey, int(state));
}

engine::Routine InEditor_Console::SwipeConsoleRect(float targetY) {
  constexpr float speed = 40;  // per frame
  // The exact comparison relies on moveToward() landing on the target instead of passing it. From
  // 0 to 320 the slide takes 8 frames.
  while (consoleRect->anchored.y != targetY) {
    consoleRect->anchored.y = engine::moveToward(consoleRect->anchored.y, targetY, speed);
    consoleRect->size.y = std::max(0.f, consoleRect->anchored.y);  // keeps the lower edge in place
    co_await engine::nextFrame();
  }
  // The height of the panel has changed by now, so the current step is brought into view again.
  showCurrentStep();
}

void InEditor_Console::ChangeConsoleMod(int index) {
  if (index == int(_curMod)) return;
  _curMod = ConsoleMods(index);
  showMod();
  FileBasedPrefs::SetInt(modKey, index);
}

void InEditor_Console::showMod() {
  const bool isLog = _curMod == ConsoleMods::debugLog;
  showChosen(btn_debugLog, isLog);
  showChosen(btn_undoHistory, !isLog);
  logView->setActive(isLog);
  historyList->object().setActive(!isLog);
  // Also done when switching to the log, since the loop below would otherwise repeat lines that
  // already have rows.
  ClearConsole();
  if (!isLog) return RebuildHistoryFromManager();
  // Passing false matters: adding to logsList while this loop walks it would invalidate the
  // iteration. Going from oldest to newest leaves the newest line on top.
  for (const std::string& line : logsList) DebugLine(line, false);
}

// --- Log ---

void InEditor_Console::DebugLine(const std::string& line, bool addToConsole) {
  if (addToConsole) {
    logsList.push_back(line);
    if (std::ssize(logsList) > maxConsoleLines) logsList.pop_front();
  }
  // In history mode the line is only kept; its row is made when showMod() returns to the log.
  if (_curMod != ConsoleMods::debugLog) return;
  const auto row = engine::spawn(consoleLinePrefab, consoleContainer);
  row->siblingIndex(0);
  row->getInChildren<engine::Label>()->text(inPlayersLanguage(line));
  const int lines = consoleContainer->childCount();
  row->get<engine::Image>()->colour = Colour{0, 0, 0, lines % 2 == 1 ? 0.2f : 0.f};
  // New rows go in at index 0, so the last child is the oldest line.
  if (lines > maxConsoleLines) engine::destroy(consoleContainer->child(lines - 1));
}

void InEditor_Console::ClearConsole() { InEditor_Manager::DestroyChildsAfter(consoleContainer, 0); }

// --- History: one row for the map before the first step, and one per step ---

void InEditor_Console::fillHistoryRow(engine::SceneObject& row, int place) {
  using enum HistoryButton::ButtonState;
  const auto manager = InEditor_Manager::Instance;
  const auto& steps = manager->HistoryCommands();
  // Rows are shifted by one against the commands. With 3 commands and current index 1, places 0 to
  // 3 are steps -1 to 2: -1 and 0 are active, 1 is current and 2 is undone.
  const int step = place - 1, current = manager->HistoryIndex();
  const auto button = row.get<HistoryButton>();
  button->Initialize(historyLabel(step, step < 0 ? nullptr : steps[std::size_t(step)].get()), step);
  button->UpdateState(step == current ? currentStep : step < current ? activeStep : undoStep);
}

// The argument is not used, as the whole list is read again from the manager.
void InEditor_Console::AddHistoryItem(const ICommand&) { UpdateHistoryState(); }

void InEditor_Console::RemoveHistoryItem(int) { UpdateHistoryState(); }

void InEditor_Console::UpdateHistoryState() { RebuildHistoryFromManager(); }

void InEditor_Console::RebuildHistoryFromManager() {
  const auto manager = InEditor_Manager::Instance;
  // Nothing is lost by leaving in log mode, because showMod() calls this again when the history
  // becomes visible.
  if (!manager || _curMod != ConsoleMods::undoHistory) return;
  historyList->reload(int(manager->HistoryCommands().size()) + 1);
  showCurrentStep();
}

void InEditor_Console::showCurrentStep() {
  if (_curMod == ConsoleMods::undoHistory)
    historyList->show(InEditor_Manager::Instance->HistoryIndex() + 1);
}

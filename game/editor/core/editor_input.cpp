// InEditor_Manager: reads mouse, touch and keyboard in each frame.
#include <algorithm>
#include <cstdlib>
#include <span>
#include <utility>

#include "engine/input/devices.h"
#include "engine/input/letters.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/action_flow/scenario_commands.h"
#include "game/editor/actions/pick.h"
#include "game/editor/conditions/pools_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/drawing/tile_commands.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/placing/held_keys.h"
#include "game/editor/placing/selector_zone.h"
#include "game/editor/properties/map_window.h"
#include "game/foundation/cell_at.h"

namespace input = engine::input;
using engine::Int2;

namespace {

// Returns the cells on the line between two cells, including the last but not the first.
std::vector<Int2> cellsBetween(Int2 from, Int2 to) {
  const Int2 way = to - from;
  // The longer axis sets the number of steps, so neighbouring points are at most one cell apart on
  // either axis and the line has no gaps. From (0, 0) to (4, 2) there are 4 points: (1, 0.5), (2,
  // 1), (3, 1.5) and (4, 2). Equal cells give 0 steps and an empty result, without reaching the
  // division.
  const int steps = std::max(std::abs(way.x), std::abs(way.y));
  std::vector<Int2> cells;
  for (int i = 1; i <= steps; ++i)
    cells.push_back(cellAt(engine::Vec2(from) + engine::Vec2(way) * (float(i) / float(steps))));
  return cells;
}

bool isOpen(const auto& window) { return window && window->object().isActiveInHierarchy(); }

// Whether the author is in the scenario window, but not typing or answering a question.
bool isAtWorkOnScenario(const InEditor_System& system) {
  // Nothing may be selected, or something other than a text field; both count as not typing.
  const auto selected = engine::selection::get();
  const auto field =
      selected ? selected->get<engine::TextInput>() : engine::Ref<engine::TextInput>();
  const auto window = system.Window_Scenario;
  return isOpen(window) && !isOpen(window->confirmPopup) && !(field && field->isEditing());
}

bool isOfScenario(const std::vector<std::unique_ptr<ICommand>>& steps, int index) {
  // Callers pass -1 when nothing is left to undo and the size of the list when nothing is left to
  // redo, so both must give false before the element is read.
  const bool known = index >= 0 && index < std::ssize(steps);
  return known && dynamic_cast<const ScenarioCommand*>(steps[std::size_t(index)].get());
}

}  // namespace

void InEditor_Manager::frame() {
  const auto system = InEditor_System::Instance;
  if (!system) return;
  const bool severalFingers = input::touches().size() > 1;  // which move the view
  // Comes before the early returns below, so a window that opens during a stroke, or a second
  // finger, cannot leave the stroke unfinished once the button is up.
  if (isDrawing && (severalFingers || !input::mouseHeld(0))) finishStroke();
  RefreshClipboardActionButtonsState();
  // ConsumeEditorUpdateIfPicking() stands first so that it runs in each frame; behind the || it
  // would be skipped whenever a window is active.
  const bool rests = InEditor_ScenarioObjectPickSession::ConsumeEditorUpdateIfPicking() ||
                     system->IsAnyWindowActive();
  // Decided only at the moment of the press, so a drag that began on the interface does not count
  // as a press on the map when it leaves it.
  if (input::mousePressed(0))
    isPressed = !rests && !AnyAxis() && !engine::pointer::isOverInterface();
  if (rests) {
    // Copying, pasting and the like would act on the map behind the window, so only undo and redo
    // are read here, and not while a text field is being edited.
    if (isAtWorkOnScenario(*system)) readShortcuts(Shortcuts::HistoryAlone);
    return;
  }
  if (!isBusy()) readShortcuts(Shortcuts::All);
  const engine::Vec2 mouse = engine::CameraView::main()->toWorld(input::mouse());
  if (_currentTab == Tabs::Tiles) {
    if (CursorMod() && !AnyAxis()) selectTiles(mouse);
    // A click that cleared the selection must not go on to move the brush or draw in the same
    // frame.
    if (readRightButton(cellAt(mouse))) return;
  }
  if (severalFingers) {
    // Forgets the press, so that fingers which move the view do not also select or place
    // something.
    isPressed = false;
    return InEditor_SelectorZone::DestroyMesh();
  }
  if (CursorMod() && !AnyAxis()) return selectThings(mouse);
  // The tile may have been chosen before a map was open.
  if (!brushParent && IsTileDrawModeActive()) UpdateBrush(0);
  if (!brushParent || brushParent->childCount() == 0) return;
  _currentTab == Tabs::Tiles ? drawTiles(cellAt(mouse)) : placeThings(mouse);
}

// --- Undo and redo ---

// Returns whether a large window covers the map, or its author is picking a thing for an event. The
// toolbar and the list of steps can still be clicked then.
bool InEditor_Manager::isMapLocked() {
  const auto system = InEditor_System::Instance;
  // Without the editor's window nothing can cover the map. A true result therefore implies that
  // InEditor_System::Instance is set, which isStepAllowed() relies on.
  if (!system) return false;
  if (InEditor_ScenarioObjectPickSession::IsActive()) return true;
  const auto events = system->Window_Scenario;
  return isOpen(events) || isOpen(system->_windowMapProperties) ||
         (events && isOpen(events->window_creatureSpawnPools));
}

// While the map is locked, a step is allowed only if the scenario window is open and the step is a
// ScenarioCommand, so undoing there cannot change the covered map unnoticed.
bool InEditor_Manager::isStepAllowed(int step) const {
  return !isMapLocked() ||
         (isOpen(InEditor_System::Instance->Window_Scenario) && isOfScenario(_commandsList, step));
}

void InEditor_Manager::Btn_Undo() {
  // Ended before _commandIndex is read, so that the check below sees the history as it is
  // afterwards.
  FinishKeyboardArrowObjectNudgeIfActive();
  if (isStepAllowed(_commandIndex)) return Command_Undo();
  if (const auto events = InEditor_System::Instance->Window_Scenario; isOpen(events))
    events->SetStatus("Здесь нечего отменять");
}

void InEditor_Manager::Btn_Redo() {
  FinishKeyboardArrowObjectNudgeIfActive();
  // _commandIndex is the last step done, so the step to redo is the one after it, whereas
  // Btn_Undo() checks the index itself.
  if (isStepAllowed(_commandIndex + 1)) Command_Redo();
}

// Runs the first of these shortcuts that was pressed with Ctrl or Command.
void InEditor_Manager::readShortcuts(Shortcuts which) {
  if (!editorCtrlHeld()) return;
  const struct {
    const char* key;
    void (InEditor_Manager::*run)();
  } shortcuts[] = {
      {"Z", &InEditor_Manager::Btn_Undo},     {"Y", &InEditor_Manager::Btn_Redo},
      {"C", &InEditor_Manager::Command_Copy}, {"V", &InEditor_Manager::Command_Paste},
      {"X", &InEditor_Manager::Command_Cut},  {"D", &InEditor_Manager::Command_Duplicate}};
  // The order of the table matters: its first two entries must stay undo and redo, and a new
  // shortcut needs the 6 raised.
  for (const auto& shortcut : std::span(shortcuts).first(which == Shortcuts::All ? 6 : 2))
    if (input::keyPressed(input::keyPrinting(shortcut.key))) {
      FinishKeyboardArrowObjectNudgeIfActive();
      return (this->*shortcut.run)();
    }
}

// --- Selecting cells ---

void InEditor_Manager::selectTiles(engine::Vec2 mouse) {
  const bool overInterface = engine::pointer::isOverInterface();
  if (input::mousePressed(0) && !InEditor_SelectorZone::HasMesh()) {
    // Kept in screen coordinates, so leastDrag is measured on the screen whatever the zoom. It is
    // converted to the world in each frame of the drag.
    selZone_startPoint = input::mouse();
    isSelecting = !overInterface;
    // Holding Shift adds to the cells selected earlier.
    if (!input::keyHeld("Left Shift")) selectedTiles.clear();
  }
  const bool moved = (input::mouse() - selZone_startPoint).length() >= leastDrag;
  if (isSelecting && input::mouseHeld(0) && moved && !overInterface)
    SelectTilesZone(engine::CameraView::main()->toWorld(selZone_startPoint), mouse);
  // The exchange ends the selection and tells whether one had begun, so releasing a press that
  // started on the interface does nothing. A release without a drag toggles one cell; otherwise
  // the zone's mesh is removed.
  if (input::mouseReleased(0) && std::exchange(isSelecting, false)) {
    if (!moved && !overInterface && !InEditor_SelectorZone::HasMesh())
      toggleSelected(cellAt(mouse));
    else
      InEditor_SelectorZone::DestroyMesh();
  }
  UpdateAxis_Tiles();
  const bool erases = input::keyReleased("Delete") || input::keyReleased("Backspace");
  if (erases && !overInterface) EraseSelectedTilesAsEraser();
}

// Returns true if it has cleared the selection, which ends the frame.
bool InEditor_Manager::readRightButton(Int2 cell) {
  if (!input::mouseReleased(1) || engine::pointer::isOverInterface()) return false;
  // With nothing selected the right button picks the tile under the mouse, and false lets the
  // frame go on with it. With a selection, the first click only clears that.
  if (selectedTiles.empty()) {
    PickTile(cell);
    return false;
  }
  ResetTilesSelection();
  return true;
}

// --- Strokes ---

void InEditor_Manager::drawTiles(Int2 cell) {
  UpdateBrushPosition(cell, false);
  if (engine::pointer::isOverInterface())
    oldCursorPosition = cell;  // a returning stroke continues from there
  else if (input::mousePressed(0))
    beginStroke(cell);
  else if (isDrawing && cell != oldCursorPosition)
    continueStroke(cell);
}

void InEditor_Manager::beginStroke(Int2 cell) {
  using enum InEditor_System::BrushTypes;
  const auto type = InEditor_System::Instance->BrushType();
  isDrawing = true;
  oldCursorPosition = cell;
  // The whole stroke is one command, so it is undone as one step. It is appended before it runs
  // and must stay last in the list until finishStroke(). An eraser is the same command with a null
  // tile, and a fill passes a marker in place of the width.
  _commandsList.push_back(
      std::make_unique<Command_DrawTile>(cell, type == Fill ? Command_DrawTile::fill : brushWidth(),
                                         type == Eraser ? nullptr : DrawedTile));
  Command_ExecuteLast();
}

// The mouse can cross several cells per frame.
void InEditor_Manager::continueStroke(Int2 cell) {
  const bool fills = InEditor_System::Instance->BrushType() == InEditor_System::BrushTypes::Fill;
  // A fill takes only the cell that was reached, while other brushes take each cell on the way
  // there.
  const auto path = fills ? Cells{cell} : cellsBetween(oldCursorPosition, cell);
  oldCursorPosition = cell;
  for (const Int2 next : path) {
    // The cast throws std::bad_cast if another kind of command was appended during the stroke.
    dynamic_cast<Command_DrawTile&>(*_commandsList.back()).UpdateData(next, brushWidth());
    // Runs once per cell, because UpdateData() is given one cell at a time.
    Command_ExecuteLast();
  }
}

void InEditor_Manager::finishStroke() {
  isDrawing = false;
  Command_ListLast();
}

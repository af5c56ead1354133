/*
 * Runs the single pick, whose whole state is the variable pick. Starting one stores the callbacks,
 * hides the scenario window with those opened from it, and creates the hint object;
 * ConsumeEditorUpdateIfPicking then has to be called every frame to read keys and clicks. A click
 * that yields an id ends in take, while cancelling ends in EndSession without calling apply. Both
 * clear the state before they destroy the hint and call refresh. The ping functions are
 * independent of this and move the camera to something with a known id.
 */
#include "game/editor/actions/pick.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets/debug_gui.h"
#include "game/editor/actions/pick_targets.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/object_setup.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/view/editor_camera.h"
#include "game/foundation/lists.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/object_id.h"

COMPONENT(InEditor_ScenarioObjectPickHud)

namespace input = engine::input;
using engine::Ref;
using engine::SceneObject;
using Session = InEditor_ScenarioObjectPickSession;
using Kind = QD_ScenarioPickKind;
using Mode = QD_MapObjectDropdownMode;
using Inactive = SceneObject::Inactive;

namespace {

struct State {
  bool isActive = false;
  Kind kind = Kind::MapObject;
  Mode mode = Mode::InteractableOnly;
  Session::Apply apply;
  Session::Refresh refresh;
  std::vector<Ref<SceneObject>> windows;  // hidden during the pick
  Ref<SceneObject> hud;

  // Also hides the windows opened from it, which can be inside or beside it.
  void hide(const InEditor_UI_Window& window) {
    // Skips windows that are already closed, so that restoring does not open them.
    for (const auto& inner : window.openedWindows)
      if (inner && inner->object().isActive()) hide(*inner);
    windows.push_back(&window.object());
    windows.back()->setActive(false);
  }
  void restoreWindows() const { setAllActive(windows, true); }
} pick;

void log(const std::string& text) { engine::log::info("[ScenarioPick] " + text); }
void warn(const std::string& text) { engine::log::warning("[ScenarioPick] " + text); }

void begin(Kind kind, Mode mode, const Session::Apply& apply, const Session::Refresh& refresh) {
  // Must come before hiding: the windows hidden by the old pick would be skipped as inactive and
  // never be restored.
  if (pick.isActive) Session::EndSession(true);
  const auto window = InEditor_UI_ScenarioWindow::TryGetInstance();  // warns if there is none
  if (!window) return;
  // Assigned before hide, which adds to pick.windows; the other way round the list would be lost.
  pick = {.isActive = true, .kind = kind, .mode = mode, .apply = apply, .refresh = refresh};
  pick.hide(*window);
  pick.hud = engine::createObject("ScenarioObjectPickHud");
  pick.hud->add<InEditor_ScenarioObjectPickHud>();
}

void cancel(const char* how) {
  Session::EndSession(true);
  log(how);
}

// The pick stays active, so the author can go on and click something else.
void refuse(const std::string& reason) {
  engine::log::warning(reason);
  if (const auto window = InEditor_UI_ScenarioWindow::TryGetInstance())
    window->Scenario_SetStatus(reason);
}

void take(const std::string& id) {
  // A copy, because apply may change pick, and because the callbacks and windows are still needed
  // after pick is cleared below.
  const State done = pick;
  if (done.apply) done.apply(id);
  const auto editor = InEditor_Manager::Instance;
  if (editor && editor->CurrentMap) editor->CurrentMap->MarkEditorSessionDirty();
  // The windows come back first, so refresh works on visible ones. By then pick is also cleared,
  // so refresh sees no active pick and may start another.
  done.restoreWindows();
  pick = {.kind = done.kind, .mode = done.mode};
  if (done.hud) engine::destroy(done.hud);
  if (done.refresh) done.refresh();
  log(done.kind == Kind::MapCreature ? "Assigned map creature id." : "Assigned object id.");
}

// Closes the innermost windows first.
void close(InEditor_UI_Window& window) {
  // Iterates over a copy, because closing an inner window may change the list.
  for (const auto& inner : std::vector(window.openedWindows))
    if (inner && inner->object().isActive()) close(*inner);
  window.Btn_Close();
}

void closeScenarioWindows() {
  if (const auto window = InEditor_UI_ScenarioWindow::TryGetInstance()) close(*window);
}

void focus(engine::Vec2 place) {
  const auto camera = engine::CameraView::main();
  // Keeps the current zoom, or uses 8 without a main camera.
  const float size = camera ? camera->size : 8;
  if (const auto controller = InEditor_CameraController::Instance)
    controller->SetViewInstant(place, size);
  else if (camera)
    camera->object().position({place.x, place.y, camera->object().position().z});
}

}  // namespace

// --- Picking ---

bool Session::IsActive() { return pick.isActive; }
Kind Session::PickKind() { return pick.kind; }

void Session::BeginPick(Mode filterMode, const Apply& applySelection, const Refresh& refreshUi) {
  begin(Kind::MapObject, filterMode, applySelection, refreshUi);
}

void Session::BeginPickCreature(const Apply& applySelection, const Refresh& refreshUi) {
  // The mode is only a filler here, because creatures are resolved without it.
  begin(Kind::MapCreature, Mode::InteractableOnly, applySelection, refreshUi);
}

bool Session::ConsumeEditorUpdateIfPicking() {
  if (!pick.isActive) return false;
  if (input::keyPressed("Escape")) return cancel("Cancelled (Esc)."), true;
  if (input::mousePressed(1)) return cancel("Cancelled (RMB)."), true;
  // Returns true even without a usable click, so the map ignores the mouse for the whole pick.
  // Clicks on the interface are left to the interface, which includes the toolbar's cancel button.
  if (!input::mousePressed(0) || engine::pointer::isOverInterface()) return true;
  const auto camera = engine::CameraView::main();
  const auto hits = QD_ScenarioObjectPickResolve::GetCollidersUnderCursor(
      camera ? camera->toWorld(input::mouse()) : engine::Vec2());
  if (hits.empty()) {
    log("No collider under cursor (same layers as object selection).");
    return true;
  }
  std::string id, reason;  // why the first hit cannot be chosen
  // Tries the hits in order and stops at the first that fits. For a rock without an id in front of
  // a chest with one, the chest is chosen; if a zone is behind the rock instead, it is skipped and
  // the rock's reason is shown.
  const bool isFound = std::ranges::any_of(hits, [&](const auto& hit) {
    // A click on something without an id must not choose the zone around it.
    if (!reason.empty() && InEditor_MapObjectEditorSetup::IsZone(*hit)) return false;
    std::string why;
    const bool fits =
        pick.kind == Kind::MapCreature
            ? QD_ScenarioCreaturePickResolve::TryResolveMapCreatureId(hit, id, why)
            : QD_ScenarioObjectPickResolve::TryResolveUniqueId(hit, pick.mode, id, why);
    if (reason.empty()) reason = why;
    return fits;
  });
  isFound ? take(id) : refuse(reason);
  return true;
}

void Session::EndSession(bool restore) {
  // Clears pick before anything is called, so refresh already sees the pick as ended. Without an
  // active pick the taken state is empty and nothing happens.
  const State ended = std::exchange(pick, {});
  if (restore) ended.restoreWindows();
  if (ended.hud) engine::destroy(ended.hud);
  if (ended.refresh) ended.refresh();
}

void Session::CancelFromToolbar() {
  if (pick.isActive) cancel("Cancelled.");
}

// --- Showing a position ---

void Session::TryPingUniqueId(const std::string& uniqueId, bool closeWindows) {
  if (uniqueId.empty()) return warn("Ping: empty id.");
  // The windows are closed before the search, so they stay closed even if nothing is found.
  if (closeWindows) closeScenarioWindows();
  // Includes inactive objects, so that a removed object gets its own message instead of being
  // reported as missing.
  for (const auto& identity : engine::findAll<UniqueObjOnScene>(Inactive::Include)) {
    if (identity->persistedScenarioId != uniqueId) continue;
    if (!identity->object().isActiveInHierarchy())
      return warn("Ping: object is disabled (removed from map).");
    focus(QD_ScenarioObjectPickResolve::GetFocusWorldPosition(identity));
    return log("Ping: " + identity->object().name);
  }
  warn("Ping: no object with id '" + uniqueId + "' on scene.");
}

void Session::TryPingMapCreatureId(const std::string& mapCreatureId, bool closeWindows) {
  if (mapCreatureId.empty()) return warn("Ping creature: empty id.");
  if (closeWindows) closeScenarioWindows();
  Ref<SceneObject> host;
  // As for objects, the search includes inactive creatures to tell a disabled one from an unknown
  // id.
  if (!QD_ScenarioMapCreatureIdentity::TryFindHostByMapCreatureId(mapCreatureId, host,
                                                                  Inactive::Include))
    return warn("Ping creature: not found for id '" + mapCreatureId + "'.");
  if (!host->isActiveInHierarchy())
    return warn("Ping creature: creature is disabled (removed from map).");
  focus(QD_ScenarioCreaturePickResolve::GetFocusWorldPosition(
      host->get<QD_ScenarioMapCreatureIdentity>()));
  log("Ping creature: " + host->name);
}

// --- Hint ---

void InEditor_ScenarioObjectPickHud::frame() {
  constexpr float width = 520, top = 60;  // below the toolbar, where the pick can be cancelled too
  const engine::Vec2 screen(engine::window::size());
  // The interface is 720 units high whatever the window's size. At 1920 x 1080 it is 1280 wide, so
  // the box starts at (1280 - 520) / 2 = 380.
  const float left = (720 * screen.x / screen.y - width) / 2;
  engine::debug_gui::box({left, top, width, 36});
  engine::debug_gui::label(
      {left + 8, top + 8, width - 16, 36},
      engine::texts::translate(pick.kind == Kind::MapCreature ? "UI/MapEditor/PickCreature"
                                                              : "UI/MapEditor/PickObject"));
}

void InEditor_ScenarioObjectPickHud::destroyed() {
  // If a new pick already has its own hint, the late end of an old one must not clear it.
  if (!pick.hud || pick.hud.get() == &object()) pick = {};  // no callbacks: the windows are gone
}

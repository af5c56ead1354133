/*
 * Draws the minimap on request and keeps its view over the dungeon floor. An image asks the
 * controller for a picture in its late frame; that switches the camera on, and the camera's own
 * after-render handler switches it off again. Zoom changes go through UpdateMapBorder, which sizes
 * the camera, stores the zoom and gives the follower its borders. Panning stops the follower and
 * moves the same object within those borders. The remaining components resize the map panel,
 * follow or pull objects, feed the fog material and report visibility.
 */
#include "game/dungeon/camera/minimap_camera.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/net/chat.h"
#include "game/ui/hud/top_bar.h"

COMPONENT(FollowForCharacter, playerID, useBorder, offset, minBorder, maxBorder, target, stop)
COMPONENT(MinimapController, _ffc, minFov, maxFov, currentFov, cam, ButtonZoomIn, ButtonZoomOut)
COMPONENT(MinimapImage, fullscreen)
COMPONENT(MinimapMove, translateSpeed)
COMPONENT(ResizeUI, targetUI, minSizeMod, maxSizeMod)
COMPONENT(FollowForObject, target, offset, localSpaceOffset, destroyWithoutTarget, destroyRoot)
COMPONENT(MoveToPlayer, target)
COMPONENT(FogOfWarPlayer, FogOfWarRenderer, number, pos)
COMPONENT(ObjectIsVisible)

using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

namespace {

// Written on each border update, so the zoom outlives the run.
constexpr const char* storedZoom = "currentFov";
// Holds a factor of the panel's initial size, not a length.
constexpr const char* storedScale = "uiMiniMapScaleMod";

// Clamps a place, or returns the centre if `low` exceeds `high`: the view is larger than the floor.
Vec2 clampOrCentre(Vec2 place, Vec2 low, Vec2 high) {
  // The test comes first because std::clamp is undefined for reversed limits. Each axis is decided
  // alone, so a narrow floor can be centred across and still scroll along. With a floor 20 wide
  // and a zoom of 15, the limits are 13 and 5, which gives 9.
  const auto along = [](float at, float from, float to) {
    return from > to ? (from + to) / 2 : std::clamp(at, from, to);
  };
  return {along(place.x, low.x, high.x), along(place.y, low.y, high.y)};
}

}  // namespace

void FollowForCharacter::frame() {
  const auto hero = GameManager::localHero(playerID);
  if (!hero) return;
  // Fills an empty target just once; a target that was set from outside is kept.
  if (!target) target = &hero->object();
  // While stopped, the position belongs to MinimapMove, which would otherwise be overruled here.
  if (engine::time::scale() == 0 || stop) return;
  targetPos = target->position() + offset;
  if (useBorder) targetPos = clampOrCentre(targetPos, minBorder, maxBorder);
  object().position({targetPos.x, targetPos.y, 0});
}

// Passing an empty target makes the next frame fall back to the local hero.
void FollowForCharacter::SetTarget(Ref<SceneObject> characterTarget, int) {
  target = characterTarget;
}

// --- The camera ---

Ref<MinimapController> MinimapController::Instance;

void MinimapController::started() {
  Instance = this;
  _ffc = get<FollowForCharacter>();
  // Comes before the handler below, since this call is what finds the camera when none is
  // assigned.
  UpdateMapBorder(true);
  if (cam) cam->afterRender.add(this, [this] { cam->setEnabled(false); });
  // Without a floor the borders are unknown, so a routine repeats the update once there is one.
  if (FloorSize().x == 0) start(WaitForFloor());
}

engine::Routine MinimapController::WaitForFloor() {
  while (FloorSize().x == 0) co_await engine::seconds(0.05);
  UpdateMapBorder(true);
}

// Returns zeros while the generator or its floor is missing; callers test x for this.
Int2 MinimapController::FloorSize() {
  const auto generator = Generation::Instance;
  if (!generator || !generator->floor) return {};
  return {generator->floor->GetWidth(), generator->floor->GetHeight()};
}

// Loads once. A second load would replace a zoom that a button has just changed, as the buttons
// alter currentFov before UpdateMapBorder calls this.
void MinimapController::LoadDefaultFov() {
  if (!std::exchange(defaultFovLoaded, true)) currentFov = FileBasedPrefs::GetFloat(storedZoom, 10);
}

// The order matters: load, clamp, apply to the camera, store, then derive the borders from the
// final zoom.
void MinimapController::UpdateMapBorder(bool useClamp) {
  if (!cam) cam = object().getInChildren<engine::CameraView>();
  LoadDefaultFov();
  // The full-screen map has its own range: limits of 8 and 17 become 11 and 23 there.
  if (useClamp)
    currentFov = fullscreen ? std::clamp(currentFov, minFov + 3, maxFov + 6)
                            : std::clamp(currentFov, minFov, maxFov);
  if (cam) cam->size = currentFov;
  FileBasedPrefs::SetFloat(storedZoom, currentFov);
  if (!_ffc) return;
  const Int2 floor = FloorSize();
  _ffc->useBorder = floor.x > 0;  // false in boss halls: they are not generated
  // The borders limit the centre of the view, so they shrink as the zoom grows. On a floor of 60
  // by 40 at zoom 10, x stays within 8 to 50 and y within 8 to 30.
  _ffc->minBorder = {currentFov - 2, currentFov - 2};
  if (floor.x > 0) {
    _ffc->maxBorder = Vec2(floor) - Vec2{currentFov, currentFov};
    if (_ffc->maxBorder.x > 0) updated = true;
  }
}

// A smaller value shows fewer cells, hence a closer view. Going past the limit is undone by the
// clamp.
void MinimapController::ButtonZoomIn() {
  currentFov -= 1;
  UpdateMapBorder(true);
}

void MinimapController::ButtonZoomOut() {
  currentFov += 1;
  UpdateMapBorder(true);
}

// Values out of range are pulled back: with the default limits, 30 becomes 17, or 23 in full
// screen.
void MinimapController::SetFov(int i) {
  currentFov = float(i);
  UpdateMapBorder(true);
}

// Uses half the floor's width as the zoom and moves to the middle: 60 by 40 gives zoom 30 at (30,
// 20). Without a floor, the current zoom is applied again.
void MinimapController::SetFov() {
  if (const Int2 floor = FloorSize(); floor.x > 0) {
    const Int2 middle{floor.x / 2, floor.y / 2};
    currentFov = float(middle.x);
    object().position({float(middle.x), float(middle.y), -10});
  }
  // Clamping would cut a zoom of 30 back to the limit and hide part of the floor.
  UpdateMapBorder(false);
}

void MinimapController::EnableFollow(bool b) {
  if (_ffc) _ffc->stop = !b;
}

Ref<engine::Picture> MinimapController::Picture(Int2 pixels) {
  constexpr double restingSeconds = 0.045;  // between pictures while the view stands still
  if (!cam || !cam->target || pixels.x < 1 || pixels.y < 1) return {};
  const Vec3 view{object().position().x, object().position().y, cam->size};
  // Unscaled time keeps the map refreshing while the game is paused.
  const double now = engine::time::unscaledNow();
  // The resize stands first so that short-circuiting cannot skip it. A moving or zooming view is
  // drawn at each call; a still one at 60 frames per second about every third frame, as 50 ms is
  // the first multiple above 45.
  if (cam->target->resize(pixels) || view != drawnView_ || now - drawnAt_ > restingSeconds) {
    drawnView_ = view;
    drawnAt_ = now;
    cam->setEnabled(true);
  }
  return cam->target->picture();
}

void MinimapImage::lateFrame() {
  const auto map = MinimapController::Instance;
  const auto image = get<engine::Image>();
  const Vec2 size = get<engine::RectTransform>()->onScreen().size();
  // Just the image that matches the controller's mode asks for a picture. Two images of different
  // sizes would otherwise keep resizing the one target.
  image->picture = map && map->fullscreen == fullscreen
                       ? map->Picture({engine::toIntNearest(size.x), engine::toIntNearest(size.y)})
                       : nullptr;
  // Full transparency hides the image while it has no picture.
  image->colour.a = image->picture ? 1 : 0;
}

// --- Panning and resizing ---

void MinimapMove::enabled() {
  const auto map = MinimapController::Instance;
  if (!map)
    return engine::log::error(
        "<color=red>[ERROR in MinimapMove.OnEnable]:</color> MinimapController.Instance is null");
  targetTransform = &map->object();
  // A running follower would put the map back over the hero in each frame and undo the panning.
  map->EnableFollow(false);
}

// Once following resumes, the follower's next active frame brings the view back to its target.
void MinimapMove::disabled() {
  if (MinimapController::Instance) MinimapController::Instance->EnableFollow(true);
}

void MinimapMove::frame() {
  const auto map = MinimapController::Instance;
  if (!map || !map->fullscreen || !KeyBinding::Instance) return;
  // The key that opens the map also closes it. On a gamepad, that button zooms.
  const auto* player = KeyBinding::GetPlayer(KeyBinding::Instance->lastActivePlayer());
  // The chat test keeps a typed letter from closing the map.
  if (player && !KeyBinding::menusUseGamepad() && !ChatSystem::IsFocused() &&
      player->pressed("UINextRightTop"))
    return GameManager::Instance->rightBar->ShowMapScreen(false);
  // Panning covers 18 units per second at full deflection (0.3 times 60), in unscaled time, so it
  // also works in a pause. Zooming takes precedence over it within a frame.
  const InputData& in = KeyBinding::Instance->InputData();
  Vec2 direction = KeyBinding::menusUseGamepad() ? in.movementDirection : Vec2{};
  // The second direction counts when the first is zero, which includes all input without a
  // gamepad.
  if (direction == Vec2{}) direction = in.rotateDirection;
  if (in.mouseScrollWheel > 0 || in.WasPressed.Btn_Up.triggered())
    map->ButtonZoomIn();
  else if (in.mouseScrollWheel < 0 || in.WasPressed.Btn_Down.triggered())
    map->ButtonZoomOut();
  else  // also when zero: zooming may have moved the map beyond its borders
    Move(direction * (0.3f * 60 * engine::time::unscaledDelta()));
}

void MinimapMove::dragged(const engine::PointerEvent& event) {
  const auto map = MinimapController::Instance;
  const float pixels = get<engine::RectTransform>()->onScreen().height;
  // Twice the zoom is the visible height in cells, so this converts pixels to cells: at zoom 10 on
  // an image 400 pixels high, 40 pixels are 2 cells. The minus sign moves the camera against the
  // drag, and the map along with it.
  if (map && pixels > 0) Move(event.moved * (-translateSpeed * 2 * map->GetFOV() / pixels));
}

void MinimapMove::Move(Vec2 direction) {
  const auto follower = targetTransform ? targetTransform->get<FollowForCharacter>() : nullptr;
  if (!follower) return;
  minPosition = follower->minBorder;  // changes with the zoom
  maxPosition = follower->maxBorder;
  const Vec3 from = targetTransform->position();
  // Turning the step by the map's angle keeps directions relative to the picture when the map is
  // rotated.
  Vec2 to = Vec2(from) + direction.turned(targetTransform->angle());
  if (follower->useBorder) to = clampOrCentre(to, minPosition, maxPosition);
  targetTransform->position({to.x, to.y, from.z});
}

void ResizeUI::created() {
  // Must be read before the stored factor is applied, as it is the base for the limits and for
  // saving.
  defaultScale = targetUI->size;
  targetUI->size =
      defaultScale * std::clamp(FileBasedPrefs::GetFloat(storedScale, 1), minSizeMod, maxSizeMod);
  OnResizeDrag();
}

void ResizeUI::dragged(const engine::PointerEvent& event) {
  // Subtracting the converted origin leaves a pure movement, without the panel's own offset.
  const Vec2 moved = targetUI->fromScreen(event.moved) - targetUI->fromScreen({});
  // One value serves both axes. A movement of (30, 10) shrinks the panel by 5 each way; (-20, -10)
  // enlarges it by 10.
  Resize(0.5f * std::min(moved.x, moved.y));
}

void ResizeUI::Resize(float value) {
  if (defaultScale == Vec2{}) return;  // not shown yet
  resultScale = clampOrCentre(targetUI->size - Vec2{value, value}, defaultScale * minSizeMod,
                              defaultScale * maxSizeMod);
  targetUI->size = resultScale;
  OnResizeDrag();
}

void ResizeUI::SaveScale() {
  // Without a resize there is nothing to store. A width of 300 on an initial 200 is saved as 1.5,
  // which created() applies to both axes.
  if (resultScale != Vec2{}) FileBasedPrefs::SetFloat(storedScale, resultScale.x / defaultScale.x);
}

// --- Small followers ---

void FollowForObject::frame() {
  if (engine::time::scale() == 0) return;
  if (target) {
    // The offset's depth is left out of the turn.
    const Vec2 aside = Vec2(offset).turned(localSpaceOffset ? target->angle() : 0);
    return object().position(target->position() + Vec3{aside.x, aside.y, offset.z});
  }
  if (!destroyWithoutTarget) return;
  // With destroyRoot, climbs to the topmost ancestor, so the whole hierarchy goes with the target.
  Ref<SceneObject> gone(&object());
  while (destroyRoot && gone->parent()) gone = gone->parent();
  engine::destroy(gone);
}

void MoveToPlayer::physicsStep() {
  const auto run = GameManager::Instance;
  const auto hero = run ? run->Player_Nearest(object().position()) : Ref<Character>();
  const auto parent = object().parent();
  if (!hero || !parent) return;
  target = &hero->object();
  const Vec2 way = target->position() - object().position();
  distance = way.squaredLength();
  // The distance is squared, so this means within 2 units. The step is proportional to the gap, so
  // the pull weakens as the hero gets nearer.
  if (distance < 4)
    parent->position(parent->position() + Vec3(way.turned(parent->angle()) * engine::time::step()));
}

void FogOfWarPlayer::lateFrame() {
  pos.x = object().position().x;
  // The scene's y goes into z, and pos.y is left as it was set. For number 1 the property is
  // "_Player1_Pos".
  pos.z = object().position().y;
  if (FogOfWarRenderer && FogOfWarRenderer->material)
    FogOfWarRenderer->material->colour("_Player" + std::to_string(number) + "_Pos",
                                       {pos.x, pos.y, pos.z, 0});
}

void ObjectIsVisible::frame() {
  // One visible renderer is enough; an object without renderers counts as invisible.
  visible = std::ranges::any_of(object().getAll<engine::Renderer>(),
                                [](const Ref<engine::Renderer>& part) { return part->visible(); });
}

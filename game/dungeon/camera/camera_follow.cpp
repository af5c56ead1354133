// Where the cameras go, and how two players share the screen.
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/rect_transform.h"
#include "game/camp/people/dialogue_system.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

// A boss counts as near up to about 7.7 units: at 7 the square is 49 and it pulls the view, at 8
// it is 64 and it does not.
constexpr float reachOfBoss = 60;  // squared
constexpr float dialogueShift = 3;
constexpr float belowTheBars = 0.8f;  // moves the shared view up, since bars cover its top

Vec2 middle(Vec2 a, Vec2 b) { return (a + b) / 2; }

// The object must exist, so callers check the reference first.
Vec2 placeOf(const Ref<SceneObject>& object) { return object->position(); }

void place(const CameraController& rig, const Ref<engine::CameraView>& camera, Vec2 at) {
  // The fixed depth keeps the camera in front of the scene when it moves in the plane.
  if (camera) camera->object().position({at.x, at.y, rig.camOffset_Z});
}

// Returns how far to shift the view to make room for a window. The hero always stays in view.
float sidewaysShift(const Ref<engine::CameraView>& camera, float cells) {
  // With a size of 5 and an aspect of 0.8, as in half a screen, the limit is 2.4, so a wanted
  // shift of 3 is cut. A wide view of aspect 1.6 allows 4.8 and leaves it alone.
  return camera ? std::min(cells, 0.6f * camera->size * camera->aspect()) : cells;
}

// Whether the game goes on beside the open bag. The view then shifts, so that the hero is visible.
bool isBagBeside(const CameraController& rig, const GameManager& run) {
  return rig.inventoryOffset && run.Inventory && run.Inventory->autoUpdateStats;
}

// Whether the player is choosing an answer while two share the screen. The mouse then moves to the
// answers, and following it would move the view away from the hero.
bool choosesAnswer(int player) {
  return KeyBinding::localPlayerCount() > 1 && DialogueSystem::isOpenFor(player);
}

bool followsMouse(const CameraController& rig, int player) {
  // Just the first player can follow the mouse, which is why callers ask MouseOffset for player 0.
  return player == 0 && rig.smartCamera && SettingsManager::input_type() == InputTypes::PC &&
         !choosesAnswer(player) && (!KeyBinding::Instance || !KeyBinding::Instance->isGamepad()) &&
         KeyBinding::MousePosition() != Vec2{};  // zero until the mouse has moved
}

// Returns the boss to keep in view, if it is near this hero.
Ref<SceneObject> pullingBoss(const CameraController& rig, Vec2 hero) {
  const auto& boss = rig.overrideTarget;
  return rig.useBossArenaOffset && boss && boss->isActiveInHierarchy() &&
                 (placeOf(boss) - hero).squaredLength() < reachOfBoss
             ? boss
             : nullptr;
}

Vec2 withSprintOffset(CameraFollowClass& follow, Vec2 hero) {
  const auto controller = follow.targetPlayerController;
  if (!controller || !SettingsManager::Instance || !SettingsManager::cam_offset_sprint())
    return hero;
  const Vec2 way = controller->_direction;
  // Small stick movements do not count as running: the two axes together must exceed 0.2.
  const bool runs = controller->run && std::abs(way.x) + std::abs(way.y) > 0.2f;
  // This is called even when the hero stands still, because that call sets the offset back to 0.
  const float ahead = follow.GetSprintOffset(runs);
  return runs ? hero + follow.targetTransform->forward() * ahead : hero;
}

// Returns the place that a player's camera should look at.
Vec2 viewTarget(CameraController& rig, GameManager& run, int player) {
  CameraFollowClass& follow = rig.cameraFollows[std::size_t(player)];
  const Vec2 hero = placeOf(follow.targetTransform);
  const Ref<SceneObject> boss = pullingBoss(rig, hero);
  if (followsMouse(rig, player)) {
    // The mouse has half the weight, hero and boss a quarter each. With the hero at x = 0, the
    // boss at 4 and the mouse at 1, the view looks at 1.5.
    if (boss) return middle(middle(hero, placeOf(boss)), rig.MouseOffset(0, 2));
    // The mouse counts up to 2 units from the hero, so the middle is at most 1 unit away on each
    // axis. The mouse branches leave newTargetZoom alone, and follow lets it run down to 0.
    return withSprintOffset(follow, middle(hero, rig.MouseOffset(0, 2)));
  }
  const auto between = [&](Vec2 other) {
    // At a distance of 5 this gives 0.75, of which follow subtracts 0.5. So targets closer than
    // about 4 units do not widen the view, and the limit of 2 is reached at about 9.
    rig.newTargetZoom = 0.03f * (other - hero).squaredLength();
    return middle(hero, other);
  };
  const auto enemy =
      follow.targetPlayerController ? follow.targetPlayerController->playerTarget : nullptr;
  // A selected enemy takes precedence over the boss, which without the mouse pulls the view in its
  // arena alone.
  if (enemy && rig.smartCamera) return between(enemy->object().position());
  if (boss && run.BossArena) return between(placeOf(boss));
  rig.newTargetZoom = 0;
  return withSprintOffset(follow, hero);
}

// Shifts the view to make room for a dialogue, or to look around with the stick.
Vec2 withViewOffset(CameraController& rig, const GameManager& run, int player, Vec2 target) {
  const auto& camera = rig.cameraFollows[std::size_t(player)].camera;
  // The view moves to the right, so the hero appears further left. For the bag it moves the other
  // way.
  if (rig.dialogueOffset) return target + Vec2{sidewaysShift(camera, dialogueShift), 0};
  if (!SettingsManager::Instance || !SettingsManager::inp_viewWithStick() ||
      run.screenState != GameManager::ScreenStates::GAME || !KeyBinding::Instance)
    return target;
  const InputData& in = KeyBinding::Instance->InputData(player);
  const bool zooms = in.RS_pressed && !in.RT_pressed;
  // While the stick zooms, it must not move the view as well.
  rig.stickOffset = zooms ? Vec2{} : in.rotateDirection;
  // Limits diagonals to one unit: (1, 1) becomes about (0.71, 0.71).
  if (rig.stickOffset.squaredLength() > 1) rig.stickOffset = rig.stickOffset.unit();
  return target + rig.stickOffset;
}

// Sets the limits within which a camera shows nothing beyond the floor.
void findBox(CameraController& rig, const GameManager& run, const engine::CameraView& camera) {
  const auto generator = GenerationManager::Instance;
  // An empty box means no limits, because clampIfRoom needs room between its bounds.
  rig.minPosition = rig.maxPosition = {};
  if (!generator) return;
  if (run.BossArena) {
    rig.minPosition = generator->minPosition;
    rig.maxPosition = generator->maxPosition;
    // Limits set for this location replace those of the generator. If several entries match, the
    // last one wins.
    for (const CameraCustomSettings& place : rig.cameraDefaults)
      if (place.location == run.location) {
        rig.minPosition = place.minPosition;
        rig.maxPosition = place.maxPosition;
      }
  } else if (generator->GEN) {
    // The view is taken to reach 1.5 times its size sideways. With a size of 5 and a floor 40
    // wide, the camera's x stays between 8.5 and 30.5.
    const float s = camera.size;
    rig.minPosition = {1.5f * s + 1, s + 1};
    rig.maxPosition = {float(generator->GEN->sizeX) - 2 - 1.5f * s,
                       float(generator->GEN->sizeY) - 2 - s};
  }
  // Widening an empty box below could turn it into a valid one and clamp the camera to meaningless
  // limits.
  if (rig.minPosition.x >= rig.maxPosition.x) return;
  // Half a screen shows less to the left and right. Heroes at the floor's edge would be invisible.
  const engine::Rect& part = camera.viewport;
  // The second view starts at 0.5 with a width of 1, so its right edge is cut to the screen first.
  // Half a screen at size 5 lacks 3.75 on each side, which moves a lower limit of 8.5 to 4.75.
  const float lacking = 1.5f * camera.size * (1 - (std::min(1.f, part.x + part.width) - part.x));
  rig.minPosition.x -= lacking;
  rig.maxPosition.x += lacking;
}

// Does not clamp if the floor is too small for the view: then `least` exceeds `most`.
float clampIfRoom(float value, float least, float most) {
  return least < most ? std::clamp(value, least, most) : value;
}

Vec2 snappedToPixels(Vec2 point, int pixelsPerUnit) {
  const auto pixels = static_cast<float>(pixelsPerUnit);
  // Rounding to whole pixels keeps the target on the pixel grid: at 24 pixels per unit, 3.3 is
  // 79.2 pixels and becomes 79 / 24, about 3.29.
  return Vec2{std::nearbyint(point.x * pixels), std::nearbyint(point.y * pixels)} / pixels;
}

// There is only one marker, for the first player with a target.
void markTarget(CameraController& rig) {
  if (!rig.cursor && rig.cursorTemplate) rig.cursor = engine::spawn(rig.cursorTemplate);
  if (!rig.cursor) return;
  // The marker is put out of sight first, so it disappears when the target is lost or the setting
  // is switched off.
  rig.cursor->position(rig.defaultCursorPosition);
  if (!SettingsManager::Instance || !SettingsManager::main_targetSelection()) return;
  for (int i = 0; i < rig.CamerasCount(); ++i) {
    const auto player = rig.cameraFollows[std::size_t(i)].targetPlayerController;
    if (player && player->playerTarget)
      return rig.cursor->position(player->playerTarget->object().position());
  }
}

// Returns the squared distance between both local heroes, or -1 if there is only one.
float squaredHeroDistance(const CameraController& rig) {
  if (rig.CamerasCount() < 2) return -1;
  const auto &first = rig.cameraFollows[0].targetTransform,
             &second = rig.cameraFollows[1].targetTransform;
  if (!first || !second) return -1;
  Vec2 way = placeOf(first) - placeOf(second);
  // Height counts more: heroes 6 units apart sideways give 36 and share a view, while 6 units
  // apart in height they give 81 and the screen splits.
  way.y *= 1.5f;  // a view is wider than high, and bars cover its top
  return way.squaredLength();
}

bool areTogether(float distance) {
  // The -1 for a missing hero counts as not together.
  return distance >= 0 && distance < CameraController::MAX_ONESCREEN_DISTANCE;
}

Vec2 midpointOfHeroes(const CameraController& rig) {
  // Both heroes must exist. Callers make sure of it through the distance, which is not negative
  // only then.
  return middle(placeOf(rig.cameraFollows[0].targetTransform),
                placeOf(rig.cameraFollows[1].targetTransform)) +
         Vec2{0, belowTheBars};
}

// Looks for the player's hero if the camera has none yet. Returns false if there is no hero.
bool findHero(CameraController& rig, GameManager& run, int player) {
  CameraFollowClass& follow = rig.cameraFollows[std::size_t(player)];
  if (follow.targetTransform) return true;
  const auto hero = run.Player_Mine(player);
  if (!hero) return false;
  follow.targetTransform = &hero->object();
  follow.targetPlayerController = hero->get<PlayerController>();
  // In a boss arena, the camera does not jump to a newly found hero but glides there from where it
  // is.
  if (!run.BossArena || !rig.useBossArenaOffset)
    place(rig, follow.camera, placeOf(follow.targetTransform));
  return true;
}

// Moves one camera a step towards its goal. A custom target comes first, then the bag, the shared
// view and the player's own target. The caller must have checked the camera and found the hero.
void follow(CameraController& rig, GameManager& run, int player, float togetherDistance) {
  CameraFollowClass& own = rig.cameraFollows[std::size_t(player)];
  const Vec2 hero = placeOf(own.targetTransform);
  Vec2 target;
  if (rig.customTarget) {
    target = placeOf(rig.customTarget);
  } else if (isBagBeside(rig, run)) {
    target = hero - Vec2{sidewaysShift(own.camera, rig.invOffset), 0};
  } else if (togetherDistance >= 0 && !rig.lastSplitScreenState) {
    target = midpointOfHeroes(rig);
    // The further apart the heroes, the wider the shared view: a squared distance of 32 adds 1,
    // and just before the split it adds almost 2.
    rig.splitScreenZoom = togetherDistance / 32;
  } else {
    target = viewTarget(rig, run, player);
  }
  // The first 0.5 is ignored, so a nearby target does not change the zoom.
  rig.newTargetZoom = std::clamp(rig.newTargetZoom - 0.5f, 0.f, 2.f);
  rig.targetZoomModifier = engine::smoothDamp(rig.targetZoomModifier, rig.newTargetZoom,
                                              rig.currentVelocity, 0.035f, engine::time::delta());
  // The offsets come before the limits, so looking around cannot show what lies beyond the floor.
  target = snappedToPixels(withViewOffset(rig, run, player, target), rig.assetsPPU);
  rig.targetPosition = {clampIfRoom(target.x, rig.minPosition.x, rig.maxPosition.x),
                        clampIfRoom(target.y, rig.minPosition.y, rig.maxPosition.y)};

  const float hurry = own.IsSprintOffsetActive() ? 1.5f : 1;
  // With smooth at 0.25 and a step of 0.02 s, the camera covers 7.5 % of the way, or 11.25 % after
  // a sprint has begun. Dividing by the time scale keeps it quick in slow motion, and the lower
  // bound avoids dividing by zero.
  const float share =
      rig.smooth * 15 * engine::time::delta() / std::max(engine::time::scale(), 0.01f) * hurry;
  const Vec2 at = own.camera->object().position();
  // A share above 1 would carry the camera past its goal.
  place(rig, own.camera, at + (rig.targetPosition - at) * std::min(share, 1.f));
}

}  // namespace

// --- Following ---

void CameraController::physicsStep() {
  const auto run = GameManager::Instance;
  if (!run || cameraFollows.empty() || run->screenState == GameManager::ScreenStates::DEATHSCREEN)
    return;
  const float apart = squaredHeroDistance(*this);
  const bool together = areTogether(apart);
  for (int i = 0; i < CamerasCount(); ++i) {
    if (!cameraFollows[i].camera) continue;
    // The limits depend on the camera's size and viewport, so they are found anew for each camera
    // before it moves.
    if (inited) findBox(*this, *run, *cameraFollows[i].camera);
    // Without this hero the step ends here, and the split stays as it is.
    if (!findHero(*this, *run, i)) return;
    if (i == 0) markTarget(*this);
    if (controled) follow(*this, *run, i, together ? apart : -1);
    if (together) break;  // both use the first camera
    // The extra zoom is for the shared view, so it ends when the heroes part.
    splitScreenZoom = 0;
  }
  UpdateSplitScreen(apart >= 0 && !together);
}

void CameraController::Stop() {
  stopAllRoutines();
  // A camera movement sets this to false while it runs. Without the reset, the cameras could stay
  // where they were stopped.
  controled = true;
}

void CameraController::SetSecondTarget(Ref<SceneObject> t) { overrideTarget = t; }

void CameraController::SetSecondTarget(Ref<SceneObject> t, float timer) {
  SetSecondTarget(t);
  // The values are passed as parameters because a coroutine copies those into its own frame.
  // Captures would live in the lambda, which is gone before the wait ends.
  start([](CameraController* rig, float seconds) -> engine::Routine {
    co_await engine::seconds(seconds);
    rig->overrideTarget = {};
  }(this, timer));
}

namespace {

engine::Routine showPoint(CameraController* rig, Vec2 point, float timeToMove, float timeToShow) {
  // Gives control back however the routine ends, also when it is stopped halfway.
  const engine::OnExit release([rig] { rig->controled = true; });
  const Vec2 from = rig->cam()->object().position();
  rig->controled = false;
  // With a timeToMove of 0 the loop is skipped, so there is no division by zero.
  for (float passed = 0; passed < timeToMove; passed += engine::time::delta()) {
    place(*rig, rig->cam(), engine::lerp(from, point, passed / timeToMove));
    co_await engine::nextFrame();
  }
  // The loop above ends just short of the point. This one puts the camera exactly there and holds
  // it.
  for (float left = timeToShow; left > 0; left -= engine::time::delta()) {
    place(*rig, rig->cam(), point);
    co_await engine::nextFrame();
  }
}

}  // namespace

void CameraController::ShowPoint(Vec2 point, float timeToMove, float timeToShow) {
  stop(tempRoutineShake);  // its end would make the camera follow the heroes again
  // The old routine must end before the new one starts, or its release would hand control back
  // during the new movement.
  stop(tempRoutinePoint);
  tempRoutinePoint = start(showPoint(this, point, timeToMove, timeToShow));
}

void CameraController::HardUpdatePosition(Vec2 position) {
  const auto run = GameManager::Instance;
  for (const CameraFollowClass& own : cameraFollows) {
    // Starts again from the given position for each camera, so the shifts do not add up. The
    // limits of the floor are not applied here.
    targetPosition = position;
    if (dialogueOffset)
      targetPosition.x += sidewaysShift(own.camera, dialogueShift);
    else if (run && isBagBeside(*this, *run))
      targetPosition.x -= sidewaysShift(own.camera, invOffset);
    place(*this, own.camera, targetPosition);
  }
}

void CameraController::HardUpdatePosition() {
  const auto run = GameManager::Instance;
  if (!run) return;
  // Stops at the first camera without a hero.
  for (int i = 0; i < CamerasCount() && cameraFollows[i].targetTransform; ++i) {
    const Vec2 hero = placeOf(cameraFollows[i].targetTransform);
    const auto controller = cameraFollows[i].targetPlayerController;
    const auto& camera = cameraFollows[i].camera;
    targetPosition = hero;
    // The first case that applies decides: dialogue, bag, shared view, mouse, then the selected
    // enemy. The camera jumps there at once, without smoothing or limits.
    if (dialogueOffset)
      targetPosition.x += sidewaysShift(camera, dialogueShift);
    else if (isBagBeside(*this, *run))
      targetPosition.x -= sidewaysShift(camera, invOffset);
    else if (!lastSplitScreenState && areTogether(squaredHeroDistance(*this)))
      targetPosition = midpointOfHeroes(*this);
    else if (followsMouse(*this, i))
      targetPosition = middle(hero, MouseOffset(0, 2));
    else if (smartCamera && controller && controller->playerTarget)
      targetPosition = middle(hero, controller->playerTarget->object().position());
    place(*this, camera, targetPosition);
  }
}

void CameraController::HardUpdatePositionAfterFocus() {
  start([](CameraController* rig) -> engine::Routine {
    // Lets a frame pass, so that the mouse and the heroes are read afterwards.
    co_await engine::nextFrame();
    rig->HardUpdatePosition();
  }(this));
}

Vec2 CameraController::GetMidPosition() const {
  Vec2 sum;
  int count = 0;
  for (const CameraFollowClass& own : cameraFollows)
    if (own.targetTransform && own.targetTransform->isActiveInHierarchy()) {
      sum += placeOf(own.targetTransform);
      ++count;
    }
  // Without an active hero the result is the origin, and the division by zero is avoided.
  return count ? sum / float(count) : sum;
}

// --- Split screen: player 1 at the left, player 2 at the right ---

namespace {

// On dark stone, the border between the two views would be invisible.
void drawLine(float edge, bool on) {
  const auto hud = PlayerInputManager::Instance;
  const auto line = hud && hud->hudSplit ? hud->hudSplit->child("splitLine") : nullptr;
  if (!line) return;
  line->setActive(on);
  const auto rect = line->get<engine::RectTransform>();
  // Equal anchors pin the line to one fraction of the width: 0.5 is the middle of the screen.
  rect->anchorMin.x = rect->anchorMax.x = edge;
}

engine::Routine split(CameraController* rig, bool two) {
  const Ref<engine::CameraView> first = rig->cam(), second = rig->cameraFollows[1].camera;
  engine::Rect left = first->viewport, right = second->viewport;
  // The second camera is switched on before its view slides in, and switched off only after it has
  // slid out.
  if (two) second->object().setActive(true);
  const float width = two ? 0.5f : 1, edge = two ? 0.5f : 0.99f;
  // Each step covers a share of what is left, so the goal itself would not be reached. The loop
  // stops within 0.02 of it, and the exact values are set afterwards.
  while (two ? left.width > 0.52f : left.width < 0.98f) {
    // At 60 frames a second the share is about 0.083, so the first step narrows a full view from 1
    // to about 0.96. Unscaled time lets the slide finish in a paused game.
    const float share = std::min(1.f, 5 * engine::time::unscaledDelta());
    left.width += (width - left.width) * share;
    right.x += (edge - right.x) * share;
    first->viewport = left;
    second->viewport = right;
    drawLine(right.x, true);
    co_await engine::frameEnd();
  }
  // If the first view already fills the screen, as at the start of a floor, the loop does not run
  // and the merged layout appears at once.
  first->viewport = {0, 0, width, 1};
  second->viewport = {edge, 0, 1, 1};
  drawLine(edge, two);
  if (!two) second->object().setActive(false);
  // The wait of a second starts again here, so the length of the slide does not use it up.
  rig->nextSplitScreenUpdate = engine::time::nowSeconds() + 1;
}

}  // namespace

void CameraController::UpdateSplitScreen(bool showTwoCameras) {
  // The physics step asks every time, so a request that changes nothing must not restart the
  // slide.
  if (CamerasCount() < 2 || !cameraFollows[1].camera || showTwoCameras == lastSplitScreenState)
    return;
  // Splitting happens at once, but merging has to wait. Otherwise heroes at the limit distance
  // would make the screen flicker between both layouts.
  if (!showTwoCameras && engine::time::nowSeconds() <= nextSplitScreenUpdate) return;
  // The second camera did not follow its hero while the view was shared, so it is moved there
  // before it appears.
  if (showTwoCameras && cameraFollows[1].targetTransform)
    place(*this, cameraFollows[1].camera, placeOf(cameraFollows[1].targetTransform));
  // Two slides at once would both write the viewports.
  stop(splitting);
  // The new state counts from the start of the slide, so follow stops aiming at the midpoint right
  // away.
  lastSplitScreenState = showTwoCameras;
  nextSplitScreenUpdate = engine::time::nowSeconds() + 1;
  splitting = start(split(this, showTwoCameras));
}

void CameraController::ForcedShowTwoCamera() {
  nextSplitScreenUpdate = 0;
  // The physics step keeps deciding after this: heroes who stand together get a shared view again
  // once the wait is over.
  UpdateSplitScreen(true);
}

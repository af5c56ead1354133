/*
 * Keeps an arrow at the local hero's position and turns it towards a target. ChangeTarget stores
 * the target and the rule for showing the arrow, and frame applies them each time it runs. It
 * shows the arrow either while the target is out of sight or while it is far away.
 */
#include "game/ui/hud/arrow_to_target.h"

#include "engine/core/types/type.h"
#include "engine/render/drawing.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/display.h"

COMPONENT(UIArrowToTarget, needBeVisible, target, showDistance, SkullIcon)

// On a split screen, the target may only be visible in the other half.
static bool isOutOfSight(const engine::SceneObject& target, int player) {
  const auto tracker = target.getInChildren<ObjectIsVisible>();
  // A target without a tracker never counts as out of sight. One whose tracker reports it as not
  // visible does.
  if (!tracker || !tracker->visible) return bool(tracker);
  const auto rig = CameraController::Instance;
  if (KeyBinding::localPlayerCount() == 1 || !rig || !rig->IsShowingTwoCameras()) return false;
  // The player number serves as the index of the camera, so it must be within the list.
  return !rig->GetAllCameras()[std::size_t(player)].camera->seen().contains(target.position());
}

void UIArrowToTarget::created() {
  if (const auto sprite = object().getInChildren<engine::Sprite>()) image = &sprite->object();
}

void UIArrowToTarget::ChangeTarget(engine::Ref<engine::SceneObject> to, bool visible,
                                   float distance) {
  target = to;
  needBeVisible = visible;
  showDistance = distance;
}

void UIArrowToTarget::frame() {
  const auto hero = GameManager::localHero(player);
  if (!hero || !image) return;
  // Must come before isNeeded and point, which measure the way from here.
  object().position(hero->object().position());
  // The check of the target also protects point, which runs only while the image is shown.
  display::show(image, target && isNeeded());
  if (display::isShown(image)) return point();
  display::show(SkullIcon, false);
}

bool UIArrowToTarget::isNeeded() const {
  const engine::Vec2 way = engine::Vec2(target->position() - object().position());
  // The length is squared, so a showDistance of 25 means 5 units.
  return needBeVisible ? isOutOfSight(*target, player) : way.squaredLength() > showDistance;
}

void UIArrowToTarget::point() {
  object().angle(engine::Vec2(target->position() - object().position()).angle());
  const auto creature = target->get<Creature>();
  if (!SkullIcon || !creature) return;
  display::show(SkullIcon, !creature->alive);
  // Set after the arrow has turned, to keep the skull upright.
  SkullIcon->angle(0);
}

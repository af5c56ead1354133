/*
 * Moves the opacity of a canvas group down while its rectangle covers a hero or a visible enemy,
 * and back up otherwise. Each physics step takes the rectangle on the screen and tests it in two
 * ways: heroes are projected onto the screen, while for enemies the rectangle is converted to the
 * world for a physics query. The opacity itself is the only state.
 */
#include "game/ui/hud/see_through.h"

#include "engine/core/types/type.h"
#include "engine/physics/query.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/heroes/character.h"

COMPONENT(SeeThrough, forEnemies)

namespace {

// Checks all views, as two players may each have their own.
bool hidesHeroes(const engine::Rect& place) {
  const auto rig = CameraController::Instance;
  if (!rig) return false;
  for (const CameraFollowClass& view : rig->GetAllCameras())
    for (const int player : {0, 1}) {
      const auto hero = GameManager::localHero(player);
      if (!hero || !view.camera || !view.camera->isActiveAndEnabled()) continue;
      const engine::Vec2 feet = hero->object().position();
      const engine::Rect body =
          engine::Rect::between(view.camera->toScreen(feet - engine::Vec2{0.3f, 0}),
                                view.camera->toScreen(feet + engine::Vec2{0.3f, 1}));
      // The centre must be in this view's own part of the screen; otherwise, a hero outside the
      // view could count as hidden by something in the other player's part.
      if (body.overlaps(place) && view.camera->onScreen().contains(body.centre())) return true;
    }
  return false;
}

// Only for enemies that the hero can see, so that a button does not reveal the others.
bool hidesEnemies(const engine::Rect& place) {
  const auto hero = GameManager::localHero(0);
  const auto camera = engine::CameraView::main();
  if (!hero || !hero->ctrl || !camera || TowerMod::isActive(TowerMod::ModTypes::Darkness))
    return false;
  const engine::Vec2 from = camera->toWorld(place.min()), to = camera->toWorld(place.max());
  const auto behind = engine::physics::inBox((from + to) / 2, to - from, 0, hero->ctrl->targets);
  // The box may also find things that are no enemies, so enemyOf filters them first. The check for
  // obstacles comes last and runs only for enemies that can be targeted.
  return std::any_of(behind.begin(), behind.end(), [&](const auto& thing) {
    const auto enemy = blow::enemyOf(*hero, thing);
    return enemy && enemy->lockAsTarget &&
           !hero->ctrl->ObstacleToTarget(enemy->object().position(), true);
  });
}

}  // namespace

void SeeThrough::physicsStep() {
  constexpr float sheer = 0.35f, change = 0.05f;  // change: per physics step
  float& alpha = get<engine::CanvasGroup>()->alpha;
  // Without this return, the clamp below would lift a hidden group to 0.35.
  if (alpha == 0) return;  // not shown yet
  const engine::Rect place = get<engine::RectTransform>()->onScreen();
  // The physics query runs only if no hero is covered.
  const bool fades = hidesHeroes(place) || (forEnemies && hidesEnemies(place));
  // A full fade from 1 to 0.35 takes 13 steps of 0.05.
  alpha = std::clamp(alpha + (fades ? -change : change), sheer, 1.f);
}

/*
 * Brings a dead hero back, either after one frame or after a disappearance in slow motion that
 * ends with damage to the monsters around him. The routine handles the presentation, while the
 * return to play is done by CompleteReviveState, which an exit guard calls. Time scale and time
 * step are global and are altered on the way, so the guard also resets them.
 */
#include "game/maps/revive.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/heroes/statistics.h"
#include "game/monsters/mob.h"
#include "game/net/character_net_controller.h"
#include "game/ui/kit/display.h"

using engine::Ref;

namespace {

// The normal time step and the factor for slow motion. The step is reduced by the same factor as
// time, to 0.2 * 0.02 = 0.004, which keeps their ratio the same.
constexpr float usualStep = 0.02f, slowly = 0.2f;

void hideAttackTrail(const engine::SceneObject& hero) {
  for (const auto& sprite : hero.getAllInChildren<engine::Sprite>())
    if (sprite->object().name == "AttackTrail") {
      sprite->colour.a = 0;
      return;
    }
}

void openCurtain() {
  const auto curtain = Fading::Instance ? Fading::Instance->fadeImage : nullptr;
  // An opacity of up to 0.01 counts as open, and the curtain's object is then left as it is.
  if (!curtain || curtain->colour.a <= 0.01f) return;
  curtain->colour = {0, 0, 0, 0};
  curtain->object().setActive(false);
}

engine::Routine vanish(Ref<Character> hero) {
  if (const auto animator = hero->get<engine::Animator>()) {
    animator->trigger("Reset");
    // The trigger needs a running animator, so the animator is switched off only after a short
    // wait.
    co_await engine::realSeconds(0.1);
    hideAttackTrail(hero->object());
    animator->setEnabled(false);
  }
  display::show(hero, false);
  engine::time::scale(slowly);
  engine::time::step(slowly * usualStep);
  QD_CharacterReviveUtility::SpawnResurrectionParticles(hero);
  // Measured in real time: at a scale of 0.2, 1.5 seconds of game time would take 7.5 seconds.
  co_await engine::realSeconds(1.5);
}

}  // namespace

engine::Routine QD_CharacterReviveUtility::ReviveCoroutine(Ref<GameManager> gameManager,
                                                           Ref<Character> character,
                                                           bool useCrossPresentation,
                                                           bool countCrossStatistic) {
  if (!gameManager || !character) co_return;
  const auto animator = character->get<engine::Animator>();
  // Runs when the coroutine ends, whether it finishes or is stopped during a wait, so the hero
  // cannot be left half revived. The references are copied into the guard and tested again,
  // because either object may have gone in the meantime. Time is restored before that test, since
  // it must return to normal even without a hero.
  const engine::OnExit complete([=] {
    RestoreGameplayTime();
    if (!gameManager || !character) return;
    display::show(character, true);
    CompleteReviveState(gameManager, character, animator, countCrossStatistic);
  });
  if (!useCrossPresentation) {
    display::show(character, true);
    co_await engine::nextFrame();
    // The guard completes the revival on this return, just as it does at the end of the long path.
    co_return;
  }
  co_await vanish(character);
  display::show(character, true);
  // The burst and the shake still belong to the slow motion. Only afterwards does the guard
  // restore time and mark the hero as alive.
  ApplyCrossReviveMobBurst(character);
  const auto player = engine::as<PlayerController>(character->ctrl);
  if (player && CameraController::Instance)
    CameraController::Instance->Shake(player->playerID(), 0.3f, 0.5f, true);
}

void QD_CharacterReviveUtility::CompleteReviveState(Ref<GameManager> gameManager,
                                                    Ref<Character> character,
                                                    Ref<engine::Animator> animator,
                                                    bool countCrossStatistic) {
  // Does not rely on the guard having run: time and visibility are set here again, so a direct
  // call gives the same result.
  if (!gameManager || !character) return;
  RestoreGameplayTime();
  gameManager->deathOnce = gameManager->isCrossReviving = false;
  display::show(character, true);
  using Inactive = engine::SceneObject::Inactive;
  if (const auto light = character->object().getInChildren<engine::Light>(Inactive::Include))
    light->setEnabled(true);
  openCurtain();
  character->alive = true;
  gameManager->HealMe(character);
  character->start(character->ImmortalCoroutine());  // stops if he is destroyed
  character->SetGhostState();
  if (const auto controller = character->ctrl) {
    controller->Staing(1);
    controller->UpdateSpeedModifier(1);
    controller->canMove = true;
  }
  // Reverses vanish(), which switched the animator off. The class index is set only once the
  // animator is enabled again.
  if (animator) {
    animator->timing = engine::Animator::Timing::Game;
    animator->setEnabled(true);
    animator->set("ClassIndex", static_cast<int>(character->charClass));
  }
  if (const auto player = engine::as<PlayerController>(character->ctrl))
    slots::releaseButtons(*player);
  if (const auto entity = character->NetEntityCharacter(); entity && gameManager->IsConnected())
    entity->ChangeDiedState(false);
  if (countCrossStatistic)
    CharacterStatisticDatabase::AddValue_All_Simple(
        CharacterStatisticDatabase::StatisticTypesChilds::heroesDied_crossesUsed, false);
}

void QD_CharacterReviveUtility::SpawnResurrectionParticles(Ref<Character> character) {
  const engine::Vec3 at = engine::Vec3(character->object().position()) - engine::Vec3{0, 0, 1};
  // Heroes without death particles of their own get the blood effect instead.
  if (character->deadParticles)
    show::effect(character->deadParticles, at, 25);
  else
    show::effect(character->bloodParticle, at, 1);
}

void QD_CharacterReviveUtility::ApplyCrossReviveMobBurst(Ref<Character> character) {
  constexpr float radius = 1.5f, least = 50;
  // Ten times the hero's own and his weapon's damage, but at least 50. Damage of 2 and 1 would
  // give 30 and is raised to 50, while 8 and 4 give 120.
  const float amount = std::max(least, 10 * (static_cast<float>(character->Damage()) +
                                             static_cast<float>(character->WeaponDamage())));
  const engine::Vec2 at = character->object().position();
  for (const auto& found : engine::physics::inCircle(at, radius, engine::LayerMask::all()))
    if (const auto monster = found ? found->get<Mob>() : nullptr;
        monster && monster->faction != character->faction)  // not his own companions
      monster->SetDamage(amount);
}

// Sets fixed values instead of remembered ones, so it may be called repeatedly, as the guard and
// CompleteReviveState do. A different time scale from before the revival does not come back.
void QD_CharacterReviveUtility::RestoreGameplayTime() {
  engine::time::scale(1);
  engine::time::step(usualStep);
}

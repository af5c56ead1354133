#include "game/monsters/champions/boss_dead_eater.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/masters/boss_duel.h"

COMPONENT(BossAI_H_DeadEater, deadEaterPit_template, visualsRoot, deadEaterPit, angle, altPoint,
          nextAltPointTimer, lastAttack, DeadEater_Shoot)
COMPONENT(BossAI_H_ChainedOne)

using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

BossAI_H_DeadEater::BossAI_H_DeadEater() = default;

BossAI_H_DeadEater::~BossAI_H_DeadEater() = default;

// --- In the pit ---

void BossAI_H_DeadEater::started() {
  beginAsHero();
  if (!NetConfirm()) return;  // in the editor, or controlled by another game
  _creature->FullHP ? SpawnPit() : StartFight();
}

void BossAI_H_DeadEater::hide(bool isHidden) {
  if (visualsRoot) visualsRoot->setActive(!isHidden);
  if (const auto body = get<engine::CircleCollider>()) body->setEnabled(!isHidden);
}

void BossAI_H_DeadEater::SpawnPit() {
  const auto pit =
      engine::spawn(deadEaterPit_template, engine::Place{object().position(), object().angle()});
  pit->localScale(object().localScale());
  deadEaterPit = pit->get<Container>();
  deadEaterPit->ActionOnDestroy.add(this, &BossAI_H_DeadEater::StartFight);
  hide(true);
}

void BossAI_H_DeadEater::StartFight() {
  nextAttack = nowSeconds() + 2;
  hide(false);
  anim->trigger("Init");
  BossAI::StartFight();
}

// Comes out when few monsters are left on the floor, or a scenario moves it.
void BossAI_H_DeadEater::listen() {
  constexpr int few = 4;
  const auto run = GameManager::Instance;
  if (!run || !_creature->initialed || brain::isFloorUnfinished()) return;
  if (std::ssize(run->mobsGo) > few && !anyAddOn(*this, &AI_Tag::leadsPastEnemies)) return;
  if (deadEaterPit) {
    deadEaterPit->ActionOnDestroy.remove(this, &BossAI_H_DeadEater::StartFight);
    engine::destroy(Ref(&deadEaterPit->object()));  // for all games
  }
  StartFight();
  if (const auto hero = run->Player_Nearest(object().position());
      hero && hero->faction != _creature->faction)
    _target = &hero->object();
}

// --- The fight ---

void BossAI_H_DeadEater::physicsStep() {
  if (!NetConfirm()) return;
  if (!FightStarted) return listen();
  if (!tickCreature()) return;
  CheckOtherTargets();
  if (tryFollowing()) return;
  if (!_target || !canAct()) return duel::standStill(*this);
  fight();
}

bool BossAI_H_DeadEater::tryStrike(float distance) {
  using A = AttacksList;
  static constexpr duel::Blow blows[] = {
      {"AttackMelee_Blade", -1, 4, 50, 2, int(A::MeleeBlade), true},
      {"AttackMelee_Jump", -1, 7, 30, 3, int(A::MeleeHead)},
      {"AttackMelee_Long", -1, 10, 40, 4, int(A::LongAttack)},
      {"Attack_JumpBlades", -1, 20, 60, 4, int(A::JumpBlades)},
      {"Attack_Distance", -1, engine::infinity, 10, 2, int(A::Distance)},
  };
  for (const duel::Blow& blow : blows) {
    if (!duel::fits(blow, distance, angle, int(lastAttack))) continue;
    anim->trigger(blow.trigger);
    nextAttack = nowSeconds() + blow.pause;
    lastAttack = A(blow.kind);
    return true;
  }
  return false;
}

void BossAI_H_DeadEater::fight() {
  const Vec2 prey = _target->position();
  angle = brain::angleTo(*this, prey);
  if (nowSeconds() > obstDestTimer && ObstacleDestroyed())
    return anim->trigger("AttackMelee_Blade");
  const bool blocked = ObstacleToTarget(prey, true);
  if (!blocked) RotateToTarget(GlobalDirection::Right, 1);
  const float distance = brain::squaredDistanceTo(*this, prey);
  if (blocked) {
    MoveMain(prey, distance, true);
  } else if (nowSeconds() > nextAttack) {
    if (tryStrike(distance)) return;
    MoveMain(prey, distance, false);
  } else {
    duel::circle(*this, {altPoint, nextAltPointTimer});
  }
  UpdateAnimator();
}

void BossAI_H_DeadEater::UpdateAnimator() {
  const Vec2 pace = duel::pace(*this);
  duel::showPace(*this, pace.y, pace.x);
}

void BossAI_H_DeadEater::DeadEater_Shoot() {
  const Vec2 ahead = object().forward();
  const auto arrow = SpawnArrow(Vec2(object().position()) + ahead, ahead, _creature->DamageFull(),
                                {.addPush = true, .addPowerShootTrail = true});
  if (arrow) arrow->object().localScale(object().localScale());
}

// --- The chained one ---

void BossAI_H_ChainedOne::started() {
  beginAsHero();
  StartFight();
}

#include "game/monsters/champions/boss_officer.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/boss_reach.h"
#include "game/monsters/masters/boss_duel.h"
#include "game/monsters/mob.h"

COMPONENT(BossAI_H_GoblinOfficer, alliesBuff, sr_block, angle, altPoint, nextAltPointTimer,
          nextBlockTimer, blockState, lastAttack, firstTargetOverride, nextShieldBum,
          ShieldBumEvent)

using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

BossAI_H_GoblinOfficer::BossAI_H_GoblinOfficer() = default;

BossAI_H_GoblinOfficer::~BossAI_H_GoblinOfficer() = default;

void BossAI_H_GoblinOfficer::started() {
  beginAsHero();
  FightStarted = true;
  SetBlockState(false);
}

void BossAI_H_GoblinOfficer::SetBlockState(bool value) {
  blockState = value;
  if (EnsureAnim()) anim->set("Block", value);
  nextBlockTimer =
      nowSeconds() + (value ? engine::random().range(4.f, 8.f) : engine::random().range(5.f, 12.f));
  speed_mod = value ? 0.5f : 1;
  if (sr_block) sr_block->object().setActive(value);
}

void BossAI_H_GoblinOfficer::physicsStep() {
  if (!FightStarted || !tickCreature()) return;
  CheckOtherTargets();
  if (tryFollowing()) return;
  if (!_target || !canAct()) return duel::standStill(*this);
  fight();
}

bool BossAI_H_GoblinOfficer::tryStrike(float distance) {
  using A = AttackTypes;
  static constexpr duel::Blow blows[] = {
      {"AttackMelee_Spd", -1, 3, 40, 2.5f, int(A::Melee_Speed)},
      {"AttackMelee_Spd_2", -1, 4, 35, 3, int(A::Melee_Speed2)},
      {"AttackMelee_Power", -1, 4.5f, 50, 3, int(A::Melee_Power)},
      {"AttackMelee_PowerLong", 3, 12, 25, 3.5f, int(A::Melee_PowerLong)},
      {"ShieldBum", -1, 18, engine::infinity, 3.5f, int(A::ShieldBum)},
  };
  const auto may = [this](A kind) {
    if (kind == A::Melee_Speed2) return !blockState;
    if (kind != A::ShieldBum) return true;
    return GameManager::Instance->location != Locations::tutorial && nowSeconds() > nextShieldBum;
  };
  for (const duel::Blow& blow : blows) {
    if (!may(A(blow.kind)) || !duel::fits(blow, distance, angle, int(lastAttack))) continue;
    anim->trigger(blow.trigger);
    nextAttack = nowSeconds() + blow.pause;
    lastAttack = A(blow.kind);
    if (lastAttack == A::ShieldBum) nextShieldBum = nowSeconds() + 12;
    return true;
  }
  return false;
}

void BossAI_H_GoblinOfficer::fight() {
  if (std::exchange(firstTargetOverride, false)) nextShieldBum = nowSeconds() + 12;
  const Vec2 prey = _target->position();
  angle = brain::angleTo(*this, prey);
  if (nowSeconds() > obstDestTimer && ObstacleDestroyed()) return anim->trigger("AttackMelee_Spd");
  const bool blocked = ObstacleToTarget(prey, true);
  if (!blocked) RotateToTarget(GlobalDirection::Right, 1);
  if (blockState && nowSeconds() > nextBlockTimer) SetBlockState(false);
  const float distance = brain::squaredDistanceTo(*this, prey);
  if (blocked) {
    MoveMain(prey, distance, true);
  } else if (nowSeconds() > nextAttack) {
    if (tryStrike(distance)) return;
    MoveMain(prey, distance, false);
  } else {
    if (!blockState && nowSeconds() > nextBlockTimer) SetBlockState(true);
    duel::circle(*this, {altPoint, nextAltPointTimer, 10});
  }
  UpdateAnimator();
}

void BossAI_H_GoblinOfficer::UpdateAnimator() {
  const Vec2 pace = duel::pace(*this);
  duel::showPace(*this, pace.x, pace.y);
}

void BossAI_H_GoblinOfficer::ShieldBumEvent() {
  const Vec2 centre = Vec2(object().position()) + object().forward() * 0.3f;
  const BossReach reach(*this, centre, 3);
  const DamageStruct bash(c::DamageTypes::Phys_bludge, float(_creature->DamageFull()));
  for (const Ref<Creature>& victim : reach.enemies) {
    if (victim && victim->ctrl) victim->ctrl->PushMeFromPoint(centre, 4);
    if (victim) victim->SetDamage(bash, {.source = this, .strAttack = true});
  }
  for (const Ref<Creature>& ally : reach.allies)
    if (ally && alliesBuff) ally->AddEffect(alliesBuff);
}

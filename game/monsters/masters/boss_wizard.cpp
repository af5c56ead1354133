#include "game/monsters/masters/boss_wizard.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/path.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/breakable.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/beam.h"
#include "game/monsters/mob.h"

COMPONENT(BossAI_M_DarkWizard, archPoint, beamL, beamR, beamGiant, FireTemplate, selfEffectGo,
          trailEffectGo, teleportationPoints, TeleportationEffectTemplate,
          destroyShieldEffectTemplate, shieldGetDanageSFX, shieldDestroySFX, teleportationSFX,
          castSFX, touches, walls_Left, walls_Right, wallsOnDestroy, wallsOnDestroy_fire,
          wallDestroySFX, _debug, nextShield, nextPush, stateCounter, shieldHP, AttackEvent_Melee,
          AttackEvent_Dist, AttackEvent_Dist3, BeamSetActive_True, BeamSetActive_False,
          Event_EnableShield, Event_DisableShield, Event_SpawnFireRandom,
          Event_SpawnFireTemplateForward, RandomTeleportation, ChangeState_DestroyWall,
          ChangeState_SpawnRandomDirSphere)

using brain::byChance, brain::randomTimeFromNow;
using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

BossAI_M_DarkWizard::BossAI_M_DarkWizard() = default;

BossAI_M_DarkWizard::~BossAI_M_DarkWizard() = default;

void BossAI_M_DarkWizard::ResetOnGetDamage() {
  nextAttack = nowSeconds() + 1;
  BeamSetActive(false);
}

// --- What he does next ---

// The distance is squared.
struct BossAI_M_DarkWizard::Sight {
  Vec2 prey;
  float distance, degrees;
  bool isBlocked;
};

void BossAI_M_DarkWizard::physicsStep() {
  if (!FightStarted || !tickCreature() || keepShield() || keepGiantBeam()) return;
  CheckOtherTargets();
  if (tryFollowing()) return;
  if (!_target || staing == 0) return stand();

  const Vec2 prey = _target->position();
  const Sight sight{prey, brain::squaredDistanceTo(*this, prey), brain::angleTo(*this, prey),
                    ObstacleToTarget(prey, true)};
  if (changeState(sight)) return;
  if (_debug)
    engine::log::info("Angle: " + std::to_string(sight.degrees) +
                      "Distance: " + std::to_string(sight.distance));
  RotateToTarget(forwardDirection, 1);
  speed_mod = sight.isBlocked ? 1.5f : 1;
  if (sight.degrees > 50 && !sight.isBlocked)
    return MoveTo(Vec2(object().position()) - object().forward());

  if (!sight.isBlocked && nowSeconds() > nextAttack) {
    if (chooseAction(sight) == Next::Over) return;
  } else if (sight.distance < 8 && nowSeconds() > archNext && byChance(0.3f)) {
    anim->trigger("Teleportation");
    archNext = nowSeconds() + 6;
  }
  approach(sight);
}

void BossAI_M_DarkWizard::stand() {
  ResetVelocity();
  showPace(false);
}

void BossAI_M_DarkWizard::showPace(bool isMoving) {
  anim->ease("MoveSpeed", isMoving ? 1 : 0, 0.1f, engine::time::delta());
  anim->set("Move", isMoving);
}

void BossAI_M_DarkWizard::approach(const Sight& sight) {
  if (sight.isBlocked || sight.distance > 5) MoveMain(sight.prey, sight.distance, false);
  showPace(_ai && _ai->velocity().length() > 1e-5f);
}

// Behind the shield, he makes fire rain while casting, or pushes enemies away.
bool BossAI_M_DarkWizard::keepShield() {
  if (!wizShield->isActive()) return false;
  if (lastAttacks[1] == AttackTypes::fireArea && staing == 0) {
    if (nowSeconds() > nextSpawn) {
      nextSpawn = randomTimeFromNow(0.5f, 2);
      Event_SpawnFireRandom();
    }
    return true;
  }
  if (nowSeconds() > nextShield) {
    nextShield = randomTimeFromNow(20, 35);
    Event_DisableShield();
  } else if (nowSeconds() > nextPush) {
    nextPush = nowSeconds() + 0.5f;
    pushEveryone(0.85f, 3.5f, float(_creature->Damage()) * 0.3f);
  }
  return false;
}

bool BossAI_M_DarkWizard::changeState(const Sight& sight) {
  constexpr float thresholds[] = {80, 55, 40};
  const float health = _creature->HP_persent();
  const bool isDue = (health < thresholds[0] && stateCounter < 1) ||
                     (health < thresholds[1] && stateCounter < 2) ||
                     (health < thresholds[2] && stateCounter < 3);
  if (!(isDue || wallsAreDue) || sight.degrees >= 50) return false;
  if (isDue) ++stateCounter;
  wallsAreDue = true;
  stand();
  staing = 0;
  nextSpawn = randomTimeFromNow(6, 7);
  nextShield = randomTimeFromNow(20, 35);
  nextPush = nowSeconds() + 5.5f;
  nextAttack = nowSeconds() + 8;
  nextAgr = randomTimeFromNow(12, 15);
  anim->trigger("ChangeState");
  return true;
}

bool BossAI_M_DarkWizard::isFresh(AttackTypes action) const {
  return lastAttacks[0] != action && lastAttacks[1] != action;
}

void BossAI_M_DarkWizard::begin(AttackTypes action, const char* trigger) {
  lastAttacks[0] = lastAttacks[1];
  lastAttacks[1] = action;
  anim->trigger(trigger);
}

void BossAI_M_DarkWizard::strike(AttackTypes action, const char* trigger, float pause) {
  begin(action, trigger);
  nextAttack = nowSeconds() + pause;
  show::sound(object().position(), _creature->HitSound);
}

void BossAI_M_DarkWizard::cast(AttackTypes action, const char* trigger, float pause) {
  begin(action, trigger);
  nextAttack = nowSeconds() + pause;
  show::sound(object().position(), castSFX);
}

BossAI_M_DarkWizard::Next BossAI_M_DarkWizard::chooseAction(const Sight& sight) {
  using A = AttackTypes;
  const float health = _creature->HP_persent(), now = nowSeconds();
  if (health < 55 && isFresh(A::fireArea) && now > nextAgr && byChance(0.2f)) {
    begin(A::fireArea, "StartFireArea");
    nextAttack = now + 8;
    nextAgr = randomTimeFromNow(12, 15);
    return Next::Over;
  }
  if (health < 80 && now > nextShield) {
    begin(A::activateShield, "ActivateShield");
    nextShield = now + 8;
    show::sound(object().position(), castSFX);
    return Next::Over;
  }
  if (sight.distance < 4) {
    strike(A::melee, "AttackMelee1", 3.5f);
  } else if (health < 75 && isFresh(A::beams) && byChance(0.3f)) {
    cast(A::beams, "AttackBeamTwoHands", 6);
  } else if (health < 80 && isFresh(A::beamGiant) && byChance(0.4f)) {
    nextSpawn = randomTimeFromNow(2, 3.5f);
    cast(A::beamGiant, "AttackBeamGiant", 6);
  } else if (byChance(0.35f)) {
    strike(A::dist, "AttackDist1", 2.5f);
  } else if (health < 85 && isFresh(A::fireSpawner) && byChance(0.8f) && sight.degrees < 50) {
    cast(A::fireSpawner, "CreateFireSpawner", 3);
  } else if (isFresh(A::dist3)) {
    strike(A::dist3, "AttackDist3Spheres", 3);
  }
  return Next::Moves;
}

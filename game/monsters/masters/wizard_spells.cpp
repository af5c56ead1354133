// BossAI_M_DarkWizard: his entrance, and functions called by his animations.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/query.h"
#include "engine/scene/scene.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/beam.h"
#include "game/monsters/bosses/boss_reach.h"
#include "game/monsters/masters/boss_wizard.h"
#include "game/monsters/masters/masters.h"
#include "game/monsters/mob.h"
#include "game/net/run_events.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::time::nowSeconds;

// --- His entrance ---

void BossAI_M_DarkWizard::created() {
  BossAI::created();
  Event_DisableShield();
  BeamSetActive(false);
  beamGiant->object().setActive(false);
  for (const Ref<SceneObject>& light : touches) light->setActive(false);
}

void BossAI_M_DarkWizard::started() {
  Start();
  Initialize();
  raiseRewards();
  mob = get<Mob>();
  beamGiant->SetDamage(float(_creature->Damage()) * 0.1f, this);
  anim->set("animSpeed", animSpeed);
  masters::engageHero(*this);
  nextAttack = nowSeconds() + 3;
  start(ActivateTouches());
}

// Improves only the chests that the floor chooses from. BossAI has improved the others.
void BossAI_M_DarkWizard::raiseRewards() const {
  for (const Ref<SceneObject>& reward : ActiveOnDeath) {
    if (!reward || !reward->get<ObjectFloorRequired>()) continue;
    for (int i = 0; i < reward->childCount() - 1; ++i)
      if (const auto chest = reward->child(i)->get<Container>();
          chest && chest->object().isActive())
        raiseLootPrice(*chest, _creature->lvl);
  }
}

engine::Routine BossAI_M_DarkWizard::ActivateTouches() {
  co_await engine::seconds(1);
  StartFight();
  for (std::size_t i = 0; i < touches.size(); ++i) {
    touches[i]->setActive(true);
    show::effect(_creature->bloodParticle, touches[i]->position(), 1);
    if (i % 2 == 0) continue;
    show::sound(object().position(), teleportationSFX);
    co_await engine::seconds(0.35);
  }
  show::menuSound(mob->SeeTargetSound);
}

// --- Blows and missiles ---

void BossAI_M_DarkWizard::AttackEvent_Melee() {
  const Vec2 here = object().position();
  const BossReach reach(*this, here + object().forward(), 0.65f, targets);
  for (const Ref<Creature>& victim : reach.enemies) {
    if (!victim) continue;
    if (victim->ctrl) victim->ctrl->PushMeFromPoint(here, 5);
    victim->SetDamage(_creature->Damage() * 0.8f, {.source = this});
  }
}

void BossAI_M_DarkWizard::AttackEvent_Dist() {
  masters::shoot(*this, {.at = archPoint->position(),
                         .way = object().forward(),
                         .damage = _creature->Damage() * 0.3f});
}

void BossAI_M_DarkWizard::AttackEvent_Dist3() {
  const Vec2 ahead = object().forward(), aside = brain::left(*this) * 0.5f;
  for (const Vec2 off : {Vec2{}, -aside, aside})
    masters::shoot(*this, {.at = Vec2(object().position()) + ahead * 0.5f + off,
                           .way = ahead + off,
                           .damage = _creature->Damage() * 0.3f});
}

void BossAI_M_DarkWizard::ChangeState_SpawnRandomDirSphere(int count) {
  for (; count > 0; --count) {
    const Vec2 way = (engine::random().inDisc() * 100).unit();
    masters::shoot(*this, {.at = Vec2(object().position()) + way,
                           .way = way,
                           .damage = _creature->Damage() * 0.3f,
                           .speed = 0.4f,
                           .scale = 0.5f,
                           .isCredited = false});
  }
}

// --- Beams ---

void BossAI_M_DarkWizard::BeamSetActive(bool activate) {
  for (const Ref<BeamController>& beam : {beamL, beamR}) {
    if (activate) beam->SetDamage(float(_creature->Damage()) * 0.05f, this);
    beam->object().setActive(activate);
  }
}

// The beam turns slowly, and he also shoots. Returns whether it is active.
bool BossAI_M_DarkWizard::keepGiantBeam() {
  if (!beamGiant->object().isActive() || !_target) return false;
  const Vec2 way = _target->position() - object().position();
  if (nowSeconds() > nextSpawn) {
    nextSpawn = nowSeconds() + engine::random().range(1.f, 2.5f);
    masters::shoot(*this, {.at = object().position(),
                           .way = way.unit() * 0.3f,
                           .damage = _creature->Damage() * 0.3f,
                           .speed = 0.5f,
                           .isCredited = false});
    selfEffectGo->setActive(true);
  }
  ResetVelocity();
  if (way != Vec2{})
    object().angle(engine::lerpAngle(object().angle(), way.angle(), speed_rotate * 0.0015f));
  return true;
}

// --- His shield ---

void BossAI_M_DarkWizard::Event_EnableShield() {
  shieldHP = 5;
  selfEffectGo->setActive(true);
  wizShield->setActive(true);
}

void BossAI_M_DarkWizard::Event_DisableShield() { wizShield->setActive(false); }

void BossAI_M_DarkWizard::SetDamageShield(int dmg) {
  const Vec2 here = object().position();
  shieldHP -= dmg;
  if (shieldHP > 0) return show::sound(here, shieldGetDanageSFX);
  if (!hyperArmor) anim->trigger("BossGetDamage");
  show::effect(destroyShieldEffectTemplate, here, 2);
  show::menuSound(shieldDestroySFX);
  Event_DisableShield();
}

// --- Fire ---

void BossAI_M_DarkWizard::layFire(Vec2 at, float seconds) {
  const auto fire = show::effect(FireTemplate, at, seconds);
  const auto launcher = fire ? fire->get<TrapArrow>() : nullptr;
  if (!launcher) return;
  launcher->customDamage = float(_creature->Damage()) * 0.35f;
  launcher->damageType = c::DamageTypes::Magic;
  launcher->customTarget = _target;
  launcher->customFaction = _creature->faction;
}

void BossAI_M_DarkWizard::Event_SpawnFireRandom() {
  const Vec2 here = object().position();
  for (int tries = 0; tries < 15; ++tries) {
    const Vec2 drawn = engine::random().inDisc(), way = drawn.unit();
    const Vec2 off = (drawn + way) * 1.5f;
    if (!engine::physics::ray(here, way, off.length() + 0.5f, obstaclesLayer))
      return layFire(here + off, 5);
  }
}

void BossAI_M_DarkWizard::Event_SpawnFireTemplateForward() {
  const Vec2 at = Vec2(object().position()) + object().forward() * 1.5f;
  if (!ObstacleToTarget(at, true)) layFire(at, 8);
}

void BossAI_M_DarkWizard::defeated() {
  for (const Ref<TrapArrow>& fire : engine::findAll<TrapArrow>())
    if (fire && fire->object().templateName() == FireTemplate->templateName())
      engine::destroy(Ref(&fire->object()));
}

// --- He leaps through the air ---

void BossAI_M_DarkWizard::RandomTeleportation() { start(DisableTrail()); }

engine::Routine BossAI_M_DarkWizard::DisableTrail() {
  trailEffectGo->setActive(true);
  show::sound(object().position(), teleportationSFX);
  co_await engine::seconds(0.1);

  std::vector<Vec2> places;
  for (const Ref<SceneObject>& point : teleportationPoints) {
    const Vec2 at = point->position();
    if (brain::squaredDistanceTo(*this, at) >= 16 &&
        (!_target || (at - Vec2(_target->position())).squaredLength() <= 100))
      places.push_back(at);
  }
  if (teleportationPoints.empty())  // as on players' maps
    places.push_back(GameManager::Instance->GetPositionAround(object().position(), 4, 6, 0));
  if (!places.empty() && NetConfirm()) {
    const Vec2 goal = engine::random().pick(places);
    for (const Vec2 at : {Vec2(object().position()), goal})
      show::effect(TeleportationEffectTemplate, at, 2);
    object().position(goal);
    if (_target) object().angle((Vec2(_target->position()) - goal).angle());
  }
  co_await engine::seconds(1);
  trailEffectGo->setActive(false);
}

// --- His hall falls ---

void BossAI_M_DarkWizard::ChangeState_DestroyWall() {
  wallsAreDue = false;
  if (!NetConfirm()) ++stateCounter;  // the owner's game has already counted
  show::sound(object().position(), teleportationSFX);
  for (std::size_t k = 0; k < std::size_t(stateCounter); ++k) {
    for (const auto* side : {&walls_Left, &walls_Right})
      if (k < side->size() && (*side)[k] && (*side)[k]->object().isActive())
        DestroyWall(*(*side)[k]);
    KeyBinding::Vibrate(0.5f, 0.2f, false, KeyBinding::everybody);
    show::shake(0.3f, 0.45f);
    show::menuSound(wallDestroySFX);
  }
}

void BossAI_M_DarkWizard::DestroyWall(DestroyableWall& wall) {
  const Vec2 at = wall.object().position();
  GlobalEventListener_Dungeon::SendEvent_WallDamage(at, 100, true);
  wall.SetDamage(100, at, true);
  for (const Ref<SceneObject>& debris : wallsOnDestroy) show::effect(debris, at, 10);
  if (engine::random().shareChance(0.6f))
    show::effect(wallsOnDestroy_fire, at, engine::random().range(4.f, 8.f));
}

// BossAI_M_SunMonk: projectiles, healing and the second phase.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/dying_fire.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/boss_monk.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

void BossAI_M_SunMonk::PushEnemies() {
  const Vec2 here = object().position(), from = here - brain::left(*this);
  for (const Ref<engine::Collider>& found : engine::physics::inCircle(here, 2, targets)) {
    if (!found || &found->object() == &object()) continue;
    if (const auto victim = found->get<Creature>()) {
      if (NetConfirm()) harm::push(*victim, from, 7);
    } else if (const auto container = found->get<Container>()) {
      container->SetDamage(0.8f, false, false, {});
    }
  }
}

// --- How he heals ---

void BossAI_M_SunMonk::CheckHealThreshold() {
  if (isHealing && nowSeconds() > healUntil_) isHealing = false;
  const float health = _creature->HP_persent();
  if (isHealing || currentHealThresholdIndex >= std::ssize(healThresholds) ||
      nowSeconds() < healCooldown || (!secondPhaseActivated && health < 70))
    return;
  if (health < healThresholds[std::size_t(currentHealThresholdIndex)] * 100) PerformHeal();
}

void BossAI_M_SunMonk::PerformHeal() {
  const float near = 3 * object().localScale().x;
  isHealing = true;
  healUntil_ = nowSeconds() + 6;
  dmg_limit_curValue = 0;
  dmg_limit = 7;
  const Vec2 here = object().position();
  const Vec2 refuge = brain::squaredDistanceTo(*this, _target->position()) < near * near
                          ? FindSafeRetreatPosition()
                          : here;
  if (distance(refuge, here) > 3) {
    aimAt(refuge);
    anim->trigger("t_Dash");
    rest();
    start(WaitForDashAndHeal());
  } else {
    TriggerHealAnimation();
  }
  ++currentHealThresholdIndex;
  healCooldown = nowSeconds() + 15;
}

Vec2 BossAI_M_SunMonk::FindSafeRetreatPosition() {
  const Vec2 here = object().position(), away = (here - Vec2(_target->position())).unit();
  const float reach = 3 * object().localScale().x;
  for (const float aside : {0.f, 2.f, -2.f, 3.f, -3.f}) {
    const Vec2 way = away * reach + Vec2{-away.y, away.x} * aside;
    if (!engine::physics::ray(here, way.unit(), way.length(), obstaclesLayer) &&
        engine::physics::inCircle(here + way, 0.5f, obstaclesLayer).empty())
      return here + way;
  }
  return here;
}

engine::Routine BossAI_M_SunMonk::WaitForDashAndHeal() {
  co_await engine::seconds(0.6f);
  TriggerHealAnimation();
}

void BossAI_M_SunMonk::TriggerHealAnimation() {
  anim->trigger("t_Heal");
  rest();
}

void BossAI_M_SunMonk::SunMonkHeal() {
  isHealing = false;
  show::effect(healParticles, object().position(), 1);
  _creature->AddHP(0.2f * _creature->HP_max());
  PushEnemies();
  if (secondPhaseActivated) SpawnFlamePoints(5);
}

void BossAI_M_SunMonk::StopHeal() {
  isHealing = false;
  show::effect(onStopHealTemplate, object().position(), 1);
}

bool BossAI_M_SunMonk::interruptHeal() {
  if (!isHealing) return false;
  StopHeal();
  return true;
}

// --- What he becomes ---

void BossAI_M_SunMonk::ActivateSecondPhase() {
  secondPhaseActivated = true;
  if (std::exchange(burns_, true)) return;
  const std::pair<Sprite, Picture> parts[] = {{bodyPart_body, sprite_body_secondPhase},
                                              {bodyPart_head, sprite_head_secondPhase},
                                              {bodyPart_leftArm, sprite_arms_secondPhase},
                                              {bodyPart_rightArm, sprite_arms_secondPhase}};
  for (const auto& [part, picture] : parts)
    if (part && picture) part->picture = picture;
  arrowGo = secondPhase_projectileTemplate;
  if (secondPhase_headFlameGo) secondPhase_headFlameGo->setActive(true);
  if (const auto zone = secondPhase_powerDamageZoneGo) {
    zone->localScale({2, 2});
    if (const auto circle = zone->get<engine::CircleCollider>()) circle->radius(1);
  }
  PushEnemies();
  show::menuSound(_creature->ExplosionSound);
  _creature->creatureLocalizedName.term = "Bestiary/Bosses/SunMonk2";
  anim->layerWeight(1, 1);
  SpawnFlamePoints(10);
  _creature->HitSound = SFX_AltHitSounds;
}

// --- What he throws ---

void BossAI_M_SunMonk::SpawnProjectiles() { start(SpawnProjectilesCoroutine()); }

engine::Routine BossAI_M_SunMonk::SpawnProjectilesCoroutine() {
  const DamageStruct damage(c::DamageTypes::Phys_pierc, float(_creature->DamageFull()));
  const auto shoot = [&](float aside) {
    const Vec2 ahead = object().forward();
    SpawnArrow(Vec2(object().position()) + ahead * 0.5f, ahead + brain::left(*this) * aside, damage,
               {});
  };
  shoot(0);
  for (const float aside : {0.35f, 0.7f}) {
    if (aside > 0.5f && !secondPhaseActivated) break;
    co_await engine::nextGameFrame();
    shoot(aside);
    shoot(-aside);
  }
}

void BossAI_M_SunMonk::SpawnProjectileSlowFireball() {
  if (!NetConfirm()) return;
  const Vec2 here = object().position(), ahead = object().forward();
  const auto ball =
      engine::spawn(secondPhase_slowFireballTemplate, {here + ahead * 0.5f, object().angle()})
          ->get<ArrowController>();
  const Vec2 way = _target ? (Vec2(_target->position()) - here).unit() : ahead;
  ball->Init(_creature->DamageFull() * 0.3f,
             {.parent = _creature->faction, .direction = way * 0.3f, .source = this});
  ball->followTarget = _target;
}

void BossAI_M_SunMonk::SpawnFlamePoints(int count) {
  if (NetConfirm()) start(SpawnFlamePointsCoroutine(count));
}

engine::Routine BossAI_M_SunMonk::SpawnFlamePointsCoroutine(int count) {
  auto& dice = engine::random();
  const float between = 360 / float(std::max(count, 1)), first = dice.range(0.f, 360.f);
  for (int i = 0; i < count; ++i) {
    const float degrees = first + between * (float(i) + dice.range(-0.2f, 0.2f));
    const Vec2 point =
        Vec2(object().position()) + Vec2::fromAngle(degrees) * dice.range(0.5f, float(count) / 3);
    if (ObstacleToTarget(point, true, false)) continue;
    const auto flame = engine::spawn(secondPhase_flamePointTemplate, engine::Place{point});
    if (const auto burns = flame->get<TrapDamageContinus>()) {
      burns->damage = 0.5f * float(_creature->DamageFull());
      burns->faction = _creature->faction;
      burns->parent = &object();
      const float size = dice.range(1.f, 1.2f);
      flame->localScale({size, size});
    }
    DyingFire::burnForAll(*flame, dice.range(8.f, 15.f));
    co_await engine::nextPhysicsStep();
  }
}

// BossAI_M_GiantSpider: functions called by its animations.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/boss_reach.h"
#include "game/monsters/masters/boss_spider.h"
#include "game/monsters/masters/masters.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// --- Missiles ---

void BossAI_M_GiantSpider::AttackEvent_Dist() {
  const Vec2 from = archPoint->position(), ahead = object().forward(), aside = brain::left(*this);
  for (const float k : {-1.f, 0.f, 1.f}) {
    masters::shoot(*this, {.at = from, .way = ahead + aside * k, .damage = _creature->Damage()});
    if (secondPhase && k != 0)
      masters::shoot(
          *this, {.at = from, .way = ahead + aside * (0.5f * k), .damage = _creature->Damage()});
  }
  show::sound(object().position(), sfx_webArrow);
}

// --- Webs ---

void BossAI_M_GiantSpider::SpawnWeb() {
  if (!NetConfirm()) return;
  stop(webs_);
  webs_ = start(SpawnWebCoroutine());
}

void BossAI_M_GiantSpider::SpawnWebMini() {
  if (!NetConfirm()) return;
  stop(smallWebs_);
  smallWebs_ = start(SpawnWebMiniCoroutine());
}

// Hurts victims by their own damage, so stronger ones suffer more.
void BossAI_M_GiantSpider::hurtInWeb(Vec2 web) {
  const BossReach reach(*this, web, 0.5f, targets);
  for (const Ref<Creature>& victim : reach.enemies) {
    if (!victim) continue;
    victim->SetDamage(victim->Damage(), {.source = this});
    if (victim && SlowlyDebuff) victim->AddEffect(SlowlyDebuff);
  }
}

static engine::Routine grow(Ref<SceneObject> web, float from, float seconds) {
  const Vec2 full = web->localScale();
  for (float time = 0; web && time < seconds; time += engine::time::delta()) {
    const float left = time / seconds - 1;  // overshoots a little
    const float share = 1 + left * left * (2.7f * left + 1.7f);
    web->localScale(Vec2{from, from} + (full - Vec2{from, from}) * share);
    co_await engine::nextFrame();
  }
  if (web) web->localScale(full);
}

// Timed by the web itself, because the spider may be dead by then.
static void tearLater(const SceneObject& web) {
  const auto threads = web.get<Container>();
  threads->later("tear", engine::random().range(6.f, 12.f), [threads] {
    if (threads->object().isActive()) threads->SetDamage(float(threads->hp), true, false, {});
  });
}

engine::Routine BossAI_M_GiantSpider::SpawnWebCoroutine() {
  auto& dice = engine::random();
  for (const Ref<SceneObject>& spot : webPositions) {
    const Vec2 at = spot->position();
    hurtInWeb(at);
    const auto web = engine::spawn(webTemplate, {at, dice.range(0.f, 360.f)});
    start(grow(web, object().localScale().x * dice.range(1.3f, 1.7f), dice.range(0.3f, 0.6f)));
    tearLater(*web);
    show::sound(object().position(), sfx_webArrow);
    co_await engine::nextPhysicsStep();
  }
}

engine::Routine BossAI_M_GiantSpider::SpawnWebMiniCoroutine() {
  for (const Ref<SceneObject>& spot : webPositionsMini) {
    const Vec2 at = spot->position();
    hurtInWeb(at);
    show::effect(webTemplate, at, engine::random().range(4.f, 6.f),
                 engine::random().range(0.f, 360.f));
    show::sound(object().position(), sfx_webArrow);
    co_await engine::seconds(0.1);
  }
}

// --- Its legs ---

void BossAI_M_GiantSpider::SpawnDust(int legIndex) {
  if (legIndex < 0 || legIndex >= std::ssize(legs)) return;
  const engine::BoxCollider& leg = *legs[std::size_t(legIndex)];
  show::effect(dustTemplate, leg.object().pointToWorld(leg.offset()), 3);
  show::shake(0.2f, 0.25f);
  show::sound(object().position(), sfx_hitGroundSound);
}

void BossAI_M_GiantSpider::SpawnDustAll() {
  for (int leg = 0; leg < std::ssize(legs); ++leg) SpawnDust(leg);
  show::menuSound(sfx_fallSound);
}

void BossAI_M_GiantSpider::TurnAbout() {
  if (_target) RotateToPoint(_target->position(), forwardDirection, false, true);
}

void BossAI_M_GiantSpider::PlaySFX_SecondPhaseScream() { show::menuSound(sfx_secondPhaseScream); }

void BossAI_M_GiantSpider::PlaySFX_SpawnWeb() { show::sound(object().position(), sfx_spawnWeb); }

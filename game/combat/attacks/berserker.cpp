// Controller: the berserker's attacks.
#include "game/combat/controller/controller.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/bosses/boss_parts.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

// Only the main hand's effects apply to these attacks. The power flag is set just for the target
// of a dash, not for those passed on the way.
HitTerms termsOf(Controller& c, bool power = false) {
  return {.notPlayerDamage = blow::isMonster(c),
          .source = &c,
          .strAttack = power,
          .effects = blow::mainWeaponEffects(*c._creature)};
}

// Hits everything around, once per turn of the whirlwind.
void strikeAround(Controller& c) {
  Creature& own = *c._creature;
  const Vec2 here = c.object().position();
  const auto struck = engine::physics::inCircle(here, 1, c.targets);
  // At level 10, each turn deals 0.5 + 0.3 = 0.8 of the usual damage, times attackDamageMod.
  const DamageStruct damage = own.Damage() * (c.attackDamageMod * (c.bersStrAtck1 * 0.05f + 0.3f));
  // Both are worked out before the first hit, so everyone struck in the same turn gets the same
  // factor.
  const float crowd = blow::crowdFactor(own, struck), ring = blow::pushBonus(own);
  for (const Ref<engine::Collider>& thing : struck) {
    if (!thing) continue;
    if (const Ref<Creature> enemy = blow::enemyOf(own, thing)) {
      // A miss spares the enemy the push as well as the damage.
      if (c.CheckAttackMiss(enemy)) continue;
      // Without rings the push is 1.5. A bonus of 0.5 makes it 1.5 * 1.5 + 0.5 = 2.75.
      if (enemy->ctrl) enemy->ctrl->PushMeFromPoint(here, (1 + ring) * 1.5f + ring);
      enemy->SetDamage(damage * crowd, termsOf(c));
    } else if (const auto part = thing->get<BodyPartGetDamage>()) {
      // Parts of bosses take the damage without the crowd factor.
      part->SetDamage(float(damage), &c);
    } else if (const auto container = thing->get<Container>()) {
      container->SetDamage(own.attackDamageContainers, blow::isMonster(c), false, &own.object());
    } else if (const auto lever = thing->get<ActivateOnAttack>();
               lever && !c.ObstacleToTarget(thing->object().position(), true)) {
      lever->SetDamage(&own);
    }
  }
}

// Called at the end of a dash: hits those who were passed, then the target.
void strikeDashTargets(Controller& c, const std::vector<engine::physics::Hit>& passed,
                       const Ref<SceneObject>& target) {
  Creature& own = *c._creature;
  DamageStruct damage = own.Damage() * c.attackDamageMod;
  // The weapon's damage is added after the modifier, so attackDamageMod does not scale it.
  if (const auto hero = as<Character>(c._creature); hero && dynamic_cast<PlayerController*>(&c))
    damage = damage + hero->WeaponDamage();
  float crowd = 1;
  for (const engine::physics::Hit& hit : passed) {
    const Ref<Creature> enemy = blow::enemyOf(own, hit.collider);
    // The target can lie on the same line, and is left out here because it gets its own, stronger
    // hit below.
    if (!enemy || Ref(&enemy->object()) == target) continue;
    enemy->SetDamage(damage * ((c.bersStrAtck2 * 0.03f + 0.5f) * crowd), termsOf(c));
    // Raised after each hit, so those passed later suffer more: 1, then 1.15, then 1.3. The target
    // gets the final value. At level 10, the passed take 0.8 of the damage and the target 1.5,
    // before this factor.
    if (blow::hasCrowdBonus(own)) crowd += 0.15f;
  }
  if (const Ref<Creature> enemy = target ? target->get<Creature>() : nullptr)
    enemy->SetDamage(damage * ((c.bersStrAtck2 * 0.05f + 1) * crowd), termsOf(c, true));
}

}  // namespace

// --- The whirlwind ---

void Controller::BersRotateAttackLoop(bool press) {
  // The animator's flag also records whether the whirlwind is running, so a second press does not
  // start another one.
  if (!EnsureAnim() || press == anim->getBool("bersRotateLoop")) return;
  // Stopping is enough: the routine's exit handler restores the flag, the speed and the stamina
  // regeneration.
  if (!press) return stop(rotateAttackCor);
  if (_creature->ST <= _creature->GetAttackPrice(1.3f)) return NoMana();
  // Stamina does not come back during the whirlwind, otherwise it would partly pay for itself.
  _creature->ST_reg(0);
  anim->set("bersRotateLoop", true);
  speed_mod = bersStrAtck1 * 0.02f + 0.35f;
  rotateAttackCor = start(BersRotateAttackCoroutine());
}

engine::Routine Controller::BersRotateAttackCoroutine() {
  // Runs however the routine ends: by release, by death or for lack of stamina. The creature and
  // the animator are tested because they may be gone by then.
  const engine::OnExit end([this] {
    if (_creature) _creature->ST_reg(4);
    if (anim) anim->set("bersRotateLoop", false);
    speed_mod = 1;
  });
  co_await engine::seconds(0.1);
  while (_creature->HP > 0) {
    strikeAround(*this);
    // Paid after the blow, so the last bit of stamina still buys a full turn. Level 10 lowers the
    // price from 1 to 0.8.
    blow::payStamina(*_creature, 1 - bersStrAtck1 * 0.02f);
    if (_creature->ST <= 0.1f) co_return NoMana();
    co_await engine::seconds(0.3);
  }
}

// --- The dash ---

void Controller::BersMoveToTargetAttack() {
  // A game whose creature is not confirmed shows the trail briefly and neither moves nor hits.
  if (IsConnected() && !_creature->NetConfirm()) {
    if (BersMoveToTargetTrail) BersMoveToTargetTrail->setActive(true);
    return later("DisableBersTrail", 0.15, [this] { DisableBersTrail(); });
  }
  if (_creature->ST < _creature->GetAttackPrice(2.2f)) return NoMana();
  stop(bersMoveToTargetCoroutine);
  // The radius grows from 4 at level 0 to 6 at level 10.
  auto found =
      engine::physics::inCircle(object().position(), (bersStrAtck2 * 0.05f + 1) * 4, targets);
  // Must come before the choice, because the target is picked at random from what is left. If
  // nothing is left, the dash costs nothing.
  std::erase_if(found, [&](const Ref<engine::Collider>& thing) {
    return !blow::enemyOf(*_creature, thing) || ObstacleToTarget(thing->object().position(), true);
  });
  if (found.empty()) return;
  bersMoveToTargetCoroutine =
      start(BersMoveToTargetCoroutine(&engine::random().pick(found)->object()));
}

// The target is taken by value because the routine outlives the call that started it.
engine::Routine Controller::BersMoveToTargetCoroutine(Ref<SceneObject> target) {
  if (BersMoveToTargetTrail) BersMoveToTargetTrail->setActive(true);
  const engine::OnExit hideTrail([this] { DisableBersTrail(); });
  // Remembered before moving, because the ray that finds the passed enemies is cast from here
  // after the dash.
  const Vec2 startPosition = object().position(), heading = object().forward();
  const float length = distance(startPosition, Vec2(target->position()));
  show::effect(rollParticles, startPosition, 1, object().angle());
  {
    const Ref<engine::Collider> body = _creature->coll;
    // Lets the berserker pass through bodies. The inner block ends before the blows, so the
    // collider is back by then, even if the routine is stopped halfway.
    if (body) body->setEnabled(false);
    const engine::OnExit solidAgain([body] {
      if (body) body->setEnabled(true);
    });
    while (target && Vec2(target->position() - object().position()).squaredLength() > 0.05f) {
      // The berserker stops just short: bodies at exactly the same point are never pushed apart.
      const Vec2 here = object().position(), there = target->position();
      // At a distance of 0.5 the step is at most 0.3. The remaining 0.2 is 0.04 when squared,
      // which is below the loop's limit of 0.05, so the loop ends.
      const float step = std::min(35 * float(engine::time::delta()), distance(here, there) - 0.2f);
      object().position(engine::moveToward(here, there, step));
      co_await engine::nextGameFrame();
    }
  }
  // If the target vanished on the way, nobody is hit and no stamina is paid.
  if (!target) co_return;
  strikeDashTargets(*this, engine::physics::rayAll(startPosition, heading, length, targets),
                    target);
  show::effect(rollParticles, object().position(), 1, object().angle());
  blow::payStamina(*_creature, 2.2f);
  // Keeps the trail visible a little longer, since it is hidden when the routine ends.
  co_await engine::seconds(0.2);
}

void Controller::DisableBersTrail() {
  if (BersMoveToTargetTrail) BersMoveToTargetTrail->setActive(false);
}

// --- Specials ---

void Controller::CheckBerserkerSpecials(float hpMax) { _creature->CheckBerserkerSpecials(hpMax); }

void Controller::BersSpecAddHP(float hpMax) {
  const bool doubled = engine::random().shareChance(bersSpec3 * 0.02f + 0.08f);
  // Calculated in percent: otherwise, a rounding error would turn 15 into 16.
  const int heal = int(std::ceil((bersSpec3 + 5) * hpMax / 100)) * (doubled ? 2 : 1);
  _creature->HP_cur(_creature->HP + float(heal));
  show::text(object().position(), "+" + std::to_string(heal), {0, 1, 0, 1});
}

void Controller::BersSpecFunction(bool press) {
  if (press && EnsureAnim()) anim->trigger("t_berserkSpec");
}

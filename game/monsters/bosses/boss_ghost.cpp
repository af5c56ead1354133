#include "game/monsters/bosses/boss_ghost.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/query.h"
#include "engine/scene/scene.h"
#include "game/combat/attacks/attack_numbers.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_reach.h"
#include "game/monsters/mob.h"

COMPONENT(BossAI_Ghost, circleParent, circleOrb, circleOrbsTimeActive, circleOrbsTimeNext,
          circleOrbsTime, currentSkill, introSounds, InstanceExpl, ExplEffect, UseSkill,
          SkillCircleOrbs)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::time::nowSeconds;

namespace {

constexpr const char* killCounter = "GhostBoss";  // stores the next ghost's level

// Returns the number of projectiles.
int fanSize(int level, float health) {
  if (level < 4) return health > 0.6f ? 3 : 5;
  return health > 0.5f ? 5 : 7;
}

void clearRing(const SceneObject& ring) {
  const std::vector<SceneObject*> orbs(ring.children().begin(), ring.children().end());
  for (SceneObject* orb : orbs) engine::destroy(Ref(orb));
}

}  // namespace

// --- Before the fight ---

void BossAI_Ghost::started() { start(intro()); }

engine::Routine BossAI_Ghost::intro() {
  levelFromVictories(killCounter, 0);
  circleParent->setParent({});  // so that it does not turn with the ghost
  DeactiveOnDeath.push_back(circleParent);
  co_await engine::seconds(0.05f);

  growWithVictories();
  clearRing(*circleParent);
  co_await introduceBoss(1.2f, 1.3f, introSounds);
  circleOrbsTime = nowSeconds() + 10;
}

// --- The fight ---

void BossAI_Ghost::frame() {
  if (!FightStarted) return;
  UpdateStatsUI();
  circleParent->position(object().position());
  if (_creature->HP <= 0) OnDeath();
  if (_target) Rotate(_target->position() - object().position());
  Update();
}

bool BossAI_Ghost::reachesTarget(float distance) const {
  return distance <= _creature->attackDistance + _creature->attackRange * 0.5f - 0.5f;
}

void BossAI_Ghost::strike() {
  if (nowSeconds() <= nextAttack) return;
  Attack(attacks::warriorSpeed);
  nextAttack = nowSeconds() + _creature->attackCD;
}

void BossAI_Ghost::physicsStep() {
  if (!FightStarted || !tickCreature()) return;
  CheckOtherTargets();
  if (tryFollowing() || !_target) return;
  if (staing == 0) ResetVelocity();
  const Vec2 way = _target->position() - object().position();
  const float distance = way.length();
  if (reachesTarget(distance) && nowSeconds() > nextAttack) return strike();
  if (nowSeconds() > circleOrbsTime) chooseSkill();
  if (distance > 2)
    Move(way.unit());
  else if (engine::physics::line(_target->position(), object().position(), WallsLayerMask))
    Move(way.unit().turned(-90));  // moves out of a pillar, where it could not be hit
  else
    strike();
}

void BossAI_Ghost::chooseSkill() {
  const float roll = engine::random().range(0.f, 1.f);
  if (roll > 0.8f) {
    anim->trigger("Skill");
  } else if (roll > 0.2f) {
    multiArch = fanSize(_creature->lvl, _creature->HP / _creature->HP_max());
    anim->trigger("Arch");
  } else {
    anim->trigger("Expl");
  }
  circleOrbsTime = nowSeconds() + circleOrbsTimeNext * 0.2f;
}

void BossAI_Ghost::postponeSkills() {
  circleOrbsTime = nowSeconds() + circleOrbsTimeNext * engine::random().range(0.6f, 1.4f);
}

// --- It bursts ---

void BossAI_Ghost::InstanceExpl() {
  postponeSkills();
  if (const auto flames = engine::spawn(fireExpl, {object().position()}, &object()))
    engine::destroy(flames, 2);
}

void BossAI_Ghost::ExplEffect() {
  const Vec2 here = object().position();
  const BossReach reach(*this, here, 4);
  for (const Ref<Creature>& victim : reach.enemies) {
    if (!victim) continue;
    victim->SetDamage(_creature->attackDamage * 1.5f, {.notPlayerDamage = true, .source = this});
    if (victim && victim->ctrl) victim->ctrl->PushMeFromPoint(here, 2);
  }
  for (const Ref<Container>& container : reach.containers)
    if (container) container->SetDamage(1, true, false, &object());
  show::shake(0.8f, 0.12f);
}

// --- Its ring ---

void BossAI_Ghost::UseSkill() {
  postponeSkills();
  if (NetConfirm()) SkillCircleOrbs();
}

void BossAI_Ghost::SkillCircleOrbs() {
  constexpr float far = 3, near = 1.3764944f;
  clearRing(*circleParent);
  for (const Vec2 place : {Vec2{0, -far}, {-far, 0}, {0, far}, {far, 0}}) addOrb(place);
  if (_creature->HP >= 0.4f * _creature->HP_max()) return;
  for (const Vec2 place : {Vec2{-near, -near}, {-near, near}, {near, near}, {near, -near}})
    addOrb(place);
}

void BossAI_Ghost::addOrb(Vec2 place) {
  const Vec2 at = Vec2(object().position()) + place;
  const auto orb = engine::spawn(circleOrb, {at, place.angle()}, circleParent);
  show::effect(_creature->bloodParticle, at, 2);
  if (const auto arrow = orb->get<ArrowController>()) {
    arrow->SetSource(this);
    arrow->inited = true;
  }
  engine::destroy(orb, circleOrbsTimeActive);
}

void BossAI_Ghost::defeated() {
  recordVictory(killCounter, "boss_ghost", {keys::tombEndless, keys::waterDung});
}

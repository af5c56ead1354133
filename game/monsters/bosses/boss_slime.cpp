#include "game/monsters/bosses/boss_slime.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/zones.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/mob.h"

COMPONENT(BossAI_Slime, BossPhase, archCD, changePhaseChance, hpAggressive, hpPoisoned,
          timeAggressive, timePoisoned, slimeMob, nextMelee, introSounds, phaseSounds)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::time::nowSeconds;
using Phase = BossAI_Slime::BOSS_SLIME_PHASES;

namespace {

constexpr const char* killCounter = "SlimeBoss";  // stores the next slime's level

struct PhaseRow {
  float speed, damage, attackSpeed;
  engine::Colour colour;
};
constexpr PhaseRow phases[] = {
    {1, 1, 1, {1, 1, 1, 0.9f}},              // BEGIN
    {1.5f, 1.5f, 3, {1, 0.5f, 0.5f, 0.9f}},  // AGGRESSIVE
    {0.5f, 1.5f, 1, {0, 0.5f, 0, 0.9f}},     // POISONED
};

float healthShare(const Creature& creature) { return creature.HP / creature.HP_max(); }

int fanSize(float health) {
  return health > 0.9f ? 1 : health > 0.65f ? 3 : health > 0.15f ? 5 : 7;
}

// Returns a random place in view, or the slime's own place if all tries fail.
Vec2 placeNear(BossAI& slime, float reach, int tries) {
  const Vec2 here = slime.object().position();
  for (int i = 0; i < tries; ++i) {
    const Vec2 place =
        here + Vec2{engine::random().range(-reach, reach), engine::random().range(-reach, reach)};
    if (!slime.ObstacleToTarget(place)) return place;
  }
  return here;
}

// Changes the original colour if a hit or effect currently tints the body.
void recolour(Creature& creature, engine::Colour colour) {
  const auto body = creature.object().getInChildren<engine::Sprite>();
  if (!body) return;
  creature.StopGetDamageChangeColor();
  const auto below = creature.coloursBelowTint.find(body);
  (below != creature.coloursBelowTint.end() ? below->second : body->colour) = colour;
}

}  // namespace

// --- Before the fight ---

void BossAI_Slime::started() {
  levelFromVictories(killCounter, 1);
  growWithVictories();
  start(introduceBoss(1.4f, 1.8f, introSounds));
}

// --- The fight ---

void BossAI_Slime::frame() {
  if (!FightStarted) return;
  UpdateStatsUI();
  if (!NetConfirm()) followOwner();
  if (_creature->HP <= 0) OnDeath();
  for (const Ref<AIController>& minion : minions()) minion->UpdateTick();
  Update();
}

void BossAI_Slime::physicsStep() {
  if (!FightStarted || !tickCreature()) return;
  CheckOtherTargets();
  if (tryFollowing() || !_target) return;
  Rotate(_target->position() - object().position());
  if (!spawnersActive && healthShare(*_creature) < 0.6f) ActivateSpawners(true);
  if (tryChangePhase()) return;
  if (BossPhase == Phase::POISONED && engine::random().shareChance(0.1f) && BloodManager::Instance)
    BloodManager::Instance->SpawnBlood(BloodType::poison, object().position(), 5);
  nowSeconds() > nextAttack ? attack() : retreat();
  broodsTurn_ = !broodsTurn_;
  for (const Ref<AIController>& minion : minions()) {
    // Minions are only updated here. Without this, a stun would never end.
    if (minion && broodsTurn_) minion->_creature->FixedUpdateTick();
    if (minion && minion->_creature->alive) minion->FixedUpdateTick();
  }
  UpdateAnimator();
}

bool BossAI_Slime::tryChangePhase() {
  const auto byChance = [this](bool may, Phase next) {
    if (!may || !engine::random().shareChance(changePhaseChance)) return false;
    enter(next);
    return true;
  };
  if (BossPhase != Phase::BEGIN)
    return byChance(nowSeconds() > (BossPhase == Phase::POISONED ? nextPois : nextAgr),
                    Phase::BEGIN);
  const float health = healthShare(*_creature);
  return byChance(health < hpAggressive, Phase::AGGRESSIVE) ||
         byChance(health < hpPoisoned, Phase::POISONED);
}

void BossAI_Slime::enter(Phase phase) {
  const PhaseRow& row = phases[int(phase)];
  BossPhase = phase;
  speed_mod = row.speed;
  attackDamageMod = row.damage;
  attackSpeedMod = row.attackSpeed;
  recolour(*_creature, row.colour);
  if (EnsureAnim()) {
    anim->set("aggressive", phase == Phase::AGGRESSIVE);
    anim->set("poisoned", phase == Phase::POISONED);
  }
  if (phase == Phase::BEGIN) return;
  show::soundEverywhere(phaseSounds);
  const float stretch = engine::random().range(0.5f, 1.5f);
  if (phase == Phase::AGGRESSIVE)
    nextAgr = nowSeconds() + timeAggressive * stretch;
  else
    nextPois = nowSeconds() + timePoisoned * stretch;
}

// For games that do not control the boss.
void BossAI_Slime::followOwner() {
  const Phase phase = anim->getBool("aggressive") ? Phase::AGGRESSIVE
                      : anim->getBool("poisoned") ? Phase::POISONED
                                                  : Phase::BEGIN;
  if (phase != BossPhase) enter(phase);
  if (!spawnersActive && healthShare(*_creature) < 0.6f) ActivateSpawners(true);
}

void BossAI_Slime::attack() {
  constexpr int slam = 0, fan = 11;
  const Vec2 prey = _target->position();
  const float squared = brain::squaredDistanceTo(*this, prey);
  MoveMain(prey, squared, true);
  if (squared <= 1.5f) {
    Attack(slam);
    targetPosition = placeNear(*this, 2, 11);
  } else if (nowSeconds() > archNext) {
    Attack(fan);
    multiArch = fanSize(healthShare(*_creature));
    archNext = nowSeconds() + archCD + float(engine::random().range(0, 3));
  }
}

void BossAI_Slime::retreat() {
  if (targetPosition == Vec2{})
    MoveMain(object().position(), 0, true);
  else
    MoveMain(targetPosition, brain::squaredDistanceTo(*this, targetPosition), false);
}

// --- Small slimes ---

std::vector<Ref<AIController>> BossAI_Slime::minions() const {
  std::vector<Ref<AIController>> living;
  for (const Ref<SceneObject>& one : spawned)
    if (one && one->isActive()) living.push_back(one->get<AIController>());
  return living;
}

void BossAI_Slime::OnDamage() {
  BossAI::OnDamage();
  UpdateList();
  if (BossPhase == Phase::POISONED && slimeMob && NetConfirm() && nowSeconds() > nextSpawn &&
      std::ssize(minions()) < maxSpawns)
    splitOff();
}

void BossAI_Slime::splitOff() {
  const Ref<SceneObject> made = engine::spawn(slimeMob, {placeNear(*this, 1.5f, 1)});
  made->localScale(made->localScale() * 1.5f);
  const auto ai = made->get<AIController>();
  ai->RemoveBehavior(BEHAVIORS::COMBAT_DISTANCE);
  ai->RemoveBehavior(BEHAVIORS::SPAWN_SELF_ON_DIE);
  ai->_target = _target;
  brain::followMaster(*ai);
  const auto small = made->get<Mob>();
  small->faction = _creature->faction;
  small->mobPrice = 0;
  small->XP_price = 1;
  spawned.push_back(made);
  nextSpawn = nowSeconds() + spawnCD;
}

void BossAI_Slime::defeated() {
  recordVictory(killCounter, "boss_slime", {keys::prison});
  for (const Ref<PoisonTrigger>& puddle : engine::findAll<PoisonTrigger>())
    if (puddle) engine::destroy(Ref(&puddle->object()));
}

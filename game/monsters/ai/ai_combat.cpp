// AIController: chooses attacks.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/attack_numbers.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/location_script.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/companion.h"

using engine::Ref;
using engine::Vec2;
using B = BEHAVIORS;

namespace {

// Data shared by the steps of one decision.
struct Fight {
  AIController& ai;
  Creature& own;
  // Limits compared with this are squared too: castMagic's 15 is about 3.9 units.
  float distance;   // squared
  float angle = 0;  // degrees between its front and the target
  int variant = 0;  // high-ranking monsters have several animations for each attack

  Vec2 targetPosition() const { return ai._target->position(); }
  bool has(B behaviour) const { return ai.HasBehavior(behaviour); }
  // The fire breath, charge, leap, strong shots, beam, area fire and strong blows all wait for
  // this one timer, so moving it for one of them holds back the others.
  bool skillReady() const { return engine::time::nowSeconds() > ai.curUseSkillTime; }
};

// Without an animator nothing is played, but the callers still set their timers and end the
// decision as if it had been.
void trigger(const Fight& f, const char* name) {
  if (f.ai.EnsureAnim()) f.ai.anim->trigger(name);
}

// --- Attacks. Each tells whether the decision ends with it. ---

bool castMagic(Fight& f) {
  // The chance is rolled on each decision, so the spell comes at a random moment once spawnNext
  // has passed. summon waits for the same timer, so a creature with both abilities uses one or the
  // other per interval.
  if (f.distance >= 15 || !(f.has(B::USE_MAGIC_BUFF) || f.has(B::USE_MAGIC_DEBUFF)) ||
      engine::time::nowSeconds() <= f.ai.spawnNext || !engine::random().shareChance(0.01f))
    return false;
  trigger(f, "WizHeal");
  f.ai.spawnNext = engine::time::nowSeconds() + f.ai.spawnTimeOffset;
  return true;
}

// Fills in the angle that the later stages test. Until it has run, the angle is 0, which would
// pass for facing the target exactly. It also slows the creature to 15% while it is more than 30
// degrees off.
bool takeBearing(Fight& f) {
  f.angle = brain::angleTo(f.ai, f.targetPosition());
  f.ai.speed_mod_isFacingTarget = f.angle > 30 ? 0.15f : 1;
  return false;
}

// Approaches and turns while it cannot attack yet. It stops within reach, or it would push the
// target through the room.
bool getReady(Fight& f) {
  const bool cooling = engine::time::nowSeconds() < f.ai.nextAttack;
  // Off cooldown, hand-to-hand creatures go straight on to the attacks, while those with
  // COMBAT_DISTANCE first aim to within 2 degrees.
  if (!cooling && (f.angle <= 2 || !f.has(B::COMBAT_DISTANCE))) return false;
  const Vec2 here = f.ai.object().position(), way = f.targetPosition() - here;
  // Here distance is squared but strikeReach is not, hence the separate length(). It goes one unit
  // at a time, and only if that next unit is free.
  if (cooling && f.angle < 40 && f.distance < 5 && f.has(B::COMBAT_MELEE) &&
      way.length() > f.ai.strikeReach && brain::sees(f.ai, here + way.unit()))
    f.ai.MoveTo(here + way.unit());
  f.ai.Rotate(way);
  // Ending the decision here is what keeps a cooling creature from attacking. Exceptions are those
  // that attack in any direction and those that cannot move but are within 20 degrees of the
  // target.
  return !f.has(B::ATTACK_ANY_DIRECTION) && !(f.angle <= 20 && f.ai.speed_move == 0);
}

bool breatheFire(Fight& f) {
  if (!f.ai.HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::FIRE_BREATH) || f.angle >= 35 ||
      f.distance >= 8 || !f.skillReady() || !engine::random().shareChance(0.1f))
    return false;
  f.ai.Staing(0);
  // A fixed pause of 10 seconds, whatever useSkillCD says.
  f.ai.curUseSkillTime = engine::time::nowSeconds() + 10;
  trigger(f, "WizSpecial");
  return true;
}

bool charge(Fight& f) {
  // Both distances are squared: with the default RA_distance of 10 it charges from about 3.2
  // units.
  if (!f.has(B::RUN_ATTACK) || f.angle >= 10 || f.distance <= f.ai.RA_distance || !f.skillReady() ||
      !engine::random().shareChance(0.05f))
    return false;
  f.ai.RunAttack();
  return true;
}

// Needs a target between about 1.4 and 3.2 units away (2 and 10 squared) and free ground two units
// ahead. It returns false even after leaping, so the later stages still run, but those that need
// skillReady are now barred for spawnTimeOffset seconds.
bool leap(Fight& f) {
  if (!f.has(B::COMBAT_4LEG_JUMP) || f.angle >= 20 || f.distance <= 2 || f.distance >= 10 ||
      !f.skillReady() || !engine::random().shareChance(0.1f) || f.ai.LosBlocksCurrentTarget() ||
      !brain::sees(f.ai, Vec2(f.ai.object().position()) + f.ai.object().forward() * 2))
    return false;
  trigger(f, "4leg_jump");
  f.ai.curUseSkillTime = engine::time::nowSeconds() + f.ai.spawnTimeOffset;
  return false;
}

// --- Shots ---

bool canShoot(const Fight& f) {
  // arrowsLimit matters only to plain archers. It starts at 1 and countArrow lowers it only with
  // COMBAT_DISTANCE_LIMIT, so the others never run out.
  const bool plain = f.has(B::COMBAT_DISTANCE) && f.ai.arrowsLimit > 0;
  return !f.ai.continusAttack && (plain || f.has(B::MULTIARCH_HUNTER) || f.has(B::MULTIARCH) ||
                                  f.has(B::STRENGTH_DISTANCE));
}

bool isInsideWall(const Fight& f) {
  // Only creatures without a body are tested for standing inside something solid. Walls count as
  // solid for those with a ranged behaviour.
  if (!f.has(B::NO_BODY)) return false;
  engine::LayerMask solid{f.ai.obstaclesLayer.bits | f.ai.destrObstaclesLayer.bits};
  if (f.ai.NeedsWallsForRangedLos()) solid.bits |= Controller::WallsLayerMask.bits;
  return bool(engine::physics::atPoint(f.ai.object().position(), solid));
}

// Creatures that also fight hand to hand rarely shoot, and never at close targets.
bool wantsToShoot(const Fight& f) {
  if (f.has(B::COMBAT_MELEE) && (f.distance < 4 || !engine::random().shareChance(0.2f)))
    return false;
  return !isInsideWall(f);
}

// Called after a volley or a strong shot, but not after an ordinary one, which waits for
// nextAttack instead.
void coolDownSkill(Fight& f) {
  f.ai.curUseSkillTime = engine::time::nowSeconds() + f.ai.useSkillCD;
  f.ai.nextAttackPower = engine::time::nowSeconds() + 6;
}

void volley(Fight& f) {
  const auto* mob = dynamic_cast<const Mob*>(&f.own);
  const bool bow =
      !f.ai.anim_directionalMove || (mob && mob->customClassIndex == CharacterClasses::ARCHER);
  f.ai.PlayBowSFX();
  // Three arrows for this volley; chooseShot sets it back to 1 before any other kind of shot.
  f.ai.multiArch = 3;
  trigger(f, bow ? "ArchStr" : "knives360");
  coolDownSkill(f);
}

void countArrow(Fight& f) {
  // The order of the test matters: without the limit, the count is not touched. With arrowsLimit
  // at 1, the next shot makes it 0, and losing COMBAT_DISTANCE then stops plain shots in canShoot
  // and the careful aiming in getReady.
  if (!f.has(B::COMBAT_DISTANCE_LIMIT) || --f.ai.arrowsLimit > 0) return;
  f.ai.RemoveBehavior(B::COMBAT_DISTANCE);
  if (f.ai.arrowsLimitGo) f.ai.arrowsLimitGo->setActive(false);
}

void fireShot(Fight& f, int attack) {
  f.ai.PlayBowSFX();
  f.ai.Attack(attack);
}

void chooseShot(Fight& f) {
  if (f.has(B::MULTIARCH) && engine::random().shareChance(0.65f) && f.skillReady())
    return volley(f);
  f.ai.multiArch = 1;
  // While its skill is ready, a hunter either fires the strong shot (35%) or nothing in this
  // decision. Ordinary shots come only during the skill's cooldown. An archer with
  // STRENGTH_DISTANCE that misses its 20% falls through to an ordinary shot at once.
  if (f.has(B::MULTIARCH_HUNTER) && f.skillReady()) {
    if (!engine::random().shareChance(0.35f)) return;
    fireShot(f, attacks::hunterStrength + 1);
    coolDownSkill(f);
  } else if (f.has(B::STRENGTH_DISTANCE) && f.skillReady() && engine::random().shareChance(0.2f)) {
    fireShot(f, attacks::archerStrength + f.variant);
    coolDownSkill(f);
  } else if (engine::time::nowSeconds() > f.ai.nextAttack) {
    fireShot(f, attacks::archerSpeed + f.variant);
    countArrow(f);
  }
}

bool shoot(Fight& f) {
  if (!canShoot(f)) return false;
  // Halving the square lengthens the reach by about 1.4, not by 2.
  if (f.ai.speed_move == 0) f.distance /= 2;  // creatures that cannot move shoot farther
  if (!wantsToShoot(f) || f.ai.LosBlocksCurrentTarget() ||
      (f.angle >= 30 && !f.has(B::ATTACK_ANY_DIRECTION)))
    return false;
  // With a trigger radius of 5, the limits are 25 and 41 squared, about 5 and 6.4 units. Between
  // them a pure archer still shoots, but one that also fights hand to hand leaves it to its
  // tactics, whose answer decides whether the decision ends.
  const float sight = f.ai.trigger->radius() * f.ai.trigger->radius();
  if (f.distance >= sight + 16) return false;
  if ((f.distance >= sight && f.has(B::COMBAT_MELEE)) || f.ai.staing <= 0)
    return f.ai.CheckArcherTactics(f.targetPosition(), f.distance, f.angle);
  chooseShot(f);
  return false;
}

// --- Special attacks ---

bool beam(Fight& f) {
  if (f.has(B::CONTINUS_FIRE_COROUTINE) && f.skillReady())
    f.ai.UseContinusAttack(f.angle, f.distance);
  return false;
}

bool burn(Fight& f) {
  // Reaches about 1.6 units (2.7 squared). It does not start while a fire is already burning or
  // with less than 5 health.
  if (!f.has(B::FIRE_ON_DISTANCE) || f.distance > 2.7f || f.ai.fireEffect ||
      !engine::random().shareChance(0.03f) || !f.skillReady() || f.own.HP < 5)
    return false;
  f.ai.areaFire = f.ai.start(f.ai.AreaFireCoroutine());
  // With the default useSkillCD of 1.5, this is 4.5 seconds.
  f.ai.curUseSkillTime = engine::time::nowSeconds() + 3 * f.ai.useSkillCD;
  return false;
}

bool summon(Fight& f) {
  if (!f.has(B::SPAWN_AT_FIGHT) || !engine::random().shareChance(0.5f) ||
      engine::time::nowSeconds() <= f.ai.spawnNext)
    return false;
  // Brings the list up to date before it is counted. Five creatures still allow another summons,
  // six do not; a refusal leaves spawnNext alone, so it can try again at the next decision.
  f.ai.UpdateSpawnedList();
  if (f.ai.spawnList.size() > 5) return false;
  f.ai.spawnNext = engine::time::nowSeconds() + f.ai.spawnTimeOffset;
  trigger(f, "t_spawnCreature");
  return true;
}

// --- Blows ---

bool isShielded(const Fight& f) { return f.ai.EnsureAnim() && f.ai.anim->getBool("Block"); }

void lowerShield(Fight& f) {
  f.ai.Block(false);
  f.ai.shieldCD = engine::time::nowSeconds() + engine::random().range(3.f, 6.f);
}

// strike calls this before it checks its range, so the shield can go up or down while the target
// is still out of reach. The animator's "Block" is the only record of whether it is up.
void guard(Fight& f) {
  if (!f.has(B::USE_SHIELD) || f.distance <= 1.8f * f.own.attackDistance) return;
  if (!isShielded(f) && engine::time::nowSeconds() > f.ai.shieldCD &&
      engine::random().shareChance(0.1f)) {
    f.ai.Block(true);
    f.ai.shieldDownNext = engine::time::nowSeconds() + engine::random().range(2.8f, 4.5f);
  } else if (engine::time::nowSeconds() > f.ai.shieldDownNext && isShielded(f)) {
    lowerShield(f);
  }
}

bool strike(Fight& f) {
  const bool pike = f.has(B::COMBAT_PIKEMAN);
  // A creature with only USE_SHIELD passes this test for the sake of guard, but none of the
  // attacks below is for it.
  if (!pike && !f.has(B::COMBAT_MELEE) && !f.has(B::STRENGTH_ATTACK) && !f.has(B::USE_SHIELD))
    return false;
  guard(f);
  const float range = brain::strikingRange(f.ai);
  if (f.distance > range * range) return false;
  // A pike must point within 5 degrees, other weapons within 30. Otherwise it only turns, and
  // strikes in a later decision.
  if (f.angle > (pike ? 5 : 30)) {
    f.ai.RotateTo(f.targetPosition());
    return false;
  }
  // The shield comes down when its time is over, or by a 5% chance, which also restarts the pause
  // before it can be raised.
  if (engine::random().shareChance(0.05f) ||
      (engine::time::nowSeconds() > f.ai.shieldDownNext && isShielded(f)))
    lowerShield(f);
  if (f.has(B::STRENGTH_ATTACK) && engine::random().shareChance(0.3f) && f.skillReady()) {
    f.ai.Attack(attacks::warriorStrength + f.variant);
    f.ai.curUseSkillTime = engine::time::nowSeconds() + f.ai.useSkillCD;
  } else if (pike) {
    f.ai.Attack(attacks::hunterSpeed);
  } else if (f.has(B::COMBAT_MELEE)) {
    f.ai.Attack(attacks::warriorSpeed + f.variant);
  }
  return false;
}

bool swell(Fight& f) {
  // HP must be below half: with a maximum of 100, 49 is enough and 50 is not.
  const bool wounded = f.has(B::EXPLOSION_ON_HALF_HP) && f.own.HP < f.own.HP_max() / 2;
  if (f.distance <= 3 && (wounded || f.has(B::EXPLORATION_ON_DISTANCE)) && f.ai.EnsureAnim())
    f.ai.anim->set("tryExpl", true);  // the animation then triggers the explosion
  return false;
}

using Stage = bool (*)(Fight&);
// The order is part of the logic. takeBearing has to come before all that read the angle, and
// getReady before the attacks that it holds back during a cooldown. A stage that returns true
// keeps the later ones from running.
constexpr Stage stages[] = {castMagic, takeBearing, getReady, breatheFire, charge, leap,
                            shoot,     beam,        burn,     summon,      strike, swell};

// --- Whether it fights at all ---

bool shouldSpareHero(const AIController& ai) {
  const auto hero =
      ai.HasBehavior(B::NOT_PLAYER_KILLER) && ai._target ? ai._target->get<Character>() : nullptr;
  // With 100 maximum health and the default 15 percent, a hero is spared at 19 health (14 < 15)
  // but not at 21.
  return hero && hero->HP - 5 < ai.notPlayerKiller_HP * 0.01f * hero->HP_max();
}

void makePeace(AIController& ai) {
  ai._creature->faction = c::Factions::Human;
  // Dropped at once, since the hero is now on its side.
  ai._target = nullptr;
  if (ai.EnsureAnim()) ai.anim->set("stun", false);
  if (ScriptManager::Instance)
    ScriptManager::Instance->NpcsFactionUpdate(c::Factions::Human, false);
  else
    ai.NpcStopFight();
}

bool isTargetFriend(const AIController& ai) {
  // A target that is not a creature has no side and so is never a friend.
  const auto theirs = ai._target ? ai._target->get<Creature>() : Ref<Creature>();
  return theirs && theirs->faction == ai._creature->faction;
}

void giveUp(AIController& ai) {
  ai._target = nullptr;
  if (ai.EnsureAnim()) ai.anim->set("Move", false);
}

}  // namespace

// For example, attackRange 0.5, radius 0.4, attackDistance 1 and scale 1 give 0.5 + 0.4 + 0.7 -
// 0.1 = 1.5. The result is not squared, so strike squares it. Without a circle the body counts as
// a point.
float brain::strikingRange(const AIController& ai) {
  const Creature& own = *ai._creature;
  const auto circle = own.coll ? own.coll : ai.get<engine::CircleCollider>();
  const float size = ai.object().worldScale().x;
  return own.attackRange + (circle ? circle->radius() * size : 0) + 0.7f * own.attackDistance -
         0.1f * size;
}

void AIController::AI(float distance) {
  if (!oncePerUpdateAI) return;
  // With a master, the distance given by the caller is kept.
  if (!followTarget && _target) distance = brain::squaredDistanceTo(*this, _target->position());
  // enabled() switches off the agent's own turning, so it has to be turned here.
  if (HasTarget() && (!_ai || !_ai->canTurn)) RotateTo(_target->position());
  if (shouldSpareHero(*this)) return makePeace(*this);
  // Sides can change after a target was chosen, for example through mind control.
  if (isTargetFriend(*this)) _target = nullptr;
  if (distance > pursuitDistance * pursuitDistance && !IgnoresPursuitLimit()) return giveUp(*this);
  // Beyond 3 units it looks for a better target; this may leave it with none, hence the test that
  // follows.
  if (distance > 9) UpdateTarget();
  if (!HasTarget() || staing == 0 || escapeFromFloor) return;

  Fight fight{*this, *_creature, distance};
  const auto* mob = dynamic_cast<const Mob*>(_creature.get());
  if (mob && mob->mobPriority != MobPriority::normal) fight.variant = engine::random().range(0, 4);
  // Tested again before each stage, because the one before may have lost the target or rooted the
  // creature.
  for (const Stage stage : stages)
    if (!HasTarget() || staing == 0 || stage(fight)) return;
  // Reached only if no stage ended the decision. After an early return the flag stays set, and AI
  // can decide again.
  oncePerUpdateAI = false;
}

// --- Containers in the way ---

bool AIController::ShouldAttackContainers() {
  const float now = engine::time::nowSeconds();
  if (now <= nextAttack || now < nextContainerCheck) return false;
  if (HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::AGR_CONTAINERS)) return true;
  const auto* companion = dynamic_cast<const MobPet*>(_creature.get());
  return companion && companion->petBehaviour == PetBehaviours::Angry;
}

void AIController::AttackContainersInFront() {
  // Set before the search, so that finding nothing also delays the next ray.
  nextContainerCheck = engine::time::nowSeconds() + ContainerCheckInterval;
  for (const engine::physics::Hit& hit : engine::physics::rayAll(
           object().position(), object().forward(), _creature->attackDistance, targets)) {
    // The ray goes on through other colliders, so a container behind something else can still be
    // chosen.
    if (!hit.collider->get<Container>()) continue;
    RotateTo(hit.collider->object().position());
    Attack(attacks::warriorSpeed);
    // Set after Attack, so that this random pause is the one that counts.
    nextAttack = engine::time::nowSeconds() + engine::random().range(1.5f, 4.f);
    return;
  }
}

/*
 * Runs a boss's fight in physics steps. The game that controls him measures distance and angle to
 * the target, then steps aside, strikes or walks; other games only mirror his animator and the
 * flying axe. Blows are animation triggers, held apart by several timers. In the second phase he
 * may also pull himself along a chain: chainDushState leads from the throw through the axe's
 * flight to his jump, and replaces all other decisions while it is set.
 */
#include "game/monsters/masters/boss_butcher.h"

#include <array>

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/beam.h"
#include "game/monsters/masters/boss_duel.h"
#include "game/monsters/masters/masters.h"
#include "game/monsters/mob.h"

COMPONENT(BossAI_M_Butcher, secondPhase, sideMoveMod, nextBackMove, nextLongAttack,
          nextLongAttack_run, nextLongAttack_arch, nextLongAttack_main, sideMove, collShaft_blade,
          collShaft_axe1, collShaft_axe2, collBlade, collAxe1, collAxe2, legsRoot, fireballTemplate,
          dummyAxe_Template, dummyAxe_Temp, dummyBlade_Template, dummyBlade_Temp, firePreview,
          fireExplosionTemplate, axe_def, axe_inGround, mlr_blade, mlr_axe, axeFoundPosition,
          chainDushState, _debug, ChangeWeaponState, ChangeState_CollBlade,
          ChangeState_CollAxe_TwoHanded, ChangeState_CollAxe, ChangeState_ChainDush, SpawnDummy,
          ArchEvent_3, ArchEvent_Circle, ArchFireball_Single, ArchFireballs, AttachFirePreview,
          ButcherExplosion)

using brain::byChance;
using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

BossAI_M_Butcher::BossAI_M_Butcher() = default;

BossAI_M_Butcher::~BossAI_M_Butcher() = default;

void BossAI_M_Butcher::started() {
  Start();
  if (NetConfirm()) {
    Initialize();
    nextSpawn = nowSeconds() + 15;
  }
  anim->set("animSpeed", animSpeed);
  anim->trigger("Enter");
  // Keeps physicsStep in wait() until InitFinish sets it to 1 after the entrance.
  staing = 0;
  ChangeWeaponState(0);
  mob = get<Mob>();
  if (!isHero) masters::engageHero(*this);
  StartFight();
}

void BossAI_M_Butcher::InitFinish() {
  StartFight();
  staing = 1;
  CheckOtherTargets();
}

void BossAI_M_Butcher::disabled() {
  BossAI::disabled();
  // The thrown dummies are hidden along with him. Either may be empty.
  for (const Ref<engine::SceneObject>& thrown : {dummyAxe_Temp, dummyBlade_Temp})
    if (thrown) thrown->setActive(false);
}

// --- What he does next ---

void BossAI_M_Butcher::physicsStep() {
  if (!NetConfirm()) return followOwner();
  if (!FightStarted || !tickCreature()) return;
  // Comes before the chain check, so that a stun also takes effect in the middle of a chain move.
  if (_creature->BuffsContainsType(DebuffTypes::Stun)) {
    ChangeWeaponState(0);
    takeBackThrown();
  }
  // From here on nothing else is decided during a chain move: no new target, no blow, no walking.
  if (chainDushState != ChainDushState::_none) return followChain();
  CheckOtherTargets();
  if (tryFollowing()) return;
  if (!_target) return wait();
  const Vec2 prey = _target->position();
  // The distance is squared, and so are the limits it is compared with: 15 means a little under 4
  // units.
  const Sight sight{brain::squaredDistanceTo(*this, prey), brain::angleTo(*this, prey)};
  // An active chain passes on 5% of his damage in each step, so 200 becomes 10. This precedes the
  // test of staing and does not depend on the blow chosen below.
  for (const Ref<ModifyLineRenderer>& chain : {mlr_axe, mlr_blade})
    if (chain && chain->isActiveAndEnabled())
      chain->RaycastDamage(float(_creature->Damage()) * 0.05f, targets, _creature->faction, this);
  if (staing == 0) return wait();
  if (tryEnterSecondPhase(sight)) return;
  RotateToTarget(forwardDirection, 1);

  // Between blows he circles a near target. sideMoveMod widens the range, so that he does not stop
  // as soon as he has drifted past 15.
  const bool waits = nowSeconds() < nextAttack && (sight.distance < 15 || sideMoveMod);
  if (sight.degrees > 60 || waits) {
    if (stepAside(sight)) return;
  } else if ((sight.distance > 3 || _creature->HP_persent() < 35) &&
             nowSeconds() > nextLongAttack) {
    // Both attack branches forget the chosen side, so the next pause picks a new one.
    sideMoveMod = false;
    sideMove = GlobalDirection::Up;
    AttackFirstPhase_Long(sight);
  } else if (sight.distance < 10) {
    sideMoveMod = false;
    sideMove = GlobalDirection::Up;
    if (nowSeconds() > nextAttack)
      AttackFirstPhase(sight);
    else
      ResetVelocity();
  } else {
    MoveMain(prey, sight.distance, false);
  }
  showPace(sight);
}

void BossAI_M_Butcher::wait() {
  // Only a body that can move has its velocity reset.
  if (rigid->kind() != engine::Body::Kind::Static) ResetVelocity();
  resetLegs();
  anim->set("Move", false);
}

void BossAI_M_Butcher::resetLegs() {
  if (legsRoot) legsRoot->localAngle(0);
}

// Makes him tread on the spot while he only turns.
void BossAI_M_Butcher::showPace(const Sight& sight) {
  const Vec2 pace = duel::pace(*this);
  float aside = -pace.y;
  if (sight.degrees > 30 && pace == Vec2{}) {
    const Vec2 way = _target->position() - object().position();
    aside = dot(way, brain::left(*this)) < 0 ? 1 : -1;
  }
  anim->ease("Move_H", aside, 0.05f, engine::time::step());
  anim->ease("Move_V", pace.x, 0.05f, engine::time::step());
  // A turn on the spot has no pace, but its sideways value of 1 or -1 still has to switch the
  // walking animation on.
  anim->set("Move", pace != Vec2{} || aside != 0);
}

// Happens once, below 60% health and with the target less than 50 degrees off his front. True ends
// the step, and the next blow is held back for 2 seconds.
bool BossAI_M_Butcher::tryEnterSecondPhase(const Sight& sight) {
  if (secondPhase || isHero || sight.degrees >= 50 || _creature->HP_persent() >= 60) return false;
  // The animator's flag matters beyond the animation: followOwner reads secondPhase from it in the
  // other games.
  anim->set("SecondPhase", true);
  secondPhase = true;
  nextAttack = nowSeconds() + 2;
  if (const auto axe = collAxe2 ? collAxe2->get<engine::Sprite>() : nullptr)
    _creature->customBodySprites.push_back(axe);
  return true;
}

// --- Steps ---

Vec2 BossAI_M_Butcher::directionTo(GlobalDirection side) const {
  const Vec2 ahead = object().forward(), left = brain::left(*this);
  switch (side) {
    case GlobalDirection::Up:
      return ahead;
    case GlobalDirection::Right:
      return left;
    case GlobalDirection::Down:
      return -ahead;
    case GlobalDirection::Left:
      return -left;
  }
  return {};
}

bool BossAI_M_Butcher::CheckObstacle(GlobalDirection side, float cells) {
  return bool(engine::physics::ray(object().position(), directionTo(side), cells, obstaclesLayer));
}

bool BossAI_M_Butcher::stepAside(const Sight& sight) {
  using D = GlobalDirection;
  // Up stands for no side chosen, which forces a new choice.
  if (sideMove == D::Up || nowSeconds() > nextBackMove) {
    // The leap back needs the second phase, a target within 2 units and 3 free units behind him.
    // It ends the step, so no walking is mixed into it.
    if (sight.degrees < 30 && sight.distance < 4 && secondPhase && byChance(0.3f) &&
        !CheckObstacle(D::Down, 3)) {
      anim->trigger("dush_back");
      nextBackMove = nowSeconds() + 4;
      return true;
    }
    constexpr std::array sides{D::Right, D::Down, D::Left};
    // Makes up to six random picks, and the same side may come up again. If all six are blocked,
    // tries reaches 0 and he gives up for this step; a free sixth pick leaves it at 1.
    int tries = 6;
    do sideMove = engine::random().pick(sides);
    while (CheckObstacle(sideMove, 2) && --tries > 0);
    if (tries == 0) {
      sideMoveMod = false;
      sideMove = D::Up;
      return true;
    }
  }
  // The goal is computed afresh from his position and facing, so it stays 2.5 units away and he
  // circles as he turns.
  MoveMain(Vec2(object().position()) + directionTo(sideMove) * 2.5f, 4, false);
  nextBackMove = nowSeconds() + 4;
  // Set up to a squared distance of 20, about 4.5 units. At 18 he would not begin to circle during
  // a pause, but goes on if he already was.
  sideMoveMod = sight.distance <= 20;
  return false;
}

// --- Blows ---

void BossAI_M_Butcher::AttackFirstPhase_Long(const Sight& sight) {
  ChangeWeaponState(0);
  resetLegs();
  // One roll serves two choices. At a squared distance of 40, a roll of 0.4 is too high for the
  // run, and in chooseShot it is below 0.55, so he throws knives.
  const float roll = engine::random().unit();
  if (sight.degrees >= 45) return;
  const char* blow;
  if (sight.distance > 12 && sight.degrees < 35 && roll < 0.3f && nowSeconds() > nextLongAttack_run)
    blow = chooseRun();
  else if (sight.distance > 35 || byChance(0.1f))
    blow = chooseShot(sight, roll);
  else
    blow = chooseMain(sight);
  // Without a blow the shared timers stay as they are, so he may choose again in the next step.
  if (!blow) return;
  anim->trigger(blow);
  // The shorter timer leaves room for a close blow before the next long one.
  nextAttack = nowSeconds() + 1.4f;
  nextLongAttack = nowSeconds() + 3.5f;
}

const char* BossAI_M_Butcher::chooseRun() {
  if (!secondPhase) {
    nextLongAttack_run = nowSeconds() + 5;
    return "attackRun";
  }
  // A failed aim leaves the run's timer alone, so the chain can be tried again soon.
  if (!TryGetAxeChainPosition()) return nullptr;
  // From the next step on, physicsStep hands over to followChain.
  chainDushState = ChainDushState::StartAxeChain;
  anim->set("attackChainDushState", 0);
  nextLongAttack_run = nowSeconds() + 8;
  return "attackChainDush_start";
}

const char* BossAI_M_Butcher::chooseShot(const Sight& sight, float roll) {
  if (sight.degrees >= 15 || nowSeconds() <= nextLongAttack_arch) return nullptr;
  nextLongAttack_arch = nowSeconds() + 3;
  // The first phase has only knives here. In the second, rolls from 0.55 up give fire.
  if (roll < 0.55f || !secondPhase) return "throwKnives";
  return byChance(0.62f) ? "attackFire_single" : "attackFire";
}

const char* BossAI_M_Butcher::chooseMain(const Sight& sight) {
  if (nowSeconds() <= nextLongAttack_main) return nullptr;
  // Set before the choice, so even a null result below costs these 2 seconds.
  nextLongAttack_main = nowSeconds() + 2;
  // Each chance applies to what the earlier ones left. Once the chain lunge is passed over, this
  // branch gives 28% blade, about 17% axe, 25% both, and 30% for the jump, which also needs
  // distance and a narrow angle.
  if (secondPhase && byChance(0.6f)) {
    if (sight.distance > 10 && sight.degrees < 35 && byChance(0.2f)) return "attackChainLunge";
    if (byChance(0.7f)) {
      if (byChance(0.4f)) return "attackChainBlade";
      return byChance(0.4f) ? "attackChainAxe" : "attackChainDouble";
    }
    return sight.distance > 8 && sight.degrees < 20 ? "attackJump" : nullptr;
  }
  if (byChance(0.4f)) return "attack360";
  if (!secondPhase) return "attackLunge";
  if (byChance(0.6f)) return "attackLunge2";
  return byChance(0.5f) ? "attackLunge3" : "attackLunge";
}

// Serves both phases. A roll of 0.6 or more keeps the axe blow, so that has 40%; fire takes 12% in
// the first phase, a fifth of the remaining 60%.
void BossAI_M_Butcher::AttackFirstPhase(const Sight& sight) {
  ChangeWeaponState(0);
  resetLegs();
  const float roll = engine::random().unit();
  // Too wide an angle sets no timer, so he strikes as soon as he has turned far enough.
  if (sight.degrees >= 35) return;
  const char* blow = "axeAttack";
  if (roll < 0.6f) {
    if (!secondPhase && byChance(0.2f))
      blow = "attackFire_single";
    else if (sight.distance < 4 && byChance(0.35f))
      blow = byChance(0.65f) ? "attackKick" : "attackKick2";
    else
      blow = byChance(0.3f) ? "blade180" : "blade180_short";
  }
  anim->trigger(blow);
  nextAttack = nowSeconds() + 2;
}

// --- Along the chain ---

bool BossAI_M_Butcher::TryGetAxeChainPosition() {
  if (!NetConfirm()) {  // his owner's game has aimed already, so he faces the target
    const Vec2 here = object().position(), ahead = object().forward();
    const auto wall = engine::physics::ray(here, ahead, 12, obstaclesLayer);
    axeFoundPosition = wall ? wall.point : here + ahead * 12;
    return true;
  }
  if (!_target && !targetPC) return false;
  axeFoundPosition = _target ? _target->position() : targetPC->object().position();
  // The position is already stored here, but after a false result chooseRun does not start the
  // chain.
  if (ObstacleToTarget(axeFoundPosition, true)) return false;
  // The axe needs something to hold on to, so an obstacle must lie within 1.5 units of the target.
  return !engine::physics::inCircle(axeFoundPosition, 1.5f, obstaclesLayer).empty();
}

// Axe and boss share this speed of 30 units a second; a step of 0.02 seconds moves them 0.6.
static float chainStep() { return 30 * engine::time::step(); }

bool BossAI_M_Butcher::flyAxe() {
  const Vec2 axe = dummyAxe_Temp->position(), way = axeFoundPosition - axe;
  // Arrival is counted from about 1.4 units away, so the axe does not have to hit the exact point.
  if (way.squaredLength() < 2) return true;
  dummyAxe_Temp->position(axe + way.unit() * chainStep());
  // The angle is that of the reversed way, back along the flight.
  dummyAxe_Temp->angle((-way).angle());
  return false;
}

// For games that do not control the boss.
void BossAI_M_Butcher::followOwner() {
  if (!EnsureAnim()) return;
  // Stun and phase are read from the animator, as these games do not run the decisions in
  // physicsStep.
  if (anim->getBool("stun")) takeBackThrown();
  secondPhase = anim->getBool("SecondPhase");
  // The result is ignored, because followChain moves the state on in the controlling game.
  if (chainDushState == ChainDushState::AxeFoundTarget) flyAxe();
}

void BossAI_M_Butcher::followChain() {
  RotateToPoint(axeFoundPosition, forwardDirection, false, true);
  if (chainDushState == ChainDushState::ButcherJump) {
    const Vec2 here = object().position(), way = axeFoundPosition - here;
    // Within 2 units the pull stops and the animator is told to finish the move.
    if (way.squaredLength() < 4)
      anim->set("attackChainDushState", 2);
    else
      object().position(here + way.unit() * chainStep());
  } else if (chainDushState == ChainDushState::AxeFoundTarget && flyAxe()) {
    // Now the axe holds. He waits until his animation calls ChangeState_ChainDush, which starts
    // the pull.
    anim->set("attackChainDushState", 1);
    chainDushState = ChainDushState::WaitButcherJump;
  }
}

// AIController: what it does in each step, in this order.
#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/companion.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

bool brain::isFloorUnfinished() {
  const auto run = GameManager::Instance;
  return run && run->IsGeneratedLocation() && GenerationManager::Instance &&
         !GenerationManager::Instance->WasGenerated();
}

void brain::hide(AIController& ai, bool hidden) {
  ai._creature->Immortal = hidden;
  if (const auto body = ai._creature->heroSpriteTransform()) body->setActive(!hidden);
  const char* const seen = ai._creature->faction == c::Factions::Human ? "Pets" : "Mobs";
  ai.object().layer = engine::layers::number(hidden ? "MonNoBody" : seen);
  show::effect(ai.rollParticles, ai.object().position(), 1);
}

namespace {

enum class Turn {
  Undecided,  // continue with the next rule
  Shown,      // finished, but update the animator
  Over        // finished
};

void setPace(AIController& ai, float speed, float animation) {
  ai.speed_mod = speed;
  if (ai.anim_directionalMove) return;
  ai.animSpeed = animation * ai.defaultAnimSpeed;
}

// --- Before it decides ---

void updatePathAgent(AIController& ai) {
  if (!ai._ai) return;
  if (ai._ai->isEnabled() && (!brain::hasPaths() || ai.HasBehavior(BEHAVIORS::NO_BODY)))
    ai._ai->setEnabled(false);
  const bool isPushed = !ai.canMove || ai.runAttack;  // or charging, which does not use its agent
  ai._ai->canMove = !isPushed && ai.staing > 0;
  if (!ai.controlled) ai._ai->canTurn = false;
  // Otherwise, creatures that were bumped into would slide to the next wall.
  if (!isPushed && brain::usesAgent(ai) && ai._ai->velocity() == Vec2{}) ai.ResetVelocity();
  if (ai.canMove) return;
  ai._ai->destination({engine::infinity, engine::infinity});
  if (!ai.EnsureAnim()) return;
  ai.anim->set("Move", false);
  if (!ai.anim_directionalMove) return;
  ai.anim->ease("Move_H", 0, 0.1f, engine::time::delta());
  ai.anim->ease("Move_F", 0, 0.1f, engine::time::delta());
}

// Brings it back if it was pushed out of the floor.
void stayOnFloor(AIController& ai) {
  const Vec2 here = ai.object().position();
  if (!GameManager::Instance->BossArena && (here.x <= 0 || here.y <= 0))
    ai.object().position(ai.startPosition);
}

void charge(AIController& ai) {
  if (ai.EnsureAnim()) ai.anim->set("Move_F", 1.5f);
  ai.Move(ai.object().forward() * 7);
}

// --- Leaving the floor ---

bool hasReasonToFlee(const AIController& ai) {
  const Creature& creature = *ai._creature;
  const bool scared = ai.firstTarget && ai.HasBehavior(BEHAVIORS::ESCAPE_APPROACHING);
  const bool wounded =
      ai.HasBehavior(BEHAVIORS::ESCAPE_HEALTH) && creature.HP < 0.25f * creature.HP_max();
  return scared || wounded;
}

void beginFlight(AIController& ai) {
  ai.ignoreClusters = ai.escapeFromFloor = true;
  ai.speed_mod = 1.5f;
}

// --- Its target ---

// If its target was a companion that has fallen, it attacks the companion's master.
void passOnTarget(AIController& ai) {
  const auto theirs = ai._target ? ai._target->get<AIController>() : Ref<AIController>();
  if (!theirs || !theirs->_creature || theirs->_creature->alive || !theirs->followTarget) return;
  if (theirs->_creature->faction == ai._creature->faction) ai._target = nullptr;
  const auto master = theirs->followTarget->get<Creature>();
  if (master && master->alive)
    ai._target = theirs->followTarget;
  else
    ai.UpdateTarget();
}

float thinkingDistance(const AIController& ai) {
  if (ai._target) return brain::squaredDistanceTo(ai, ai._target->position());
  const auto hero = GameManager::Instance->Player_Nearest(ai.object().position());
  return hero ? brain::squaredDistanceTo(ai, hero->object().position()) : 50;
}

// --- Those who keep out of the fight ---

void chooseFleePoint(AIController& ai) {
  const Vec2 here = ai.object().position(),
             away = here - (Vec2(ai._target->position()) - here).unit();
  ai.targetPos = {};
  for (int i = 0; i < 3 && ai.targetPos == Vec2{}; ++i) {
    const Vec2 point = away + engine::random().inDisc().unit() * engine::random().range(0.6f, 1.2f);
    if (!engine::physics::line(here, point, ai.obstaclesLayer)) ai.targetPos = point;
  }
  ai.nextWalk = engine::time::nowSeconds() + engine::random().range(0.4f, 0.8f);
}

void fleeFromTarget(AIController& ai, float distance) {
  const Vec2 refuge = ai.targetPos;
  ai.UpdateTarget();
  ai.targetPos = refuge;  // UpdateTarget may have cleared it
  if (ai.followTarget) {
    const Vec2 master = ai.followTarget->position();
    if (ai.GetOverlapCircleResults(master, 2, ai.targets).empty())
      return ai.MoveMain(master, distance, true, {});
  }
  if (distance >= 8 || !ai.HasTarget()) return;
  if (distance < 4 && engine::time::nowSeconds() > ai.nextWalk) chooseFleePoint(ai);
  const Vec2 way = ai._target->position() - ai.object().position();
  if (ai.targetPos != Vec2{})
    ai.MoveTo(ai.targetPos);
  else
    brain::halt(ai);
  if (distance < 4)
    ai.RotateTo(ai._target->position());
  else
    ai.Rotate(ai.targetPos != Vec2{} ? ai.targetPos - Vec2(ai.object().position()) : way);
}

// --- Companions stay with their master ---

bool isLeftBehind(const AIController& ai, float distance) {
  const auto master = ai.followTarget ? ai.followTarget->get<Creature>() : Ref<Creature>();
  return distance > 225 && GameManager::Instance->petsCanTeleport && master && master->alive &&
         ai.speed_move > 0;
}

void jumpToMaster(AIController& ai) {
  ai.object().position(ai.followTarget->position());
  ai.ResetTarget(0);
  ai.UpdateTarget();
}

// Whether the target is far away, and either attacks nobody or is hidden from the master.
bool canIgnoreTarget(const AIController& ai) {
  const Vec2 there = ai._target->position();
  if (brain::squaredDistanceTo(ai, there) <= 64) return false;
  const auto theirs = ai._target->get<AIController>();
  const auto eyes = ai.followTarget->get<Controller>();
  return (theirs && !theirs->HasTarget()) || (eyes && eyes->ObstacleToTarget(there, true));
}

// --- The chase ---

void startRunning(AIController& ai) {
  const bool unseen = ai.HasBehavior(BEHAVIORS::CUSTOM_RUN);
  if (unseen) {
    ai.ClearCustomRunTrail(false);
    brain::hide(ai, true);
  }
  setPace(ai, unseen ? 16 : 1.8f, 1.2f);
  ai.run = true;
  ai.runSpeed = 1;
  if (ai.HasBehavior(BEHAVIORS::USE_SHIELD) && ai.EnsureAnim()) ai.anim->set("Block", false);
}

void endRun(AIController& ai, float distance) {
  if (ai.run && ai.HasBehavior(BEHAVIORS::CUSTOM_RUN)) {
    if (distance > 2 && ai._creature->ST > 0.5f) return;
    ai.ClearCustomRunTrail(true);
    brain::hide(ai, false);
  }
  setPace(ai, 1, 1);
  if (ai.run) ai.RA_mainCD = engine::time::nowSeconds() + 2.5f;
  ai.run = false;
}

void chase(AIController& ai, float distance) {
  const bool fresh = ai._creature->ST > 0.5f;
  if (distance > 9 && !ai.run && fresh && engine::time::nowSeconds() > ai.RA_mainCD &&
      !ai.HasBehavior(BEHAVIORS::RUN_ATTACK))
    startRunning(ai);
  else if ((ai.run && (distance < 4 || !fresh)) || !ai._target)
    endRun(ai, distance);
  if (!ai._target) return;
  ai.UpdateDistanceSprint(distance);
  ai.MoveMain(ai._target->position(), distance, true, ai.tickLosToTarget);
}

// Between attacks, it backs off or walks around its target.
void backOff(AIController& ai, float distance) {
  setPace(ai, 0.55f, 1);
  ai.run = false;
  ai.runSpeed = 1;
  const Vec2 here = ai.object().position(), left = brain::left(ai);
  if (distance < 5) return ai.MoveTo(here - ai.object().forward() * 1.5f);
  if (brain::sees(ai, here + left * 1.5f))
    ai.MoveMain(here + left * 1.5f, distance, false, {});
  else if (brain::sees(ai, here - left * 2))
    ai.MoveMain(here - left * 1.5f, distance, false, {});
}

void face(AIController& ai) {
  if (!ai._target) return;
  // Also if it is nearly in line, because otherwise, archers would never turn the last few degrees.
  if (ai._ai) ai._ai->canTurn = false;
  const Vec2 there = ai._target->position();
  if (brain::angleTo(ai, there) > 7) ai.Rotate(there - Vec2(ai.object().position()));
}

bool strikesInReach(const AIController& ai) {
  return ai.HasBehavior(BEHAVIORS::COMBAT_MELEE) || ai.HasBehavior(BEHAVIORS::COMBAT_PIKEMAN) ||
         ai.HasBehavior(BEHAVIORS::STRENGTH_ATTACK);
}

void moveInFight(AIController& ai, float distance) {
  if (anyAddOn(ai, &AI_Tag::leadsPastEnemies)) return;
  const bool dances = ai.CheckWarriorTacktics({}, distance, 0);
  if ((!dances && strikesInReach(ai)) || brain::standsTooFar(ai, distance) || ai.tickLosToTarget)
    return chase(ai, distance);
  if (!ai._target) return;
  const Vec2 there = ai._target->position();
  if (ai.CheckArcherTactics(there, distance, brain::angleTo(ai, there)) &&
      !ai.CheckWarriorTacktics({}, distance, 0))
    return;
  if (distance <= 7 && ai.nextAttack > engine::time::nowSeconds()) backOff(ai, distance);
  face(ai);
}

Turn fight(AIController& ai, float distance) {
  if (auto* npc = dynamic_cast<NPC*>(ai._creature.get())) npc->UpdateAtFightState(true);
  if (!ai._target) return Turn::Undecided;  // the NPC has searched again and sees nobody
  ai.tickLosToTarget = ai.ObstacleToTarget(ai._target->position(), true);
  ai.tickLosToTargetValid = true;
  if (ai.selectedForDebug)
    engine::log::info("FixedUpdateTick 4 [" + ai.object().name +
                          "] speed_move: " + engine::texts::plainNumber(ai.speed_move),
                      &ai);
  if (ai.speed_move > 0) {
    moveInFight(ai, distance);
  } else if (distance > ai.pursuitDistance * ai.pursuitDistance && !ai.IgnoresPursuitLimit()) {
    ai._target = nullptr;
    return Turn::Over;
  }
  if (!ai._target) return Turn::Undecided;
  if (ai.selectedForDebug)
    engine::log::info("FixedUpdateTick 4 [" + ai.object().name + "] HasTarget; ObstacleToTarget: " +
                          (ai.tickLosToTarget ? "True" : "False"),
                      &ai);
  // Breakable things in between do not stop it from attacking.
  const bool open = !ai.tickLosToTarget || !ai.ObstacleToTarget(ai._target->position());
  if (open && !ai.battleTacticsActive) ai.AI(distance);
  return Turn::Undecided;
}

// --- Without a target ---

void calmDown(NPC& npc) {
  if (!npc.atFight) return;
  if (npc.nextEndFightTimer == -1) {
    npc.nextEndFightTimer = engine::time::nowSeconds() + 2;
  } else if (engine::time::nowSeconds() > npc.nextEndFightTimer) {
    npc.nextEndFightTimer = -1;
    npc.UpdateAtFightState(false);
  }
}

void rest(AIController& ai, float distance) {
  if (auto* npc = dynamic_cast<NPC*>(ai._creature.get())) calmDown(*npc);
  if (ai.selectedForDebug)
    engine::log::info("FixedUpdateTick 3 [" + ai.object().name + "] HasTarget - NO", &ai);
  if (ai.run) endRun(ai, 0);  // so that digging creatures come up, and can be hurt
  if (ai.speed_move <= 0) {
    ai.ResetVelocity();
    return ai.UpdateTarget();
  }
  if (!ai.firstTarget && ai.speed_mod > 0.5f && ai._creature->faction != c::Factions::Human)
    ai.speed_mod = 0.65f;
  if (anyAddOn(ai, &AI_Tag::ShouldSuppressNoTargetMidRangeFreeze)) {  // wandering would delay it
    if (distance < 50) ai.UpdateTarget();
  } else if (distance < 50 || ai.followTarget ||
             (ai.walkAnyway && engine::time::nowSeconds() < ai.nextWalk) ||
             ai.IsReturningHomeMove()) {
    ai.Walk(distance);
  } else if (distance >= 100) {
    return;  // inactive when far from all heroes
  } else {
    brain::halt(ai);
    ai.UpdateTarget();
  }
  if (ai.ShouldAttackContainers()) ai.AttackContainersInFront();
}

// --- Its beam and those whom it called ---

void aimBeam(AIController& ai) {
  if (!ai.continusAttack || !ai.CA_effectGO || !ai.CA_effectGO->isActive() || !ai.LR) return;
  const Vec2 here = ai.object().position(), front = ai.object().forward();
  const auto hit = engine::physics::ray(here, front, ai.CA_distance, ai.obstaclesLayer);
  ai.LR->points = {ai.CA_effectGO->position(), hit ? hit.point : here + front * ai.CA_distance};
}

void leadSummons(AIController& ai) {
  if (ai.spawnList.empty()) return;
  ai.UpdateSpawnedList();
  const std::vector<Ref<SceneObject>> summons = ai.spawnList;
  for (const Ref<SceneObject>& one : summons) {
    if (!one || !one->isActive()) continue;
    if (ai.HasTarget()) {
      // Summons are only updated here. Without this, a stun would never end.
      if (const auto creature = one->get<Creature>()) creature->FixedUpdateTick();
      if (const auto theirs = one ? one->get<AIController>() : nullptr) theirs->FixedUpdateTick();
    } else if (const auto creature = one->get<Creature>()) {
      creature->SetDamage(
          creature->HP_max(),
          {.notPlayerDamage = true, .ignoreShield = true, .ignoreDefencePersent = 100});
    }
  }
}

// --- The step in its order ---

Turn decide(AIController& ai) {
  if (!ai.escapeFromFloor && hasReasonToFlee(ai)) beginFlight(ai);
  if (ai.escapeFromFloor) {
    ai.EscapeFromFloor();
    return Turn::Shown;
  }
  passOnTarget(ai);
  float distance = thinkingDistance(ai);
  if (ai._target && ai.HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::ESCAPE_SAFE_DISTANCE)) {
    fleeFromTarget(ai, distance);
    return Turn::Shown;
  }
  if (isLeftBehind(ai, distance)) jumpToMaster(ai);
  if (ai.followTarget && ai.HasTarget()) {
    if (brain::ignoresEnemies(ai)) {
      ai._target = nullptr;
    } else if (canIgnoreTarget(ai)) {
      ai._target = nullptr;
      distance = 0;  // so that it looks for another target
    }
  }
  ai.applyAnimationSpeed();
  // Also called while eating, to notice if the last food is taken away.
  if (const auto& eater = ai.ai_dropItemFriend;
      eater && (!ai.trigger->dropList.empty() || eater->eatProgress > 0) &&
      eater->goForFood(distance))
    return Turn::Over;

  if (!ai.HasTarget())
    rest(ai, distance);
  else if (fight(ai, distance) == Turn::Over)
    return Turn::Over;
  aimBeam(ai);
  leadSummons(ai);
  return Turn::Shown;
}

}  // namespace

void AIController::FixedUpdateTick() {
  if (engine::time::scale() == 0 || !_enableAI || brain::isFloorUnfinished()) return;
  Controller::FixedUpdateTick();
  updatePathAgent(*this);
  if (!myTransform) enabled();
  if (!controlled || !trigger || !GameManager::Instance) return UpdateAnimator();
  trigger->SyncFactionFromOwner();
  stayOnFloor(*this);
  if (runAttack) return charge(*this);
  oncePerUpdateMove = oncePerUpdateAI = true;
  tickLosToTargetValid = false;
  if (decide(*this) == Turn::Shown) UpdateAnimator();
}

void AIController::UpdateTick() {
  if (!controlled || brain::isFloorUnfinished()) return;
  for (const Ref<SceneObject>& one : spawnList)
    if (one && one->isActive())
      if (const auto theirs = one->get<AIController>()) theirs->UpdateTick();
}

// --- The way out ---

static Ref<SceneObject> findStairs() {
  if (Generation::Instance && Generation::Instance->stairsOnThisFloor)
    return Generation::Instance->stairsOnThisFloor;
  const auto tagged = engine::findByTag("Stairs");
  return tagged.empty() ? Ref<SceneObject>() : tagged.front();
}

static void leaveFloor(AIController& ai) {
  const auto npc = as<NPC>(ai._creature);
  if (npc && npc->Type == NPC::NPC_Type::Trader && ScriptManager::Instance)
    ScriptManager::Instance->NpcsFactionUpdate(c::Factions::Human, false);
  ai.OnDeath();
  GameManager::Instance->CheckMobsOnFloor(&ai.object(), true, true);
  destroy(Ref(&ai.object()));
}

void AIController::EscapeFromFloor() {
  if (!stairs) stairs = findStairs();
  if (!stairs) {
    escapeFromFloor = false;
    RemoveBehavior(BEHAVIORS::ESCAPE_APPROACHING);
    RemoveBehavior(BEHAVIORS::ESCAPE_HEALTH);
    return;
  }
  const Vec2 exit = stairs->position();
  const float range = brain::squaredDistanceTo(*this, exit);
  if (range < 0.5f) return leaveFloor(*this);
  if (range < 4 && brain::sees(*this, exit))
    MoveTo(exit);
  else
    MoveMain(exit, range, true, {});
}

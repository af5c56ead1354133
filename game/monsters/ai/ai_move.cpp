// AIController: chasing, following, returning home and wandering.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/attacks/attack_numbers.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/cell_at.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/companion.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

// --- Toward a point ---

namespace {

// Ghosts and teleporting creatures do not need to walk around walls.
bool ignoresWalls(const AIController& ai, float distance) {
  // Closer than the threshold even these creatures go through the rest of MoveMain, with its
  // obstacles and tactics.
  if (!ai.HasBehavior(BEHAVIORS::NO_BODY) && !ai.HasBehavior(BEHAVIORS::TELEPORTER)) return false;
  const Creature& creature = *ai._creature;
  return distance > std::sqrt(creature.attackDistance + 0.4f * creature.attackRange);
}

// A container that is hidden or has a Master neither holds a creature up nor makes it strike.
bool canBreak(const engine::Collider& thing) {
  const auto container = thing.get<Container>();
  return container && !container->hide && !container->Master;
}

// MoveMain stores oldPos at its end, so this measures the way since its last full pass. The limit
// is squared: about 0.022 units.
bool makesNoProgress(const AIController& ai) {
  return Vec2(ai.object().position() - ai.oldPos).squaredLength() < 0.0005f;
}

// Returns whether it touches something breakable that blocks its path, even if not in front of it.
bool isHeldUp(AIController& ai) {
  // The agent test comes before the use of _ai, and a creature that has reached the end of its
  // path stands still for good reason.
  if (!ai._target || !makesNoProgress(ai) || !brain::usesAgent(ai) || ai._ai->reachedEnd())
    return false;
  const Vec2 here = ai.object().position(), way = ai._ai->velocity();
  const auto& touched =
      ai.GetOverlapCircleResults(here, ai.GetStuckBodyRadius() + 0.1f, ai.targets);
  // A positive product means the thing lies on the side it is heading for. Moving along (1, 0),
  // something at offset (0.2, 0.5) counts and something at (-0.2, 0.5) does not.
  return std::ranges::any_of(touched, [&](const Ref<engine::Collider>& thing) {
    return canBreak(*thing) && dot(way, Vec2(thing->object().position()) - here) > 0;
  });
}

// Attacks what is in the way if it does not get anywhere.
void breakThrough(AIController& ai, bool heldUp) {
  // ObstacleDestroyed is asked last but for heldUp, because it pushes obstDestTimer 0.3 seconds
  // ahead. That limits the search and the blow to one try per interval, even if heldUp alone
  // decides.
  if (makesNoProgress(ai) && !ai.HasBehavior(BEHAVIORS::NO_BODY) && ai.speed_modSlowly > 0.5f &&
      ai.staing > 0 && engine::time::nowSeconds() > ai.obstDestTimer &&
      (ai.ObstacleDestroyed() || heldUp))
    ai.Attack(attacks::warriorSpeed);
}

// The agent only turns its creature along the path while walking around something. Otherwise, the
// creature faces where it wants.
void chooseWhoTurns(AIController& ai, Vec2 target, bool rotateMe, bool relocating,
                    std::optional<bool> blocked) {
  if (!ai._ai) return;
  const bool may = rotateMe && !ai.runAttack && ai.staing > 0 && !ai._lockAttacks;
  // Near its start position the creature is turned here and not by the agent. A startPosDistance
  // of 0.5 makes that radius 2, while 0.2 would make 0.8 and is raised to 1.5. Under 0.1 units the
  // direction is too short to turn by.
  if (ai.IsReturningHomeMove() && !relocating) {
    const float home = brain::squaredDistanceTo(ai, ai.startPosition);
    const float near = std::max(4 * ai.startPosDistance, 1.5f);
    ai._ai->canTurn = may && home > near * near;
    if (home <= near * near && home > 0.01f)
      ai.Rotate(ai.startPosition - Vec2(ai.object().position()));
    return;
  }
  ai._ai->canTurn = may && (relocating || ai.followTarget || ai.secondTarget ||
                            (blocked ? *blocked : !brain::sees(ai, target)));
}

}  // namespace

// Tries a stuck relocation first, then the straight way for those that ignore walls, then
// obstacles and turning, and last the battle tactics. The early returns leave oldPos as it was.
void AIController::MoveMain(Vec2 target, float distance, bool rotateMe,
                            std::optional<bool> losToTarget) {
  if (!_creature) return;
  // A relocation takes precedence: while it lasts, nothing is struck on the way and the tactics
  // are not asked.
  const bool relocating = _enableStuckRelocation && TryApplyStuckRelocation(target, distance);
  if (ignoresWalls(*this, distance)) {
    if (_ai) _ai->stayInGrid = _ai->canTurn = false;
    return MoveTo(target);
  }
  const bool heldUp = !relocating && isHeldUp(*this);
  if (!relocating) breakThrough(*this, heldUp);
  chooseWhoTurns(*this, target, rotateMe, relocating, losToTarget);
  // heldUp implies that the agent is in use, so _ai needs no check. It overrides what
  // chooseWhoTurns has just set.
  if (heldUp) _ai->canTurn = true;  // also while striking, or it would miss

  const Vec2 here = object().position();
  if (run && HasBehavior(BEHAVIORS::CUSTOM_RUN)) {
    if (ShouldPlaceCustomRunMarker(here)) PlaceCustomRunMarker(here);
    return MoveTo(target);
  }
  const float angle = brain::angleTo(*this, target);
  // The warrior check is only asked if the archer check returned true. When that is so and the
  // warrior check returns false, no MoveTo is made here.
  if (relocating || !CheckArcherTactics(target, distance, angle) ||
      CheckWarriorTacktics(target, distance, angle)) {
    // MoveTo multiplies this into the agent's speed, so a factor left by earlier tactics has to go
    // first.
    speed_battleTactics = 1;
    MoveTo(target);
  }
  // Must follow the progress checks above, which compare with the previous position.
  oldPos = here;
}

namespace {

// Returns false if it did not teleport and should walk on.
bool teleport(AIController& ai, Vec2 target) {
  // The cooldown holds it back only while it sees the target. Once the target is out of sight it
  // may try at once.
  if (engine::time::nowSeconds() <= ai.teleportCooldown && brain::sees(ai, target)) return false;
  // Up to 1.3 units off on each axis, so at most about 1.84 from the target.
  const Vec2 there =
      target + Vec2{engine::random().range(-1.3f, 1.3f), engine::random().range(-1.3f, 1.3f)};
  // The landing place must be visible from where it stands now. If it is not, it walks on.
  if (!brain::sees(ai, there)) {
    ai.teleportCooldown = engine::time::nowSeconds() + 0.5f;
    return false;
  }
  show::effect(ai.rollParticles, ai.object().position(), 1);
  ai.object().position(there);
  show::effect(ai.rollParticles, there, 1);
  ai.teleportCooldown = engine::time::nowSeconds() + 3.5f;
  // Gives the target a second before the first attack after an arrival.
  ai.nextAttack = engine::time::nowSeconds() + 1;
  return true;
}

// Nothing else keeps a ghost from moving into its target. If it is in a wall, it comes out all the
// way, because it can hit through stone but cannot be hit there.
bool wouldEnterTarget(const AIController& ai, Vec2 goal) {
  const float armsLength = std::max(ai.strikeReach, 0.6f);
  if (!ai._target || !ai.HasBehavior(BEHAVIORS::NO_BODY)) return false;
  const Vec2 here = ai.object().position(), there = ai._target->position(), way = there - here;
  constexpr auto walls = Controller::WallsLayerMask;
  // The product is positive only if the goal lies on the target's side, so a ghost within reach
  // can still back away. With the target at (0.5, 0) from it, a goal at (-1, 0) gives -0.5 and
  // lets it move.
  return way.length() < armsLength && dot(way, goal - here) > 0 &&
         !engine::physics::atPoint(here, walls) && !engine::physics::line(here, there, walls);
}

}  // namespace

// Moves in one of three ways: a teleport, a straight push for creatures without an agent, or a new
// destination for the agent. The tactics and speed factors must be set before the call.
void AIController::MoveTo(Vec2 targetPosition) {
  // The need for a target keeps teleporters from jumping while they wander or go home.
  if (HasBehavior(BEHAVIORS::TELEPORTER) && staing != 0 && _target &&
      teleport(*this, targetPosition))
    return;
  if (!brain::usesAgent(*this)) {
    if (wouldEnterTarget(*this, targetPosition))
      ResetVelocity();
    else
      Move((targetPosition - Vec2(object().position())).unit() * speed_mod);
    // No agent turns this creature, so it is turned here, even when it was just stopped.
    return RotateTo(targetPosition);
  }
  // The factors are multiplied, so a single zero, such as staing, stops the agent without clearing
  // its path.
  _ai->maxSpeed = staing * runSpeed * speedMod_arrowStucks * speed_modFloor * speed_battleTactics *
                  speed_modSlowly * speed_mod * speed_move * 0.4f;
  if (strikeReach > 0) {  // only stops early before its target
    // Exact equality holds only when the caller passed the target's own position. With a
    // strikeReach of 1.5 it then ends at 1.5 and slows from 2.4. For other points these are 0.2
    // and 0.32.
    const bool approaches = _target && Vec2(_target->position()) == targetPosition;
    _ai->endDistance = approaches ? strikeReach : 0.2f;
    _ai->slowdownDistance = _ai->endDistance * 1.6f;
  }
  _ai->destination(targetPosition);
  if (_ai->velocity().squaredLength() > 0.1f) MovementEffects();
}

// --- Without a target ---

namespace {

float squaredDistanceTo(const AIController& ai, const SceneObject& other) {
  return brain::squaredDistanceTo(ai, other.position());
}

void hurryForGold(const AIController& ai, bool hurries) {
  if (auto* companion = dynamic_cast<MobPet*>(ai._creature.get()))
    companion->ActivateGoldCollectSpeed(hurries);
}

// Chooses the coin nearest to the middle between it and its master.
void chooseCoin(AIController& ai, Controller& master) {
  ++ai.multiplyCheckIndex;
  // A squared distance like range below, so coins more than about 14 units from the middle are
  // left alone.
  ai.minCheckDistance = 199;
  ai.secondTarget = nullptr;
  const Vec2 middle = (Vec2(ai.object().position()) + Vec2(ai.followTarget->position())) / 2;
  std::vector<Ref<SceneObject>>& coins = GameManager::Instance->dropCoins;
  // Clears collected coins out of the GameManager's own list, so this also shortens it for other
  // users.
  std::erase_if(coins, [](const Ref<SceneObject>& coin) { return !coin || !coin->isActive(); });
  // Goes from the end of the list. As an equal range is rejected below, the coin added later wins
  // a tie.
  for (auto coin = coins.rbegin(); coin != coins.rend(); ++coin) {
    const Vec2 place = (*coin)->position();
    const float range = (place - middle).squaredLength();
    // A companion that ignores enemies only takes coins its master has a free line to.
    if (range >= ai.minCheckDistance ||
        (brain::ignoresEnemies(ai) && master.ObstacleToTarget(place)))
      continue;
    ai.secondTarget = *coin;
    ai.minCheckDistance = range;
  }
}

// Returns true if it is on its way to a coin, and follow then leaves the master alone for this
// call. Without a master it must refuse, because chooseCoin uses him unchecked.
bool tryCollectCoin(AIController& ai, Controller* master) {
  if (!ai.HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::GOLD_COLLECT) || !master ||
      GameManager::Instance->dropCoins.empty()) {
    ai.secondTarget = nullptr;
    return false;
  }
  chooseCoin(ai, *master);
  if (!ai.secondTarget) return false;
  hurryForGold(ai, true);
  const float range = squaredDistanceTo(ai, *ai.secondTarget);
  ai.UpdateDistanceSprint(range);
  ai.MoveMain(ai.secondTarget->position(), range, true, {});
  return true;
}

Vec2 placeBeside(const AIController& ai, const SceneObject& master) {
  const Vec2 at = master.position();
  const auto* companion = dynamic_cast<const MobPet*>(ai._creature.get());
  // An angry companion stands ahead of its master, unless something blocks that spot.
  const Vec2 front = at + master.forward();
  if (companion && companion->petBehaviour == PetBehaviours::Angry &&
      !GameManager::Instance->ObstacleToTarget(at, front, 0))
    return front;
  // The limit is squared, about 1.41 units. From further away it heads for the master himself.
  // Closer in it aims for a spot half a unit from him on its own side, so it does not push into
  // him: from (1, 0) beside a master at (0, 0) that is (0.5, 0).
  if (squaredDistanceTo(ai, master) > 2) return at;
  return at + (Vec2(ai.object().position()) - at).unit() * 0.5f;
}

void waitThere(AIController& ai, Vec2 point) {
  brain::halt(ai);
  ai.UpdateAnimator();
  if (ai.EnsureAnim()) {
    ai.anim->set("Move", false);
    if (ai.anim_directionalMove) {
      // Eases the directional blend back to zero, so the walk does not break off abruptly.
      ai.anim->ease("Move_H", 0, 0.1f, engine::time::delta());
      ai.anim->ease("Move_F", 0, 0.1f, engine::time::delta());
    }
  }
  ai.Rotate(point - Vec2(ai.object().position()));
  // Undoes a sprint, so the next walk does not start with it.
  ai.runSpeed = 1;
  ai.run = false;
}

void goToMaster(AIController& ai, Vec2 point, float distance) {
  // The master may stand in a trap, so hurt companions come all the way to him.
  const bool isHurt = engine::time::nowSeconds() - ai.stuckLastDamageTime < 3;
  if (isHurt) point = ai.followTarget->position();
  const float range = brain::squaredDistanceTo(ai, point);
  // Squared limits: about 1.14 units normally, but about 0.32 for a creature hurt in the last
  // three seconds, which brings it out of the trap with him.
  if (range <= (isHurt ? 0.1f : 1.3f)) return waitThere(ai, point);
  ai.UpdateDistanceSprint(range);
  ai.speed_mod = 1;
  ai.MoveMain(point, distance, true, {});
}

// A master in a fight comes first and ends any coin collecting. Otherwise coins come before the
// place at his side.
void follow(AIController& ai, float distance) {
  const auto master = ai.followTarget->get<Controller>();
  if (master && master->playerTarget) {  // the hero is fighting
    ai.secondTarget = nullptr;
    hurryForGold(ai, false);
    ai.UpdateDistanceSprint(squaredDistanceTo(ai, *ai.followTarget));
    return goToMaster(ai, ai.followTarget->position(), distance);
  }
  if (tryCollectCoin(ai, master.get())) return;
  hurryForGold(ai, false);
  const auto hero = ai.followTarget->get<Creature>();
  // In a connected game a companion gets no new orders while its hero is dead.
  if (Controller::IsConnected() && hero && !hero->alive) return;
  goToMaster(ai, placeBeside(ai, *ai.followTarget), distance);
}

void stayHome(AIController& ai) {
  brain::halt(ai);
  if (ai._ai) ai._ai->canTurn = false;
  // While someone uses one of its usable objects, its facing is left alone.
  if (!ai.HasUOInteractionTarget()) ai.RotateToStartFacing();
  ai.UpdateAnimator();
}

// Makes up to three tries at a point it can see and may walk on. If all fail, targetPos stays
// empty and a later call of wander can try again.
void chooseWanderPoint(AIController& ai) {
  for (int i = 0; i < 3; ++i) {
    const int x = engine::random().range(-4, 4), y = engine::random().range(-4, 4);
    const Vec2 point = Vec2(ai.object().position()) + Vec2(engine::Int2{x, y});
    if (!brain::sees(ai, point) || engine::physics::atPoint(point, ai.NotMovementZone)) continue;
    ai.targetPos = point;
    return;
  }
}

void wander(AIController& ai) {
  // A zero targetPos means that no point is chosen, so a new one is picked only after the last was
  // reached.
  if (ai.b_walkable && ai.targetPos == Vec2{} && engine::random().shareChance(ai._walkableChance))
    chooseWanderPoint(ai);
  if (ai._ai) ai._ai->canTurn = false;
}

void walkToChosenPoint(AIController& ai) {
  if (ai.targetPos == Vec2{}) return;
  ai.MoveTo(ai.targetPos);
  ai.Rotate(ai.targetPos - Vec2(ai.object().position()));
  // If no path leads to the point, the agent ends at the nearest one.
  const bool arrived = brain::usesAgent(ai) && ai._ai->hasPath() && ai._ai->reachedEnd();
  // Without the end of a path it has to come within about 0.32 units, as the limit is squared.
  if (!arrived && brain::squaredDistanceTo(ai, ai.targetPos) >= 0.1f) return;
  ai.targetPos = {};
  brain::halt(ai);
}

}  // namespace

// Runs while there is nothing to fight. Finding a target stops it at once. Otherwise following a
// master comes before returning home, and that before wandering.
void AIController::Walk(float distance) {
  if (distance < 45) UpdateTarget();
  if (HasTarget()) {
    secondTarget = nullptr;
    ResetVelocity();
    return hurryForGold(*this, false);
  }
  if (HasBehavior(BEHAVIORS::USE_SHIELD) && EnsureAnim() && anim->getBool("Block")) {
    Block(false);
    // Having lowered the shield, it waits one to four seconds before it may block again.
    shieldCD = engine::time::nowSeconds() + engine::random().range(1.f, 4.f);
  }
  if (followTarget) return follow(*this, distance);
  const bool returns = IsReturningHomeMove();
  if (returns)
    MoveMain(startPosition, brain::squaredDistanceTo(*this, startPosition), true, {});
  else
    b_returnHome ? stayHome(*this) : wander(*this);
  // Also called after the way home or a stay there. It does nothing while no point is chosen.
  walkToChosenPoint(*this);
  // Looks for enemies at any distance here, but not on the way home, where only the search at the
  // top applies.
  if (!returns) UpdateTarget();
}

// --- Home ---

bool AIController::IsReturningHomeMove() {
  // Both sides are squared. With a startPosDistance of 2 it stays when 1.9 away and sets off at 2.
  return b_returnHome && !HasTarget() &&
         brain::squaredDistanceTo(*this, startPosition) >= startPosDistance * startPosDistance;
}

void AIController::RotateToStartFacing() { Rotate(Vec2::fromAngle(startRotation)); }

bool AIController::HasUOInteractionTarget() {
  for (const Ref<IUO>& use : object().getAllInChildren<IUO>())
    if (use->target()) return true;
  return false;
}

// Tells whether other code may turn the creature to its default facing. Fighting, walking, going
// home and being used all rule that out.
bool AIController::AllowExternalDefaultRotation() {
  const auto npc = as<NPC>(_creature);
  const bool interacts = HasUOInteractionTarget();
  if (HasTarget() || (npc && npc->atFight) || IsReturningHomeMove() || interacts) return false;
  if (brain::usesAgent(*this) && _ai->hasPath() && !_ai->reachedEnd()) return false;
  // A creature that returns home must first have turned back itself, to within 5 of startRotation:
  // at 90, an angle of 93 is allowed and 100 is not.
  return !HasBehavior(BEHAVIORS::RETURN_HOME) ||
         std::abs(engine::turnBetween(object().angle(), startRotation)) <= 5;
}

// --- What can be broken ahead ---

bool AIController::ObstacleDestroyed() {
  // Set even if nothing is found, as breakThrough waits for this time before it asks again.
  // Nothing is destroyed here; the result only says that there is something to strike.
  obstDestTimer = engine::time::nowSeconds() + 0.3f;
  const Vec2 here = object().position(), ahead = object().forward();
  // The circle covers from 0.35 to 0.65 units ahead.
  for (const Ref<engine::Collider>& found :
       GetOverlapCircleResults(here + ahead * 0.5f, 0.15f, targets))
    if (canBreak(*found)) return true;
  if (!HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::CAN_DESTROY_WALLS)) return false;
  const float body = _creature->coll ? _creature->coll->radius() : 0;
  // Grows with the creature: a radius of 0.5 and an attackDistance of 1 at scale 2 reach 3 units
  // ahead.
  const float reach = (body + _creature->attackDistance) * object().worldScale().x;
  return !GetOverlapCircleResults(here + ahead * reach, _creature->attackRange, destrObstaclesLayer)
              .empty();
}

// --- The trail of an invisible run ---

void AIController::EnsureCustomRunTrailPool() {
  // Fills the pool once, on the first marker. Without customRunGo it never becomes ready and no
  // trail is left.
  if (customRunTrailPoolReady || !customRunGo) return;
  for (int i = 0; i < CustomRunTrailCapacity; ++i) {
    const auto marker = engine::spawn(customRunGo, engine::Place{object().position()});
    marker->setActive(false);
    customRunTrailPool.push_back(marker);
  }
  customRunTrailPoolReady = true;
  customRunTrailWriteIndex = 0;
}

bool AIController::ShouldPlaceCustomRunMarker(Vec2 position) {
  // Has to say yes before the pool exists, because PlaceCustomRunMarker is what creates it.
  if (!customRunTrailPoolReady) return true;
  // The slot written last. Adding the capacity keeps the index from going negative: with 8 slots
  // and a write index of 0 it is 7.
  const auto last =
      std::size_t(customRunTrailWriteIndex + CustomRunTrailCapacity - 1) % CustomRunTrailCapacity;
  const Ref<SceneObject>& marker = customRunTrailPool[last];
  return !marker || !marker->isActive() ||
         (Vec2(marker->position()) - position).squaredLength() > CustomRunMarkerSpacingSqr;
}

void AIController::PlaceCustomRunMarker(Vec2 position) {
  EnsureCustomRunTrailPool();
  if (!customRunTrailPoolReady) return;
  const Ref<SceneObject> marker = customRunTrailPool[std::size_t(customRunTrailWriteIndex)];
  // The pool is a ring, so once it is full the oldest marker moves to the new place. The index
  // advances before the null check, so a destroyed marker cannot block the ring.
  customRunTrailWriteIndex = (customRunTrailWriteIndex + 1) % CustomRunTrailCapacity;
  if (!marker) return;
  marker->position(position);
  marker->setActive(true);
}

// Hides the trail at once or marker by marker. The markers stay in the pool for the next run.
void AIController::ClearCustomRunTrail(bool staggerRelease) {
  // Makes the delayed routines of an earlier call void, since they compare their number with this
  // one.
  ++customRunTrailGeneration;
  for (std::size_t i = 0; i < customRunTrailPool.size(); ++i) {
    const Ref<SceneObject>& marker = customRunTrailPool[i];
    if (!marker || !marker->isActive()) continue;
    // The delay follows the slot and not the age: slot 10 goes after half a second.
    if (staggerRelease && isActiveAndEnabled())
      start(DeactivateCustomRunMarkerDelayed(marker, float(i) / 20, customRunTrailGeneration));
    else
      marker->setActive(false);
  }
  customRunTrailWriteIndex = 0;
}

engine::Routine AIController::DeactivateCustomRunMarkerDelayed(Ref<SceneObject> marker, float delay,
                                                               int generation) {
  if (delay > 0) co_await engine::seconds(delay);
  // During the wait the marker may have been destroyed or the trail cleared again, so both are
  // checked only now.
  if (marker && generation == customRunTrailGeneration) marker->setActive(false);
}

// Different points within one cell count as equal.
bool AIController::VectorsEquals(Vec2 a, Vec2 b) { return cellAt(a) == cellAt(b); }

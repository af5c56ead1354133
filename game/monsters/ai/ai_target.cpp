// AIController: chooses whom to fight.
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::Vec2;

namespace {

// Machines ignore heroes with a certain ring until a hero attacks them.
bool isIgnored(const AIController& ai, const Creature& other) {
  const auto* mob = dynamic_cast<const Mob*>(ai._creature.get());
  if (!mob || mob->mobClass != MobClassess::mechanism || ai.wasAttackedFromPlayer) return false;
  const auto* hero = dynamic_cast<const Character*>(&other);
  return hero && hero->ringEff_ignoreMechanisms;
}

bool isPrey(const AIController& ai, const Creature& other) {
  return other.faction != ai._creature->faction && other.lockAsTarget && !other.isSleeping &&
         !isIgnored(ai, other);
}

bool isListening(const Ref<RangeTrigger>& trigger) {
  return trigger && trigger->isActiveAndEnabled();
}

// If two are equally near, the one noticed last is chosen.
void chooseNearest(AIController& ai) {
  std::vector<Ref<Creature>>& list = ai.trigger->targetsList;
  float best = ai.agrRange * ai.agrRange;
  for (std::size_t i = list.size(); i-- > 0;) {
    Creature* other = list[i].get();
    if (!other || !other->object().isActive()) {
      list.erase(list.begin() + std::ptrdiff_t(i));
      continue;
    }
    const float range = brain::squaredDistanceTo(ai, other->object().position());
    if (range >= best || !isPrey(ai, *other)) continue;
    ai._target = &other->object();
    best = range;
  }
}

bool isHidden(const AIController& ai, const engine::SceneObject& target) {
  const auto creature = target.get<Creature>();
  if (!creature) return false;
  return (creature->ctrl && creature->ctrl->stealth) || creature->faction == ai._creature->faction;
}

}  // namespace

void AIController::UpdateTarget() {
  tickLosToTargetValid = false;
  if (!isListening(trigger) || trigger->targetsList.empty()) return;
  chooseNearest(*this);
  if (!_target) return;

  const Vec2 there = _target->position();
  const bool blocked = ObstacleToTarget(there, true);
  if (blocked || isHidden(*this, *_target)) {
    const bool feelsIt = HasBehavior(BEHAVIORS::NO_BODY) &&
                         brain::squaredDistanceTo(*this, there) <= 0.3f * agrRange * agrRange;
    if (!feelsIt) {
      _target = nullptr;
      return;
    }
  }
  tickLosToTarget = blocked;
  tickLosToTargetValid = true;
  targetPos = {};
  if (const auto circle = _target->get<engine::CircleCollider>())
    cachedTargetColliderSize = circle->radius() * _target->worldScale().x;
  OnFirstTargetFounded();
}

bool AIController::HasTarget() {
  bool has = _target && _target->isActive();
  if (has && IsConnected()) {
    const auto creature = _target->get<Creature>();
    has = creature && creature->alive && creature->lockAsTarget;  // it may be down or hidden
  }
  if (!has) _target = nullptr;
  return has;
}

void AIController::ResetTarget(float timeDelay) {
  _target = nullptr;
  if (_ai) _ai->setEnabled(false);
  if (trigger) trigger->targetsList.clear();
  if (EnsureAnim()) anim->set("Move", false);
  ResetVelocity();
  later("ResetTargetFunction", timeDelay, [this] { ResetTargetFunction(); });
}

void AIController::ResetTargetFunction() {
  brain::halt(*this);
  if (_ai) _ai->setEnabled(brain::hasPaths());
  if (trigger) trigger->targetsList.clear();
  if (EnsureAnim()) anim->set("Move", false);
}

void AIController::OverlapTargets(bool callToFind) {
  if (!isListening(trigger)) return;
  if (!_creature) _creature = get<Creature>();
  if (!_creature) return;
  trigger->SyncFactionFromOwner();
  trigger->targetsList.clear();
  trigger->UpdateListItems();
  const float reach = trigger->worldRadius() > 0 ? trigger->worldRadius() : trigger->radius();
  const Vec2 centre = trigger->object().position();
  // A copy, because allies that are called search as well.
  const auto found = GetOverlapCircleResults(centre, reach, targets);
  for (const Ref<engine::Collider>& collider : found) {
    const auto other = collider ? collider->get<Creature>() : Ref<Creature>();
    if (!other || other == _creature || !other->alive || !isPrey(*this, *other)) continue;
    std::vector<Ref<Creature>>& list = trigger->targetsList;
    if (std::find(list.begin(), list.end(), other) == list.end()) list.push_back(other);
    const auto theirs = as<AIController>(other->ctrl);
    if (callToFind && theirs) theirs->OverlapTargets(false);
  }
  UpdateTarget();
}

void AIController::OnFirstTargetFounded() {
  if (firstTarget) return;
  firstTarget = true;
  speed_mod = 1;
  if (const auto mob = as<Mob>(_creature))
    show::soundInView(object().position(), {mob->SeeTargetSound});
  InvokeAiComponent(BEHAVIORS_INVOKABLE::SLEEPING);
  obstDestTimer = engine::time::nowSeconds() + 1.5f;
}

bool AIController::LosBlocksCurrentTarget() {
  if (tickLosToTargetValid) return tickLosToTarget;
  return _target && ObstacleToTarget(_target->position(), true);
}

const std::vector<Ref<engine::Collider>>& AIController::GetOverlapCircleResults(
    Vec2 position, float radius, engine::LayerMask layerMask) {
  overlapQueryResults = engine::physics::inCircle(position, radius, layerMask);
  return overlapQueryResults;
}

const std::vector<Ref<engine::Collider>>& AIController::GetStaticOverlapCircleResults(
    Vec2 position, float radius, engine::LayerMask layerMask) {
  staticOverlapQueryResults = engine::physics::inCircle(position, radius, layerMask);
  return staticOverlapQueryResults;
}

void AIController::UpdateSpawnedList() {
  std::erase_if(spawnList,
                [](const Ref<engine::SceneObject>& one) { return !one || !one->isActive(); });
}

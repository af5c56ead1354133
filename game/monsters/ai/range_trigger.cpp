#include "game/monsters/ai/range_trigger.h"

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/lists.h"
#include "game/items/drop.h"

COMPONENT(RangeTrigger, targetsList, dropList, AC, faction, _containersIsTarget, _coll,
          _ownerCreature, ignoreTargets, collectItems)

using engine::Ref;
using engine::Vec2;

namespace {

template <class T>
void removeInactive(std::vector<Ref<T>>& list) {
  std::erase_if(list, [](const Ref<T>& one) { return !one || !one->object().isActive(); });
}

// Finds the drop of a collider that may be on a child object.
Ref<ItemDrop> dropOf(const engine::Collider& collider) {
  if (const auto own = collider.get<ItemDrop>()) return own;
  const auto parent = collider.object().parent();
  return parent ? parent->get<ItemDrop>() : nullptr;
}

bool isReady(const RangeTrigger& trigger) { return !trigger.AC || trigger.AC->inited; }

}  // namespace

Ref<engine::CircleCollider> RangeTrigger::EnsureCollider() {
  if (!_coll) _coll = get<engine::CircleCollider>();
  return _coll;
}

float RangeTrigger::radius() { return EnsureCollider() ? _coll->radius() : 0; }

float RangeTrigger::worldRadius() {
  const Vec2 scale = object().worldScale();
  return radius() * std::max(std::abs(scale.x), std::abs(scale.y));
}

void RangeTrigger::created() { SyncFactionFromOwner(); }

void RangeTrigger::started() {
  if (isInEditor()) return setEnabled(false);
  SyncFactionFromOwner();
  if (AC) start(awaitShooter());
}

engine::Routine RangeTrigger::awaitShooter() {
  while (!isReady(*this)) co_await engine::nextPhysicsStep();
  SyncFactionFromOwner();
}

void RangeTrigger::SyncFactionFromOwner() {
  if (!_ownerCreature) _ownerCreature = object().getInParents<Creature>();
  if (_ownerCreature)
    faction = _ownerCreature->faction;
  else if (AC && AC->inited)
    faction = AC->parent;
  keepFriendsUnnoticed();
}

// Allies do not report each other, because this would take most of the physics time in a crowd.
void RangeTrigger::keepFriendsUnnoticed() {
  const int group = 1 + static_cast<int>(faction);
  if (!EnsureCollider() || _coll->group() == group) return;
  _coll->group(group);
  if (!_ownerCreature) return;
  if (const auto body = _ownerCreature->get<engine::CircleCollider>()) body->group(group);
}

void RangeTrigger::UpdateList() { removeInactive(targetsList); }

void RangeTrigger::UpdateListItems() { removeInactive(dropList); }

void RangeTrigger::ManualOverlap(engine::LayerMask targets) {
  if (!EnsureCollider()) return;
  SyncFactionFromOwner();
  targetsList.clear();
  for (const auto& found : engine::physics::inCircle(object().position(), worldRadius(), targets))
    triggerEntered(*found);
}

void RangeTrigger::triggerEntered(engine::Collider& other) {
  if (!isReady(*this)) return;
  SyncFactionFromOwner();
  const auto creature = other.get<Creature>();
  const auto drop =
      !creature && collectItems && !_containersIsTarget ? dropOf(other) : Ref<ItemDrop>();
  if ((!creature && !drop) || contains(ignoreTargets, Ref(&other))) return;
  if (creature && creature->faction != faction && !contains(targetsList, creature))
    targetsList.push_back(creature);
  if (drop && !contains(dropList, drop)) dropList.push_back(drop);
  UpdateList();
}

void RangeTrigger::triggerLeft(engine::Collider& other) {
  if (!isReady(*this)) return;
  const auto creature = other.get<Creature>();
  if (creature && std::erase(targetsList, creature)) return UpdateList();
  if (collectItems && std::erase(dropList, dropOf(other))) UpdateListItems();
}

/*
 * Registers the fields of RangeTrigger through COMPONENT and gives each of its methods a body that
 * consists of UNBUILT() alone; the three methods with a return value return the result of that
 * macro.
 */
#include "game/monsters/range_trigger.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(RangeTrigger, targetsList, dropList, AC, faction, _containersIsTarget, _coll,
          _ownerCreature, ignoreTargets, collectItems)

float RangeTrigger::radius() { return UNBUILT(); }

float RangeTrigger::worldRadius() { return UNBUILT(); }

engine::Ref<engine::CircleCollider> RangeTrigger::EnsureCollider() { return UNBUILT(); }

void RangeTrigger::SyncFactionFromOwner() { UNBUILT(); }

void RangeTrigger::UpdateList() { UNBUILT(); }

void RangeTrigger::UpdateListItems() { UNBUILT(); }

void RangeTrigger::ManualOverlap(engine::LayerMask targets) { UNBUILT(); }

void RangeTrigger::triggerEntered(engine::Collider& other) { UNBUILT(); }

void RangeTrigger::triggerLeft(engine::Collider& other) { UNBUILT(); }

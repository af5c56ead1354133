/*
 * Picks a hook for an IUO at each physics step, depending on whether it has a target, and stores
 * the scenario switch of a UsableObject.
 */
#include "game/dungeon/usable_object.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(IUO, UO, titleLocalized, NetController)
COMPONENT(IUO_Component)
COMPONENT(UsableConnectionObject)
COMPONENT(UsableObject, Icon, SFX_OnUse, SFX_OnAreaEnter, sfx_onEnter_timeout, AudioFromIUO,
          EDITOR_OBJECT, customUO_NetController, scenarioInteractionEnabled, OnUse)

bool IUO::NetworkCondition(engine::Ref<Creature> hero) { return UNBUILT(true); }

// target() is asked anew at each step, so gaining or losing a target switches between OnStay and
// StayWithoutTarget on the next step, with no state kept here.
void IUO::physicsStep() {
  if (target())
    OnStay();
  else
    StayWithoutTarget();
}

// The base step comes first, so one of the two stay hooks has run before this method goes on.
void IUOPress::physicsStep() {
  IUO::physicsStep();
  UNBUILT();
}

void IUO_NPC::Initialize() { UNBUILT(); }

void IUO_NPC::OnStay() { UNBUILT(); }

void IUO_NPC::lateFrame() { UNBUILT(); }

void IUO_NPC::RotateToInteractionTarget() { UNBUILT(); }

void UsableConnectionObject::disabled() { UNBUILT(); }

void UsableObject::created() { UNBUILT(); }

void UsableObject::started() { UNBUILT(); }

void UsableObject::destroyed() { UNBUILT(); }

void UsableObject::triggerEntered(engine::Collider& other) { UNBUILT(); }

void UsableObject::triggerLeft(engine::Collider& other) { UNBUILT(); }

void UsableObject::OnUse() { UNBUILT(); }

void UsableObject::OnUseRPC() { UNBUILT(); }

void UsableObject::OverlapTarget() { UNBUILT(); }

void UsableObject::SetScenarioInteractionEnabled(bool enabled) {
  scenarioInteractionEnabled = enabled;
  UNBUILT();
}

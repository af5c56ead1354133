/*
 * Lists the prefabs and the three sound fields of a charge effect, and defines its functions. They
 * are const and get the controller with each call, so the record need not hold a caster.
 */
#include "game/skills/charge_particles.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(ChargeParticles, prefabs, sfx_onStart, sfx_onCharge, sfx_onComplete)

void ChargeParticles::PlaySfxOnStart(engine::Ref<Controller> source) const { UNBUILT(); }

void ChargeParticles::PlaySfxOnCharge(engine::Ref<Controller> source) const { UNBUILT(); }

void ChargeParticles::PlaySfxOnComplete(engine::Ref<Controller> source) const { UNBUILT(); }

void ChargeParticles::SpawnParticles(engine::Ref<Controller> source) const { UNBUILT(); }

void ChargeParticles::DisableParticles(engine::Ref<Controller> source) const { UNBUILT(); }

#include "game/combat/hit.h"

#include "engine/core/unbuilt.h"

HitStep heroAttackerPowers(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep heroPercentages(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep darkWizardShield(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep monsterResistances(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

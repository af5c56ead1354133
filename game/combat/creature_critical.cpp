#include "game/combat/hit.h"

#include "engine/core/unbuilt.h"

HitStep vampireAttackers(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep stunningAttackers(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep heroOnHit(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep flatFactors(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep criticalHit(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep armour(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

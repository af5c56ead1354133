#include "game/combat/hit.h"

#include "engine/core/unbuilt.h"

HitStep boneCloakNotice(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep mirrorPassives(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep dodgeAndArmour(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep defenceIgnored(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep companionPiercing(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep emptyBowl(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

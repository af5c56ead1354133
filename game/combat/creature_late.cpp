#include "game/combat/hit.h"

#include "engine/core/unbuilt.h"

HitStep ghostsAndTraps(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep alertAndCounterShot(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep fullDefence(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep lastChance(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep damageSpread(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep stagger(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep reflections(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep heavyHitAchievement(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

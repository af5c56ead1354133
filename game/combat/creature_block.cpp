#include "game/combat/hit.h"

#include "engine/core/unbuilt.h"

HitStep shieldBlock(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

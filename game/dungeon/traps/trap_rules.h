#pragma once

#include "engine/core/types/values.h"
#include "game/combat/damage.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"

// Shared by all traps.
namespace traps {

int depth();          // of the run; 0 outside a run
float depthFactor();  // for the damage of most traps

// Returns the tower's damage factor for this creature. It is 1 without the modifier for traps. With
// it, it is 3 for heroes and their friends, and 0 for those that traps ignore.
float towerFactor(const Creature& creature);

bool isHero(const Creature& creature);
bool isCompanion(const Creature& creature);  // on the heroes' side, but not a hero

void hit(Creature& creature, const DamageStruct& damage, engine::Ref<engine::Object> source,
         bool strong = false);
void hit(Container& container, float amount);  // ignores containers that traps cannot break

// Whether this game may damage the container. All games see the trap, but only one may do that.
bool decides(const Container& container);

// If the object is shared, this removes it for all players.
void remove(engine::SceneObject& object);

}  // namespace traps

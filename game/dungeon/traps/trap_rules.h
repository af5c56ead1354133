#pragma once

#include "engine/core/types/values.h"
#include "game/combat/damage.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"

// What all traps have in common.
namespace traps {

int depth();          // of the run; 0 outside one
float depthFactor();  // on the damage of most traps

// What the tower's modifier for traps makes of an amount: 1 without it, 3 for heroes and their
// friends. 0: the trap leaves this creature alone altogether.
float towerFactor(const Creature& creature);

bool isHero(const Creature& creature);
bool isCompanion(const Creature& creature);  // on the heroes' side, but none of them

void hit(Creature& creature, const DamageStruct& damage, engine::Ref<engine::Object> source,
         bool strong = false);
void hit(Container& container, float amount);  // only those that traps can break

// Each game sees a trap or an explosion strike, and only one may harm a container.
bool decides(const Container& container);

// For all players, when they share it.
void remove(engine::SceneObject& object);

}  // namespace traps

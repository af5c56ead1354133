#pragma once

#include "engine/core/maths.h"
#include "game/combat/damage.h"

class BossAI;

// Shared by the masters of the small arenas.
namespace masters {

void engageHero(BossAI& boss);  // chooses the first target; without a hall, only starts the fight

// A projectile that follows the boss's target.
struct Shot {
  engine::Vec2 at, way;  // the longer `way`, the faster
  DamageStruct damage;
  float speed = 0;         // factor; 0: the template's
  float scale = 1;         // size of the projectile
  bool isCredited = true;  // its hits count as the boss's own
};
void shoot(BossAI& boss, const Shot& shot);

}  // namespace masters

#pragma once

#include "engine/core/maths.h"
#include "game/combat/damage.h"

class BossAI;

// What the masters of the small arenas have in common.
namespace masters {

void takeOnHero(BossAI& boss);  // as soon as he has come in; where no door leads, at once

// A projectile that follows the boss's target.
struct Shot {
  engine::Vec2 at, way;  // a longer way is a faster flight
  DamageStruct damage;
  float speed = 0;         // factor; 0: the template's own
  float scale = 1;         // of its body
  bool isCredited = true;  // its hits are the boss's
};
void shoot(BossAI& boss, const Shot& shot);

}  // namespace masters

#pragma once

#include "engine/core/maths.h"

class BossAI;

// For bosses with blades, who attack targets in front of them, and circle between attacks.
namespace duel {

// Distances are squared here and below.
struct Blow {
  const char* trigger;
  float from, to;  // range of distances to the target
  float degrees;   // maximum angle between its front and the target
  float pause;     // seconds until the next attack
  int kind;        // meaning depends on the boss
  bool mayRepeat = false;
};
bool fits(const Blow& blow, float distance, float degrees, int lastKind);

void standStill(BossAI& boss);  // for this step

// Walks towards a visible point near itself or its target, which is not too close.
struct Circling {
  engine::Vec2& point;
  float& until;  // game time at which a new point is chosen
  float least = 0;
};
void circle(BossAI& boss, const Circling& circling);

// Returns the local velocity: x is forward, y is left. The length is at most 1.
engine::Vec2 pace(const BossAI& boss);
void showPace(BossAI& boss, float moveF, float moveH);

}  // namespace duel

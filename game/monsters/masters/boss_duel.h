#pragma once

#include "engine/core/maths.h"

class BossAI;

// What bosses with blades have in common: they strike whoever stands before them, and circle him
// until they may strike again.
namespace duel {

// Distances are squared, here and below.
struct Blow {
  const char* trigger;
  float from, to;  // how far its prey may be
  float degrees;   // off its facing, at most
  float pause;     // seconds until the next blow
  int kind;        // of the boss's own list
  bool mayRepeat = false;
};
bool fits(const Blow& blow, float distance, float degrees, int lastKind);

void standStill(BossAI& boss);  // in this step

// Toward a point near itself or its target that it sees, and that is not too near.
struct Circling {
  engine::Vec2& point;
  float& until;  // game time at which it takes another one
  float least = 0;
};
void circle(BossAI& boss, const Circling& circling);

// Its pace as its body feels it: x ahead, y to the left; at most 1 long.
engine::Vec2 pace(const BossAI& boss);
void showPace(BossAI& boss, float moveF, float moveH);

}  // namespace duel

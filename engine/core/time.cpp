#include "engine/core/time.h"

#include <chrono>

#include "engine/core/clock.h"

namespace engine {

ClockState clockState;

namespace time {

double now() { return clockState.inStep ? clockState.now - clockState.owed : clockState.now; }
float delta() { return clockState.inStep ? clockState.step : clockState.delta; }
double unscaledNow() { return clockState.unscaledNow; }
float unscaledDelta() { return clockState.inStep ? clockState.step : clockState.unscaledDelta; }
double sinceStart() {
  using Steady = std::chrono::steady_clock;
  static const Steady::time_point start = Steady::now();
  return std::chrono::duration<double>(Steady::now() - start).count();
}
int frameNumber() { return clockState.frame; }

float scale() { return clockState.scale; }
void scale(float factor) { clockState.scale = factor > 0 ? factor : 0; }
float step() { return clockState.step; }
// Slow motion multiplies the step by the scale. During a pause that gives 0, which is ignored.
void step(float seconds) {
  if (seconds > 0) clockState.step = seconds;
}

}  // namespace time
}  // namespace engine

#pragma once

namespace engine {

// The clocks behind engine/core/time.h; Game::frame advances them.
struct ClockState {
  double now = 0, unscaledNow = 0;
  float delta = 0, unscaledDelta = 0;
  int frame = 0;
  float scale = 1, step = 0.02f;
  double owed = 0;  // game time that physics has not simulated yet
  int steps = 0;    // physics steps done
  bool inStep = false;
};
extern ClockState clockState;

// Seconds. Clocks are sums of many frame times, so whatever is due within this margin is due now.
constexpr double roundingError = 1e-6;

}  // namespace engine

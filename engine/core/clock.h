#pragma once

namespace engine {

// What the frame tells engine/core/time.h.
struct ClockState {
  double now = 0, unscaledNow = 0;
  float delta = 0, unscaledDelta = 0;
  int frame = 0;
  float scale = 1, step = 0.02f;
  double owed = 0;  // game time that physics has not done yet
  int steps = 0;    // physics steps done
  bool inStep = false;
};
extern ClockState clockState;

// Due times are sums of many frames: whatever is late by less waits no frame longer.
constexpr double roundingError = 1e-6;

}  // namespace engine

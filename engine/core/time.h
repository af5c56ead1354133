#pragma once

namespace engine::time {

// Game time: scaled seconds since the program started. Inside a physics step, and in routines
// that go on in one, the frame's length reads as the step's.
double now();
inline float nowSeconds() { return static_cast<float>(now()); }  // for fields that are floats
float delta();
double unscaledNow();
float unscaledDelta();
double sinceStart();  // real seconds
int frameNumber();

float scale();  // 0: the game stands still, menus go on
void scale(float);
float step();  // seconds of game time in a physics step
void step(float);

}  // namespace engine::time

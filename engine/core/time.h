#pragma once

namespace engine::time {

// Game time: seconds since the start, multiplied by the scale. During a physics step, also in
// routines that resume then, the deltas are the length of the step.
double now();
inline float nowSeconds() { return static_cast<float>(now()); }  // for fields that are floats
float delta();
double unscaledNow();
float unscaledDelta();
double sinceStart();  // real seconds
int frameNumber();

float scale();  // 0: the game is paused, but menus work
void scale(float);
float step();  // length of a physics step, in seconds of game time
void step(float);

}  // namespace engine::time

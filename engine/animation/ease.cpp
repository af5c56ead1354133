/*
 * Turns the elapsed share of a tween into the share of the way covered. Families have one starting
 * curve, and eased mirrors it or joins two halves of it.
 */
#include <cmath>

#include "engine/animation/tween.h"

namespace engine {

namespace {

float bounce(float t) {  // backwards: a ball that comes to rest
  constexpr float n = 7.5625f, d = 2.75f;
  if (t < 1 / d) return n * t * t;
  if (t < 2 / d) return n * (t - 1.5f / d) * (t - 1.5f / d) + 0.75f;
  if (t < 2.5f / d) return n * (t - 2.25f / d) * (t - 2.25f / d) + 0.9375f;
  return n * (t - 2.625f / d) * (t - 2.625f / d) + 0.984375f;
}

float elastic(float t, float amplitude, float period) {
  // asin needs an argument of at most 1, hence the limit on `a`. The shift makes the curve end at
  // exactly 1.
  float a = std::max(amplitude, 1.f), shift = period / (2 * pi) * std::asin(1 / a);
  return -a * std::exp2(10 * (t - 1)) * std::sin((t - 1 - shift) * 2 * pi / period);
}

// The "In" curve of each family. The others are derived from it.
float in(int family, float t, float amplitude, bool both) {
  switch (family) {
    case 0:
      return 1 - std::cos(t * pi / 2);
    case 1:
      return t * t;
    case 2:
      return t * t * t;
    case 3:
      return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case 4: {
      float beyond = 1.70158f * amplitude * (both ? 1.525f : 1);
      return t * t * ((beyond + 1) * t - beyond);
    }
    case 5:
      return 1 - bounce(1 - t);
    default:
      return elastic(t, amplitude, both ? 0.45f : 0.3f);
  }
}

}  // namespace

float eased(Ease ease, float t, float amplitude) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  if (ease == Ease::Linear) return t;
  // Relies on three adjacent enumerators per family: number 5 gives family 1, part 1, the mirrored
  // square, which is 0.75 at t = 0.5. Part 2 of that family gives 0.125 at t = 0.25.
  int family = (int(ease) - 1) / 3, part = (int(ease) - 1) % 3;
  if (part == 0) return in(family, t, amplitude, false);
  if (part == 1) return 1 - in(family, 1 - t, amplitude, false);
  return t < 0.5f ? in(family, 2 * t, amplitude, true) / 2
                  : 1 - in(family, 2 - 2 * t, amplitude, true) / 2;
}

}  // namespace engine

/*
 * Evaluates a curve by cubic Hermite interpolation between the two keys around the requested time.
 */
#include "engine/core/types/values.h"

namespace engine {

float Curve::at(float time) const {
  if (keys.empty()) return 0;
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // For a time that is a number, the returns above ensure that `b` has a key before it and that
  // `length` is above zero.
  auto b = std::upper_bound(keys.begin(), keys.end(), time,
                            [](float t, const Key& key) { return t < key.time; });
  auto a = b - 1;
  float length = b->time - a->time, t = (time - a->time) / length;
  // An infinite slope holds the value until the next key.
  if (!std::isfinite(a->slopeOut) || !std::isfinite(b->slopeIn)) return a->value;
  float t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a->value + (t3 - 2 * t2 + t) * length * a->slopeOut +
         (3 * t2 - 2 * t3) * b->value + (t3 - t2) * length * b->slopeIn;
}

}  // namespace engine

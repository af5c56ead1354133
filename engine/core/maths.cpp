/*
 * Computes turns, limited steps, damped motion, noise and conversions from float to int. The angle
 * functions build on turnBetween and so take the short way round, the scalar smoothDamp runs the
 * Vec2 one along the x axis, and the conversions share one range check. Nothing is stored between
 * calls.
 */
#include "engine/core/maths.h"

namespace engine {

float turnBetween(float fromDegrees, float toDegrees) {
  // fmod leaves a value between -360 and 360, so one correction is enough: from 350 to 10 gives
  // -340, then 20.
  float turn = std::fmod(toDegrees - fromDegrees, 360.f);
  if (turn > 180) return turn - 360;
  if (turn < -180) return turn + 360;
  return turn;
}

float lerpAngle(float a, float b, float t) {
  return a + turnBetween(a, b) * std::clamp(t, 0.f, 1.f);
}

float moveToward(float from, float to, float most) {
  return std::abs(to - from) <= most ? to : from + std::copysign(most, to - from);
}

Vec2 moveToward(Vec2 from, Vec2 to, float most) {
  float way = distance(from, to);
  // The test for 0 prevents a division by zero when most is negative.
  return way <= most || way == 0 ? to : from + (to - from) * (most / way);
}

float moveTowardAngle(float from, float to, float most) {
  float turn = turnBetween(from, to);
  return std::abs(turn) <= most ? to : from + std::copysign(most, turn);
}

Vec2 smoothDamp(Vec2 from, Vec2 to, Vec2& velocity, float seconds, float delta, float topSpeed) {
  if (delta <= 0) return from;
  // The exact movement of a critically damped spring. The top speed limits the distance to its
  // goal.
  float rate = 2 / std::max(seconds, 1e-4f);
  Vec2 away = from - to;
  // This shortens only the distance that pulls; the check for overshooting below still uses the
  // real target.
  if (float length = away.length(), most = topSpeed * seconds; length > most) away *= most / length;
  Vec2 goal = from - away;
  Vec2 pull = (velocity + away * rate) * delta;
  float decay = std::exp(-rate * delta);
  Vec2 next = goal + (away + pull) * decay;
  velocity = (velocity - pull * rate) * decay;
  if (dot(to - from, next - to) > 0) {  // never beyond the goal
    // Leftover velocity would carry the next call past the target.
    velocity = {};
    return to;
  }
  return next;
}

float smoothDamp(float from, float to, float& velocity, float seconds, float delta,
                 float topSpeed) {
  Vec2 v{velocity, 0};
  float next = smoothDamp(Vec2{from, 0}, Vec2{to, 0}, v, seconds, delta, topSpeed).x;
  velocity = v.x;
  return next;
}

namespace {

// Returns what a lattice point contributes to the noise at this offset from it.
float slopeAt(int x, int y, float offsetX, float offsetY) {
  // Hashing the coordinates gives each lattice point a fixed slope without a table. Negative
  // coordinates wrap around as unsigned numbers.
  std::uint32_t h = std::uint32_t(x) * 0x9e3779b1u ^ std::uint32_t(y) * 0x85ebca77u;
  h = (h ^ h >> 15) * 0x2c1b3c6du;
  h = (h ^ h >> 12) * 0x297a2d39u;
  Vec2 slope = Vec2::fromAngle(float((h ^ h >> 15) & 0xffff) * (360.f / 65536));
  return slope.x * offsetX + slope.y * offsetY;
}

float eased(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

float gradientNoise(float x, float y) {
  int left = toIntFloor(x), low = toIntFloor(y);
  // At a lattice point both offsets are 0, which makes the noise exactly 0.5 there.
  float u = x - float(left), v = y - float(low);
  float below = lerp(slopeAt(left, low, u, v), slopeAt(left + 1, low, u - 1, v), eased(u));
  float above =
      lerp(slopeAt(left, low + 1, u, v - 1), slopeAt(left + 1, low + 1, u - 1, v - 1), eased(u));
  // The slopes have length 1, so the sum stays within ±sqrt(0.5).
  return std::clamp(0.5f + lerp(below, above, eased(v)) * 0.70710678f, 0.f, 1.f);
}

bool almostEqual(float a, float b) {
  return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)),
                                    8 * std::numeric_limits<float>::denorm_min());
}

namespace {

int toInt(float whole) {
  // Written as a negation so that NaN, which fails both comparisons, ends here too. Casting such
  // values to int would be undefined.
  if (!(whole >= -2147483648.f && whole < 2147483648.f)) return std::numeric_limits<int>::min();
  return int(whole);
}

}  // namespace

int toIntTowardZero(float x) { return toInt(std::trunc(x)); }
int toIntFloor(float x) { return toInt(std::floor(x)); }
int toIntNearest(float x) { return toInt(std::nearbyint(x)); }

}  // namespace engine

/*
 * Defines small value types and functions for calculating with positions, angles, colours and
 * areas. Angles are in degrees, counter-clockwise from the x axis, and become radians only for the
 * trigonometric calls. The vector types convert to Vec2 implicitly, so they can be mixed in
 * expressions. Affine maps points from one coordinate system to another, and its products chain
 * such steps.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace engine {

constexpr float pi = 3.14159265358979f;
constexpr float infinity = std::numeric_limits<float>::infinity();
constexpr float degreesToRadians = pi / 180;
constexpr float radiansToDegrees = 180 / pi;

// Equality has a tolerance and so is not transitive: a may equal b, and b equal c, while a differs
// from c. Do not rely on it for hashing.
struct Vec2 {
  float x = 0, y = 0;

  constexpr Vec2() = default;
  constexpr Vec2(float x, float y) : x(x), y(y) {}

  float length() const { return std::sqrt(x * x + y * y); }
  constexpr float squaredLength() const { return x * x + y * y; }
  // Zero when the vector is too short to have a direction.
  Vec2 unit() const {
    float l = length();
    return l > 1e-5f ? Vec2{x / l, y / l} : Vec2{};
  }
  // Counter-clockwise from the x axis, -180 to 180 degrees.
  float angle() const { return std::atan2(y, x) * radiansToDegrees; }
  static Vec2 fromAngle(float degrees) {
    return {std::cos(degrees * degreesToRadians), std::sin(degrees * degreesToRadians)};
  }
  // Multiplies the two as complex numbers: (1, 0) turned by 90 becomes (0, 1), up to rounding.
  Vec2 turned(float degrees) const {
    Vec2 a = fromAngle(degrees);
    return {x * a.x - y * a.y, x * a.y + y * a.x};
  }

  constexpr Vec2& operator+=(Vec2 b) { return *this = {x + b.x, y + b.y}; }
  constexpr Vec2& operator-=(Vec2 b) { return *this = {x - b.x, y - b.y}; }
  constexpr Vec2& operator*=(float f) { return *this = {x * f, y * f}; }
  constexpr Vec2& operator/=(float f) { return *this = {x / f, y / f}; }
  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, float f) { return {a.x * f, a.y * f}; }
  friend constexpr Vec2 operator*(float f, Vec2 a) { return {a.x * f, a.y * f}; }
  friend constexpr Vec2 operator/(Vec2 a, float f) { return {a.x / f, a.y / f}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  // Equal for a player: closer than a hundred-thousandth of a cell.
  friend constexpr bool operator==(Vec2 a, Vec2 b) { return (a - b).squaredLength() < 1e-10f; }
};

constexpr float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
// Positive if b points counter-clockwise from a, negative if clockwise, 0 if they are parallel:
// (1, 0) and (0, 1) give 1.
constexpr float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float distance(Vec2 a, Vec2 b) { return (a - b).length(); }

struct Vec3 {
  float x = 0, y = 0, z = 0;

  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr Vec3(Vec2 v) : x(v.x), y(v.y) {}  // on the floor: z 0
  // Needs no cast, so a Vec3 passed where a Vec2 is expected silently loses its z.
  constexpr operator Vec2() const { return {x, y}; }

  float length() const { return std::sqrt(squaredLength()); }
  constexpr float squaredLength() const { return x * x + y * y + z * z; }
  Vec3 unit() const {
    float l = length();
    return l > 1e-5f ? Vec3{x / l, y / l, z / l} : Vec3{};
  }

  friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend constexpr Vec3 operator*(Vec3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
  friend constexpr Vec3 operator*(float f, Vec3 a) { return a * f; }
  friend constexpr Vec3 operator/(Vec3 a, float f) { return a * (1 / f); }
  constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  constexpr Vec3& operator-=(Vec3 b) { return *this = *this - b; }
  constexpr Vec3 operator-() const { return {-x, -y, -z}; }
  friend constexpr bool operator==(Vec3 a, Vec3 b) { return (a - b).squaredLength() < 1e-10f; }
};

// Includes z; convert both to Vec2 for the distance along the floor.
inline float distance(Vec3 a, Vec3 b) { return (a - b).length(); }

struct Int2 {
  int x = 0, y = 0;

  constexpr operator Vec2() const { return {float(x), float(y)}; }
  friend constexpr Int2 operator+(Int2 a, Int2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Int2 operator-(Int2 a, Int2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Int2 operator*(Int2 a, int f) { return {a.x * f, a.y * f}; }
  friend constexpr bool operator==(Int2, Int2) = default;
  // Orders by x, then by y.
  friend constexpr auto operator<=>(Int2, Int2) = default;
};

// Channels range from 0 to 1. Values outside are kept, but drawn clamped.
struct Colour {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr Colour withAlpha(float alpha) const { return {r, g, b, alpha}; }
  friend constexpr Colour operator*(Colour c, Colour d) {
    return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a};
  }
  friend constexpr Colour operator*(Colour c, float f) {
    return {c.r * f, c.g * f, c.b * f, c.a * f};
  }
  friend constexpr Colour operator+(Colour c, Colour d) {
    return {c.r + d.r, c.g + d.g, c.b + d.b, c.a + d.a};
  }
  friend constexpr bool operator==(Colour, Colour) = default;
};

struct Colour32 {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;

  constexpr operator Colour() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
  friend constexpr bool operator==(Colour32, Colour32) = default;
};

// 0xRRGGBB, as colours are written in tables.
constexpr Colour rgb(std::uint32_t hex, float alpha = 1) {
  // 0xff8000 gives red 1, green 128 / 255 (about 0.5) and blue 0. Bits above the lowest 24 are
  // ignored.
  return {float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, alpha};
}

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // x, y: the corner with the smallest values

  constexpr Vec2 min() const { return {x, y}; }
  constexpr Vec2 max() const { return {x + width, y + height}; }
  constexpr Vec2 centre() const { return {x + width / 2, y + height / 2}; }
  constexpr Vec2 size() const { return {width, height}; }
  // The lower edges belong to the rectangle and the upper ones do not, so a point on the border
  // between two adjacent rectangles is in only one of them.
  constexpr bool contains(Vec2 p) const {
    return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
  }
  constexpr bool overlaps(const Rect& o) const {
    return x < o.x + o.width && o.x < x + width && y < o.y + o.height && o.y < y + height;
  }
  // Takes opposite corners in any order, so the size is not negative: (3, 1) and (1, 4) give x 1,
  // y 1, width 2 and height 3.
  static constexpr Rect between(Vec2 a, Vec2 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x) - std::min(a.x, b.x),
            std::max(a.y, b.y) - std::min(a.y, b.y)};
  }
  friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

// A transformation of the plane: rotation, scale, shear and translation.
struct Affine {
  float a = 1, b = 0, c = 0, d = 1;  // columns (a, b) and (c, d)
  Vec2 shift;

  // Scales first, then rotates, then shifts: with position (5, 0), 90 degrees and scale (2, 1),
  // the point (1, 0) becomes (2, 0), then (0, 2), then (5, 2).
  static Affine make(Vec2 position, float degrees, Vec2 scale) {
    Vec2 u = Vec2::fromAngle(degrees);
    return {u.x * scale.x, u.y * scale.x, -u.y * scale.y, u.x * scale.y, position};
  }
  // Leaves out the shift, since a direction or an offset has no position.
  constexpr Vec2 direction(Vec2 v) const { return {a * v.x + c * v.y, b * v.x + d * v.y}; }
  constexpr Vec2 point(Vec2 v) const { return direction(v) + shift; }
  // The right operand acts first: (m * o).point(v) equals m.point(o.point(v)), so the
  // transformation of a parent belongs on the left.
  constexpr Affine operator*(const Affine& o) const {
    Vec2 u = direction({o.a, o.b}), v = direction({o.c, o.d});
    return {u.x, u.y, v.x, v.y, point(o.shift)};
  }
  // All zeros if there is no inverse, because a scale is 0.
  constexpr Affine inverse() const {
    float area = a * d - b * c;
    if (area == 0) return {0, 0, 0, 0, {}};
    Affine i{d / area, -b / area, -c / area, a / area, {}};
    // Undoing point means subtracting the shift before applying the inverse factors, which amounts
    // to this new shift. The four factors must be set first, because direction uses them.
    i.shift = -i.direction(shift);
    return i;
  }
};

// Linear interpolation. `lerp` clamps t to 0 to 1, `lerpUnclamped` does not.
constexpr float lerp(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.f, 1.f); }
constexpr float lerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec2 lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * std::clamp(t, 0.f, 1.f); }
constexpr Vec3 lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * std::clamp(t, 0.f, 1.f); }
constexpr Colour lerp(Colour a, Colour b, float t) {
  t = std::clamp(t, 0.f, 1.f);
  return a * (1 - t) + b * t;
}
// Where x lies between a (0) and b (1), clamped.
constexpr float inverseLerp(float a, float b, float x) {
  // The range may run downward: from 10 to 0, an x of 7.5 gives 0.25. Equal ends would divide by
  // zero, so they give 0.
  return a == b ? 0 : std::clamp((x - a) / (b - a), 0.f, 1.f);
}
// The smallest turn from one direction to another, -180 to 180 degrees.
float turnBetween(float fromDegrees, float toDegrees);
// The result is not wrapped: from 350 to 10 with t 1 gives 370.
float lerpAngle(float a, float b, float t);
float moveToward(float from, float to, float most);
Vec2 moveToward(Vec2 from, Vec2 to, float most);
// The result can leave the range 0 to 360 on the way: 350 toward 10 gives 365 with a most of 15,
// but exactly 10 with 20.
float moveTowardAngle(float from, float to, float most);
// Follows a target like a critically damped spring. The caller keeps `velocity` between calls.
float smoothDamp(float from, float to, float& velocity, float seconds, float delta,
                 float topSpeed = infinity);
// The velocity is in units per second, and a larger `seconds` follows more slowly. A delta of 0 or
// less changes nothing.
Vec2 smoothDamp(Vec2 from, Vec2 to, Vec2& velocity, float seconds, float delta,
                float topSpeed = infinity);
// Smooth noise, 0 to 1.
float gradientNoise(float x, float y);
// The tolerance is a millionth of the larger magnitude, so it shrinks near 0: hardly anything but
// 0 itself is almost equal to 0.
bool almostEqual(float a, float b);

// Infinity and NaN give the smallest int.
int toIntTowardZero(float x);
// Differs from toIntTowardZero below 0: -0.5 gives -1 here and 0 there.
int toIntFloor(float x);
int toIntNearest(float x);  // halves are rounded to the even neighbour

}  // namespace engine

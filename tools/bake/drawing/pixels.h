#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

// Colours, seeded random numbers, seamless noise, and the passes that run over whole pictures.
namespace bake {

// 0 to 255 a channel; what is computed with may reach beyond.
struct Colour {
  float r = 0, g = 0, b = 0;

  Colour operator+(const Colour& other) const { return {r + other.r, g + other.g, b + other.b}; }
  Colour operator*(float factor) const { return {r * factor, g * factor, b * factor}; }
  Colour operator*(const Colour& factors) const {
    return {r * factors.r, g * factors.g, b * factors.b};
  }
};

template <typename Value>
Value clamp(Value value, Value low, Value high) {
  return value < low ? low : value > high ? high : value;
}
inline float share(float value) { return clamp(value, 0.0f, 1.0f); }
inline float mix(float a, float b, float part) { return a + (b - a) * part; }
inline Colour mix(const Colour& a, const Colour& b, float part) { return a + (b + a * -1) * part; }
Colour hex(std::string_view text);  // "#RRGGBB"
uint8_t toByte(float channel);

// The same numbers on every machine.
class Dice {
 public:
  explicit Dice(uint32_t seed) : state(seed) {}
  double operator()();                         // 0 to 1, never 1
  double around() { return (*this)() - 0.5; }  // -0.5 to 0.5
  int below(int count) { return int((*this)() * count); }

 private:
  uint32_t state;
};

// Fractal value noise in 0 to 1 that repeats after the periods.
float noise(double x, double y, int periodX, int periodY, uint32_t seed, int octaves);

using Field = std::vector<float>;
using Mask = std::vector<uint8_t>;  // 0 or 1

// Exact distance of every pixel to the nearest set one.
Field distances(const Mask& mask, int width, int height);

// Visits the set pixels that hang together with the start; `visit` says whether one is new. The
// mask needs an empty margin.
void flood(const Mask& mask, int width, int start, const std::function<bool(int)>& visit);

// Box blur, run twice: close to a gaussian, and cheap on any size.
void blur(Field& field, int width, int height, int radius);

}  // namespace bake

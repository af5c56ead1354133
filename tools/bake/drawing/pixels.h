#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

// Colours, random numbers, seamless noise, and operations on whole pictures.
namespace bake {

// 0 to 255 for each channel. Calculations may exceed this.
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

// Random numbers that are the same on every computer.
class Dice {
 public:
  explicit Dice(uint32_t seed) : state(seed) {}
  double operator()();                         // from 0 to just below 1
  double around() { return (*this)() - 0.5; }  // -0.5 to 0.5
  int below(int count) { return int((*this)() * count); }

 private:
  uint32_t state;
};

// Fractal noise from 0 to 1, which repeats after the periods.
float noise(double x, double y, int periodX, int periodY, uint32_t seed, int octaves);

using Field = std::vector<float>;
using Mask = std::vector<uint8_t>;  // 0 or 1

// Returns the exact distance of every pixel to the nearest set one.
Field distances(const Mask& mask, int width, int height);

// Visits the set pixels that are connected to the first one. `visit` returns whether a pixel is
// new. The mask needs an empty margin.
void flood(const Mask& mask, int width, int start, const std::function<bool(int)>& visit);

// Two box blurs: similar to a Gaussian one, and fast for any radius.
void blur(Field& field, int width, int height, int radius);

}  // namespace bake

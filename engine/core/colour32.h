#pragma once

#include <algorithm>

#include "engine/core/maths.h"

namespace engine {

// Converts 0 to 1 into 0 to 255, rounded. Values outside are clamped.
inline std::uint8_t toByte(float share) {
  return std::uint8_t(std::clamp(share, 0.f, 1.f) * 255 + 0.5f);
}
// Like toByte(), but halves are rounded to the even neighbour, as in maps, saves and messages.
inline std::uint8_t toEvenByte(float share) {
  return std::uint8_t(toIntNearest(std::clamp(share, 0.f, 1.f) * 255));
}
inline Colour32 toColour32(Colour c) {
  return {toByte(c.r), toByte(c.g), toByte(c.b), toByte(c.a)};
}

inline Colour32 toEvenColour32(Colour c) {
  return {toEvenByte(c.r), toEvenByte(c.g), toEvenByte(c.b), toEvenByte(c.a)};
}

}  // namespace engine

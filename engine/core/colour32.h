#pragma once

#include <algorithm>

#include "engine/core/maths.h"

namespace engine {

// Converts 0 to 1 into 0 to 255, rounded. Values outside are clamped.
inline std::uint8_t toByte(float share) {
  return std::uint8_t(std::clamp(share, 0.f, 1.f) * 255 + 0.5f);
}
inline Colour32 toColour32(Colour c) {
  return {toByte(c.r), toByte(c.g), toByte(c.b), toByte(c.a)};
}

}  // namespace engine

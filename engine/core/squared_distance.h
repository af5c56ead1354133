#pragma once

#include "engine/core/maths.h"

namespace engine {

// On the floor: heights do not count. Faster than distance(), which takes a root.
inline float squaredDistance(Vec2 a, Vec2 b) { return (a - b).squaredLength(); }

}  // namespace engine

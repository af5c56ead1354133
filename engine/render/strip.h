#pragma once

#include <span>

#include "engine/render/batch.h"

namespace engine {

// A point of a line that is drawn.
struct StripPoint {
  Vec2 at;
  float width;
  Colour colour;
  float along = 0;  // pictures so far
};

struct StripLook {
  const Picture* picture = nullptr;  // repeats with every whole `along`
  bool closed = false;
  float soft = 0;  // width over which its edges fade: a pixel, or they look jagged
};
void drawStrip(Batch& batch, std::span<const StripPoint> points, const StripLook& look);

}  // namespace engine

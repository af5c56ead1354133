#pragma once

#include <span>

#include "engine/render/batch.h"

namespace engine {

// A point of a line to be drawn.
struct StripPoint {
  Vec2 at;
  float width;
  Colour colour;
  float along = 0;  // position in pictures; whole numbers start the next one
};

struct StripLook {
  const Picture* picture = nullptr;  // repeated along the line
  bool closed = false;
  float soft = 0;  // width of the soft edge: a pixel, to avoid jagged lines
};
void drawStrip(Batch& batch, std::span<const StripPoint> points, const StripLook& look);

}  // namespace engine

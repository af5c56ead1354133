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

// Joins the points; their picture repeats with every whole `along`.
void drawStrip(Batch& batch, std::span<const StripPoint> points, const Picture* picture,
               bool closed = false);

}  // namespace engine

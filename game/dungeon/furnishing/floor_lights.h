#pragma once

#include <vector>

#include "engine/core/types/values.h"

class Floor;

// A light that belongs to a floor.
struct FloorLight {
  enum class Kind { Torch, Brazier, Candles };
  Kind kind = Kind::Torch;
  engine::Vec2 position;
  engine::Int2 cell;  // the wall that holds it, or the cell of candles
};

// Where lights burn, so that no room is dark: torches on the walls that players see from the front,
// braziers on lone pillars, and candles in corners where neither reaches. The same cells
// always have the same lights, so peers and restored floors need not be told.
std::vector<FloorLight> lightsOf(const Floor& floor);

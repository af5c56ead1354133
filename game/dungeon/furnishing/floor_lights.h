#pragma once

#include <vector>

#include "engine/core/types/values.h"

class Floor;

// A light that belongs to a floor.
struct FloorLight {
  enum class Kind { Torch, Brazier, Candles };
  Kind kind = Kind::Torch;
  engine::Vec2 position;
  engine::Int2 cell;  // the wall that holds the torch or brazier, or the candles' own cell
};

// Returns the lights of a floor, so that no room is dark: torches on walls that face the player,
// braziers on single pillars, and candles in corners that neither reaches. The same cells always
// get the same lights, so these are neither sent nor saved.
std::vector<FloorLight> lightsOf(const Floor& floor);

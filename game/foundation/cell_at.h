#pragma once

#include "engine/core/maths.h"

// Cells are centred on whole coordinates.
inline engine::Int2 cellAt(engine::Vec2 place) {
  return {engine::toIntNearest(place.x), engine::toIntNearest(place.y)};
}

#pragma once

#include <string>

#include "game/combat/kinds.h"

// What an author has set for one of the floors that lie over each other in a map.
struct FloorLayer {
  std::string layerID;  // its name
  int layerIndex = 0;   // order of drawing
  int iconID = 0;
  bool canMove = true;  // off: the layer is an obstacle
  FloorSurfaceTypes layerType = FloorSurfaceTypes::Ground;
  float speedModifier = 1;

  void UpdateIndex(int index);
};

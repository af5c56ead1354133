#pragma once

#include <string>

#include "game/combat/kinds.h"

// Settings of one of a map's floor layers.
struct FloorLayer {
  std::string layerID;  // name
  int layerIndex = 0;   // drawing order
  int iconID = 0;
  bool canMove = true;  // false: an obstacle
  FloorSurfaceTypes layerType = FloorSurfaceTypes::Ground;
  float speedModifier = 1;

  void UpdateIndex(int index);
};

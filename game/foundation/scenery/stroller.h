#pragma once

#include <vector>

#include "engine/core/component.h"

// Walks around on a grid of streets, with occasional stops.
class Stroller : public engine::Component {
 public:
  std::vector<float> columns, rows;  // positions of the streets in the world
  float speed = 0.55f;               // cells a second
  engine::Vec2 pause{1, 6};          // minimum and maximum, in seconds

  void started() override;

 private:
  engine::Routine stroll();
};

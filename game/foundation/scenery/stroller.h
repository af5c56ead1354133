#pragma once

#include <vector>

#include "engine/core/component.h"

// Walks about on a grid of streets, and stops now and then.
class Stroller : public engine::Component {
 public:
  std::vector<float> columns, rows;  // where streets run, in the world
  float speed = 0.55f;               // cells a second
  engine::Vec2 pause{1, 6};          // seconds, least and most

  void started() override;

 private:
  engine::Routine stroll();
};

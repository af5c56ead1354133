#pragma once

#include "engine/core/component.h"

// Moves the lawn behind the buildings together with the board when the player scrolls.
class BoardCamera : public engine::Component {
 public:
  engine::Ref<engine::RectTransform> board;
  engine::Vec2 corner;  // upper left corner of the board in the world
  float unitsPerCell = 90;

  void enabled() override;
  void disabled() override;
  void follow();
};

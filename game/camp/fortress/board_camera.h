#pragma once

#include "engine/core/component.h"

// Keeps the lawn of the camp under the board that the player scrolls.
class BoardCamera : public engine::Component {
 public:
  engine::Ref<engine::RectTransform> board;
  engine::Vec2 corner;  // of the board in the world: its upper left one
  float unitsPerCell = 90;

  void enabled() override;
  void disabled() override;
  void follow();
};

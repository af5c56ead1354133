#pragma once

#include "engine/core/component.h"

// The candles of a corner. Every player's game has its own, and they are there before the furniture
// of hand-made rooms: where that stands, they make way for it.
class CornerLight : public engine::Component {
 public:
  engine::Vec2 corner;  // its place without furniture

  void created() override;
  void started() override;
  static void makeWay(engine::Vec2 container);  // which has come there
  // A restored floor has them where they were: what they made way for may be broken.
  static std::vector<engine::Vec2> places();
  static void restore(const std::vector<engine::Vec2>& places);

 private:
  void stepAside();
};

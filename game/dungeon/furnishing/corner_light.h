#pragma once

#include "engine/core/component.h"

// The candles of a corner. Each game creates its own. They exist before the furniture of hand-made
// rooms, and move aside when some is placed there.
class CornerLight : public engine::Component {
 public:
  engine::Vec2 corner;  // where it stands without furniture

  void created() override;
  void started() override;
  static void makeRoomFor(engine::Vec2 container);  // moves candles away from a new container
  // Saved with the floor, because broken furniture no longer shows where candles had to move.
  static std::vector<engine::Vec2> places();
  static void restore(const std::vector<engine::Vec2>& places);

 private:
  void stepAside();
};

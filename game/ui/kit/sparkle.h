#pragma once

#include "engine/core/component.h"

// Sparks that fly outward from a point of a window, also while time stands still.
class Sparkle : public engine::Component {
 public:
  engine::Ref<engine::Picture> picture;
  engine::Colour colour;
  int count = 12;
  float radius = 80, size = 24;
  float seconds = 0.9f;  // of a flight
  bool loop = true;
  float spin = 0;  // degrees a second, with all that lies below the object

  void enabled() override;
  void frame() override;

 private:
  std::vector<engine::Ref<engine::Image>> sparks_;
  float age_ = 0;
};

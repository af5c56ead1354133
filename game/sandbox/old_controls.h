#pragma once

#include "engine/core/component.h"

// Plays the AnimateEvenWhenPaused of its object again and again.
class ClipByHand : public engine::Component {
 public:
  void frame() override;
};

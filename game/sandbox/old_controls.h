#pragma once

#include "engine/core/component.h"

// Drives the AnimateEvenWhenPaused on its object, again and again.
class ClipByHand : public engine::Component {
 public:
  void frame() override;
};

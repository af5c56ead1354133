#pragma once

#include "engine/core/component.h"

// The speech box of those who talk to heroes.
class DialogueSystem : public engine::Component {
 public:
  static inline bool show = false;  // it is open
};

#pragma once

#include <string>

#include "engine/core/component.h"

// Explains its object while the pointer rests on it.
class TipOnSelect : public engine::Component {
 public:
  std::string customText;
  bool top = false;
  bool useBG = false;
  engine::Vec2 customOffset;
};

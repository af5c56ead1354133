#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// Lets presses through a hole in the picture on its object.
class ClickThroughMask : public engine::Component, public engine::PointerFilter {
 public:
  engine::Ref<engine::RectTransform> holeRect;

  bool IsRaycastLocationValid(engine::Vec2 screenPoint) const;  // false: inside the hole
  bool accepts(engine::Vec2 screen) const override { return IsRaycastLocationValid(screen); }
};

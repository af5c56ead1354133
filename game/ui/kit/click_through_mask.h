#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// A hole in a picture that keeps presses from what lies below it.
class ClickThroughMask : public engine::Component, public engine::PointerFilter {
 public:
  engine::Ref<engine::RectTransform> holeRect;

  bool IsRaycastLocationValid(engine::Vec2 screenPoint) const;  // the picture catches it
  bool accepts(engine::Vec2 screen) const override { return IsRaycastLocationValid(screen); }
};

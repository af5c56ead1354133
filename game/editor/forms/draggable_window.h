#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// Lets the pointer drag the panel on its object within the one around it.
class DraggableWindow : public engine::Component, public engine::PointerListener {
 public:
  bool clampToParent = true;

  void created() override;
  bool dragBegan(const engine::PointerEvent& event) override;
  void dragged(const engine::PointerEvent& event) override;
  void ClampToWindow();

 private:
  engine::Vec2 originalLocalPointerPosition;  // where the pointer holds the panel, in its own axes
  engine::Ref<engine::RectTransform> panelRectTransform, parentRectTransform;
};

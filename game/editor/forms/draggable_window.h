#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// Lets players drag the panel on its object within its parent.
class DraggableWindow : public engine::Component, public engine::PointerListener {
 public:
  bool clampToParent = true;

  void created() override;
  bool dragBegan(const engine::PointerEvent& event) override;
  void dragged(const engine::PointerEvent& event) override;
  void ClampToWindow();

 private:
  engine::Vec2 originalLocalPointerPosition;  // in local coordinates
  engine::Ref<engine::RectTransform> panelRectTransform, parentRectTransform;
};

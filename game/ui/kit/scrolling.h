// Helpers for lists that are used with a gamepad or dragged by touch.
#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/foundation/update_loop.h"

// Scrolls an open dropdown list to the selected entry.
class DropdownAutoscroller : public engine::Component {
 public:
  engine::Ref<engine::Dropdown> dropdown;  // empty: on its own object

  void frame() override;
};

// Links the entries of an open dropdown list, so that up and down cannot leave it.
class DropdownNavigation : public engine::Component {
 public:
  engine::Ref<engine::Dropdown> _dropdown;  // empty: on its own object
  bool selectFirstItem = true;

  // While the list is open
  engine::Ref<engine::SceneObject> contentContainer;  // parent of the entries
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::Control> prevSelectUp;

  void Activate();
  void Cancel();
  void MoveScrollRect(int index);
};

// Scrolls to a set point when the control on its object is selected.
class ForceScroll : public engine::Component {
 public:
  engine::Ref<engine::ScrollBar> scroll;
  float scrollValue = 0;  // 1: the top
  float smoothValue = 1;  // per real second
  bool onlyGamepad = true;

  void created() override;

 private:
  void onSelected();
  engine::Routine glide();
};

// Keeps the selected control in view while keys or a gamepad are used.
class ScrollViewAutoScroller : public engine::Component {
 public:
  engine::Ref<engine::ScrollView> scrollRect;  // empty: on its own object
  float scrollSpeed = 10;                      // full lengths of the list per real second
  engine::Ref<engine::RectTransform> contentRect, viewportRect;

  void created() override;
  void frame() override;
};

// Passes drags and the wheel on to the list around it, and disables `eventTrigger` meanwhile.
class RemoveEventTrigger_ByPlatform : public engine::Component, public engine::PointerListener {
 public:
  bool Bubble = true;
  bool DisableEventTriggerWhileDragging = true;
  engine::Ref<engine::Component> eventTrigger;  // empty: the RightClick on its object
  bool dragging = false;

  bool scrolled(const engine::PointerEvent&) override { return !Bubble; }
  bool dragBegan(const engine::PointerEvent& event) override;
  void dragged(const engine::PointerEvent& event) override;
  void dragEnded(const engine::PointerEvent& event) override;
  void disabled() override;

 private:
  void setDragging(bool on);
  engine::Ref<engine::PointerListener> list_;  // receives the current drag
};

// Events for gamepad buttons that are pressed while its object is selected.
class CustomSelectInput : public engine::Component, public ICustomUpdate {
 public:
  engine::Event<> OnPress_L3, OnPress_R3, OnPress_A, OnPress_X;

  void created() override { Register(); }
  void Register() override;
  void UpdateFunction() override;
};

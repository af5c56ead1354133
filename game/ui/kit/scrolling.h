// Small helpers for lists that are steered by a gamepad or dragged by a finger.
#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/foundation/update_loop.h"

// Moves the bar of an open list as far as the selected entry lies down the list.
class DropdownAutoscroller : public engine::Component {
 public:
  engine::Ref<engine::Dropdown> dropdown;  // none: of its own object

  void frame() override;
};

// Chains the entries of an open list, so that up and down never lead out of it.
class DropdownNavigation : public engine::Component {
 public:
  engine::Ref<engine::Dropdown> _dropdown;  // none: of its own object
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
  float smoothValue = 1;  // a second
  bool onlyGamepad = true;

  void created() override;

 private:
  void onSelected();
  engine::Routine glide();
};

// Holds the selected control in view as long as keys or a gamepad steer.
class ScrollViewAutoScroller : public engine::Component {
 public:
  engine::Ref<engine::ScrollView> scrollRect;  // none: of its own object
  float scrollSpeed = 10;                      // whole lists a real second
  engine::Ref<engine::RectTransform> contentRect, viewportRect;

  void created() override;
  void frame() override;
};

// Hands drags and the wheel on to the list around it, and silences its own object meanwhile.
class RemoveEventTrigger_ByPlatform : public engine::Component, public engine::PointerListener {
 public:
  bool Bubble = true;
  bool DisableEventTriggerWhileDragging = true;
  engine::Ref<engine::Component> eventTrigger;  // none: the RightClick of its object
  bool dragging = false;

  bool scrolled(const engine::PointerEvent&) override { return !Bubble; }
  bool dragBegan(const engine::PointerEvent& event) override;
  void dragged(const engine::PointerEvent& event) override;
  void dragEnded(const engine::PointerEvent& event) override;
  void disabled() override;

 private:
  void setDragging(bool on);
  engine::Ref<engine::PointerListener> list_;  // that took the drag
};

// Buttons of a gamepad that do something while its object is selected.
class CustomSelectInput : public engine::Component, public ICustomUpdate {
 public:
  engine::Event<> OnPress_L3, OnPress_R3, OnPress_A, OnPress_X;

  void created() override { Register(); }
  void Register() override;
  void UpdateFunction() override;
};

// Reactions of controls to being selected with a gamepad.
#pragma once

#include <vector>

#include "engine/core/component.h"

// Highlights its button while it is selected.
class ButtonSelectGamepad : public engine::Component {
 public:
  engine::Ref<engine::Image> img_select;
  bool checkPrefs = false;     // the stored input type is enough, even without a gamepad
  bool checkOnEnable = false;  // highlighted from the start

  void OnSelect();
  void OnDeselect();
  void created() override;
  void enabled() override;

 private:
  bool isGamepad() const;
};

// Shows hints while its control is selected.
class ActivateOnSelectIfButton : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> activateObjects;
  std::vector<engine::Ref<engine::Button>> AllButtonsInveract;  // only if all of these can be used
  engine::Event<> onSelect;

  bool GetState() const;
  void OnSelect();
  void OnDeselect();
  void created() override;

 private:
  void show(bool on);
};

// Scrolls smoothly until its control is visible.
class GamepadAutoScroller : public engine::Component {
 public:
  float scrollSpeed = 10;  // full lengths of the list per real second
  float scrollPadding = 8;
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::RectTransform> contentRect, viewportRect;
  int currentIndexCustom = -1;  // -1: index among its siblings
  int maxIndexCustom = -1;      // -1: number of the list's children

  void ScrollSelectedIntoView();
  // 1 is the top, 0 the end of the list.
  float CalculateTargetScrollPosition() const;
  float CalculateRectBasedScrollPosition(const engine::RectTransform& item) const;
  float CalculateIndexBasedScrollPosition() const;
  void SmoothScroll(float target);
  void created() override;
  void enabled() override;
};

// For the parent of several controls: moves the view when the selected one is not fully visible.
class ButtonSelectionController : public engine::Component {
 public:
  bool debug = false;  // logs movements
  engine::Ref<engine::ScrollView> scrollRect;
  float scrollPadding = 20;

  void frame() override { DetectScroll(); }

 private:
  void DetectScroll();
  engine::Ref<engine::SceneObject> previous_;
};

// Text input with a gamepad. There is no on-screen keyboard, so the text field itself is edited.
class GamepadOverlayKeyboard {
 public:
  struct Request {
    int MaxLength = 0;
    engine::Ref<engine::TextInput> InlineFallbackField;
  };

  static bool TryOpen(const Request& request);
  static bool IsGamepadUiInput();
};

// Next to a text field, to continue after its text is finished: a gamepad selects the next control,
// a keyboard also edits or clicks it.
class GamepadKeyboard_InputField : public engine::Component {
 public:
  int _maxLength = 256;
  engine::Ref<engine::Control> _nextSelectableAfterSubmit;
  bool _keepSelectionAfterClose = true;

  bool ShouldUseOverlayKeyboardMode() const;
  void TryOpenOverlayKeyboard();
  void ExitEditModeAndRestoreNavigation(bool submitted);
  void created() override;

 private:
  void editNextField();
};

// What a control does when a gamepad selects it.
#pragma once

#include <vector>

#include "engine/core/component.h"

// Lights up its button.
class ButtonSelectGamepad : public engine::Component {
 public:
  engine::Ref<engine::Image> img_select;
  bool checkPrefs = false;     // the stored input type is enough, without a gamepad
  bool checkOnEnable = false;  // lit from the beginning

  void OnSelect();
  void OnDeselect();
  void created() override;
  void enabled() override;

 private:
  bool isGamepad() const;
};

// Shows hints beside its control.
class ActivateOnSelectIfButton : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> activateObjects;
  std::vector<engine::Ref<engine::Button>> AllButtonsInveract;  // only while all these can be used
  engine::Event<> onSelect;

  bool GetState() const;
  void OnSelect();
  void OnDeselect();
  void created() override;

 private:
  void show(bool on);
};

// Glides the list around it until its control is seen.
class GamepadAutoScroller : public engine::Component {
 public:
  float scrollSpeed = 10;  // whole lists a real second
  float scrollPadding = 8;
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::RectTransform> contentRect, viewportRect;
  int currentIndexCustom = -1;  // -1: its place among its siblings
  int maxIndexCustom = -1;      // -1: as many as the list has children

  void ScrollSelectedIntoView();
  // 1 is the top of the list, 0 its end.
  float CalculateTargetScrollPosition() const;
  float CalculateRectBasedScrollPosition(const engine::RectTransform& item) const;
  float CalculateIndexBasedScrollPosition() const;
  void SmoothScroll(float target);
  void created() override;
  void enabled() override;
};

// On the parent of controls: moves a whole view when the selected one sticks out of it.
class ButtonSelectionController : public engine::Component {
 public:
  bool debug = false;  // logs its moves
  engine::Ref<engine::ScrollView> scrollRect;
  float scrollPadding = 20;

  void frame() override { DetectScroll(); }

 private:
  void DetectScroll();
  engine::Ref<engine::SceneObject> previous_;
};

// Text for players with a gamepad. No device here has a keyboard on its screen: the field is edited
// where it stands.
class GamepadOverlayKeyboard {
 public:
  struct Request {
    int MaxLength = 0;
    engine::Ref<engine::TextInput> InlineFallbackField;
  };

  static bool TryOpen(const Request& request);
  static bool IsGamepadUiInput();
};

// Beside a text field, to move on when its text is done: a gamepad selects what comes next, a
// keyboard writes on in it, or presses it.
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
  void writeOn();
};

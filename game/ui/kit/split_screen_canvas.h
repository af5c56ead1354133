#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// The badge of a local player, with device and number.
class SplitScreenPlayerController : public engine::Component {
 public:
  NESTED_ENUM(States, disabled = 0, notConnected = 1, connected = 2)

  engine::Ref<engine::Image> _icon;
  engine::Ref<engine::Label> _text;
  States prevState = States::disabled;

  // An empty text hides the badge.
  void SetValue(const engine::Ref<engine::Picture>& newIcon, const std::string& newText,
                engine::Colour textColor);
};

// The badges over the menus. Switched off: it destroys itself, so `Instance` is always empty.
class SplitScreenCanvas : public engine::Component {
 public:
  static inline engine::Ref<SplitScreenCanvas> Instance;

  engine::Ref<engine::RectTransform> _controllersPreviewRoot;
  std::vector<engine::Ref<SplitScreenPlayerController>> _controllersPreview;  // by player
  engine::Ref<engine::Picture> _icon_gamepad, _icon_keyboard;
  std::vector<engine::Colour> _charsColors;  // by hero class

  bool IsActive() const;
  void ActivateView(bool value);
  void SetOffset(engine::Vec2 point);  // in shares of the screen
  void UpdateControllers();

  void created() override;
};

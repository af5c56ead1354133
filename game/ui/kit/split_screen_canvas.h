#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// A local player's badge: his device and his number.
class SplitScreenPlayerController : public engine::Component {
 public:
  NESTED_ENUM(States, disabled = 0, notConnected = 1, connected = 2)

  engine::Ref<engine::Image> _icon;
  engine::Ref<engine::Label> _text;
  States prevState = States::disabled;

  // An empty text hides it.
  void SetValue(const engine::Ref<engine::Picture>& newIcon, const std::string& newText,
                engine::Colour textColor);
};

// The badges over the menus. Switched off: it destroys itself, and there never is an Instance.
class SplitScreenCanvas : public engine::Component {
 public:
  static inline engine::Ref<SplitScreenCanvas> Instance;

  engine::Ref<engine::RectTransform> _controllersPreviewRoot;
  std::vector<engine::Ref<SplitScreenPlayerController>> _controllersPreview;  // by player
  engine::Ref<engine::Picture> _icon_gamepad, _icon_keyboard;
  std::vector<engine::Colour> _charsColors;  // by class

  bool IsActive() const;
  void ActivateView(bool value);
  void SetOffset(engine::Vec2 point);  // shares of the screen
  void UpdateControllers();

  void created() override;
};

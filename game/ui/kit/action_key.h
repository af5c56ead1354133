#pragma once

#include <string>

#include "engine/core/component.h"

// Shows the key, mouse button or gamepad button of an action, for the device that the player is
// using. On touch screens it shows nothing.
class ActionKey : public engine::Component {
 public:
  int player = 0;
  std::string action;        // name in content/input.json
  bool positive = true;      // for an axis action: the direction whose key is shown
  std::string aimingAction;  // shown instead while a gamepad's right stick aims; may be empty
  engine::Ref<engine::Image> picture;  // of a button that has one
  engine::Ref<engine::Label> caption;  // for keys without a picture; may be empty

  void frame() override;

 private:
  std::string shown_;  // key that the picture and the caption stand for
};

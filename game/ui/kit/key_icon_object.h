#pragma once

#include "engine/core/component.h"

// The picture of a gamepad's button, in the style of the gamepad in use.
class KeyIconObject : public engine::Component {
 public:
  int ID = 0;
  bool autoHide = true;  // without a gamepad
  engine::Ref<engine::Image> _image;

  void Refresh();
  void ManualChange(int newID);
};

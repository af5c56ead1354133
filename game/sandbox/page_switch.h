#pragma once

#include <string>

#include "engine/core/component.h"

// Shows a page of the interface when a key, a gamepad's button or its own opener is pressed. The
// game is paused meanwhile.
class PageSwitch : public engine::Component {
 public:
  std::string key = "F1", padButton = "leftstick";
  engine::Ref<engine::Button> opener;
  engine::Ref<engine::SceneObject> page;  // template of a window

  void started() override;
  void frame() override;
  void Toggle();

 private:
  engine::Ref<engine::SceneObject> shown_;
};

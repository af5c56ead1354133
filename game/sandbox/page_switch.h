#pragma once

#include <string>

#include "engine/core/component.h"

// Shows a page of the interface when a key is pressed; meanwhile the game stands still.
class PageSwitch : public engine::Component {
 public:
  std::string key = "F1";
  engine::Ref<engine::SceneObject> page;  // a template

  void frame() override;
  void Toggle();

 private:
  engine::Ref<engine::SceneObject> shown_;
};

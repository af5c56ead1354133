#pragma once

#include <string>

#include "engine/core/component.h"

// Tells with which key, mouse button or gamepad button a player does something, on the device that
// he uses now. A touch screen shows none.
class ActionKey : public engine::Component {
 public:
  int player = 0;
  std::string action;        // as content/input.json names it
  bool positive = true;      // which way, of an axis that keys push
  std::string aimingAction;  // in its place while a gamepad's right stick aims; empty: the same
  engine::Ref<engine::Image> picture;  // of a button that has one
  engine::Ref<engine::Label> caption;  // on a key; none: only pictures are shown

  void frame() override;

 private:
  std::string shown_;  // what picture and caption are about
};

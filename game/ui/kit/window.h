#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Opens and closes a window with its animation.
class QDUI_Controller : public engine::Component {
 public:
  bool show = false;

  void Hide() { UNBUILT(); }
};

// A window that lasts only as long as its moment: going back to the game closes it.
class TempUiLayer : public engine::Component {
 public:
  virtual void Btn_Close() = 0;
};

#pragma once

#include <string>

#include "engine/core/component.h"

// Shows the frame rate in a corner of the screen.
class FrameRate : public engine::Component {
 public:
  bool showFPS = false;
  engine::Ref<engine::Label> fpsText;
  float updateInterval = 0.5f;  // seconds

  // Since the last reading
  float accum = 0;
  int frames = 0;
  float timeleft = 0;
  std::string format;  // not read

  void started() override;
  void frame() override;
};

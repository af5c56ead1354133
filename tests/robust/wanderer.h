#pragma once

#include <string>

// Random input: keys, clicks, drags, touches, texts and gamepads. It starts in one scene, and goes
// wherever that leads. Now and then it tries to close all windows.
struct Wanderer {
  std::string scene = "launch";  // or "lobby"
  unsigned seed = 1;             // for the input, the floors and the kind of device
  double minutes = 1;            // of game time

  std::string wander() const;  // returns what went wrong, or an empty text
};

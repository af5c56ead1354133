#pragma once

#include <string>

// Hands that know nothing: keys, clicks, drags, touches, texts and gamepads at random. They begin
// in one scene and go wherever that leads. Now and then they try to get out of all windows.
struct Wanderer {
  std::string scene = "launch";  // or "lobby"
  unsigned seed = 1;             // also of the floors; it chooses the device, too
  double minutes = 1;            // of play

  std::string wander() const;  // answers what went wrong
};

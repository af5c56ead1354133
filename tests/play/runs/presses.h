#pragma once

#include <string>
#include <vector>

// A place where everything that can be pressed is pressed.
struct PressedPlace {
  const char* name;
  void (*enter)();                     // as a player who has been here for some weeks
  std::vector<const char*> road = {};  // what is clicked from there on
  void (*meanwhile)() = nullptr;       // happens right after the first press
  std::vector<std::string> only = {};  // what is pressed; none: everything
};

const std::vector<PressedPlace>& dearestPresses();  // where a careless one costs most
const std::vector<PressedPlace>& pressedPlaces();

// One press does one thing, by mouse, keys and gamepad: whatever a second one changes 0.15 or 0.4 s
// later, the first has changed as well, and something is left to be pressed. Answers what is not
// so.
std::string pressEverything(const PressedPlace& place);

#pragma once

#include <string>
#include <vector>

// A place where every control is pressed.
struct PressedPlace {
  const char* name;
  void (*enter)();                     // for a player with some weeks of progress
  std::vector<const char*> road = {};  // controls to click from there on
  void (*meanwhile)() = nullptr;       // called right after the first press
  std::vector<std::string> only = {};  // the controls to press; empty: all
};

const std::vector<PressedPlace>& dearestPresses();  // where a careless press costs most
const std::vector<PressedPlace>& pressedPlaces();

// Each press must do a single thing, by mouse, keyboard and gamepad: a second press after 0.15 or
// 0.4 s may not change anything else than the first. Something must also be left to press. Returns
// what is wrong, or an empty text.
std::string pressEverything(const PressedPlace& place);

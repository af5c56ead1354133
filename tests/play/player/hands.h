#pragma once

#include <set>
#include <string>

#include "engine/core/maths.h"

// A player's input, by keyboard and mouse or by gamepad. It can only do what the real devices can.
class Hands {
 public:
  enum class Deed { Attack, Power, Special, Run, Roll, Use };

  explicit Hands(int gamepad = -1) : gamepad_(gamepad) {}  // -1: keyboard and mouse

  void walk(engine::Vec2 direction);             // zero: stands still
  void aim(engine::Vec2 here, engine::Vec2 at);  // positions in the world
  void hold(Deed deed, bool down);
  void tap(Deed deed);                  // released by endTaps
  void tapSlot(int quickSlot);          // drinks a potion
  void tapKey(const std::string& key);  // or a gamepad button
  void tapSubmit();                     // presses a window's selected control
  void click(engine::Vec2 screen);      // with the mouse
  bool haveMouse() const { return gamepad_ < 0; }
  void endTaps();
  void letGo();

 private:
  void set(const std::string& element, bool down);

  int gamepad_;
  std::set<std::string> held_, tapped_;
};

#pragma once

#include <set>
#include <string>

#include "engine/core/maths.h"

// The hands of a player on keyboard and mouse, or on a gamepad. They only send what a device can.
class Hands {
 public:
  enum class Deed { Attack, Power, Special, Run, Roll, Use };

  explicit Hands(int gamepad = -1) : gamepad_(gamepad) {}  // -1: keyboard and mouse

  void walk(engine::Vec2 way);                   // zero: stand
  void aim(engine::Vec2 here, engine::Vec2 at);  // places in the world
  void hold(Deed deed, bool down);
  void tap(Deed deed);                  // goes up again at endTaps
  void tapSlot(int quickSlot);          // potions
  void tapKey(const std::string& key);  // also a button of the gamepad
  void tapSubmit();                     // uses what a window has selected
  void click(engine::Vec2 screen);      // with the mouse
  bool haveMouse() const { return gamepad_ < 0; }
  void endTaps();
  void letGo();

 private:
  void set(const std::string& element, bool down);

  int gamepad_;
  std::set<std::string> held_, tapped_;
};

#pragma once

#include <functional>

#include "game/dungeon/places/tutorial_light.h"
#include "tests/play/player/hands.h"
#include "tests/visitor.h"

// Plays the first dungeon with one device, like somebody who has never played before: he reads,
// follows the arrow or the mentor, selects answers that are offered, and attacks enemies.
class Recruit {
 public:
  using States = LocationManager_TutorialLight::States;

  explicit Recruit(Visitor::With device);

  bool playUntil(const std::function<bool()>& done, double minutes = 7);  // false: stuck
  bool reach(States state);                                               // or a later one
  static States state();
  double minutes() const { return double(frames_) / 3600; }
  std::string doing;

 private:
  void act();
  bool read();
  bool handleBag();
  bool fight();
  void goOn();
  void walkTo(engine::Vec2 goal);
  void walk(engine::Vec2 direction);
  void strike(engine::Vec2 at, bool down);
  void run(bool down);
  void letGo();

  Visitor::With device_;
  Visitor visitor_;
  Hands hands_;
  engine::Vec2 here_, stick_;
  bool thumbIsDown_ = false;
  bool hasChosen_ = false;
  long frames_ = 0;
};

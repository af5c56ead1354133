#pragma once

#include <functional>

#include "game/dungeon/places/tutorial_light.h"
#include "tests/play/player/hands.h"
#include "tests/visitor.h"

// Plays the first dungeon as somebody who has never played: he reads, goes where the arrow or the
// mentor is, answers with what he is offered, and strikes what is his enemy. With one device.
class Recruit {
 public:
  using States = LocationManager_TutorialLight::States;

  explicit Recruit(Visitor::With device);

  bool playUntil(const std::function<bool()>& done, double minutes = 7);  // false: he is stuck
  bool reach(States state);                                               // or one behind it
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
  void walk(engine::Vec2 way);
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

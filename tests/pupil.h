#pragma once

#include <functional>

#include "tests/visitor.h"

// A new player who does what the tutorials of the menus show him, and nothing else.
class Pupil {
 public:
  explicit Pupil(Visitor::With device) : device_(device), hand_(device) {}

  // Until nobody has asked him for anything for two seconds, or the scene has changed. False: it
  // took more than three minutes.
  bool learn();

  std::function<void()> look = {};  // before each thing that he does

 private:
  bool isAsked() const;
  void answer();

  Visitor::With device_;
  Visitor hand_;
};

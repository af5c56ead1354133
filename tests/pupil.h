#pragma once

#include <functional>

#include "tests/visitor.h"

// A new player who does only what the tutorials of the menus say.
class Pupil {
 public:
  explicit Pupil(Visitor::With device) : device_(device), hand_(device) {}

  // Runs until no tutorial has asked for anything for two seconds, or the scene has changed.
  // Returns false after three minutes.
  bool learn();

  std::function<void()> look = {};  // called before each action

 private:
  bool isAsked() const;
  void answer();

  Visitor::With device_;
  Visitor hand_;
};

#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/scene/game.h"

class MainMenuManager;

// A data folder on which the program is started again and again.
class SavedRun {
 public:
  explicit SavedRun(std::uint64_t seed, bool pictures = false);
  ~SavedRun();

  void begin(const std::string& scene, int depth = 1, int count = 1);  // of a player who is known
  void end();                                                          // as closing the window does
  void kill();  // the disk stays as the last whole frame has left it
  // A new start, with other dice, at which the saved place is taken or given up. False: none is
  // offered.
  bool resume();
  bool giveUp();
  bool arrive();  // runs frames until the heroes stand in a new place

  std::optional<engine::Game> game;
  const std::string folder;
  std::function<void()> prepare;  // changes content before the first floor is made
  int heroes = 1;
  bool isPadOff = false;  // at the next start

 private:
  void start();
  engine::Ref<MainMenuManager> ask();  // none: nothing waits

  std::uint64_t seed_;
  bool pictures_;
};

// Kills a process in which heroes go from floor to floor, and starts again: what is wrong then.
// The moment is a frame of play; the kill comes that many microseconds later.
std::string killAndResume(std::uint64_t seed, int frame, int microseconds);

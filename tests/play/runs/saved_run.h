#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/scene/game.h"

class MainMenuManager;

// A data folder with which the game is started again and again.
class SavedRun {
 public:
  explicit SavedRun(std::uint64_t seed, bool pictures = false);
  ~SavedRun();

  // Starts a run for a player with some progress.
  void begin(const std::string& scene, int depth = 1, int count = 1);
  void end();   // as by closing the window
  void kill();  // the disk stays as after the last whole frame
  // Both start the game again with other random numbers, and either continue the saved place or
  // give it up. They return false if none is offered.
  bool resume();
  bool giveUp();
  bool arrive();  // runs frames until the heroes are in a new place

  std::optional<engine::Game> game;
  const std::string folder;
  std::function<void()> prepare;  // changes content before the first floor is created
  int heroes = 1;
  bool isPadOff = false;  // at the next start

 private:
  void start();
  engine::Ref<MainMenuManager> ask();  // null: no place is offered

  std::uint64_t seed_;
  bool pictures_;
};

// Kills a process in which heroes go from floor to floor, and starts again. The process is killed
// this many microseconds after the given frame. Returns what is wrong afterwards.
std::string killAndResume(std::uint64_t seed, int frame, int microseconds);

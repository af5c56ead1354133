#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/game.h"

// A game in its own process, like that of a player at home.
class Player {
 public:
  explicit Player(engine::Game& game) : game_(game) {}

  // Runs frames until this happens. After too long a wait, the test fails with this text.
  void until(const std::string& what, const std::function<bool()>& happened);

 private:
  engine::Game& game_;
};

// Runs each part in a game and process of its own, with one server for all. Returns what went
// wrong; empty if all went well.
std::string playTogether(const engine::GameOptions& options,
                         const std::vector<std::function<void(Player&)>>& parts);

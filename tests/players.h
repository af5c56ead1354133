#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/game.h"

// A game in a process of its own, as at a player's home.
class Player {
 public:
  explicit Player(engine::Game& game) : game_(game) {}

  // Lets frames pass until it is true. A player who waits in vain fails the test with this text.
  void until(const std::string& what, const std::function<bool()>& happened);

 private:
  engine::Game& game_;
};

// Each part runs in a game and process of its own, against one server. The answer tells
// what went wrong: nothing, when all is well.
std::string playTogether(const engine::GameOptions& options,
                         const std::vector<std::function<void(Player&)>>& parts);

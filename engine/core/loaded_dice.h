#pragma once

namespace engine {

// For tests, which compare what comes of chances: while it lives, whatever can happen in the game
// does.
class LoadedDice {
 public:
  LoadedDice();
  LoadedDice(const LoadedDice&) = delete;
  ~LoadedDice();
};

}  // namespace engine

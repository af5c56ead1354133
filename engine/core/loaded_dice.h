#pragma once

namespace engine {

// For tests, which compare what comes of chances: while it lives, every throw in the game gives the
// same part (0 to 1) of its range. With none, whatever can happen does.
class LoadedDice {
 public:
  explicit LoadedDice(float part = 0);
  LoadedDice(const LoadedDice&) = delete;
  ~LoadedDice();
};

}  // namespace engine

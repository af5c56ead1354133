#pragma once

namespace engine {

// For tests that compare random results. While this exists, all numbers from random() and
// floorRandom() are the same part (0 to 1) of their range. At 0, everything that has a chance
// happens.
class LoadedDice {
 public:
  explicit LoadedDice(float part = 0);
  LoadedDice(const LoadedDice&) = delete;
  ~LoadedDice();
};

}  // namespace engine

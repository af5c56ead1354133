#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/maths.h"

namespace engine {

// A source of random numbers. The same seed gives the same numbers on every machine.
class Random {
 public:
  explicit Random(std::uint64_t seed = 1) { this->seed(seed); }
  void seed(std::uint64_t);

  std::uint32_t bits();
  float unit();                   // 0 to 1, both possible
  float range(float a, float b);  // a to b, both possible
  int range(int a, int b);        // a to b - 1; a when b is not above it
  int rangeWith(int a, int b);    // a to b, both possible
  Vec2 inDisc();                  // within a circle of radius 1
  // True in that many of a hundred cases, or in that share (0 to 1) of all. 0 never, full always.
  bool percentChance(float percent) { return percent > 0 && range(0.f, 100.f) <= percent; }
  bool shareChance(float share) { return share > 0 && unit() <= share; }
  template <class List>
  auto& pick(List& list) {
    if (std::empty(list)) throw std::out_of_range("nothing to pick from");
    return list[std::size_t(range(0, int(list.size())))];
  }
  template <class List>
  void shuffle(List& list) {
    for (int i = int(list.size()) - 1; i > 0; --i) std::swap(list[i], list[range(0, i + 1)]);
  }

 private:
  std::uint64_t state_[4];
};

// Each purpose draws from its own source, so that none disturbs another.
Random& random();         // what happens in the game
Random& shuffleRandom();  // orders of lists
Random& floorRandom();    // floors: seeded by seed and depth, the same in a window and without
Random& looksRandom();    // what only looks or sounds

std::string newGuid();      // 32 hex digits
std::string newLongGuid();  // 36 characters, with dashes

}  // namespace engine

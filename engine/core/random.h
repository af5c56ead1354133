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
  float unit();                      // 0 to 1, both possible
  float range(float a, float b);     // a to b, both possible
  int range(int a, int b);           // a to b - 1; a if b is not greater
  int rangeInclusive(int a, int b);  // a to b, both possible
  Vec2 inDisc();                     // within a circle of radius 1
  // True with this probability, in percent or from 0 to 1. Never true at 0, always at the maximum.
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

// Each purpose has its own source, so that none affects the others.
Random& random();          // what happens in the game
Random& shuffleRandom();   // the order of lists
Random& floorRandom();     // the plan of a floor, seeded by the run's seed and the depth
Random& cosmeticRandom();  // only what players see and hear

std::string newGuid();      // 32 hex digits
std::string newLongGuid();  // 36 characters, with dashes

}  // namespace engine

#pragma once

#include <cstdint>

// A player goes from the fortress through all kinds of places, and home again. At many frames on
// the way, the game ends: by a power cut, or because its window is closed. Starting it again with
// the data on the disk must give him everything that he had, and each item only once.
struct Moments {
  std::uint64_t seed = 1;
  int heroes = 1;
  int raids = 1;
  int rarity = 1;  // 10: tests one moment in ten

  void expectAllKept() const;
};

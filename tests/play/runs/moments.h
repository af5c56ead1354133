#pragma once

#include <cstdint>

// A player goes from the fortress through all kinds of places and home again. At many frames of
// this road the program ends: as by a power cut, or as its window is closed. A new start from what
// the disk then holds must give him all that he had, each thing once.
struct Moments {
  std::uint64_t seed = 1;
  int heroes = 1;
  int raids = 1;
  int rarity = 1;  // 10: a tenth of the moments

  void expectAllKept() const;
};

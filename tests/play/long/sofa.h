#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/random.h"
#include "engine/scene/game.h"

// The game of two players on one screen, started again and again during an evening.
class Sofa {
 protected:
  explicit Sofa(std::uint64_t seed);
  ~Sofa();

  static bool isAt(const char* scene);

  void startProgram();
  void closeProgram();  // by its window; then the gamepad is off
  // Opens the fortress for players with some weeks of progress.
  void enterFortress();

  engine::Random dice_;
  const std::uint64_t seed_;
  int pad_ = -1;  // negative: it is off
  std::optional<engine::Game> game_;

 private:
  const std::string data_;
  int starts_ = 0;
};

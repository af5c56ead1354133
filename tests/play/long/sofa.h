#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/random.h"
#include "engine/scene/game.h"

// The program before a sofa with room for two, from the first start of an evening on.
class Sofa {
 protected:
  explicit Sofa(std::uint64_t seed);
  ~Sofa();

  static bool isAt(const char* scene);

  void startProgram();
  void closeProgram();  // by its window; the gamepad is off then
  // To the fortress, as players who have been there for some weeks.
  void enterFortress();

  engine::Random dice_;
  const std::uint64_t seed_;
  int pad_ = -1;  // negative: it is off
  std::optional<engine::Game> game_;

 private:
  const std::string data_;
  int starts_ = 0;
};

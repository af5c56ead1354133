#pragma once

#include <functional>
#include <string>

#include "tests/play/player/player.h"

// Until the result is shown, which he can then leave. Tells what went wrong, or nothing.
std::string playOwnMap(Player& player, double minutes,
                       const std::function<void(const Player&)>& look = {});

// One of the maps that come with the game, from the fortress to its end and home again.
class OwnMap {
 public:
  enum class Name { DrownedChapel, GrubnaksRing, AstronomersHouse, FloodedWell, TollHouse };

  explicit OwnMap(Name name) : name_(name) {}

  // By the list of maps, with the mouse. From the fortress.
  void begin() const;
  // As somebody who knows what to do. Tells what went wrong, or nothing.
  std::string win(double minutes, const std::function<void(const Player&)>& look = {}) const;
  void goHome() const;  // from the result

 private:
  Name name_;
};

#pragma once

#include <functional>
#include <string>

#include "tests/play/player/player.h"

// Plays until the result screen can be left. Returns what went wrong, or an empty text.
std::string playOwnMap(Player& player, double minutes,
                       const std::function<void(const Player&)>& look = {});

// One of the game's own maps, from the fortress to the map's end and home again.
class OwnMap {
 public:
  enum class Name { DrownedChapel, GrubnaksRing, AstronomersHouse, FloodedWell, TollHouse };

  explicit OwnMap(Name name) : name_(name) {}

  // Starts the map from the fortress, with the mouse.
  void begin() const;
  // Plays like somebody who knows the map. Returns what went wrong, or an empty text.
  std::string win(double minutes, const std::function<void(const Player&)>& look = {}) const;
  void goHome() const;  // from the result screen

 private:
  Name name_;
};

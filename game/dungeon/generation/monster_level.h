#pragma once

#include <optional>

namespace engine {
class Random;
}

// The limit for the depth, so that everything that grows with it still fits into an integer.
constexpr int deepestFloor = 9999;

// What the level of a floor's monsters depends on.
struct MonsterLevelBasis {
  int depth = 1;
  int heroLevels = 0;   // sum of all heroes' levels
  int heroEighths = 0;  // sum of all heroes' levels, each divided by 8
  int guildLevel = 1;
  int partyBonus = 0;  // from the levels of the hero's class, or of all players in a shared game
  std::optional<int> peers;  // other players in a shared game; empty: offline
  bool doubledByTower = false;
  int openedRegions = 4;  // 0 to 4; beginners meet weaker monsters
};

// Returns at least 1.
int randomMonsterLevel(const MonsterLevelBasis& basis, engine::Random& random);

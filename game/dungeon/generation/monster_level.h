#pragma once

#include <optional>

namespace engine {
class Random;
}

// Nobody gets deeper; all that grows with the depth still fits into a whole number.
constexpr int deepestFloor = 9999;

// What the level of a floor's monsters depends on.
struct MonsterLevelBasis {
  int depth = 1;
  int heroLevels = 0;   // sum over all heroes
  int heroEighths = 0;  // sum of their levels, each divided by 8
  int guildLevel = 1;
  int partyBonus = 0;        // from the levels of the class, or of all players of a shared game
  std::optional<int> peers;  // other players of a shared game; none: offline
  bool doubledByTower = false;
  int openedRegions = 4;  // 0 to 4: a beginner's monsters are weaker
};

// At least 1.
int randomMonsterLevel(const MonsterLevelBasis& basis, engine::Random& random);

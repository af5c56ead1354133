#pragma once

namespace engine {
class Random;
}

// What the level of a floor's monsters depends on.
struct MonsterLevelBasis {
  int depth = 1;
  int heroLevels = 0;   // sum over all heroes
  int heroEighths = 0;  // sum of their levels, each divided by 8
  int guildLevel = 1;
  int partyBonus = 0;  // from the levels of the class, or of all players of a shared game
  int players = 0;     // programs in a shared game; 0: offline
  bool doubledByTower = false;
  int openedRegions = 4;  // 0 to 4: a beginner's monsters are weaker
};

// At least 1.
int randomMonsterLevel(const MonsterLevelBasis& basis, engine::Random& random);

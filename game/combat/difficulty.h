#pragma once

#include "engine/core/types/values.h"

// How each difficulty changes monsters, loot, experience and the heroes' armour.
class DifficultySettings {
 public:
  NESTED_ENUM(Levels, Normal = 0, Nightmare = 1, Inferno = 2)

  // Percentages of the normal values.
  struct DifficultyData {
    int enemyLevelModifier = 100;
    int enemyHpModifier = 100;
    int playerArmorModifier = 100;
    int lootGoldCountModifier = 100;
    int lootQualityModifier = 100;
    int xpModifier = 100;
    int perkPointsModifier = 100;
  };

  // Returns the difficulty of the current run, or the last chosen one outside a run.
  static int GetDifficulty();

  // Difficulties outside the table count as the nearest one.
  static DifficultyData GetDifficultyData(int difficulty);
  static float GetEnemyLevelModifier(int difficulty);
  static float GetEnemyHpModifier(int difficulty);
  static float GetPlayerArmorModifier(int difficulty);
  static float GetLootGoldCountModifier(int difficulty);
  static float GetLootQualityModifier(int difficulty);
  static float GetXpModifier(int difficulty);
  static int GetPerkPointsModifier(int difficulty);
};

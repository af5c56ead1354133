#pragma once

#include "engine/core/types/values.h"

// How the three levels scale monsters, loot, experience and the heroes' armour.
class DifficultySettings {
 public:
  NESTED_ENUM(Levels, Normal = 0, Nightmare = 1, Inferno = 2)

  // Percent of the normal value.
  struct DifficultyData {
    int enemyLevelModifier = 100;
    int enemyHpModifier = 100;
    int playerArmorModifier = 100;
    int lootGoldCountModifier = 100;
    int lootQualityModifier = 100;
    int xpModifier = 100;
    int perkPointsModifier = 100;
  };

  // The level of the run, or without a run the one that was chosen last.
  static int GetDifficulty();

  // A level outside the table counts as the nearest one.
  static DifficultyData GetDifficultyData(int difficulty);
  static float GetEnemyLevelModifier(int difficulty);
  static float GetEnemyHpModifier(int difficulty);
  static float GetPlayerArmorModifier(int difficulty);
  static float GetLootGoldCountModifier(int difficulty);
  static float GetLootQualityModifier(int difficulty);
  static float GetXpModifier(int difficulty);
  static int GetPerkPointsModifier(int difficulty);
};

/*
 * Looks up how strongly a difficulty changes the game in one table, with a row for each level
 * indexed by the level's number. GetDifficulty() supplies that number, and the modifier getters
 * each read one column of the row, as a share or, for perk points, as a whole factor. The order of
 * the rows must therefore match the Levels enum.
 */
#include "game/combat/difficulty.h"

#include <algorithm>

#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/percent.h"
#include "game/foundation/prefs.h"

namespace {

constexpr DifficultySettings::DifficultyData difficulties[] = {
    {100, 100, 100, 100, 100, 100, 100},  // Normal
    {300, 400, 50, 200, 150, 130, 200},   // Nightmare
    {700, 700, 20, 300, 200, 200, 300},   // Inferno
};

// Saves and settings can contain any number.
int validDifficulty(int difficulty) {
  // With three rows, -1 gives 0 and 7 gives 2.
  return std::clamp(difficulty, 0, static_cast<int>(std::size(difficulties)) - 1);
}

}  // namespace

int DifficultySettings::GetDifficulty() {
  // The run's own difficulty is returned without clamping; GetDifficultyData() clamps whatever
  // number it gets before using it as an index.
  if (GameManager::Instance) return static_cast<int>(GameManager::Instance->ActualDifficulty());
  return validDifficulty(FileBasedPrefs::GetInt(keys::difficulty, 0));
}

DifficultySettings::DifficultyData DifficultySettings::GetDifficultyData(int difficulty) {
  return difficulties[validDifficulty(difficulty)];
}

float DifficultySettings::GetEnemyLevelModifier(int difficulty) {
  return shareOf(GetDifficultyData(difficulty).enemyLevelModifier);
}
float DifficultySettings::GetEnemyHpModifier(int difficulty) {
  return shareOf(GetDifficultyData(difficulty).enemyHpModifier);
}
float DifficultySettings::GetPlayerArmorModifier(int difficulty) {
  return shareOf(GetDifficultyData(difficulty).playerArmorModifier);
}
float DifficultySettings::GetLootGoldCountModifier(int difficulty) {
  return shareOf(GetDifficultyData(difficulty).lootGoldCountModifier);
}
float DifficultySettings::GetLootQualityModifier(int difficulty) {
  return shareOf(GetDifficultyData(difficulty).lootQualityModifier);
}
float DifficultySettings::GetXpModifier(int difficulty) {
  return shareOf(GetDifficultyData(difficulty).xpModifier);
}
int DifficultySettings::GetPerkPointsModifier(int difficulty) {
  // Whole-number division drops the rest, so 250 would give 2. Anything below 100 gives 1, never
  // 0.
  return std::max(GetDifficultyData(difficulty).perkPointsModifier / 100, 1);
}

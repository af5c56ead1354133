/*
 * Stores the run's money, gems, hero level and counters through FileBasedPrefs and adds the time
 * played to the statistics. SavePrefs ends with a ManualSave, while SaveCounters only sets its
 * values.
 */
#include "engine/core/unbuilt.h"
#include "game/dungeon/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"

void GameManager::focusChanged(bool focused) { UNBUILT(); }

void GameManager::quitting() { UNBUILT(); }

void GameManager::ButtonLeave() { UNBUILT(); }

void GameManager::ButtonLeaveWarning() { UNBUILT(); }

void GameManager::ButtonRestartDungeon() { UNBUILT(); }

void GameManager::FinishGame() { UNBUILT(); }

void GameManager::ReturnToTheFortress() { UNBUILT(); }

void GameManager::RemoveCurrentRaidData(bool allLocations, bool splitScreenSecondPlayer) {
  UNBUILT();
}

void GameManager::RemoveCurrentRaidData(bool allLocations, int curChar) { UNBUILT(); }

void GameManager::ButtonSaveAndExitWarning() { UNBUILT(); }

void GameManager::ButtonSaveAndExit() { UNBUILT(); }

engine::Routine GameManager::SaveAndExitCoroutine() { return UNBUILT(); }

bool GameManager::AutoSave(bool reserve) { return UNBUILT(); }

void GameManager::SavePrefs() {
  // Until both start-up flags are set, the fields must not replace the stored values; after the
  // exit save nothing may be written over it.
  if (exitSaveDone || !awakeSucc || !startSucc) return;
  FileBasedPrefs::SetInt("money", curMoney + moneyMod);
  FileBasedPrefs::SetInt("curGems", curGems);
  // The key ends in the number of the class, so class 3 uses "curPoints3" and classes don't
  // overwrite each other. Without a hero the stored level stays.
  if (const auto hero = Player_Mine())
    FileBasedPrefs::SetInt("curPoints" + std::to_string(static_cast<int>(hero->charClass)),
                           hero->lvl);
  FileBasedPrefs::ManualySave();
}

void GameManager::SaveCounters() {
  FileBasedPrefs::SetInt("counter_coins", coinsCounter);
  FileBasedPrefs::SetInt("counter_gems", gemsCounter);
  FileBasedPrefs::SetInt("counter_skillPoints", skillPointsCounter);
}

// Adds timer / 60, rounded to the nearest whole number: 100 counts as 2. The reset keeps the same
// time from being added again by the next call.
void GameManager::SaveTimer() {
  CharacterStatisticDatabase::AddValue_All(CharacterStatisticDatabase::StatisticTypes::timeInGame,
                                           engine::toIntNearest(timer / 60), false);
  timer = 0;
}

void GameManager::ExitPrefs() { UNBUILT(); }

// Without an instance the level is dropped, not remembered.
void GameManager::SetCurDungLvlIfCan(int lvl) {
  if (Instance) Instance->curDungLvl = lvl;
}

void GameManager::Continue() { ChangeState(ScreenStates::GAME); }

void GameManager::ClearAllPrefs() { UNBUILT(); }

#include "game/dungeon/game_manager.h"

#include "engine/core/unbuilt.h"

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

void GameManager::SavePrefs() { UNBUILT(); }

void GameManager::SaveCounters() { UNBUILT(); }

void GameManager::SaveTimer() { UNBUILT(); }

void GameManager::ExitPrefs() { UNBUILT(); }

void GameManager::SetCurDungLvlIfCan(int lvl) {
  if (Instance) Instance->curDungLvl = lvl;
}

void GameManager::Continue() { UNBUILT(); }

void GameManager::ClearAllPrefs() { UNBUILT(); }

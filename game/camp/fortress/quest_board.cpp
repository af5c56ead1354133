// BaseManager: daily visits and the quest board.
#include "engine/core/unbuilt.h"
#include "game/camp/fortress/base_manager.h"

void BaseManager::greetWithQuests() { UNBUILT(); }

void BaseManager::CheckEveryday() { UNBUILT(); }

int BaseManager::maxInMonth(int month) { return UNBUILT(30); }

int BaseManager::XP_Bonus(int streak) { return UNBUILT(100); }

void BaseManager::CheckTodayQuestsToList(int forced) { UNBUILT(); }

void BaseManager::ShowDailyQuests(bool show) { UNBUILT(); }

void BaseManager::ShowDailyQuestsWithoutChangeState(bool show) { UNBUILT(); }

void BaseManager::claimFinishedQuests() { UNBUILT(); }

void BaseManager::CompleteQuests(bool all) { UNBUILT(); }

void BaseManager::GenerateNewQuests(int day) { UNBUILT(); }

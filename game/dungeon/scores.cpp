#include "game/dungeon/scores.h"

#include "engine/core/unbuilt.h"
#include "game/dungeon/game_manager.h"

void GameManager::SendAnalytics() { UNBUILT(); }

void GameManager::SaveScoreLocal(Locations loc, bool useBossArena) { UNBUILT(); }

void GameManager::PlatformLeaderboards(Locations loc, bool useBossArena) { UNBUILT(); }

bool GameManager::SaveLeaderboards(int newScore) { return UNBUILT(); }

void AchievementsManager::SendAchievement(const std::string& id) { UNBUILT(); }

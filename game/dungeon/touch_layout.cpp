#include "game/dungeon/game_manager.h"

#include "engine/core/unbuilt.h"

void GameManager::StickSettings(bool active) { UNBUILT(); }

void GameManager::StickSettingsReset() { UNBUILT(); }

void GameManager::ButtonsSkillsChange() { UNBUILT(); }

void GameManager::LoadStickSettings() { UNBUILT(); }

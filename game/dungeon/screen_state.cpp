#include "game/dungeon/game_manager.h"

#include "engine/core/unbuilt.h"

void GameManager::ChangeState(ScreenStates state) { UNBUILT(); }

bool GameManager::lockGamepadInput() { return UNBUILT(); }

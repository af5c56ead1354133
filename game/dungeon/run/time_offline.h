#pragma once

#include "engine/core/time.h"
#include "game/dungeon/run/game_manager.h"

// Online, the game never pauses.
inline void setTimeOffline(float scale) {
  if (!GameManager::isOnline()) engine::time::scale(scale);
}

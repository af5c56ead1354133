/*
 * Lets SingletonGM find the run's object without including game_manager.h in its header.
 */
#include "game/foundation/singleton_gm.h"

#include "game/dungeon/run/game_manager.h"

engine::Ref<engine::SceneObject> runControllerObject() {
  if (!GameManager::Instance) return {};
  return &GameManager::Instance->object();
}

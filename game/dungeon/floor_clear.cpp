/*
 * Defines the GameManager methods around a cleared floor, from checking mobs to opening the
 * portal, along with healing, the rat lair checks and slow motion. Each body is a single UNBUILT
 * expression, whose result is returned wherever the method has one.
 */
#include "game/dungeon/game_manager.h"

#include "engine/core/unbuilt.h"

void GameManager::CheckMobsOnFloor(engine::Ref<engine::SceneObject> mob, bool checkInGM,
                                   bool escapist) {
  UNBUILT();
}

void GameManager::CheckFloorIsCleared(engine::Ref<Mob> m) { UNBUILT(); }

void GameManager::MarkFloorCleared(bool invokeOnFloorCleared) { UNBUILT(); }

void GameManager::FloorCleared() { UNBUILT(); }

void GameManager::CreateDirArrow() { UNBUILT(); }

void GameManager::CheckClearedFloors() { UNBUILT(); }

void GameManager::HealAll() { UNBUILT(); }

bool GameManager::HasLivingFloorBoss(engine::Ref<Mob> dyingMob) { return UNBUILT(); }

bool GameManager::IsRatLairGiantRatRoom() { return UNBUILT(); }

bool GameManager::AreRatLairWallDensReadyForClear() { return UNBUILT(); }

void GameManager::TriggerRatLairEntranceAmbush() { UNBUILT(); }

engine::Routine GameManager::LightAfterFloorCleared() { return UNBUILT(); }

void GameManager::OpenPortalToStairs(engine::Ref<Character> hero) { UNBUILT(); }

engine::Vec2 GameManager::GetPositionAround(engine::Vec2 target, float minRadius, float maxRadius,
                                            float veryMinRadius) {
  // The only call here with an argument: target goes in, while the radii are not used.
  return UNBUILT(target);
}

engine::Routine GameManager::SlowMo(float time) { return UNBUILT(); }

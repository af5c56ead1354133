/*
 * Holds GameManager functions on loot, nearby points, obstacles and item lists, each of which
 * consists of one UNBUILT call; where there is a result, it is whatever that call yields.
 */
#include "game/dungeon/game_manager.h"

#include "engine/core/unbuilt.h"

void GameManager::CreateLoot(std::vector<engine::Ref<engine::SceneObject>> loot,
                             engine::Ref<Mob> mob, bool useOffset) {
  UNBUILT();
}

void GameManager::CreateLoot(std::vector<engine::Ref<engine::SceneObject>> loot,
                             engine::Vec2 position, bool useOffset) {
  UNBUILT();
}

void GameManager::CreateLoot(std::vector<engine::Ref<engine::SceneObject>> loot,
                             engine::Ref<engine::SceneObject> origin, bool useOffset) {
  UNBUILT();
}

void GameManager::TrySpawnSpecialDrop(engine::Ref<Mob> mob, bool useOffset) { UNBUILT(); }

void GameManager::TrySpawnSpecialDrop(engine::Ref<Container> container, bool useOffset) {
  UNBUILT();
}

engine::Routine GameManager::LootCoroutine(std::vector<engine::Ref<engine::SceneObject>> loot,
                                           engine::Vec2 position, bool useOffset,
                                           float minClearance) {
  return UNBUILT();
}

float GameManager::GetLootSpawnClearance(engine::Ref<engine::SceneObject> origin) {
  return UNBUILT();
}

// This function and GetPointNearbySimple hand their origin to UNBUILT, while the others here call
// it without an argument. The distances are not read.
engine::Vec2 GameManager::GetPointNearby(engine::Vec2 origin, float minDistance,
                                         float maxDistance) {
  return UNBUILT(origin);
}

engine::Vec2 GameManager::GetPointNearbySimple(engine::Vec2 origin, float maxDistance) {
  return UNBUILT(origin);
}

bool GameManager::ObstacleToTarget(engine::Vec2 source, engine::Vec2 target, float offset) {
  return UNBUILT();
}

bool GameManager::ObstacleAroundPosition_Circle(engine::Vec2 position, float radius) {
  return UNBUILT();
}

void GameManager::UpdateActiveLootCounter(bool plus) { UNBUILT(); }

void GameManager::RemoveItemFromList(std::vector<engine::Ref<SO_Item>>& list,
                                     engine::Ref<SO_Item> item, bool removeAll) {
  UNBUILT();
}

bool GameManager::ListContainsItem(const std::vector<engine::Ref<SO_Item>>& list,
                                   engine::Ref<SO_Item> item) {
  return UNBUILT();
}

bool GameManager::ListContainsItem(const std::vector<engine::Ref<SO_ItemEquip>>& list,
                                   engine::Ref<SO_Item> item) {
  return UNBUILT();
}

std::string GameManager::GetItemTitleAndColor(engine::Ref<SO_Item> item, engine::Colour& colour) {
  return UNBUILT();
}

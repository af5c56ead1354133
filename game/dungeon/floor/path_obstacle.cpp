/*
 * Collects the colliders of an object and its children at creation, then has WorldGrid regenerate
 * the area of each solid one when the object is enabled, disabled or destroyed.
 */
#include "game/dungeon/floor/path_obstacle.h"

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/run/game_manager.h"

COMPONENT(PathFindingObstacle)

void PathFindingObstacle::created() {
  cachedColliders = object().getAllInChildren<engine::Collider>();
}

void PathFindingObstacle::setPresent(bool isThere) {
  // Without a GameManager, wasEnabled stays unchanged, so a later call can still update the grid.
  if (wasEnabled == isThere || !GameManager::Instance) return;
  UpdatePathfinding();
  wasEnabled = isThere;
}

void PathFindingObstacle::destroyed() {
  if (GameManager::Instance) UpdatePathfinding();
}

void PathFindingObstacle::UpdatePathfinding() {
  for (const auto& collider : cachedColliders)
    if (collider && !collider->isTrigger()) WorldGrid::RegenerateArea(collider);
}

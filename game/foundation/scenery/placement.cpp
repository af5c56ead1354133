#include "game/foundation/scenery/placement.h"

#include "engine/core/types/type.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(RaycastObstacleOffset, lightSource, rootObject, minDistance, maxDistance, obstacleOffset,
          direction, obstacles)
COMPONENT(ChangeParent, newParent, newParentIndex)

void RaycastObstacleOffset::physicsStep() {
  if (lightSource && SettingsManager::Instance && !SettingsManager::vid_otherLight())
    setEnabled(false);
  if (!rootObject) {
    rootObject = &object();
    while (const auto parent = rootObject->parent()) rootObject = parent;
  }
  const engine::Vec3 root = rootObject->position();
  const engine::Vec2 ahead = direction.turned(rootObject->angle());
  const auto hit = engine::physics::ray(engine::Vec2(root) + ahead * minDistance, ahead,
                                        maxDistance + obstacleOffset / 2, obstacles);
  const float distance =
      hit ? std::max(minDistance, hit.distance - obstacleOffset) : maxDistance + obstacleOffset;
  object().position(root + engine::Vec3(ahead * distance));
}

void ChangeParent::started() {
  object().setParent(newParent);
  object().siblingIndex(newParentIndex);
}

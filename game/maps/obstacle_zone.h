#pragma once

#include "engine/core/component.h"

ENUM(QD_NotMovementObstacleMode, MovementObstacle = 0, FullObstacle = 1)

// An area of a map that nobody can enter. A full one stops sight and projectiles too.
class QD_NotMovementZone : public engine::Component {
 public:
  QD_NotMovementObstacleMode _obstacleMode = QD_NotMovementObstacleMode::MovementObstacle;
  bool _destroyProjectiles = true;  // none sticks in a full one
  engine::Ref<engine::Sprite> _zoneVisualRenderer;

  QD_NotMovementObstacleMode ObstacleMode() const { return _obstacleMode; }
  bool DestroyProjectiles() const { return _destroyProjectiles; }
  bool StopsAndDestroysProjectiles() const {
    return _obstacleMode == QD_NotMovementObstacleMode::FullObstacle && _destroyProjectiles;
  }
};

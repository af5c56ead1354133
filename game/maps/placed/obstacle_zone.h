#pragma once

#include "engine/core/component.h"

ENUM(QD_NotMovementObstacleMode, MovementObstacle = 0, FullObstacle = 1)

// An area of a map that cannot be entered. A full obstacle also stops sight and projectiles.
class QD_NotMovementZone : public engine::Component {
 public:
  static constexpr int MovementObstacleLayerIndex = 21, FullObstacleLayerIndex = 8;

  QD_NotMovementObstacleMode _obstacleMode = QD_NotMovementObstacleMode::MovementObstacle;
  bool _destroyProjectiles = true;  // instead of letting them stick in a full obstacle
  engine::Ref<engine::Sprite> _zoneVisualRenderer;

  void created() override;

  QD_NotMovementObstacleMode ObstacleMode() const { return _obstacleMode; }
  void SetObstacleMode(QD_NotMovementObstacleMode mode);
  static std::string GetObstacleModeDisplayLabel(QD_NotMovementObstacleMode mode);
  int GetRuntimeLayerIndex() const;
  void ApplyRuntimeObstacleLayer();

  bool DestroyProjectiles() const { return _destroyProjectiles; }
  void SetDestroyProjectiles(bool destroy) { _destroyProjectiles = destroy; }
  bool StopsAndDestroysProjectiles() const {
    return _obstacleMode == QD_NotMovementObstacleMode::FullObstacle && _destroyProjectiles;
  }

  void SetZoneOverlayVisible(bool visible);
  void EnsureZoneVisualRenderer();
};

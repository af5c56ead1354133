#include "game/maps/placed/obstacle_zone.h"

#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/foundation/in_editor.h"

COMPONENT(QD_NotMovementZone, _obstacleMode, _destroyProjectiles, _zoneVisualRenderer)

using Mode = QD_NotMovementObstacleMode;

void QD_NotMovementZone::created() {
  if (_obstacleMode > Mode::FullObstacle) _obstacleMode = Mode::FullObstacle;
  ApplyRuntimeObstacleLayer();
  if (isInEditor()) SetZoneOverlayVisible(true);
}

void QD_NotMovementZone::SetObstacleMode(Mode mode) {
  _obstacleMode = mode;
  ApplyRuntimeObstacleLayer();
}

std::string QD_NotMovementZone::GetObstacleModeDisplayLabel(Mode mode) {
  return mode == Mode::FullObstacle ? "Full Obstacle" : "Movement Obstacle";
}

int QD_NotMovementZone::GetRuntimeLayerIndex() const {
  return _obstacleMode == Mode::FullObstacle ? FullObstacleLayerIndex : MovementObstacleLayerIndex;
}

void QD_NotMovementZone::ApplyRuntimeObstacleLayer() { object().layer = GetRuntimeLayerIndex(); }

void QD_NotMovementZone::SetZoneOverlayVisible(bool visible) {
  EnsureZoneVisualRenderer();
  if (_zoneVisualRenderer) _zoneVisualRenderer->setEnabled(visible);
}

void QD_NotMovementZone::EnsureZoneVisualRenderer() {
  if (!_zoneVisualRenderer)
    _zoneVisualRenderer =
        object().getInChildren<engine::Sprite>(engine::SceneObject::Inactive::Include);
}

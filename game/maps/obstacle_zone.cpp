/*
 * Names the zone's three fields for the engine's component system.
 */
#include "game/maps/obstacle_zone.h"

#include "engine/core/type.h"

COMPONENT(QD_NotMovementZone, _obstacleMode, _destroyProjectiles, _zoneVisualRenderer)

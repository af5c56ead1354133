/*
 * Registers ObjectBridge with its fields; GetBridgeTiles() has two outputs, the returned tiles and
 * isRotated, which is reset to false on each call.
 */
#include "game/dungeon/props.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ObjectBridge, leftBottom, rightTop, replaceTile, replaceTile_minimap, targetLayer,
          targetLayerEffect)

void ObjectBridge::started() { UNBUILT(); }

std::vector<engine::Int2> ObjectBridge::GetBridgeTiles(bool& isRotated) const {
  isRotated = false;
  return UNBUILT();
}

bool ObjectBridge::IsRotated90DegreesZ(float angleZ) { return UNBUILT(); }

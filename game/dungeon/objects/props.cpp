#include "game/dungeon/objects/props.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/scene/scene_object.h"

COMPONENT(ObjectBridge, leftBottom, rightTop, replaceTile, replaceTile_minimap, targetLayer,
          targetLayerEffect)
COMPONENT(AutoRotateObject, speed)

void ObjectBridge::started() { UNBUILT(); }

std::vector<engine::Int2> ObjectBridge::GetBridgeTiles(bool& isRotated) const {
  isRotated = false;
  return UNBUILT();
}

bool ObjectBridge::IsRotated90DegreesZ(float angleZ) { return UNBUILT(); }

void AutoRotateObject::physicsStep() {
  object().localAngle(std::fmod(object().localAngle() + speed, 360.f));
}

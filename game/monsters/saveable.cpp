#include "game/monsters/saveable.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(SavingObject, active, path, useFullPath)
COMPONENT(SavingCreature, customName, lvlType, customLvl_min, customLvl_max, customLvl_modifier)
RECORD(LocationData, location, minFloor, maxFloor)

std::string SavingObject::GetClearPath() const { return UNBUILT(); }

engine::Ref<engine::SceneObject> SavingObject::LoadPrefabFromStoredPath(
    const std::string& storedPath) {
  return UNBUILT();
}

/*
 * Registers the saved fields of three types, derives the name of a template from its path, and
 * finds templates by path, accepting only those that carry a SavingObject.
 */
#include "game/monsters/saveable.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"

COMPONENT(SavingObject, active, path, useFullPath)
COMPONENT(SavingCreature, customName, lvlType, customLvl_min, customLvl_max, customLvl_modifier)
RECORD(LocationData, location, minFloor, maxFloor)

std::string SavingObject::GetClearPath() const {
  // "mobs/rat" becomes "rat". Without a slash, rfind gives npos, and adding 1 wraps to 0, so the
  // whole path is returned.
  return useFullPath ? path : path.substr(path.rfind('/') + 1);
}

engine::Ref<engine::SceneObject> SavingObject::LoadPrefabFromStoredPath(
    const std::string& storedPath) {
  const auto model = engine::resources::find<engine::SceneObject>(storedPath);
  return model && model->get<SavingObject>() ? model : nullptr;
}

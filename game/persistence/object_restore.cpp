#include "game/persistence/dungeon_saving.h"

#include "engine/core/unbuilt.h"

void DungeonSaving::LoadObjects() { UNBUILT(); }

engine::Ref<engine::SceneObject> DungeonSaving::LoadMob(const DungMob& saved) { return UNBUILT(); }

engine::Ref<engine::SceneObject> DungeonSaving::ResourcesLoad(const std::string& path) {
  return UNBUILT();
}

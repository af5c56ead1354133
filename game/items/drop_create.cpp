#include "game/items/drop.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/items/item.h"

COMPONENT(AddParentLoot, targetMob, eachItemChance, items, addGems)

RECORD(DropQualitySounds, sfx_OnDrop_Rare, sfx_OnDrop_Epic, sfx_OnDrop_Legendary, sfx_OnGet_Rare,
       sfx_OnGet_Epic, sfx_OnGet_Legendary)

void AddParentLoot::started() { UNBUILT(); }

engine::Ref<engine::Sound> DropQualitySounds::GetSFX_OnDrop(Qualities quality) const {
  return UNBUILT();
}

bool DropQualitySounds::TryGetSFX_OnDrop(Qualities quality,
                                         engine::Ref<engine::Sound>& clip) const {
  return UNBUILT();
}

engine::Ref<engine::Sound> DropQualitySounds::GetSFX_OnGet(Qualities quality) const {
  return UNBUILT();
}

bool DropQualitySounds::TryGetSFX_OnGet(Qualities quality, engine::Ref<engine::Sound>& clip) const {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> SO_Item::CreateDrop(engine::Vec2 position, bool randomOffset) {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> SO_Item::CreateDrop() { return UNBUILT(); }

engine::Ref<engine::SceneObject> SO_Item::CreateDrop(DropEffect dropEffect) { return UNBUILT(); }

engine::Ref<engine::SceneObject> SO_Item::CreateNetworkDrop() { return UNBUILT(); }

engine::Ref<engine::SceneObject> SO_Item::CreateDropWithPool(engine::Vec2 position,
                                                             bool randomOffset,
                                                             bool networkIfPossible) {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> SO_Item::CreateDropOld(engine::Vec2 position, bool randomOffset) {
  return UNBUILT();
}

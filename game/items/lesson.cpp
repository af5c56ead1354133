#include "game/items/lesson.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/pet_skills.h"
#include "game/dungeon/usables/lids.h"
#include "game/flow/notes.h"
#include "game/flow/tower/tower_mods.h"
#include "game/items/drop.h"

using engine::as, engine::Ref;

// The part of a drop that heroes can read.
static Ref<UO_Note> pageOf(const ItemDrop& drop) {
  return drop.object().getInChildren<UO_Note>(engine::SceneObject::Inactive::Include);
}

Ref<engine::Asset> lesson::of(const ItemDrop& drop) {
  if (drop.petSkill) return drop.petSkill;
  if (drop.mod) return drop.mod;
  const auto page = pageOf(drop);
  return page ? page->note : nullptr;
}

Ref<engine::Asset> lesson::named(const std::string& path, DropEffect effect) {
  using engine::resources::find;
  if (effect == DropEffect::ADD_PET_SKILL) return find<PetSkill>(path);
  if (effect == DropEffect::ADD_TOWER_MOD) return find<TowerMod>(path);
  if (effect == DropEffect::SHOW_NOTE) return find<Note>(path);
  return {};
}

void lesson::put(ItemDrop& drop, const Ref<engine::Asset>& lesson) {
  drop.petSkill = as<PetSkill>(lesson);
  drop.mod = as<TowerMod>(lesson);
  const auto note = as<Note>(lesson);
  if (const auto page = pageOf(drop)) page->note = note;
  if (!drop.itemSprite) return;
  drop.itemSprite->picture = drop.petSkill ? drop.petSkill->skillIcon
                             : drop.mod    ? drop.mod->modIcon
                                           : note->_noteDropPreview;
}

bool lesson::isMissing(const ItemDrop& drop) {
  return (drop.effect == DropEffect::ADD_PET_SKILL || drop.effect == DropEffect::ADD_TOWER_MOD ||
          drop.effect == DropEffect::SHOW_NOTE) &&
         !of(drop);
}

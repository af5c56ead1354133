#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

void Character::EquipArtifact(engine::Ref<SO_ItemTrash> item) { UNBUILT(); }

void Character::EquipArtifact(engine::Ref<SO_ItemRing> item) { UNBUILT(); }

void Character::EquipArtifact(engine::Ref<ItemEffectArtifact> effect) { UNBUILT(); }

void Character::EquipArtifact(const std::vector<engine::Ref<ItemEffectArtifact>>& effectsList) {
  UNBUILT();
}

void Character::UnequipArtifact(engine::Ref<SO_ItemTrash> item) { UNBUILT(); }

void Character::UnequipArtifact(engine::Ref<SO_ItemRing> item) { UNBUILT(); }

void Character::UnequipArtifact(engine::Ref<ItemEffectArtifact> effect) { UNBUILT(); }

void Character::UnequipArtifact(const std::vector<engine::Ref<ItemEffectArtifact>>& effectsList) {
  UNBUILT();
}

#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

void Character::EquipItem(engine::Ref<SO_ItemEquip> item) { UNBUILT(); }

void Character::UnequipItem(engine::Ref<SO_ItemEquip> item) { UNBUILT(); }

void Character::UpdateAnimationState() { UNBUILT(); }

void Character::OnEquipItem_AddEffect(engine::Ref<ItemEffectArmor> itemEff, int customLvl) {
  UNBUILT();
}

void Character::OnEquipItem_RemoveEffect(engine::Ref<ItemEffectArmor> itemEff, int customLvl) {
  UNBUILT();
}

void Character::BowstringChangeState(bool state) { UNBUILT(); }

void Character::AddCurses(const std::vector<engine::Ref<ItemEffectCurse>>& curses) { UNBUILT(); }

void Character::RemoveCurses(const std::vector<engine::Ref<ItemEffectCurse>>& curses) { UNBUILT(); }

#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

void Character::RegisterArmorEffectVisuals(engine::Ref<ItemEffectArmor> itemEff, bool equip) {
  UNBUILT();
}

void Character::CompanionEquipmentVisual_AddRef(ArmorEffect effect) { UNBUILT(); }

void Character::CompanionEquipmentVisual_RemoveRef(ArmorEffect effect) { UNBUILT(); }

void Character::PlayerEquipmentVisual_AddRef(ArmorEffect effect) { UNBUILT(); }

void Character::PlayerEquipmentVisual_RemoveRef(ArmorEffect effect) { UNBUILT(); }

void Character::SetCompanionEquipmentVisualActive(ArmorEffect effect, bool active) { UNBUILT(); }

void Character::SetPlayerEquipmentVisualActive(ArmorEffect effect, bool active) { UNBUILT(); }

void Character::ApplyPlayerEquipmentVisualsToSelf() { UNBUILT(); }

void Character::ApplyCompanionEquipmentVisualsToMob(engine::Ref<Mob> mob) { UNBUILT(); }

void Character::ApplyCompanionEquipmentVisualToMob(engine::Ref<Mob> mob, ArmorEffect effect,
                                                   bool active) {
  UNBUILT();
}

engine::Ref<engine::SceneObject> Character::TryGetEffectVisualPrefabFromEquip(
    engine::Ref<SO_ItemEquip> item, ArmorEffect effect, bool forCompanion) {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> Character::TryGetCompanionVisualPrefabFromEquip(
    engine::Ref<SO_ItemEquip> item, ArmorEffect effect) {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> Character::GetPlayerEquipmentVisualPrefab(
    ArmorEffect effect) const {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> Character::GetCompanionEquipmentVisualPrefab(
    ArmorEffect effect) const {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> Character::TryGetArmorEffectProcVisualFromEquip(
    engine::Ref<SO_ItemEquip> item, ArmorEffect effect, bool forCompanion) {
  return UNBUILT();
}

engine::Ref<engine::Sound> Character::TryGetArmorEffectProcSoundFromEquip(
    engine::Ref<SO_ItemEquip> item, ArmorEffect effect) {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> Character::GetArmorEffectProcVisualFromEquipment(
    ArmorEffect effect, bool forCompanion) const {
  return UNBUILT();
}

engine::Ref<engine::Sound> Character::GetArmorEffectProcSoundFromEquipment(
    ArmorEffect effect) const {
  return UNBUILT();
}

int Character::GetCompanionDealAndGetDamageFromEquipment() const { return UNBUILT(); }

void Character::SumCompanionDealAndGetDamage(engine::Ref<SO_ItemEquip> item, int& sum) {
  UNBUILT();
}

bool Character::ShouldApplyCompanionPerkBonuses(engine::Ref<Mob> mob) const { return UNBUILT(); }

void Character::ApplyCompanionEquipmentBonuses(engine::Ref<Mob> mob) { UNBUILT(); }

void Character::RefreshAllCompanionEquipmentBonuses() { UNBUILT(); }

bool Character::HasPassiveParam(PerkEffectTypes type, int& value,
                                engine::Ref<engine::SceneObject>& goFromDictionary) const {
  return UNBUILT();
}

bool Character::CanProcLocalEquipmentEffects() { return UNBUILT(true); }

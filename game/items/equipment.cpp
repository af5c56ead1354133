#include "game/items/equipment.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(SO_ItemEquip, Quality, EquipSlot, Stats, EquipSprite, customEquipLayer, maxDurability,
      canBeRare, gender, useRandomQuality, initialized, upgradeProgress, emptySlotsCount,
      removedEffectsCount, sfx_equip, sfx_unequip, effectsLvl, defaultSkill, defSkillStat,
      defSkillType)

ASSET(SO_ItemWeapon, _damage, _damageMin, _damageMax, damageTypeMain, damageSecondaryMin,
      damageSecondaryMax, damageTypeSecondary, CriticalChance, _speedAttack, characterClass,
      replaceSkillOnlyOtherClass, weaponType, weaponTypeAdditional, gripType, childEffect_offset,
      childEffect_rotation, childEffect_size, defaultEffects, effects, allPossibleEffects)

ASSET(SO_ItemBody, _equipmentUpperR, _equipmentUpperL, hideNudeBody, hideUpperArms,
      hideDefArmEquipment, Armor, ArmorType_main, Armor_alt, ArmorType_alt, Speed, defaultEffects,
      effects, allEffects)

ASSET(SO_ItemHead, Armor, ArmorType_main, Armor_alt, ArmorType_alt, FOW_main, FOW_mod, hideNudeHead,
      defaultEffects, effects, allEffects)

ASSET(SO_ItemShield, newPetsBuff, Armor, DamageDefence, characterClass, characterClasses,
      defaultEffects, effects, allEffects, effectsWeapon, effectsWeaponLvl, _altProjectileSprite,
      type)

ASSET(SO_ItemShield_Alt)

ASSET(SO_ItemRing, DefaultRingEffect, AllRandomEffects, RingResultEffects)

ASSET(SO_ItemAmulet)

std::vector<engine::Ref<ItemEffect>> SO_ItemEquip::GetAllEffects() const { return UNBUILT(); }

int SO_ItemEquip::NormalEffectsCount() const { return UNBUILT(); }

bool SO_ItemEquip::HasDefaultEffects() const { return UNBUILT(); }

bool SO_ItemEquip::TryGetEffectLevel(engine::Ref<ItemEffect> effect, int& level) const {
  return UNBUILT();
}

int SO_ItemEquip::ClampEffectLevel(engine::Ref<ItemEffect> effect, int level) { return UNBUILT(); }

float SO_ItemEquip::GetEffectCustomValue(engine::Ref<ItemEffect> effect) const { return UNBUILT(); }

engine::Ref<SO_ItemEquip> SO_ItemEquip::Copy(engine::Ref<SO_ItemEquip> item,
                                             engine::Ref<SO_ItemEquip> itemOut) {
  return UNBUILT(item);
}

void SO_ItemWeapon::_CriticalChanceReal(int value) { UNBUILT(); }

void SO_ItemWeapon::_SpeedAttackReal(float value) { UNBUILT(); }

float SO_ItemWeapon::Damage() const { return UNBUILT(); }

float SO_ItemWeapon::DamageSecondary() const { return UNBUILT(); }

std::vector<engine::Ref<ItemEffect>> SO_ItemWeapon::GetAllEffects() const { return UNBUILT(); }

int SO_ItemWeapon::NormalEffectsCount() const { return UNBUILT(); }

bool SO_ItemWeapon::HasDefaultEffects() const { return UNBUILT(); }

bool SO_ItemWeapon::ItemContainsEffect(engine::Ref<ItemEffectWeapon> effect) const {
  return UNBUILT();
}

bool SO_ItemWeapon::ItemContainsEffect(WeaponEffects effect) const { return UNBUILT(); }

engine::Ref<SO_ItemWeapon> SO_ItemWeapon::Copy(engine::Ref<SO_ItemWeapon> item,
                                               engine::Ref<SO_ItemWeapon> itemOut) {
  return UNBUILT(item);
}

std::vector<engine::Ref<ItemEffect>> SO_ItemBody::GetAllEffects() const { return UNBUILT(); }

int SO_ItemBody::NormalEffectsCount() const { return UNBUILT(); }

bool SO_ItemBody::HasDefaultEffects() const { return UNBUILT(); }

bool SO_ItemBody::ItemContainsEffect(engine::Ref<ItemEffectArmor> effect) const {
  return UNBUILT();
}

engine::Ref<SO_ItemBody> SO_ItemBody::Copy(engine::Ref<SO_ItemBody> item,
                                           engine::Ref<SO_ItemBody> itemOut) {
  return UNBUILT(item);
}

std::vector<engine::Ref<ItemEffect>> SO_ItemHead::GetAllEffects() const { return UNBUILT(); }

int SO_ItemHead::NormalEffectsCount() const { return UNBUILT(); }

bool SO_ItemHead::HasDefaultEffects() const { return UNBUILT(); }

bool SO_ItemHead::ItemContainsEffect(engine::Ref<ItemEffectArmor> effect) const {
  return UNBUILT();
}

engine::Ref<SO_ItemHead> SO_ItemHead::Copy(engine::Ref<SO_ItemHead> item,
                                           engine::Ref<SO_ItemHead> itemOut) {
  return UNBUILT(item);
}

void SO_ItemShield::Init(engine::Ref<SO_ItemWeapon> item) { UNBUILT(); }

std::vector<engine::Ref<ItemEffect>> SO_ItemShield::GetAllEffects() const { return UNBUILT(); }

int SO_ItemShield::NormalEffectsCount() const { return UNBUILT(); }

bool SO_ItemShield::HasDefaultEffects() const { return UNBUILT(); }

bool SO_ItemShield::ItemContainsEffect(engine::Ref<ItemEffectArmor> effect) const {
  return UNBUILT();
}

engine::Ref<SO_ItemShield> SO_ItemShield::Copy(engine::Ref<SO_ItemShield> item,
                                               engine::Ref<SO_ItemShield> itemOut) {
  return UNBUILT(item);
}

engine::Ref<SO_ItemShield_Alt> SO_ItemShield_Alt::Copy(engine::Ref<SO_ItemShield_Alt> item,
                                                       engine::Ref<SO_ItemShield_Alt> itemOut) {
  return UNBUILT(item);
}

std::vector<engine::Ref<ItemEffect>> SO_ItemRing::GetAllEffects() const { return UNBUILT(); }

int SO_ItemRing::NormalEffectsCount() const { return UNBUILT(); }

bool SO_ItemRing::HasDefaultEffects() const { return UNBUILT(); }

bool SO_ItemRing::ItemContainsEffect(engine::Ref<ItemEffectArtifact> effect,
                                     engine::Ref<ItemEffectArtifact>& myEffect) const {
  return UNBUILT();
}

engine::Ref<SO_ItemRing> SO_ItemRing::Copy(engine::Ref<SO_ItemRing> item,
                                           engine::Ref<SO_ItemRing> itemOut) {
  return UNBUILT(item);
}

engine::Ref<SO_ItemAmulet> SO_ItemAmulet::Copy(engine::Ref<SO_ItemAmulet> item,
                                               engine::Ref<SO_ItemAmulet> itemOut) {
  return UNBUILT(item);
}

void SO_ItemEquipExtensions::CopyEffects(engine::Ref<SO_ItemEquip> item,
                                         engine::Ref<SO_ItemEquip> effectsItem) {
  UNBUILT();
}

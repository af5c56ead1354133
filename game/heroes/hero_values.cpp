#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

DamageStruct Character::Damage() const { return UNBUILT(); }

DamageStruct Character::DamageMiddle() const { return UNBUILT(); }

DamageStruct Character::DamageFull() const { return UNBUILT(); }

DamageStruct Character::WeaponDamage() const { return UNBUILT(); }

DamageStruct Character::WeaponDamage_Middle() const { return UNBUILT(); }

float Character::WeaponDamageNormalized() const { return UNBUILT(); }

float Character::WeaponTypeDamageMod() const { return UNBUILT(); }

void Character::AddWeaponElementalDamage(const engine::Ref<SO_ItemWeapon>& weapon,
                                         DamageStruct& damage) {
  UNBUILT();
}

DamageStruct Character::MultiplyWithDamageMods(DamageStruct damage) const {
  return UNBUILT(damage);
}

void Character::CalculateMagicDmgFromPassives(DamageStruct& damage, int value) const { UNBUILT(); }

void Character::CalculateDmgFromEffects(DamageStruct& damage, int value) const { UNBUILT(); }

void Character::UpdateDamage(DamageStruct& damage) const { UNBUILT(); }

float Character::CriticalChance() const { return UNBUILT(); }

float Character::AttackSpeed(float aglMiltiplier, bool useWeaponMod) const { return UNBUILT(1.f); }

float Character::AttackSpeedLongPressDelay(const CharacterSkill& skill) const { return UNBUILT(); }

ArmorStruct Character::ArmorDefence() const { return UNBUILT(); }

float Character::BlockDefence() const { return UNBUILT(); }

float Character::FOV_normal() const { return UNBUILT(4.f); }

float Character::FOV_mod() const { return UNBUILT(4.65f); }

float Character::FOV_perkMod() const { return UNBUILT(1.f); }

int Character::GetSkillLvlsModifiers(bool activateSkill) { return UNBUILT(); }

std::string Character::DamageSourceString() const { return UNBUILT(); }

std::string Character::DamageSourceStringNormalized() const { return UNBUILT(); }

std::string Character::DamageSourceUpper() const { return UNBUILT(); }

int Character::DamageSourceLvl() const { return UNBUILT(-1); }

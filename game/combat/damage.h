#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "game/foundation/constants.h"

// Armour points by kind.
struct ArmorStruct {
  static bool isPhysical(c::ArmorTypes type) {
    return type == c::ArmorTypes::Light || type == c::ArmorTypes::Medium ||
           type == c::ArmorTypes::Heavy;
  }

  float armor_phys_light = 0;
  float armor_phys_medium = 0;
  float armor_phys_heavy = 0;
  float armor_magic = 0;
  float armor_elemental = 0;

  ArmorStruct() = default;
  ArmorStruct(c::ArmorTypes type, float value) { SetArmorType(type, value); }

  void Init() { *this = {}; }
  void SetArmorType(c::ArmorTypes type, float value);  // ignores None

  float GetPhys() const { return armor_phys_light + armor_phys_medium + armor_phys_heavy; }
  explicit operator float() const { return GetPhys() + armor_magic + armor_elemental; }
  std::string ToString() const;
};

ArmorStruct operator*(const ArmorStruct& armor, float factor);
ArmorStruct operator+(const ArmorStruct& armor,
                      float value);  // a third for each physical kind

// Resistances in percent. 100 prevents all damage; negative values increase it.
struct ResistStruct {
  int magic = 0;
  int light = 0;
  int dark = 0;
  int fire = 0;
  int ice = 0;
  int electricity = 0;

  bool HasResist() const { return magic || light || dark || fire || ice || electricity; }
};

// Shares of damage prevented by armour, at most DamageStruct::ArmorResistCap. Negative values
// increase the damage.
struct ArmorResistMultipliers {
  float physSlash = 0;
  float physPierc = 0;
  float physBludge = 0;
  float magic = 0;
  float elemental = 0;
};

// The damage of one hit or attack, split into ten channels in the order of c::DamageTypes. Armour
// and resistances have no effect on the untyped channel.
struct DamageStruct {
  static constexpr float ArmorResistCap = 0.9f;

  float dmg_phys_slash = 0;
  float dmg_phys_pierc = 0;
  float dmg_phys_bludge = 0;
  float dmg_magic_main = 0;
  float dmg_magic_light = 0;
  float dmg_magic_dark = 0;
  float dmg_element_fire = 0;
  float dmg_element_ice = 0;
  float dmg_element_electricity = 0;
  float dmg_temp = 0;  // untyped

  DamageStruct() = default;
  DamageStruct(float dmgSlash) : dmg_phys_slash(dmgSlash) {}
  DamageStruct(c::DamageTypes damageType, float dmgValue);
  DamageStruct(c::DamageTypes damageType, float dmgValue, c::DamageTypes damageTypeAlt,
               float dmgValueAlt);
  DamageStruct(const std::vector<c::DamageTypes>& damageTypes, const std::vector<float>& dmgValues);

  // For single channels. Types outside the enum are ignored and read as 0.
  void Init() { *this = {}; }
  void SetDamageType(c::DamageTypes damageType, float dmgValue);
  void AddDamageType(c::DamageTypes damageType, float dmgValue);
  float GetDamageType(c::DamageTypes damageType) const;
  void Multiply(c::DamageTypes damageType, float value);
  void AddDamagePhys(float dmgValue);  // added to the largest physical channel

  // Sums
  float GetPhys() const { return dmg_phys_slash + dmg_phys_pierc + dmg_phys_bludge; }
  float GetMagic() const { return dmg_magic_main + dmg_magic_light + dmg_magic_dark; }
  float GetElemental() const {
    return dmg_element_fire + dmg_element_ice + dmg_element_electricity;
  }
  float GetWithoutTemp() const { return GetPhys() + GetMagic() + GetElemental(); }
  explicit operator float() const { return GetWithoutTemp() + dmg_temp; }
  explicit operator int() const;  // truncated, not rounded

  // Returns the largest typed channel, or _none if none is above 0.
  c::DamageTypes GetMainDamageType() const;
  c::DamageTypes GetMainDamageType(c::DamageTypes exceptType) const;
  void SetDamage_MainType(float dmg);

  // For the whole hit
  void Multiply(float value);
  void Multiply(const DamageStruct& right, float rightDefaultValue);  // ignores the untyped channel
  void SpreadDamagePart(c::DamageTypes damageType, float percent);    // 0 to 1, of the total
  DamageStruct GetLimited(float limit) const;
  void SetLimit(float limit);  // reduces the last channels until the sum is at most this

  // Defence. `reducePhys` is the number of physical armour points that the attack ignores.
  void UseArmor(const ArmorStruct& armor, int reducePhys);
  void UseResist(const ResistStruct& resist);
  static ArmorResistMultipliers GetArmorResistMultipliers(const ArmorStruct& armor, int reducePhys);
  static ArmorResistMultipliers GetArmorTypePhysResists(const ArmorStruct& armor,
                                                        c::ArmorTypes armType);
  static float GetArmorResist(const ArmorStruct& armor, c::ArmorTypes armType);  // None: average
  static std::string FormatArmorResistPercent(const ArmorStruct& armor, c::ArmorTypes armType);

  bool Equals(const DamageStruct& other) const;  // including the untyped channel, unlike ==
  std::size_t GetHashCode() const;

  std::string ToString() const;
  std::string GetLocalizedDescription() const;  // one line for each typed channel above 0
};

DamageStruct operator*(const DamageStruct& damage, float factor);
DamageStruct operator*(const DamageStruct& left, const DamageStruct& right);
DamageStruct operator/(const DamageStruct& damage, float divisor);  // dividing by 0 gives no damage
DamageStruct operator+(const DamageStruct& left, const DamageStruct& right);
DamageStruct operator-(const DamageStruct& left, const DamageStruct& right);

// Comparisons ignore the untyped channel.
bool operator==(const DamageStruct& left, const DamageStruct& right);
inline bool operator==(const DamageStruct& damage, float value) {
  return damage.GetWithoutTemp() == value;
}
inline bool operator>(const DamageStruct& damage, float value) {
  return damage.GetWithoutTemp() > value;
}
inline bool operator<(const DamageStruct& damage, float value) {
  return damage.GetWithoutTemp() < value;
}

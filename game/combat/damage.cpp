#include "game/combat/damage.h"

#include <fmt/format.h>

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/combat/difficulty.h"
#include "game/dungeon/run/game_manager.h"

RECORD(ArmorStruct, armor_phys_light, armor_phys_medium, armor_phys_heavy, armor_magic,
       armor_elemental)
RECORD(ResistStruct, magic, light, dark, fire, ice, electricity)
RECORD(DamageStruct, dmg_phys_slash, dmg_phys_pierc, dmg_phys_bludge, dmg_magic_main,
       dmg_magic_light, dmg_magic_dark, dmg_element_fire, dmg_element_ice, dmg_element_electricity,
       dmg_temp)

using engine::texts::number, engine::texts::plainNumber;

namespace {

// Indexed by c::DamageTypes.
constexpr float DamageStruct::*channels[] = {
    &DamageStruct::dmg_phys_slash,          &DamageStruct::dmg_phys_pierc,
    &DamageStruct::dmg_phys_bludge,         &DamageStruct::dmg_magic_main,
    &DamageStruct::dmg_magic_light,         &DamageStruct::dmg_magic_dark,
    &DamageStruct::dmg_element_fire,        &DamageStruct::dmg_element_ice,
    &DamageStruct::dmg_element_electricity, &DamageStruct::dmg_temp,
};
constexpr int typedChannels = 9;

float* channel(DamageStruct& damage, c::DamageTypes type) {
  const auto i = static_cast<std::size_t>(type);
  return i < std::size(channels) ? &(damage.*channels[i]) : nullptr;
}

DamageStruct combineChannels(DamageStruct left, const DamageStruct& right, auto operation) {
  for (auto each : channels) left.*each = operation(left.*each, right.*each);
  return left;
}

float armorOf(const ArmorStruct& armor, c::ArmorTypes type) {
  switch (type) {
    case c::ArmorTypes::Light:
      return armor.armor_phys_light;
    case c::ArmorTypes::Medium:
      return armor.armor_phys_medium;
    case c::ArmorTypes::Heavy:
      return armor.armor_phys_heavy;
    case c::ArmorTypes::Magic:
      return armor.armor_magic;
    case c::ArmorTypes::Elemental:
      return armor.armor_elemental;
    default:
      return 0;
  }
}

// Takes equal numbers of points from all physical kinds that are present.
void reducePhysical(ArmorStruct& armor, int points) {
  if (points < 1) return;
  float* const kinds[] = {&armor.armor_phys_light, &armor.armor_phys_medium,
                          &armor.armor_phys_heavy};
  const auto present = std::count_if(std::begin(kinds), std::end(kinds),
                                     [](const float* kind) { return *kind > 0; });
  for (float* kind : kinds)
    if (*kind > 0) *kind -= static_cast<float>(points) / static_cast<float>(present);
}

// Outside a run, armour values are shown without the effect of the difficulty.
int runDifficulty() {
  return GameManager::Instance ? static_cast<int>(GameManager::Instance->ActualDifficulty()) : 0;
}

float physicalMean(const ArmorResistMultipliers& resists) {
  return (resists.physSlash + resists.physPierc + resists.physBludge) / 3;
}

}  // namespace

// --- Armour ---

void ArmorStruct::SetArmorType(c::ArmorTypes type, float value) {
  switch (type) {
    case c::ArmorTypes::Light:
      armor_phys_light = value;
      break;
    case c::ArmorTypes::Medium:
      armor_phys_medium = value;
      break;
    case c::ArmorTypes::Heavy:
      armor_phys_heavy = value;
      break;
    case c::ArmorTypes::Magic:
      armor_magic = value;
      break;
    case c::ArmorTypes::Elemental:
      armor_elemental = value;
      break;
    default:
      break;
  }
}

std::string ArmorStruct::ToString() const {
  return fmt::format("Def: {} [phys_light: {}, phys_med: {}, phys_heavy: {}, magic: {}, elem: {}]",
                     plainNumber(static_cast<float>(*this)), plainNumber(armor_phys_light),
                     plainNumber(armor_phys_medium), plainNumber(armor_phys_heavy),
                     plainNumber(armor_magic), plainNumber(armor_elemental));
}

ArmorStruct operator*(const ArmorStruct& armor, float factor) {
  ArmorStruct result = armor;
  result.armor_phys_light *= factor;
  result.armor_phys_medium *= factor;
  result.armor_phys_heavy *= factor;
  result.armor_magic *= factor;
  result.armor_elemental *= factor;
  return result;
}

ArmorStruct operator+(const ArmorStruct& armor, float value) {
  ArmorStruct result = armor;
  result.armor_phys_light += 0.33f * value;
  result.armor_phys_medium += 0.33f * value;
  result.armor_phys_heavy += 0.33f * value;
  return result;
}

// --- One channel ---

DamageStruct::DamageStruct(c::DamageTypes damageType, float dmgValue) {
  SetDamageType(damageType, dmgValue);
}

DamageStruct::DamageStruct(c::DamageTypes damageType, float dmgValue, c::DamageTypes damageTypeAlt,
                           float dmgValueAlt) {
  SetDamageType(damageType, dmgValue);
  SetDamageType(damageTypeAlt, dmgValueAlt);
}

DamageStruct::DamageStruct(const std::vector<c::DamageTypes>& damageTypes,
                           const std::vector<float>& dmgValues) {
  for (std::size_t i = 0; i < std::min(damageTypes.size(), dmgValues.size()); ++i)
    SetDamageType(damageTypes[i], dmgValues[i]);
}

void DamageStruct::SetDamageType(c::DamageTypes damageType, float dmgValue) {
  if (float* value = channel(*this, damageType)) *value = dmgValue;
}

void DamageStruct::AddDamageType(c::DamageTypes damageType, float dmgValue) {
  if (float* value = channel(*this, damageType)) *value += dmgValue;
}

float DamageStruct::GetDamageType(c::DamageTypes damageType) const {
  const float* value = channel(const_cast<DamageStruct&>(*this), damageType);
  return value ? *value : 0;
}

void DamageStruct::Multiply(c::DamageTypes damageType, float value) {
  if (float* damage = channel(*this, damageType)) *damage *= value;
}

void DamageStruct::AddDamagePhys(float dmgValue) {
  if (dmg_phys_pierc > dmg_phys_slash && dmg_phys_pierc > dmg_phys_bludge)
    dmg_phys_pierc += dmgValue;
  else if (dmg_phys_bludge > dmg_phys_slash && dmg_phys_bludge > dmg_phys_pierc)
    dmg_phys_bludge += dmgValue;
  else
    dmg_phys_slash += dmgValue;
}

// --- The main channel ---

c::DamageTypes DamageStruct::GetMainDamageType() const {
  auto main = c::DamageTypes::_none;
  float largest = 0;
  for (int i = 0; i < typedChannels; ++i) {
    if (this->*channels[i] <= largest) continue;
    largest = this->*channels[i];
    main = static_cast<c::DamageTypes>(i);
  }
  return main;
}

c::DamageTypes DamageStruct::GetMainDamageType(c::DamageTypes exceptType) const {
  DamageStruct others = *this;
  others.SetDamageType(exceptType, 0);
  return others.GetMainDamageType();
}

void DamageStruct::SetDamage_MainType(float dmg) { SetDamageType(GetMainDamageType(), dmg); }

// --- The whole hit ---

DamageStruct::operator int() const { return engine::toIntTowardZero(static_cast<float>(*this)); }

void DamageStruct::Multiply(float value) { *this = *this * value; }

void DamageStruct::Multiply(const DamageStruct& right, float rightDefaultValue) {
  for (int i = 0; i < typedChannels; ++i)
    this->*channels[i] *= right.*channels[i] + rightDefaultValue;
}

void DamageStruct::SpreadDamagePart(c::DamageTypes damageType, float percent) {
  const float total = static_cast<float>(*this);
  Multiply(1 - percent);
  AddDamageType(damageType, total * percent);
}

DamageStruct DamageStruct::GetLimited(float limit) const {
  DamageStruct result;
  if (limit <= 0) return result;
  float sum = 0;
  for (auto each : channels) {
    if (limit < sum + this->*each) {
      result.*each = limit - sum;
      break;
    }
    result.*each = this->*each;
    sum += this->*each;
  }
  return result;
}

void DamageStruct::SetLimit(float limit) { *this = GetLimited(limit); }

DamageStruct operator*(const DamageStruct& damage, float factor) {
  return combineChannels(damage, damage, [factor](float a, float) { return a * factor; });
}
DamageStruct operator/(const DamageStruct& damage, float divisor) {
  if (divisor == 0) return {};
  return combineChannels(damage, damage, [divisor](float a, float) { return a / divisor; });
}
DamageStruct operator*(const DamageStruct& left, const DamageStruct& right) {
  return combineChannels(left, right, std::multiplies<float>());
}
DamageStruct operator+(const DamageStruct& left, const DamageStruct& right) {
  return combineChannels(left, right, std::plus<float>());
}
DamageStruct operator-(const DamageStruct& left, const DamageStruct& right) {
  return combineChannels(left, right, std::minus<float>());
}

// --- Defence ---

ArmorResistMultipliers DamageStruct::GetArmorResistMultipliers(const ArmorStruct& armor,
                                                               int reducePhys) {
  ArmorStruct left = armor;
  reducePhysical(left, reducePhys);
  const float light = left.armor_phys_light;
  const float medium = left.armor_phys_medium;
  const float heavy = left.armor_phys_heavy;

  const float factor = DifficultySettings::GetPlayerArmorModifier(runDifficulty());
  const auto share = [factor](float resist) { return std::min(factor * resist, ArmorResistCap); };
  return {
      .physSlash = share(heavy / 300 + (medium / 650 + light / 650)),
      .physPierc = share(heavy / 300 + (medium / 350 + light / 650)),
      .physBludge = share(heavy / 650 + (medium / 350 + light / 250)),
      .magic = share(armor.armor_magic / 350),
      .elemental = share(armor.armor_elemental / 350),
  };
}

ArmorResistMultipliers DamageStruct::GetArmorTypePhysResists(const ArmorStruct& armor,
                                                             c::ArmorTypes armType) {
  if (!ArmorStruct::isPhysical(armType)) return {};
  return GetArmorResistMultipliers({armType, armorOf(armor, armType)}, 0);
}

float DamageStruct::GetArmorResist(const ArmorStruct& armor, c::ArmorTypes armType) {
  if (ArmorStruct::isPhysical(armType))
    return physicalMean(GetArmorTypePhysResists(armor, armType));
  const ArmorResistMultipliers resists = GetArmorResistMultipliers(armor, 0);
  if (armType == c::ArmorTypes::Magic) return resists.magic;
  if (armType == c::ArmorTypes::Elemental) return resists.elemental;

  float sum = 0;
  int parts = 0;
  const auto count = [&](float points, float resist) {
    if (points <= 0) return;
    sum += resist;
    ++parts;
  };
  count(armor.GetPhys(), physicalMean(resists));
  count(armor.armor_magic, resists.magic);
  count(armor.armor_elemental, resists.elemental);
  return parts ? sum / static_cast<float>(parts) : 0;
}

std::string DamageStruct::FormatArmorResistPercent(const ArmorStruct& armor,
                                                   c::ArmorTypes armType) {
  const auto text = [](float share) { return number(share * 100, "F1"); };
  if (!ArmorStruct::isPhysical(armType)) return text(GetArmorResist(armor, armType)) + "%";
  const ArmorResistMultipliers resists = GetArmorTypePhysResists(armor, armType);
  return text(resists.physSlash) + "/" + text(resists.physPierc) + "/" + text(resists.physBludge) +
         "%";
}

void DamageStruct::UseArmor(const ArmorStruct& armor, int reducePhys) {
  const ArmorResistMultipliers resists = GetArmorResistMultipliers(armor, reducePhys);
  dmg_phys_slash *= 1 - resists.physSlash;
  dmg_phys_pierc *= 1 - resists.physPierc;
  dmg_phys_bludge *= 1 - resists.physBludge;
  dmg_magic_main *= 1 - resists.magic;
  dmg_magic_light *= 1 - resists.magic;
  dmg_magic_dark *= 1 - resists.magic;
  dmg_element_fire *= 1 - resists.elemental;
  dmg_element_ice *= 1 - resists.elemental;
  dmg_element_electricity *= 1 - resists.elemental;
}

void DamageStruct::UseResist(const ResistStruct& resist) {
  const auto reduce = [](float& damage, int percent) {
    damage *= 1 - static_cast<float>(percent) * 0.01f;
  };
  reduce(dmg_magic_main, resist.magic);
  reduce(dmg_magic_light, resist.light);
  reduce(dmg_magic_dark, resist.dark);
  reduce(dmg_element_fire, resist.fire);
  reduce(dmg_element_ice, resist.ice);
  reduce(dmg_element_electricity, resist.electricity);
}

// --- Comparing ---

bool operator==(const DamageStruct& left, const DamageStruct& right) {
  return std::all_of(std::begin(channels), std::begin(channels) + typedChannels,
                     [&](auto each) { return left.*each == right.*each; });
}

bool DamageStruct::Equals(const DamageStruct& other) const {
  return *this == other && dmg_temp == other.dmg_temp;
}

std::size_t DamageStruct::GetHashCode() const {
  std::size_t hash = 0;
  for (auto each : channels) hash = hash * 31 + std::hash<float>()(this->*each);
  return hash;
}

// --- Texts ---

std::string DamageStruct::ToString() const {
  const float total = static_cast<float>(*this);
  if (total == 0)
    return fmt::format("[damage equals {} (float value: {})]", plainNumber(dmg_temp),
                       plainNumber(total));

  std::string body;
  const auto add = [&body](const char* name, float value, const char* end = ", ") {
    if (value > 0) body += fmt::format("{}: {}{}", name, plainNumber(value), end);
  };
  add("TEMP", dmg_temp);
  add("ph_Slash", dmg_phys_slash);
  add("ph_Pierc", dmg_phys_pierc);
  add("ph_Bludge", dmg_phys_bludge);
  add("mg_Main", dmg_magic_main);
  add("mg_Light", dmg_magic_light);
  add("mg_Dark", dmg_magic_dark);
  add("el_Fire", dmg_element_fire);
  add("el_Ice", dmg_element_ice);
  add("el_Electr", dmg_element_electricity, "");
  return fmt::format("[{} (float value: {})]", body, plainNumber(total));
}

std::string DamageStruct::GetLocalizedDescription() const {
  std::string lines;
  for (int i = 0; i < typedChannels; ++i) {
    if (this->*channels[i] <= 0) continue;
    const std::string type = engine::enumName(static_cast<c::DamageTypes>(i));
    if (!lines.empty()) lines += '\n';
    lines += engine::texts::translate("Items/DamageTypes/" + type) + ": " +
             number(this->*channels[i], "F1");
  }
  return lines;
}

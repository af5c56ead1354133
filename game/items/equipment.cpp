/*
 * Answers questions about the effects of equipment, rolls weapon damage and copies items of each
 * kind. The base class gives empty answers, and the kinds that have effects override them from
 * their own lists. Those answers feed SO_ItemEquip::NormalizeEffects, which trims the lists and
 * hands out levels. Levels are stored in effectsLvl under the effect's reference, so they are
 * found only with the same effect object. Most copies run through copyGear, which adds the fields
 * of one kind to the common ones; rings build their copy by themselves because they clone their
 * effects.
 */
#include "game/items/equipment.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "game/items/copy_kind.h"
#include "game/items/effect_kinds.h"
#include "game/items/item_effect.h"

// copyEquipment copies the same fields by hand, so a field added here needs a line there too.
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

namespace {

using AllEffects = std::vector<engine::Ref<ItemEffect>>;

// Widens a list of special effects to the common type. The order is kept, and the entries refer to
// the same effects.
template <class List>
AllEffects toEffects(const List& effects) {
  return {effects.begin(), effects.end()};
}

template <class Item>
int normalCount(const Item& item) {
  // A quality number of 2 and one default effect give 3. keepNormalCount trims to this number or
  // records the gap as empty slots.
  return int(item.Quality) + int(item.defaultEffects.size());
}

// Copies what all kinds of equipment have in common.
void copyEquipment(const SO_ItemEquip& from, SO_ItemEquip& to) {
  to.Quality = from.Quality;
  to.EquipSlot = from.EquipSlot;
  to.Stats = from.Stats;
  to.customEquipLayer = from.customEquipLayer;
  to.EquipSprite = from.EquipSprite;
  to.maxDurability = from.maxDurability;
  to.gender = from.gender;
  to.canBeRare = from.canBeRare;
  to.useRandomQuality = from.useRandomQuality;
  to.defaultSkill = from.defaultSkill;
  to.defSkillStat = from.defSkillStat;
  to.defSkillType = from.defSkillType;
  to.upgradeProgress = from.upgradeProgress;
  to.emptySlotsCount = from.emptySlotsCount;
  to.removedEffectsCount = from.removedEffectsCount;
  to.sfx_equip = from.sfx_equip;
  to.sfx_unequip = from.sfx_unequip;
  to.initialized = from.initialized;
  to.effectsLvl = from.effectsLvl;
}

template <class Item, class More>
engine::Ref<Item> copyGear(const engine::Ref<Item>& item, const engine::Ref<Item>& itemOut,
                           More more) {
  return copyKind(item, itemOut, [&](const Item& from, Item& to) {
    // The common fields are set before the special ones, so more can override them.
    copyEquipment(from, to);
    more(from, to);
  });
}

// A template, because body armour and helmets have these members under the same names but differ
// in type.
template <class Item>
void copyArmour(const Item& from, Item& to) {
  to.Armor = from.Armor;
  to.ArmorType_main = from.ArmorType_main;
  to.Armor_alt = from.Armor_alt;
  to.ArmorType_alt = from.ArmorType_alt;
  to.defaultEffects = from.defaultEffects;
  to.effects = from.effects;
  to.allEffects = from.allEffects;
}

void copyShield(const SO_ItemShield& from, SO_ItemShield& to) {
  to.newPetsBuff = from.newPetsBuff;
  to.Armor = from.Armor;
  to.DamageDefence = from.DamageDefence;
  to.characterClass = from.characterClass;
  to.characterClasses = from.characterClasses;
  to.defaultEffects = from.defaultEffects;
  to.effects = from.effects;
  to.allEffects = from.allEffects;
  to.effectsWeapon = from.effectsWeapon;
  to._altProjectileSprite = from._altProjectileSprite;
  to.type = from.type;
}

// The modifiers move the whole range up and widen it; what leaves the widened range is cut.
float rollDamage(float min, float max, float modToMaxChance, float minMod, float maxMod) {
  // With 10 to 20 damage, minMod 10, maxMod 20 and modToMaxChance 50, the limits are 11 and 24,
  // but the roll runs from 16 to 34. Whatever exceeds 24 becomes 24, which is more than half of
  // that range: this is how modToMaxChance makes the maximum likelier.
  const float lowest = min + minMod * 0.01f * min, highest = max + maxMod * 0.01f * max;
  const float rolled = engine::random().range(min + (modToMaxChance + minMod) * 0.01f * min,
                                              max + (modToMaxChance + maxMod) * 0.01f * max);
  return std::min(std::max(rolled, lowest), highest);
}

}  // namespace

// --- All kinds ---

AllEffects SO_ItemEquip::GetAllEffects() const { return {}; }

// Stands for kinds without an effect list; with 0, keepNormalCount records no empty slots for
// them.
int SO_ItemEquip::NormalEffectsCount() const { return 0; }

bool SO_ItemEquip::HasDefaultEffects() const { return false; }

bool SO_ItemEquip::TryGetEffectLevel(engine::Ref<ItemEffect> effect, int& level) const {
  // Set before the first return, so a caller that gets false still has a defined level.
  level = 0;
  if (!effect) return false;
  const int* stored = effectsLvl.find(effect);
  if (!stored) return false;
  // A stored 4 becomes 2 for an effect with three values.
  level = ClampEffectLevel(effect, *stored);
  return true;
}

int SO_ItemEquip::ClampEffectLevel(engine::Ref<ItemEffect> effect, int level) {
  // An effect without values has just level 0. Returning here also keeps the upper limit below
  // from becoming -1, which std::clamp does not allow.
  if (!effect || effect->customLvlValues.empty()) return 0;
  return std::clamp(level, 0, int(effect->customLvlValues.size()) - 1);
}

float SO_ItemEquip::GetEffectCustomValue(engine::Ref<ItemEffect> effect) const {
  int level;
  return TryGetEffectLevel(effect, level) ? effect->GetCustomValue(level) : 0;
}

engine::Ref<SO_ItemEquip> SO_ItemEquip::Copy(engine::Ref<SO_ItemEquip> item,
                                             engine::Ref<SO_ItemEquip> itemOut) {
  return copyGear(item, itemOut, [](auto&, auto&) {});
}

// --- Weapons ---

void SO_ItemWeapon::_CriticalChanceReal(int value) { CriticalChance = std::clamp(value, 0, 20); }

void SO_ItemWeapon::_SpeedAttackReal(float value) { _speedAttack = std::clamp(value, -5.f, 5.f); }

// Rolls anew on each call, so a caller that needs the same value twice must keep it.
float SO_ItemWeapon::Damage() const { return engine::random().range(_damageMin, _damageMax); }

float SO_ItemWeapon::DamageSecondary() const {
  return engine::random().range(damageSecondaryMin, damageSecondaryMax);
}

// The modifiers are percentages, so 10 means a tenth more. With all three at zero the range is the
// same as for Damage.
float SO_ItemWeapon::GetDamageMain(float modToMaxChance, float minMod, float maxMod) const {
  return rollDamage(_damageMin, _damageMax, modToMaxChance, minMod, maxMod);
}

float SO_ItemWeapon::GetDamageAlt(float modToMaxChance, float minMod, float maxMod) const {
  return rollDamage(damageSecondaryMin, damageSecondaryMax, modToMaxChance, minMod, maxMod);
}

AllEffects SO_ItemWeapon::GetAllEffects() const { return toEffects(effects); }

int SO_ItemWeapon::NormalEffectsCount() const { return normalCount(*this); }

bool SO_ItemWeapon::HasDefaultEffects() const { return !defaultEffects.empty(); }

// Compares kinds, not objects: an _addEffect entry matches only if its buff type is the same. The
// effect must not be null.
bool SO_ItemWeapon::ItemContainsEffect(engine::Ref<ItemEffectWeapon> effect) const {
  return std::any_of(effects.begin(), effects.end(),
                     [&](const auto& own) { return isSameKind(*own, *effect); });
}

// Coarser than the version above: one _addEffect entry is enough, whatever its buff.
bool SO_ItemWeapon::ItemContainsEffect(WeaponEffects effect) const {
  return std::any_of(effects.begin(), effects.end(),
                     [&](const auto& own) { return own->effect == effect; });
}

engine::Ref<SO_ItemWeapon> SO_ItemWeapon::Copy(engine::Ref<SO_ItemWeapon> item,
                                               engine::Ref<SO_ItemWeapon> itemOut) {
  return copyGear(item, itemOut, [](const SO_ItemWeapon& from, SO_ItemWeapon& to) {
    to._damage = from._damage;
    to._damageMin = from._damageMin;
    to._damageMax = from._damageMax;
    to.damageTypeMain = from.damageTypeMain;
    to.damageSecondaryMin = from.damageSecondaryMin;
    to.damageSecondaryMax = from.damageSecondaryMax;
    to.damageTypeSecondary = from.damageTypeSecondary;
    to.CriticalChance = from.CriticalChance;
    to._speedAttack = from._speedAttack;
    to.characterClass = from.characterClass;
    to.replaceSkillOnlyOtherClass = from.replaceSkillOnlyOtherClass;
    to.weaponType = from.weaponType;
    to.weaponTypeAdditional = from.weaponTypeAdditional;
    to.gripType = from.gripType;
    to.childEffect_offset = from.childEffect_offset;
    to.childEffect_rotation = from.childEffect_rotation;
    to.childEffect_size = from.childEffect_size;
    to.defaultEffects = from.defaultEffects;
    // Copies the references, so the weapon and its copy share their effect objects and the keys in
    // effectsLvl still match.
    to.effects = from.effects;
    to.allPossibleEffects = from.allPossibleEffects;
  });
}

// --- Body armour ---

AllEffects SO_ItemBody::GetAllEffects() const { return toEffects(effects); }

int SO_ItemBody::NormalEffectsCount() const { return normalCount(*this); }

bool SO_ItemBody::HasDefaultEffects() const { return !defaultEffects.empty(); }

// Perk effects whose first entries have different types count as different here, so one body
// armour can hold several.
bool SO_ItemBody::ItemContainsEffect(engine::Ref<ItemEffectArmor> effect) const {
  return std::any_of(effects.begin(), effects.end(),
                     [&](const auto& own) { return isSameKind(*own, *effect); });
}

engine::Ref<SO_ItemBody> SO_ItemBody::Copy(engine::Ref<SO_ItemBody> item,
                                           engine::Ref<SO_ItemBody> itemOut) {
  return copyGear(item, itemOut, [](const SO_ItemBody& from, SO_ItemBody& to) {
    copyArmour(from, to);
    to.Speed = from.Speed;
    to._equipmentUpperR = from._equipmentUpperR;
    to._equipmentUpperL = from._equipmentUpperL;
    to.hideNudeBody = from.hideNudeBody;
    to.hideUpperArms = from.hideUpperArms;
    to.hideDefArmEquipment = from.hideDefArmEquipment;
  });
}

// --- Helmets ---

AllEffects SO_ItemHead::GetAllEffects() const { return toEffects(effects); }

int SO_ItemHead::NormalEffectsCount() const { return normalCount(*this); }

bool SO_ItemHead::HasDefaultEffects() const { return !defaultEffects.empty(); }

bool SO_ItemHead::ItemContainsEffect(engine::Ref<ItemEffectArmor> effect) const {
  return std::any_of(effects.begin(), effects.end(),
                     [&](const auto& own) { return isSameKind(*own, *effect); });
}

engine::Ref<SO_ItemHead> SO_ItemHead::Copy(engine::Ref<SO_ItemHead> item,
                                           engine::Ref<SO_ItemHead> itemOut) {
  return copyGear(item, itemOut, [](const SO_ItemHead& from, SO_ItemHead& to) {
    copyArmour(from, to);
    to.FOW_main = from.FOW_main;
    to.FOW_mod = from.FOW_mod;
    to.hideNudeHead = from.hideNudeHead;
  });
}

// --- Shields ---

void SO_ItemShield::Init(engine::Ref<SO_ItemWeapon> item) {
  // Takes over a weapon's looks, price and effects. The shield's own effects list is left alone;
  // the weapon's effects go to effectsWeapon.
  name = item->name;
  Name = item->Name;
  titleLocalized = item->titleLocalized;
  descriptionLocalized = item->descriptionLocalized;
  descriptionShortLocalized = item->descriptionShortLocalized;
  Icon = item->Icon;
  Quality = item->Quality;
  isCursed = item->isCursed;
  isLocked = item->isLocked;
  characterClass = item->characterClass;
  customEquipLayer = item->customEquipLayer;
  EquipSprite = item->EquipSprite;
  savingObjectPath = item->savingObjectPath;
  PriceNormal = item->Price();
  // Half the average damage without its fraction, kept between 1 and 100: 7 and 12 give 19 * 0.25
  // = 4.75 and so 4, while 1 and 2 give 0, which is raised to 1.
  Armor = std::clamp(std::trunc((item->_damageMin + item->_damageMax) * 0.25f), 1.f, 100.f);
  itemClass = ItemsClasses::Arrow;
  effectsWeapon = item->effects;
  // Emptied first, so a second Init leaves no levels from an earlier weapon. Effects without a
  // stored level get no entry, and the others arrive already clamped.
  effectsWeaponLvl.clear();
  for (const auto& effect : effectsWeapon)
    if (int level; item->TryGetEffectLevel(effect, level)) effectsWeaponLvl[effect] = level;
}

AllEffects SO_ItemShield::GetAllEffects() const {
  AllEffects all = toEffects(effects);
  // Own effects come first. The weapon's effects are included, so AddEffectLevels can give them
  // levels in effectsLvl as well.
  all.insert(all.end(), effectsWeapon.begin(), effectsWeapon.end());
  return all;
}

int SO_ItemShield::NormalEffectsCount() const { return normalCount(*this); }

bool SO_ItemShield::HasDefaultEffects() const { return !defaultEffects.empty(); }

bool SO_ItemShield::ItemContainsEffect(engine::Ref<ItemEffectArmor> effect) const {
  return std::any_of(effects.begin(), effects.end(), [&](const auto& own) {
    // Treats perk effects as one kind: with one on the shield, another is reported as present
    // whatever its parameters. NormalizeEffects still tells them apart.
    return isSameKind(*own, *effect, PerkEffects::CountAsOne);
  });
}

engine::Ref<SO_ItemShield> SO_ItemShield::Copy(engine::Ref<SO_ItemShield> item,
                                               engine::Ref<SO_ItemShield> itemOut) {
  return copyGear(item, itemOut, copyShield);
}

engine::Ref<SO_ItemShield_Alt> SO_ItemShield_Alt::Copy(engine::Ref<SO_ItemShield_Alt> item,
                                                       engine::Ref<SO_ItemShield_Alt> itemOut) {
  // copyShield fits here because an SO_ItemShield_Alt is also an SO_ItemShield, and its ASSET list
  // adds no fields.
  return copyGear(item, itemOut, copyShield);
}

// --- Rings ---

AllEffects SO_ItemRing::GetAllEffects() const { return toEffects(RingResultEffects); }

// The bool counts as 0 or 1: a quality number of 2 gives 3, or 4 with a default effect.
// NormalizeEffects trims rings by points in keepWithinBudget, not by this number.
int SO_ItemRing::NormalEffectsCount() const { return int(Quality) + 1 + HasDefaultEffects(); }

bool SO_ItemRing::HasDefaultEffects() const { return bool(DefaultRingEffect); }

bool SO_ItemRing::ItemContainsEffect(engine::Ref<ItemEffectArtifact> effect,
                                     engine::Ref<ItemEffectArtifact>& myEffect) const {
  const auto found = std::find_if(RingResultEffects.begin(), RingResultEffects.end(),
                                  [&](const auto& own) { return own->effect == effect->effect; });
  // myEffect is overwritten even when nothing is found, and is then empty.
  myEffect = found == RingResultEffects.end() ? engine::Ref<ItemEffectArtifact>() : *found;
  return bool(myEffect);
}

// The copy keeps the defaults for everything that makes a ring equippable and rare.
engine::Ref<SO_ItemRing> SO_ItemRing::Copy(engine::Ref<SO_ItemRing> item,
                                           engine::Ref<SO_ItemRing> itemOut) {
  // A null ring gives a null copy. A given itemOut is filled and returned; otherwise a new ring is
  // made.
  if (!item) return {};
  if (!itemOut) itemOut = engine::makeAsset<SO_ItemRing>();
  SO_Item::Copy(item, itemOut);
  itemOut->Quality = item->Quality;
  itemOut->gender = item->gender;
  itemOut->DefaultRingEffect = item->DefaultRingEffect;
  itemOut->AllRandomEffects = item->AllRandomEffects;
  // The effects are cloned, so that keepWithinBudget, which changes customLvl in the effect
  // itself, does not alter the original ring. effectsLvl is not copied: its keys are the
  // original's effects, not the clones. Empty entries are left out.
  std::vector<engine::Ref<ItemEffectArtifact>> own;
  for (const auto& effect : item->RingResultEffects)
    if (effect) own.push_back(engine::clone(effect));
  itemOut->RingResultEffects = std::move(own);
  itemOut->upgradeProgress = item->upgradeProgress;
  itemOut->emptySlotsCount = item->emptySlotsCount;
  itemOut->removedEffectsCount = item->removedEffectsCount;
  itemOut->sfx_equip = item->sfx_equip;
  itemOut->sfx_unequip = item->sfx_unequip;
  itemOut->initialized = item->initialized;
  return itemOut;
}

engine::Ref<SO_ItemAmulet> SO_ItemAmulet::Copy(engine::Ref<SO_ItemAmulet> item,
                                               engine::Ref<SO_ItemAmulet> itemOut) {
  // Nothing to add to the common fields, as the empty ASSET list of the amulet shows.
  return copyGear(item, itemOut, [](auto&, auto&) {});
}

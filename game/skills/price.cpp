#include "game/skills/price.h"

#include <set>

#include "engine/core/types/type.h"
#include "game/items/equipment.h"
#include "game/skills/caster.h"
#include "game/skills/level.h"

RECORD(SkillSTPrice, defaultPriceModifier, additionalPrice)

using engine::Ref;
using Perks = PerkEffectTypes;

namespace {

constexpr float priceOfNobody = 3;

// The perks that reduce the price of each damage type, besides the one for all types.
constexpr struct {
  Perks group, own;
} perksOfTypes[] = {
    {Perks::items_ReduceMpDmgType_PhysALL, {}},  // slash
    {Perks::items_ReduceMpDmgType_PhysALL, {}},  // pierce
    {Perks::items_ReduceMpDmgType_PhysALL, {}},  // bludgeon
    {Perks::items_ReduceMpDmgType_MagicALL, Perks::items_ReduceMpDmgType_MagicMain},
    {Perks::items_ReduceMpDmgType_MagicALL, Perks::items_ReduceMpDmgType_MagicLight},
    {Perks::items_ReduceMpDmgType_MagicALL, Perks::items_ReduceMpDmgType_MagicDark},
    {Perks::items_ReduceMpDmgType_ElementalALL, Perks::items_ReduceMpDmgType_ElemFire},
    {Perks::items_ReduceMpDmgType_ElementalALL, Perks::items_ReduceMpDmgType_ElemIce},
    {Perks::items_ReduceMpDmgType_ElementalALL, Perks::items_ReduceMpDmgType_ElemElectro},
};

bool changesDamage(const SkillDamageInjectContainer& injector) {
  using Injector = SkillDamageInjectContainer;
  return injector.mainType == Injector::InjectGlobalType::Standart &&
         (injector.injectType == Injector::InjectTypes::AddDamagePercent ||
          injector.injectType == Injector::InjectTypes::AddDamageValue ||
          injector.injectType == Injector::InjectTypes::ReplaceDmgType);
}

// Each type of damage that the skill deals counts once. Injectors without a type use the main one.
float priceDiscount(const Ref<Controller>& source, const SkillLvl& block) {
  std::set<c::DamageTypes> types;
  for (const SkillDamageInjectContainer& injector : block.damageInjectors)
    if (changesDamage(injector))
      types.insert(injector._damageType == c::DamageTypes::_none ? block.mainDamageType
                                                                 : injector._damageType);
  if (types.empty()) types.insert(block.mainDamageType);
  float factor = 1;
  for (const c::DamageTypes type : types) factor *= SkillSTPrice::ModifierPrice(source, type);
  return factor;
}

// Some books make spells cheaper. They store this in the field for a shield's blocked damage.
float bookFactor(const Character& hero) {
  const bool isBook = hero.Shield && hero.Shield->EquipSlot == EquipmentSlots::Book;
  return isBook ? 1 - hero.Shield->DamageDefence : 1;
}

}  // namespace

float SkillSTPrice::GetPrice(Ref<Controller> source, const SkillLvl& skillLvl, int lvl) const {
  float factor = 1 - 0.02f * static_cast<float>(26 - lvl);
  if (playerOf(source)) factor *= priceDiscount(source, skillLvl) * bookFactor(*heroOf(source));
  const float base = source ? source->_creature->GetAttackPrice(defaultPriceModifier)
                            : defaultPriceModifier * priceOfNobody;
  return factor * (base + additionalPrice);
}

bool SkillSTPrice::CheckST(Ref<Controller> source, const SkillLvl& skillLvl, int lvl) const {
  return source->_creature->ST >= GetPrice(source, skillLvl, lvl);
}

float SkillSTPrice::UseST(Ref<Controller> source, const SkillLvl& skillLvl, int lvl) const {
  const float price = GetPrice(source, skillLvl, lvl);
  Creature& creature = *source->_creature;
  if (price > 0) GatherCharge(source);
  creature.ST_cur(creature.ST - price);
  return price;
}

void SkillSTPrice::GatherCharge(Ref<Controller> source) {
  const Ref<Character> hero = heroOf(source);
  int most = 0;
  if (hero && hero->charClass == CharacterClasses::WIZARD &&
      hero->HasPassiveParam(Perks::perk_wiz_arcaneOverload_lowMP, most) &&
      hero->specialClassPoins < hero->specialClassPoinsMax &&
      hero->ST_persent() <= static_cast<float>(most))
    ++hero->specialClassPoins;
}

float SkillSTPrice::ModifierPrice(Ref<Controller> source, c::DamageTypes damageType) {
  const Ref<Character> hero = heroOf(source);
  int percent = perkOf(hero, Perks::items_ReduceMpDmgType_ANY);
  if (const auto type = static_cast<std::size_t>(damageType); type < std::size(perksOfTypes)) {
    percent += perkOf(hero, perksOfTypes[type].group);
    if (perksOfTypes[type].own != Perks{}) percent += perkOf(hero, perksOfTypes[type].own);
  }
  return 1 - static_cast<float>(percent) / 100;
}

// Character: values calculated from attributes, equipment, perks, rings and effects at every call;
// also gaining health, mana, points and unlocks.
#include "game/heroes/hero_values.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/percent.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/skills/character_skill.h"
#include "game/skills/effects/traces.h"
#include "game/ui/kinds.h"

namespace {

using Perks = PerkEffectTypes;
using Classes = CharacterClasses;

constexpr engine::Colour cyan{0, 1, 1, 1};

// Some rings give more with each level, up to a limit that depends on the depth of the run.
float bonusOfLevels(const Character& hero, float ofRing, float mostPerFloor) {
  const int floor = GameManager::Instance ? GameManager::Instance->curDungLvl : 0;
  return std::clamp(ofRing * static_cast<float>(shownLevel(hero)) * 0.1f, 0.f,
                    mostPerFloor * static_cast<float>(std::max(floor, 0)));
}

constexpr float mostDamagePerFloor = 4;
constexpr float mostArmourPerFloor = 5;

bool isBerserker(const Character& hero) { return hero.charClass == Classes::BERSERKER; }

bool isWeak(const Character& hero) { return hero.HP_persent() < 50; }

// --- Damage ---

void addBase(const Character& hero, DamageStruct& damage) {
  damage.dmg_temp += static_cast<float>(hero.GetPassiveParam(Perks::stats_DmgMainSkillValue));
  damage.dmg_temp += std::max(hero.attackDamage + hero.damageMod_Value, 0.1f);
  damage.dmg_temp += (isBerserker(hero) ? 0.75f : 0.5f) * static_cast<float>(hero.Att_Strength()) *
                     increaseFactor(hero.ring_statBonus_STR);
}

void addFromEffects(const Character& hero, DamageStruct& damage) {
  if (int value = 0; hero.HasPassiveParam(Perks::special_dmgMagic_fromPassives, value))
    hero.CalculateMagicDmgFromPassives(damage, value);
  if (int value = 0; hero.HasPassiveParam(Perks::special_dmgPercent_fromDebuffs, value))
    hero.CalculateDmgFromEffects(damage, value);
}

void raiseByState(const Character& hero, DamageStruct& damage) {
  if (int value = 0; hero.HasPassiveParam(Perks::special_dmg_lowHP, value) && isWeak(hero))
    damage.Multiply(increaseFactor(value));
  if (int value = 0; hero.HasPassiveParam(Perks::special_afterDelay_bonusDmg, value) &&
                     engine::time::nowSeconds() > hero.perk_dmgDelayTimer)
    damage.Multiply(increaseFactor(value));
}

float damageFactor(const Character& hero) {
  return 1 + hero.damageMod +
         shareOf(hero.ring_maxDamagePercentMod + static_cast<float>(hero.damageModPersent));
}

DamageStruct steadyDamage(const Character& hero) {
  DamageStruct damage;
  addBase(hero, damage);
  damage.dmg_magic_main +=
      0.1f *
      static_cast<float>(hero.GetPassiveParam(Perks::stats_INT_dmgBonus) * hero.Att_Intelegence());
  addFromEffects(hero, damage);
  raiseByState(hero, damage);
  if (hero.IsBerserkerAdrenalineActive())
    damage.Multiply(increaseFactor(hero.GetPassiveParam(Perks::perk_bers_adrenaline_dmgBonus)));
  damage.Multiply(damageFactor(hero));
  return damage;
}

// Holy water converts a share of all damage to light, including that of weapons and oils.
DamageStruct withHolyShare(const Character& hero, DamageStruct damage) {
  if (hero.replaceDmg_Holy >= 1)
    damage.SpreadDamagePart(c::DamageTypes::Light, shareOf(hero.replaceDmg_Holy));
  return damage;
}

// --- Weapons ---

void roll(const Character& hero, const SO_ItemWeapon& weapon, DamageStruct& damage) {
  const float chance = hero.ring_maxWeaponDmgChance;
  const float wider = hero.ring_minAndMaxWeapDmgMod;
  const bool middle = hero.ringEff_disableMinMaxWeapDamage;
  damage.AddDamageType(weapon.damageTypeMain, middle ? weapon.MiddleDamage()
                                                     : weapon.GetDamageMain(chance, -wider, wider));
  damage.AddDamageType(
      weapon.damageTypeSecondary,
      middle ? weapon.MiddleDamageSecondary() : weapon.GetDamageAlt(chance, -wider, wider));
}

void addAverageDamage(const SO_ItemWeapon& weapon, DamageStruct& damage) {
  damage.AddDamageType(weapon.damageTypeMain, weapon.MiddleDamage());
  damage.AddDamageType(weapon.damageTypeSecondary, weapon.MiddleDamageSecondary());
}

float weaponModifiers(const Character& hero) {
  return damageFactor(hero) + hero.WeaponTypeDamageMod();
}

void addElements(const Character& hero, DamageStruct& damage) {
  if (isBerserker(hero)) Character::AddWeaponElementalDamage(hero.ShieldWeapon, damage);
  Character::AddWeaponElementalDamage(hero.Weapon, damage);
}

// `addOne` adds the damage of a single weapon.
DamageStruct damageOfWeapons(const Character& hero, const auto& addOne) {
  DamageStruct damage;
  if (isBerserker(hero) && hero.ShieldWeapon) {
    addOne(*hero.ShieldWeapon, damage);
    damage.Multiply(1 -
                    0.5f * increaseFactor(-hero.GetPassiveParam(Perks::perk_bers_secWeaponDmg)));
  }
  if (hero.Weapon) {
    addOne(*hero.Weapon, damage);
    if (hero.charClass == Classes::ARCHER && hero.Shield)
      damage.dmg_phys_pierc += hero.Shield->Armor;
    damage.Multiply(weaponModifiers(hero));
  }
  if (isBerserker(hero) && hero.Weapon && hero.ShieldWeapon)
    damage.Multiply(increaseFactor(hero.GetPassiveParam(Perks::perk_bers_bothHandWeaponDmg)));
  damage.Multiply(increaseFactor(hero.GetPassiveParam(Perks::stats_DmgWeaponPercent)));
  addElements(hero, damage);
  return damage;
}

// --- Armour ---

void add(ArmorStruct& sum, c::ArmorTypes type, float points) {
  const ArmorStruct part(type, points);
  sum.armor_phys_light += part.armor_phys_light;
  sum.armor_phys_medium += part.armor_phys_medium;
  sum.armor_phys_heavy += part.armor_phys_heavy;
  sum.armor_magic += part.armor_magic;
  sum.armor_elemental += part.armor_elemental;
}

void raisePhysical(ArmorStruct& armour, float factor) {
  armour.armor_phys_light *= factor;
  armour.armor_phys_medium *= factor;
  armour.armor_phys_heavy *= factor;
}

// Returns the item's armour with reinforcing effects, rounded down.
float reinforced(const auto& item) {
  int more = 0;
  for (const auto& effect : item.effects)
    if (int level = 0; effect && effect->effect == ArmorEffect::reinforcement_mainDefenceMod &&
                       item.TryGetEffectLevel(effect, level))
      more += static_cast<int>(effect->GetCustomValue(level));
  return std::trunc(increaseFactor(more) * static_cast<float>(item.Armor));
}

void addPiece(ArmorStruct& sum, const auto& item) {
  add(sum, item.ArmorType_main, reinforced(item));
  if (item.Armor_alt > 0) add(sum, item.ArmorType_alt, static_cast<float>(item.Armor_alt));
}

// --- Attack speed ---

float speedOfWeapons(const Character& hero) {
  const float main = hero.Weapon ? hero.Weapon->SpeedAttack() : 0;
  if (!isBerserker(hero) || !hero.ShieldWeapon) return 0.2f * main;
  const float second = hero.ShieldWeapon->SpeedAttack();
  if (!hero.Weapon) return 0.2f * second;
  if (hero.GetPassiveParam(Perks::perk_bers_bothHandMaxSpeed) == 1)
    return 0.2f * std::max(main, second);
  return 0.1f * main + 0.1f * second;
}

float burdenOfArmour(const Character& hero) {
  float burden = 0;
  if (hero.Body && hero.Body->ArmorType_main == c::ArmorTypes::Heavy) burden -= 0.08f;
  if (hero.Head && hero.Head->ArmorType_main == c::ArmorTypes::Heavy) burden -= 0.08f;
  return burden *
         increaseFactor(-hero.GetPassiveParam(Perks::params_reduceHeavyArmorPenalty_fightSpeed)) *
         increaseFactor(hero.GetPassiveParam(Perks::penalties_heavyArmor));
}

// --- Source of the last hit ---

std::string nameOf(const TrapObject& trap) {
  return engine::texts::translate("Objects/Traps/" + trap.TrapID);
}

engine::Ref<Mob> monsterOf(const engine::Ref<engine::Object>& source) {
  const auto controller = engine::as<AIController>(source);
  return controller ? engine::as<Mob>(controller->_creature) : engine::Ref<Mob>();
}

// --- Unlocks ---

std::string prefixOf(UnlocksTypes type) {
  switch (type) {
    case UnlocksTypes::ItemRecipe:
      return "ir^";
    case UnlocksTypes::TowerModifier:
      return "tm^";
    case UnlocksTypes::PetSkill:
      return "ps^";
    case UnlocksTypes::NewPetType:
      return "pet^";
    default:
      return "";
  }
}

}  // namespace

// --- Damage ---

DamageStruct Character::Damage() const {
  DamageStruct damage = steadyDamage(*this);
  const float bonus = bonusOfLevels(*this, ring_dmgModForSkillPoint, mostDamagePerFloor);
  if (bonus > 0) damage.dmg_temp += engine::random().range(0.f, bonus);
  return damage;
}

int shownLevel(const Creature& creature) {
  const auto* hero = dynamic_cast<const Character*>(&creature);
  return hero ? std::max(hero->realLvl, 1) : creature.lvl;
}

DamageStruct ownDamage(const Character& hero) {
  DamageStruct damage = steadyDamage(hero);
  damage.dmg_temp += 0.5f * bonusOfLevels(hero, hero.ring_dmgModForSkillPoint, mostDamagePerFloor);
  return damage;
}

DamageStruct blowDamage(const Character& hero, float luck) {
  const auto add = [&](const SO_ItemWeapon& weapon, DamageStruct& damage) {
    if (hero.ringEff_disableMinMaxWeapDamage) return addAverageDamage(weapon, damage);
    const float wider = hero.ring_minAndMaxWeapDmgMod;
    const auto between = [&](float least, float most) {
      return std::lerp(least * increaseFactor(-wider), most * increaseFactor(wider), luck);
    };
    damage.AddDamageType(weapon.damageTypeMain, between(weapon._damageMin, weapon._damageMax));
    damage.AddDamageType(weapon.damageTypeSecondary,
                         between(weapon.damageSecondaryMin, weapon.damageSecondaryMax));
  };
  return withHolyShare(hero,
                       hero.MultiplyWithDamageMods(ownDamage(hero) + damageOfWeapons(hero, add)));
}

DamageStruct Character::DamageMiddle() const {
  DamageStruct damage;
  damage.AddDamagePhys(static_cast<float>(GetPassiveParam(Perks::stats_DmgPhysValue)));
  addBase(*this, damage);
  raiseByState(*this, damage);
  addFromEffects(*this, damage);
  damage.Multiply(damageFactor(*this));
  damage.dmg_temp += 0.5f * bonusOfLevels(*this, ring_dmgModForSkillPoint, mostDamagePerFloor);
  return damage;
}

DamageStruct Character::DamageFull() const {
  return withHolyShare(*this, MultiplyWithDamageMods(Damage() + WeaponDamage()));
}

void Character::CalculateMagicDmgFromPassives(DamageStruct& damage, int value) const {
  damage.dmg_magic_main +=
      0.001f * static_cast<float>(GetActiveEffectsCount() * value) * static_cast<float>(damage);
}

void Character::CalculateDmgFromEffects(DamageStruct& damage, int value) const {
  damage.dmg_temp +=
      0.01f * static_cast<float>(GetDebuffsCount() * value) * static_cast<float>(damage);
}

// Each element is calculated from a total that includes the previous ones.
DamageStruct Character::MultiplyWithDamageMods(DamageStruct damage) const {
  const struct {
    float share;
    float DamageStruct::*channel;
  } elements[] = {
      {damageMod_fire, &DamageStruct::dmg_element_fire},
      {damageMod_ice, &DamageStruct::dmg_element_ice},
      {damageMod_electr, &DamageStruct::dmg_element_electricity},
      {damageMod_magic, &DamageStruct::dmg_magic_main},
      {damageMod_light, &DamageStruct::dmg_magic_light},
      {damageMod_dark, &DamageStruct::dmg_magic_dark},
  };
  for (const auto& [share, channel] : elements)
    if (share > 0.1f) damage.*channel += static_cast<float>(damage) * share;
  return damage;
}

void Character::UpdateDamage(DamageStruct& damage) const {
  const auto raise = [&](Perks perk, std::initializer_list<float DamageStruct::*> channels) {
    const float factor = increaseFactor(GetPassiveParam(perk));
    for (const auto channel : channels) damage.*channel *= factor;
  };
  const auto raiseOne = [&](Perks perk, float DamageStruct::*channel) {
    if (damage.*channel > 0) raise(perk, {channel});
  };
  using D = DamageStruct;
  damage.Multiply(increaseFactor(GetPassiveParam(Perks::stats_DmgPercent_AllTypes)));
  if (damage.GetPhys() > 0)
    raise(Perks::stats_DmgPercent_PhysALL,
          {&D::dmg_phys_slash, &D::dmg_phys_pierc, &D::dmg_phys_bludge});
  if (damage.GetMagic() > 0)
    raise(Perks::stats_DmgPercent_MagicALL,
          {&D::dmg_magic_main, &D::dmg_magic_dark, &D::dmg_magic_light});
  if (damage.GetElemental() > 0)
    raise(Perks::stats_DmgPercent_ElementalALL,
          {&D::dmg_element_fire, &D::dmg_element_ice, &D::dmg_element_electricity});
  raiseOne(Perks::stats_DmgPercent_MagicMain, &D::dmg_magic_main);
  raiseOne(Perks::stats_DmgPercent_MagicDark, &D::dmg_magic_dark);
  // Only for skills, because the hero's basic damage includes no darkness yet.
  if (charClass == Classes::NECROM && specialClassPoins >= specialClassPoinsMax)
    raiseOne(Perks::perk_necr_darkEnergy_curseDmg, &D::dmg_magic_dark);
  raiseOne(Perks::stats_DmgPercent_MagicLight, &D::dmg_magic_light);
  raiseOne(Perks::stats_DmgPercent_ElemFire, &D::dmg_element_fire);
  raiseOne(Perks::stats_DmgPercent_ElemIce, &D::dmg_element_ice);
  raiseOne(Perks::stats_DmgPercent_ElemElectro, &D::dmg_element_electricity);
}

// --- Damage of the weapon ---

DamageStruct Character::WeaponDamage() const {
  return damageOfWeapons(*this, [this](const SO_ItemWeapon& weapon, DamageStruct& damage) {
    roll(*this, weapon, damage);
  });
}

DamageStruct Character::WeaponDamage_Middle() const {
  DamageStruct damage;
  if (isBerserker(*this) && ShieldWeapon) addAverageDamage(*ShieldWeapon, damage);
  if (Weapon) {
    addAverageDamage(*Weapon, damage);
    damage.Multiply(weaponModifiers(*this));
  }
  addElements(*this, damage);
  return damage;
}

float Character::WeaponDamageNormalized() const {
  float damage = 0;
  if (Weapon)
    damage +=
        (Weapon->_damageMin + Weapon->_damageMax) * (damageMod + 0.5f + WeaponTypeDamageMod());
  if (Shield && (isBerserker(*this) || charClass == Classes::ARCHER)) damage += Shield->Armor;
  return damage * increaseFactor(ring_maxDamagePercentMod);
}

float Character::WeaponTypeDamageMod() const {
  if (!Weapon) return 0;
  const auto ofType = [&]() -> int {
    switch (Weapon->weaponTypeAdditional) {
      case WeaponTypesAdditional::sword:
        return eff_weaponTypeDmg_sword;
      case WeaponTypesAdditional::dagger:
        return eff_weaponTypeDmg_dagger;
      case WeaponTypesAdditional::axe:
        return eff_weaponTypeDmg_axe;
      case WeaponTypesAdditional::bow:
        return eff_weaponTypeDmg_bow;
      case WeaponTypesAdditional::staff:
        return eff_weaponTypeDmg_staff;
      case WeaponTypesAdditional::wand:
        return eff_weaponTypeDmg_wand;
      default:
        return 0;
    }
  };
  const bool isTwoHanded = Weapon->gripType == WeaponGrip::Bastard && !Shield;
  return shareOf(static_cast<float>(ofType())) + (isTwoHanded ? 0.3f : 0);
}

void Character::AddWeaponElementalDamage(const engine::Ref<SO_ItemWeapon>& weapon,
                                         DamageStruct& damage) {
  if (!weapon) return;
  for (const auto& effect : weapon->effects) {
    if (!effect) continue;
    int level = 0;
    const float value =
        weapon->TryGetEffectLevel(effect, level) ? std::trunc(effect->GetCustomValue(level)) : 3;
    if (effect->effect == WeaponEffects::damageFire) damage.dmg_element_fire += value;
    if (effect->effect == WeaponEffects::frostChance) damage.dmg_element_ice += value;
    if (effect->effect == WeaponEffects::damageElectro) damage.dmg_element_electricity += value;
  }
}

float Character::CriticalChance() const {
  return criticalChance + static_cast<float>(Weapon ? Weapon->CriticalChance : 0) + critChanceMod;
}

// --- Speed, defence, view ---

float Character::AttackSpeed(float aglMiltiplier, bool useWeaponMod) const {
  const bool nimble = charClass == Classes::ARCHER || charClass == Classes::HUNTER;
  float speed = 1 + 0.01f * static_cast<float>(art_fightSpeed) + burdenOfArmour(*this) +
                static_cast<float>(Att_Agility()) * aglMiltiplier * (nimble ? 0.015f : 0.01f);
  if (useWeaponMod) speed += speedOfWeapons(*this);
  if (int value = 0; HasPassiveParam(Perks::special_atckSpd_lowHP, value) && isWeak(*this))
    speed *= increaseFactor(value);
  return speed * increaseFactor(fightSpeedMod);
}

float Character::AttackSpeedLongPressDelay(const CharacterSkill& skill) const {
  return skill.animDelayAfterInvoke /
         (AttackSpeed(skill.animationSpeedAgilityMultiplier * 0.4f, true) * ctrl->attackSpeedMod *
          skill.animationSpeedMod);
}

ArmorStruct Character::ArmorDefence() const {
  ArmorStruct armour;
  if (Body) addPiece(armour, *Body);
  if (Head) addPiece(armour, *Head);
  if (Shield && Shield->characterClass == Classes::WARRIOR)
    armour.armor_phys_light += reinforced(*Shield);
  raisePhysical(armour, increaseFactor(GetPassiveParam(Perks::stats_ArmorPointEffective_Phys)));
  armour = armour * increaseFactor(ring_defModForArmor);

  const bool isCaster = charClass == Classes::WIZARD || charClass == Classes::NECROM;
  armour.armor_phys_light +=
      (isCaster ? 1 : 0.5f) * static_cast<float>(Att_Intelegence()) + armorMod_phys;
  armour.armor_magic += armorMod_magic;
  armour.armor_elemental += armorMod_elem;
  armour = armour * increaseFactor(ring_defMod);
  armour.armor_phys_light += bonusOfLevels(*this, ring_defModForSkillPoint, mostArmourPerFloor);
  return armour;
}

ArmorStruct armourAgainstHits(const Character& hero) {
  ArmorStruct armour = hero.ArmorDefence();
  const float perk =
      0.33f * static_cast<float>(std::max(hero.GetPassiveParam(Perks::stats_DefPhys), 0));
  armour.armor_phys_light += perk;
  armour.armor_phys_medium += perk;
  armour.armor_phys_heavy += perk;
  return armour;
}

float addedSpeed(Character& hero) {
  float mod = hero.Body ? hero.Body->Speed : 0;
  if (mod < 0)  // a penalty
    mod *= increaseFactor(hero.ring_slowModForArmor) *
           (1 - shareOf(std::clamp(hero.art_armorSpeedAnti, 0, 100)));
  if (hero.art_moveSpeed >= 1) mod += float(hero.art_moveSpeed);

  const bool fights = GameManager::Instance && GameManager::Instance->InBattle(&hero);
  const int effect = fights ? hero.eff_speedInBattle : hero.eff_speedOutOfBattle;
  if (effect >= 1) mod += float(effect);
  mod += float(hero.GetPassiveParam(fights ? Perks::special_speed_InBattle
                                           : Perks::special_speed_OutOfBattle));

  const bool isAgile = hero.charClass == Classes::ARCHER || hero.charClass == Classes::HUNTER;
  return mod + float(hero.Att_Agility()) * (isAgile ? 0.7f : 0.5f);
}

float pace(Character& hero) {
  return (100 + addedSpeed(hero)) * hero.ctrl->speed_mod * hero.ctrl->speed_modSlowly *
         increaseFactor(hero.moveSpeedMod);
}

float Character::BlockDefence() const { return Shield ? Shield->DamageDefence : 0; }

// Returns the view with a helmet. `cleared` is the share of the helmet's effect that is removed.
static float viewWithHelmet(float view, float bareHead, float cleared) {
  return view + (bareHead - view) * std::min(cleared, 1.f);
}

float Character::FOV_normal() const {
  constexpr float bareHead = 4;
  const float head =
      Head ? viewWithHelmet(Head->FOW_main, bareHead, ViewModReducePercent) : bareHead;
  return (head + (hasTorchWeapon ? 0.4f : 0) + 0.1f * static_cast<float>(ViewMod)) * FOV_perkMod();
}

float Character::FOV_mod() const {
  constexpr float bareHead = 4.65f;
  const float head =
      Head ? viewWithHelmet(Head->FOW_mod, bareHead, ViewModReducePercent) : bareHead;
  return (head + (hasTorchWeapon ? 0.3f : 0) + 0.05f * static_cast<float>(ViewMod)) * FOV_perkMod();
}

float Character::FOV_perkMod() const {
  return increaseFactor(GetPassiveParam(Perks::stats_viewField));
}

int Character::GetSkillLvlsModifiers(bool activateSkill) {
  constexpr int pointsPerLevel = 5;
  if (charClass != Classes::WIZARD || !HasPassiveParam(Perks::perk_wiz_arcaneOverload)) return 0;
  const int levels = specialClassPoins / pointsPerLevel;
  if (levels > 0 && activateSkill) {
    specialClassPoins %= pointsPerLevel;
    show::text(object().position(), "+" + std::to_string(levels), cyan, 1.5f);
  }
  return levels;
}

// --- Source of the last hit ---

std::string Character::DamageSourceString() const {
  if (const auto monster = monsterOf(DamageSource)) {
    const bool champion =
        monster->mobPriority == MobPriority::hero || monster->mobPriority == MobPriority::miniBoss;
    return (champion ? "mobMiniBoss_" : "mobName_") + monster->creatureID;
  }
  if (const auto debuff = engine::as<Debuff>(DamageSource)) return debuff->titleLocalized.text();
  if (const auto trap = engine::as<TrapObject>(DamageSource)) return nameOf(*trap);
  return {};
}

std::string Character::DamageSourceStringNormalized() const {
  if (const auto controller = engine::as<Controller>(DamageSource)) {
    if (const auto monster = monsterOf(DamageSource)) return monster->CreatureNameFull(false);
    return controller->_creature ? controller->_creature->creatureLocalizedName.text() : "";
  }
  if (const auto effect = engine::as<IEffect>(DamageSource)) return effect->titleLocalized.text();
  if (const auto trap = engine::as<TrapObject>(DamageSource)) return nameOf(*trap);
  return {};
}

std::string Character::DamageSourceUpper() const {
  const auto monster = monsterOf(DamageSource);
  if (!monster) return {};
  return (monster->IsFemale() ? "mobUpper_fem_" : "mobUpper_") + engine::enumName(monster->upper);
}

int Character::DamageSourceLvl() const {
  const auto controller = engine::as<Controller>(DamageSource);
  if (!controller || !controller->_creature) return -1;
  const auto hero = engine::as<Character>(controller->_creature);
  return hero && engine::is<PlayerController>(controller) ? hero->realLvl
                                                          : controller->_creature->lvl;
}

// --- Health, mana, class points ---

void Character::AddHP(float value) {
  const engine::Vec3 before = engine::Vec3(object().position()) - engine::Vec3{0, 0, 1};
  if (ctrl) traces::show(ctrl->healParticles, before, 1);
  Creature::AddHP(value, true);
  show::menuSound(WizHealSound);
}

void Character::AddMP(float value, bool showPopup) {
  ST_cur(ST + value);
  if (!showPopup) return;
  const std::string amount = "+" + engine::texts::number(value);
  show::textForPeers(object().position(), amount + "MP", cyan);
  show::text(object().position(), amount + engine::texts::translate("UI/Words/PopupMP"), cyan);
}

void Character::SpecialClassPoinsAdd(int value) {
  const int points = std::clamp(specialClassPoins + value, 0, std::max(specialClassPoinsMax, 0));
  if (points == specialClassPoins) return;
  specialClassPoins = points;
  OnSpecialClassPointsChanged();
}

void Character::OnSpecialClassPointsChanged() { RefreshCameraScreenEffects(); }

// --- Unlocks ---

void Character::AddUnlockProgress(UnlocksTypes type, const std::string& id) {
  AddUnlockProgress(prefixOf(type) + id);
}

void Character::AddUnlockProgress(const std::string& fullID) {
  if (fullID.find_first_not_of(" \t\r\n") != std::string::npos)
    _serializedUnlocks.push_back(fullID);
}

// A hero's values, calculated without a scene.
#include <gtest/gtest.h>

#include "game/heroes/character.h"
#include "game/items/equipment.h"

namespace {

using Perks = PerkEffectTypes;

// A hero with no strength, weapon or bonuses. The damage is that of bare hands.
struct HeroValues : testing::Test {
  Character hero;

  HeroValues() {
    hero.hpMax = hero.HP = 100;
    hero.attackDamage = 6;
  }
  void perk(Perks type, int value) { hero.PassiveSkills().AddParams(type, value); }
};

}  // namespace

TEST_F(HeroValues, damageGrowsWithStrengthByClass) {
  const struct {
    CharacterClasses heroClass;
    float damage;
  } cases[] = {{CharacterClasses::WARRIOR, 6 + 0.5f * 22}, {CharacterClasses::BERSERKER, 22.5f}};
  hero._attStrength = 20;
  hero.Att_Strength_Mod = -1;  // from a curse
  perk(Perks::stats_STR, 3);
  for (const auto& [heroClass, damage] : cases) {
    hero.charClass = heroClass;
    EXPECT_FLOAT_EQ(float(hero.Damage()), damage) << engine::enumName(heroClass);
    EXPECT_FLOAT_EQ(float(hero.DamageMiddle()), damage) << engine::enumName(heroClass);
  }
}

TEST_F(HeroValues, damageNeverFallsBelowATenth) {
  hero.damageMod_Value = -9;
  EXPECT_FLOAT_EQ(float(hero.Damage()), 0.1f);
}

TEST_F(HeroValues, damageIsRaisedStepByStep) {
  perk(Perks::special_dmg_lowHP, 50);
  EXPECT_FLOAT_EQ(float(hero.Damage()), 6) << "he is well";
  hero.HP = 49;
  EXPECT_FLOAT_EQ(float(hero.Damage()), 9);
  hero.damageMod = 0.5f;
  hero.damageModPersent = 30;
  hero.ring_maxDamagePercentMod = 20;
  EXPECT_FLOAT_EQ(float(hero.Damage()), 18);
}

TEST_F(HeroValues, weaponsCountByHandAndGrip) {
  const auto weapon = [](float damage) {
    const auto made = engine::makeAsset<SO_ItemWeapon>();
    made->_damageMin = made->_damageMax = damage;
    return made;
  };
  hero.charClass = CharacterClasses::BERSERKER;
  hero.eff_weaponTypeDmg_sword = 20;
  hero.ShieldWeapon = weapon(8);
  EXPECT_FLOAT_EQ(float(hero.WeaponDamage()), 4) << "the second weapon counts half";
  hero.Weapon = weapon(16);
  EXPECT_FLOAT_EQ(float(hero.WeaponDamage()), 20 * 1.2f);
  hero.Weapon->gripType = WeaponGrip::Bastard;
  perk(Perks::perk_bers_secWeaponDmg, 100);
  EXPECT_FLOAT_EQ(float(hero.WeaponDamage()), 24 * 1.5f);
  EXPECT_FLOAT_EQ(float(hero.DamageFull()), 6 + 24 * 1.5f);
  hero.damageModPersent = 50;
  hero.replaceDmg_Holy = 25;
  const DamageStruct whole = hero.DamageFull();
  EXPECT_FLOAT_EQ(float(whole), 6 * 1.5f + 24 * 2);
  EXPECT_FLOAT_EQ(whole.dmg_magic_light, 0.25f * float(whole));
}

TEST_F(HeroValues, eachElementCountsTheOnesBeforeIt) {
  hero.damageMod_fire = 0.5f;
  hero.damageMod_ice = 0.5f;
  hero.damageMod_dark = 0.1f;  // too small to count
  const DamageStruct damage = hero.MultiplyWithDamageMods(DamageStruct(10));
  EXPECT_FLOAT_EQ(damage.dmg_element_fire, 5);
  EXPECT_FLOAT_EQ(damage.dmg_element_ice, 7.5f);
  EXPECT_FLOAT_EQ(damage.dmg_magic_dark, 0);
}

TEST_F(HeroValues, perksRaiseOnlyTheirKindOfDamage) {
  perk(Perks::stats_DmgPercent_ElementalALL, 100);
  perk(Perks::stats_DmgPercent_ElemFire, 50);
  DamageStruct damage(c::DamageTypes::Phys_slash, 10, c::DamageTypes::Fire, 4);
  damage.dmg_element_ice = 1;
  hero.UpdateDamage(damage);
  EXPECT_FLOAT_EQ(damage.dmg_phys_slash, 10);
  EXPECT_FLOAT_EQ(damage.dmg_element_fire, 12);
  EXPECT_FLOAT_EQ(damage.dmg_element_ice, 2);
}

TEST_F(HeroValues, agilityQuickensArchersMost) {
  const struct {
    CharacterClasses heroClass;
    float speed;
  } cases[] = {{CharacterClasses::WARRIOR, 1.4f}, {CharacterClasses::ARCHER, 1.6f}};
  hero._attAgility = 40;
  for (const auto& [heroClass, speed] : cases) {
    hero.charClass = heroClass;
    EXPECT_FLOAT_EQ(hero.AttackSpeed(1, true), speed) << engine::enumName(heroClass);
  }
}

TEST_F(HeroValues, armourOfIntelligenceAndRings) {
  hero._attIntelegence = 10;
  hero.armorMod_phys = 3;
  hero.armorMod_magic = 2;
  hero.ring_defMod = 50;
  EXPECT_FLOAT_EQ(hero.ArmorDefence().armor_phys_light, 12);  // (5 + 3) × 1.5
  EXPECT_FLOAT_EQ(hero.ArmorDefence().armor_magic, 3);
  hero.charClass = CharacterClasses::WIZARD;
  EXPECT_FLOAT_EQ(hero.ArmorDefence().armor_phys_light, 19.5f);
}

TEST_F(HeroValues, extraHealthIsDrainedFromTheRingOn) {
  const struct {
    float ring, perk, cloak, value;
    float ringLeft, perkLeft, cloakLeft;
  } cases[] = {
      {4, 3, 5, -2, 2, 3, 5}, {4, 3, 5, -10, 0, 0, 2},        {4, 3, 5, -99, 0, 0, 0},
      {4, 3, 5, 6, 10, 3, 5}, {-1.5f, 3, 5, -2, -1.5f, 1, 5},  // a negative one is not drained
  };
  for (const auto& c : cases) {
    hero.ring_additionalHP = c.ring;
    hero.perk_bonusHP = c.perk;
    hero.perk_bonusHP_bonesCloak = c.cloak;
    hero.AddBonusHP(c.value);
    EXPECT_FLOAT_EQ(hero.ring_additionalHP, c.ringLeft) << c.value;
    EXPECT_FLOAT_EQ(hero.perk_bonusHP, c.perkLeft) << c.value;
    EXPECT_FLOAT_EQ(hero.perk_bonusHP_bonesCloak, c.cloakLeft) << c.value;
  }
}

TEST_F(HeroValues, levelsTakeMoreAndMore) {
  const struct {
    int level, needed;
  } cases[] = {{1, 200}, {10, 650}, {11, 1030}, {16, 1830}, {71, 17900}};
  for (const auto& [level, needed] : cases) EXPECT_EQ(Character::GetXPmax(level), needed) << level;
}

/*
 * Checks the arithmetic of DamageStruct, which splits damage into ten channels. Armour lowers them
 * first, then resistances, and further tests cover difficulty, text, comparison and moving damage
 * between channels. The armour tests start from 100 in each channel, so a result reads as the
 * percentage that gets through. The helpers list the channels in enum order, so one matcher can
 * compare them all.
 */
#include "game/combat/damage.h"

#include <gmock/gmock.h>

#include "game/dungeon/run/game_manager.h"

namespace {

using c::ArmorTypes;
using c::DamageTypes;

std::vector<float> channelsOf(const DamageStruct& damage) {
  std::vector<float> values;
  // The loop includes _none and relies on it being the last enumerator.
  for (int i = 0; i <= static_cast<int>(DamageTypes::_none); ++i)
    values.push_back(damage.GetDamageType(static_cast<DamageTypes>(i)));
  return values;
}

auto near(std::vector<float> expected) {
  return testing::Pointwise(testing::FloatNear(1e-3f), std::move(expected));
}

DamageStruct hundredEach() {
  DamageStruct damage;
  for (int i = 0; i <= static_cast<int>(DamageTypes::_none); ++i)
    damage.SetDamageType(static_cast<DamageTypes>(i), 100);
  return damage;
}

ArmorStruct lightAndHeavy(float light, float heavy) {
  ArmorStruct armor(ArmorTypes::Light, light);
  armor.armor_phys_heavy = heavy;
  return armor;
}

}  // namespace

TEST(Damage, isReducedByArmourThenByResistances) {
  ArmorStruct armor{ArmorTypes::Heavy, 195};
  armor.armor_magic = 70;
  armor.armor_elemental = 35;
  DamageStruct damage = hundredEach();

  // Heavy armour keeps off a third of its value from slashes and stabs, 195 / 3 = 65, but only 195
  // / 6.5 = 30 from blunt blows. Magic and elemental armour divide by 3.5, and untyped damage
  // passes whole.
  damage.UseArmor(armor, 0);
  EXPECT_THAT(channelsOf(damage), near({35, 35, 70, 80, 80, 80, 90, 90, 90, 100}));

  // Resistances work on what armour left, and a negative one adds damage: 80 × 1.5 = 120 for dark.
  damage.UseResist({.magic = 50, .light = 100, .dark = -50, .ice = 10, .electricity = 20});
  EXPECT_THAT(channelsOf(damage), near({35, 35, 70, 40, 0, 120, 90, 81, 72, 100}));
}

TEST(Damage, armourHasACapAndCanBeReducedBelowNothing) {
  const struct {
    const char* what;
    ArmorStruct armor;
    int reducePhys;
    float slash, pierc, bludge;
  } cases[] = {
      {"capped", {ArmorTypes::Heavy, 300}, 0, 10, 10, 53.846f},
      {"medium", {ArmorTypes::Medium, 91}, 0, 86, 74, 74},
      {"one kind pays all", {ArmorTypes::Light, 105}, 40, 90, 90, 74},
      {"two kinds pay half each", lightAndHeavy(50, 80), 40, 75.385f, 75.385f, 78.769f},
      {"more than there is", {ArmorTypes::Light, 10}, 75, 110, 110, 126},
  };
  // At most 90 percent is kept off, though 300 / 3 would be all. The reduction is shared by the
  // kinds worn: 50 and 80 lose 20 each, so a slash loses 30 / 6.5 + 60 / 3 = 24.6. Below zero
  // armour adds damage: 10 - 75 = -65 gives 110.
  for (const auto& [what, armor, reducePhys, slash, pierc, bludge] : cases) {
    DamageStruct damage = hundredEach();
    damage.UseArmor(armor, reducePhys);
    EXPECT_THAT(channelsOf(damage), near({slash, pierc, bludge, 100, 100, 100, 100, 100, 100, 100}))
        << what;
  }
}

TEST(Damage, armourIsWorthLessInHarderRuns) {
  GameManager run;
  GameManager::Instance = &run;
  run.ActualDifficulty(DifficultySettings::Levels::Inferno);
  EXPECT_EQ(DifficultySettings::GetDifficulty(), 2);
  // Difficulty scales the armour before the cap: 300 × 0.2 / 3 is 20 percent. Capping first would
  // give 0.18.
  EXPECT_FLOAT_EQ(DamageStruct::GetArmorResistMultipliers({ArmorTypes::Heavy, 300}, 0).physSlash,
                  0.2f);
}

TEST(Damage, armourIsShownAsPercent) {
  EXPECT_EQ(DamageStruct::FormatArmorResistPercent({ArmorTypes::Heavy, 65}, ArmorTypes::Heavy),
            "21.7/21.7/10.0%");
  EXPECT_EQ(DamageStruct::FormatArmorResistPercent({ArmorTypes::Magic, 35}, ArmorTypes::None),
            "10.0%");
  EXPECT_EQ(DamageStruct::FormatArmorResistPercent({}, ArmorTypes::None), "0.0%");
}

TEST(Damage, isWrittenLikeAllOtherNumbers) {
  // A half is rounded up, so 2.25 does not become 2.2.
  EXPECT_THAT(DamageStruct(2.25f).GetLocalizedDescription(), testing::EndsWith(": 2.3"));
  EXPECT_EQ(DamageStruct(DamageTypes::Fire, 1 / 3.f).ToString(),
            "[el_Fire: 0.3333333,  (float value: 0.3333333)]");
}

TEST(Damage, withoutATypeCountsInTheSumButNotInComparisons) {
  const DamageStruct untyped(DamageTypes::_none, 5);
  EXPECT_EQ(static_cast<float>(untyped), 5);
  // The comparison operators look only at typed channels, so use Equals where untyped damage
  // matters.
  EXPECT_FALSE(untyped > 0);
  EXPECT_TRUE(untyped == DamageStruct());
  EXPECT_FALSE(untyped.Equals({}));
  EXPECT_TRUE(untyped.Equals({DamageTypes::_none, 5}));
}

TEST(Damage, hasTheLargestTypedChannelAsItsMainOne) {
  const struct {
    DamageStruct damage;
    DamageTypes main;
  } cases[] = {
      {{}, DamageTypes::_none},
      {{DamageTypes::_none, 50}, DamageTypes::_none},
      {{DamageTypes::Fire, 5, DamageTypes::Phys_slash, 5}, DamageTypes::Phys_slash},
      {{DamageTypes::Phys_slash, 4, DamageTypes::Ice, 9}, DamageTypes::Ice},
  };
  for (const auto& [damage, main] : cases)
    EXPECT_EQ(damage.GetMainDamageType(), main) << damage.ToString();
}

TEST(Damage, canBeMovedIntoOneChannelAndLimited) {
  DamageStruct damage(DamageTypes::Phys_slash, 10, DamageTypes::Fire, 10);
  // The limit is filled in channel order, not in proportion: slashing takes 10 and fire gets the 2
  // left.
  EXPECT_THAT(channelsOf(damage.GetLimited(12)), near({10, 0, 0, 0, 0, 0, 2, 0, 0, 0}));
  EXPECT_THAT(channelsOf(damage.GetLimited(25)), near({10, 0, 0, 0, 0, 0, 10, 0, 0, 0}));
  EXPECT_THAT(channelsOf(damage.GetLimited(-1)), near(std::vector<float>(10, 0)));

  // A quarter of the slashing damage, 2.5, moves to fire, and the sum stays 20.
  damage.SpreadDamagePart(DamageTypes::Fire, 0.25f);
  EXPECT_THAT(channelsOf(damage), near({7.5f, 0, 0, 0, 0, 0, 12.5f, 0, 0, 0}));
}

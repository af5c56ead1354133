/*
 * Checks what CopyEffect carries from one effect to another, and the factors that
 * DifficultySettings gives for a level. Both work on plain values, without a scene or a creature.
 */
#include "game/combat/effects/effect_asset.h"

#include <gtest/gtest.h>

#include "game/combat/difficulty.h"

TEST(Effect, isCopiedWithoutSoundsAndDamageType) {
  Buff rage;
  rage.buffType = BuffTypes::Rage;
  rage._time = 8;
  rage._value = 25;
  rage._hidePopup = true;
  rage._OnUse_SFX.resize(2);
  rage.damageType(c::DamageTypes::Fire);
  rage.armorType(c::ArmorTypes::Heavy);

  Buff copy;
  // The source sets every field to something other than its default, so the checks can tell a
  // copied field from one left alone. The copy is also marked as an instance.
  copy.CopyEffect(rage);
  EXPECT_EQ(copy.buffType, BuffTypes::Rage);
  EXPECT_EQ(copy.value(), 25);
  EXPECT_EQ(copy.timeReal(), 8);
  EXPECT_EQ(copy.armorType(), c::ArmorTypes::Heavy);
  EXPECT_TRUE(copy.instance());

  EXPECT_EQ(copy.damageType(), c::DamageTypes::_none);
  EXPECT_TRUE(copy.OnUse_SFX().empty());
  EXPECT_FALSE(copy.hidePopup());
}

// Levels outside 0 to 2 are clamped, so 9 gives the row of 2 and -1 the row of 0. Armour is the
// one factor that falls as the level rises.
TEST(Difficulty, scalesByLevelAndTakesUnknownOnesForTheNearest) {
  const struct {
    int level;
    float enemyHealth, armor, experience, gold, quality;
    int perkPoints;
  } cases[] = {{0, 1, 1, 1, 1, 1, 1},
               {1, 4, 0.5f, 1.3f, 2, 1.5f, 2},
               {2, 7, 0.2f, 2, 3, 2, 3},
               {9, 7, 0.2f, 2, 3, 2, 3},
               {-1, 1, 1, 1, 1, 1, 1}};
  for (const auto& [level, enemyHealth, armor, experience, gold, quality, perkPoints] : cases) {
    EXPECT_FLOAT_EQ(DifficultySettings::GetEnemyHpModifier(level), enemyHealth) << level;
    EXPECT_FLOAT_EQ(DifficultySettings::GetPlayerArmorModifier(level), armor) << level;
    EXPECT_FLOAT_EQ(DifficultySettings::GetXpModifier(level), experience) << level;
    EXPECT_FLOAT_EQ(DifficultySettings::GetLootGoldCountModifier(level), gold) << level;
    EXPECT_FLOAT_EQ(DifficultySettings::GetLootQualityModifier(level), quality) << level;
    EXPECT_EQ(DifficultySettings::GetPerkPointsModifier(level), perkPoints) << level;
  }
}

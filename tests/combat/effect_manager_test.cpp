/*
 * Checks EffectManager, which keeps a hero's effects in a list and adds what they change to a
 * table of modifiers. Each test adds buffs to a manager built on the arena's hero, then reads the
 * list or the table after frames or hits.
 */
#include "game/unused/effect_manager.h"
#include "arena.h"

using engine::Ref;

class EffectManagerTest : public Arena {
 protected:
  Character& owner = hero();
  EffectManager manager{&owner};

  // Sets both the full time and the time left, so the buff is ready without further setup.
  static Ref<Buff> buff(BuffTypes type, float value, float seconds = 0) {
    const auto made = engine::makeAsset<Buff>();
    made->buffType = type;
    made->value(value);
    made->time(seconds);
    made->timeReal(seconds);
    return made;
  }
  int modifier(ModifierType type) const { return manager.modifiers.GetModifier(type); }
};

TEST_F(EffectManagerTest, aRenewedEffectIsListedOnceAndEndsWithItsFirstTime) {
  manager.AddEffect(buff(BuffTypes::XP_mod, 10, 0.5f));
  manager.AddEffect(buff(BuffTypes::XP_mod, 10, 5));
  EXPECT_EQ(manager.buffsList.size(), 1u);
  EXPECT_FLOAT_EQ(manager.buffsList[0]->time(), 5);
  // 30 frames are 0.6 seconds, past the first 0.5 but far from the renewed 5.
  frames(30);
  EXPECT_TRUE(manager.buffsList.empty());
  EXPECT_EQ(modifier(ModifierType::XpMod), 10) << "what it changed stays";
}

TEST_F(EffectManagerTest, buffsFillTheirModifiers) {
  manager.AddEffect(buff(BuffTypes::Blood, 3));
  manager.AddEffect(buff(BuffTypes::SpeedMoveAndFight, 20));
  auto fire = buff(BuffTypes::damageMod, 7);
  fire->damageType(c::DamageTypes::Fire);
  manager.AddEffect(fire);
  // The 7 of fire damage goes to its own modifier, so this one holds only the 10 from Blood.
  EXPECT_EQ(modifier(ModifierType::DamageMod), 10);
  EXPECT_EQ(modifier(ModifierType::HpMod), -10);
  EXPECT_EQ(modifier(ModifierType::MoveSpeedMod), 20);
  EXPECT_EQ(modifier(ModifierType::FightSpeedMod), 20);
  EXPECT_EQ(modifier(ModifierType::DamageModFire), 7);
}

TEST_F(EffectManagerTest, rageGrowsWithEveryHit) {
  const auto rage = buff(BuffTypes::Rage, 5, 60);
  rage->_customSO = buff(BuffTypes::damageMod, 0);
  manager.AddEffect(rage);
  for (int i = 0; i < 3; ++i) owner.OnDamageEvent();
  ASSERT_TRUE(manager.BuffsContainsType(BuffTypes::damageModRage));
  // Three hits of 5 add up in a separate effect, not in Rage itself.
  EXPECT_FLOAT_EQ(manager.BuffsGet(BuffTypes::damageModRage)->value(), 15);
  manager.RemoveEffect(BuffTypes::Rage);
  EXPECT_FALSE(manager.BuffsContainsType(BuffTypes::Rage));
}

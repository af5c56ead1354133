#include "game/combat/effects/effect_asset.h"
#include "game/heroes/control/charge_time.h"
#include "game/heroes/control/skill_slots.h"
#include "tests/input/duel.h"

using engine::Ref;

TEST_F(Duel, powerGrowsWhileTheButtonIsHeld) {
  const auto hero = enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  hero->characterSkillHolder_Str.lvl = 3;
  fake::mouseMove({1200, 360});
  frames(20);
  const auto damageAfter = [&](int heldFrames) {
    hero->_creature->ST_cur(30);
    const float before = target->HP;
    fake::mouseButton(1, true);
    frames(heldFrames);
    fake::mouseButton(1, false);
    frames(60);
    return before - target->HP;
  };
  const float tap = damageAfter(2), first = damageAfter(30), second = damageAfter(60);
  EXPECT_GT(tap, 0);
  EXPECT_GT(second, tap);
  EXPECT_GT(second, first * 0.9f);
  EXPECT_FALSE(hero->anim->getBool("charge_meleePower"));

  hero->_creature->ST_cur(0);
  hero->_creature->st_reg = 0;
  fake::mouseButton(1, true);
  frames(40);
  EXPECT_EQ(hero->characterSkillHolder_Str.chargeCounter, 0) << "nothing grows without stamina";
}

TEST_F(Duel, aChargeThatIsPaidForAlwaysStrikes) {
  const auto hero = enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  const struct {
    const char* when;
    int heldFrames;
    bool attackIsHeld;
  } cases[] = {{"let go right after the payment", 18, false},
               {"let go while the attack button waits", 80, true}};
  for (const auto& [when, heldFrames, attackIsHeld] : cases) {
    SCOPED_TRACE(when);
    hero->_creature->ST_cur(30);
    fake::mouseButton(1, true);
    frames(2);
    fake::mouseButton(0, attackIsHeld);
    frames(heldFrames - 2);
    ASSERT_NE(hero->characterSkillHolder_Str.chargeCounter, 0);
    const float before = target->HP;
    fake::mouseButton(1, false);
    frames(2);
    EXPECT_LT(target->HP, before);
    fake::mouseButton(0, false);
    frames(60);
  }
}

TEST_F(Duel, afterAHitBreaksOffAChargeAButtonMustGoUpFirst) {
  const auto hero = enter("CharacterWarrior");
  fake::mouseButton(1, true);
  frames(30);
  hero->_creature->GetDamageState();
  fake::mouseButton(0, true);
  frames(60);
  EXPECT_EQ(hero->anim->state(), "Idle");
  fake::mouseButton(1, false);
  frames(2);
  EXPECT_TRUE(hero->anim->state().starts_with("Attack"));
}

TEST_F(Duel, anArcherHidesOnceForEachPressAndAShotEndsIt) {
  const auto hero = enter("CharacterArcher");
  const auto target = dummy({2, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  fake::mouseButton(2, true);
  frames(40);
  fake::mouseButton(0, true);
  frames(40);
  EXPECT_TRUE(hero->stealth);
  EXPECT_EQ(target->HP, target->hpMax) << "its button is still down";
  fake::mouseButton(2, false);
  frames(60);
  EXPECT_LT(target->HP, target->hpMax);
  EXPECT_FALSE(hero->stealth);
}

TEST_F(Duel, evenATapOfAHeldSkillStrikesOnce) {
  const struct {
    const char* hero;
    int button;
  } cases[] = {{"CharacterBerserker", 1}, {"CharacterWizard", 2}};
  fake::mouseMove({1200, 360});
  for (const auto& [name, button] : cases) {
    SCOPED_TRACE(name);
    const auto hero = enter(name);
    const auto target = dummy({0.9f, 0});
    frames(20);
    fake::mouseButton(button, true);
    frames(2);
    fake::mouseButton(button, false);
    frames(20);
    const float first = target->HP;
    EXPECT_LT(first, target->hpMax);
    fake::mouseButton(0, true);
    frames(40);
    fake::mouseButton(0, false);
    EXPECT_LT(target->HP, first);
    leave(hero, target);
  }
}

TEST_F(Duel, interruptedHidingLeavesNoHalfOfIt) {
  for (const bool hides : {true, false})
    for (const char* end : {"roll", "hit", "stun"}) {
      SCOPED_TRACE(testing::Message() << end << (hides ? " as she hides" : " as she comes out"));
      const auto hero = enter("CharacterArcher");
      const auto press = [&] {
        fake::mouseButton(2, true);
        frames(2);
        fake::mouseButton(2, false);
      };
      if (!hides) press(), frames(40);
      ASSERT_EQ(hero->stealth, !hides);
      press();
      if (end == std::string("roll")) {
        fake::key("W", true);
        fake::key("Space", true);
      } else if (end == std::string("hit")) {
        hero->_creature->GetDamageState();
      } else {
        hero->_creature->AddEffect(hero->_creature->stuning);
      }
      frames(2);
      fake::key("W", false);
      fake::key("Space", false);
      frames(60);
      const CharacterSkillHolder& hiding = hero->characterSkillHolder_Spec;
      EXPECT_EQ(hero->stealth, hiding.wasPressed);
      EXPECT_EQ(hero->IsSkillActive(&hiding), hiding.wasPressed);
      if (!hides) EXPECT_FALSE(hero->stealth);
      leave(hero);
    }
}

TEST_F(Duel, aButtonStillHeldContinuesAfterAStun) {
  const auto hero = enter("CharacterWarrior");
  const Ref<Creature> body = hero->_creature;
  hero->characterSkillHolder_Str.lvl = 3;
  for (const int button : {1, 2}) {
    SCOPED_TRACE(button);
    fake::mouseButton(button, true);
    frames(20);
    body->AddEffect(body->stuning);
    frames(10);
    EXPECT_TRUE(hero->activeSkills.empty());
    while (body->BuffsContainsType(DebuffTypes::Stun)) frames();
    frames(20);
    EXPECT_TRUE(hero->IsSkillActive(SkillType(button)));
    fake::mouseButton(button, false);
    frames(60);
  }
}

TEST_F(Duel, aHeldSwitchDoesNotTurnBackByItself) {
  const int pad = fake::connectPad();
  for (const bool byPad : {false, true})
    for (const bool pauses : {false, true}) {
      SCOPED_TRACE(testing::Message() << byPad << pauses);
      FileBasedPrefs::SetInt("input", int(byPad ? InputTypes::GAMEPAD : InputTypes::PC));
      const auto hero = enter("CharacterArcher");
      const auto hold = [&](bool down, int thenFrames) {
        byPad ? fake::padButton(pad, "b", down) : fake::mouseButton(2, down);
        frames(thenFrames);
      };
      hold(true, 20);
      ASSERT_TRUE(hero->stealth);
      if (pauses) {
        slots::releaseSpecialButton(*hero);
        run.screenState = GameManager::ScreenStates::PAUSE;
        frames(5);
        run.screenState = GameManager::ScreenStates::GAME;
      } else {
        hero->_creature->AddEffect(hero->_creature->stuning);
        while (hero->_creature->BuffsContainsType(DebuffTypes::Stun)) frames();
      }
      frames(20);
      EXPECT_TRUE(hero->stealth);
      run.screenState = GameManager::ScreenStates::PAUSE;
      hold(false, 5);
      run.screenState = GameManager::ScreenStates::GAME;
      hold(true, 20);
      EXPECT_FALSE(hero->stealth) << "a new press";
      hold(false, 1);
      leave(hero);
    }
}

// The stagger may come in the very frame in which the next attack was to begin.
TEST_F(Duel, aHeldAttackContinuesAfterAStagger) {
  const auto hero = enter("CharacterWarrior");
  const auto target = dummy({1.1f, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  for (int moment = 0; moment < 25; ++moment) {
    fake::mouseButton(0, true);
    frames(20 + moment);
    hero->_creature->GetDamageState();
    frames(90);
    const float before = target->HP;
    frames(60);
    EXPECT_LT(target->HP, before) << moment;
    fake::mouseButton(0, false);
    frames(60);
  }
}

TEST(Charging, isFasterForTheAgileButNeverInstant) {
  const struct {
    float base;
    int agility, mod;
    float expected;
  } cases[] = {{1, 0, 0, 1}, {1, 100, 0, 0.5f}, {1, 100, 20, 0.4f}, {0.6f, 100, 0, 0.35f}};
  for (const auto& [base, agility, mod, expected] : cases)
    EXPECT_FLOAT_EQ(chargeSegment(base, chargeTimeFactor(agility, mod)), expected) << agility;
}

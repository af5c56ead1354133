#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/variable.h"
#include "game/heroes/control/charge_time.h"
#include "game/heroes/control/skill_slots.h"
#include "game/items/equipment.h"
#include "tests/input/duel.h"

using engine::Ref;
using engine::Vec2;

TEST_F(Duel, pressesActInTheirOwnFrame) {
  const auto hero = enter("CharacterWarrior");
  const auto anim = hero->get<engine::Animator>();
  fake::key("D", true);
  frames();
  EXPECT_GT(place(hero).x, 0.03f);
  fake::key("D", false);
  frames();
  const Vec2 stopped = place(hero);
  frames();
  EXPECT_EQ(place(hero), stopped);
  fake::mouseButton(0, true);
  frames();
  EXPECT_TRUE(anim->state().starts_with("Attack"));
  fake::key("Space", true);
  fake::key("W", true);
  frames();
  EXPECT_EQ(anim->state(), "Roll") << "a roll breaks off a blow";
}

TEST_F(Duel, twoPlayersLeadTheirOwnHeroes) {
  const int pad = fake::connectPad();
  keys.TrySetGamepadAsSecondPlayer();
  keys.AddPlayer();
  keys.ActivatePlayersAll(true);
  const auto first = enter("CharacterWarrior"), second = enter("CharacterArcher", {6, 0}, 1);
  fake::key("A", true);
  fake::padAxis(pad, "lefty", 1);
  fake::padButton(pad, "x", true);
  frames(5);
  EXPECT_LT(place(first).x, -0.1f);
  EXPECT_EQ(place(first).y, 0);
  EXPECT_GT(place(second).y, 0.1f);
  EXPECT_EQ(second->get<engine::Animator>()->state(), "Shot");
  EXPECT_EQ(first->get<engine::Animator>()->state(), "Walk");

  fake::padAxis(pad, "rightx", 1);
  frames(60);
  EXPECT_NEAR(second->object().angle(), 0, 5) << "the right stick aims";
}

TEST_F(Duel, whetherAHeroLocksOnIsUpToTheDeviceInHisPlayersHands) {
  const int pad = fake::connectPad();
  keys.TrySetGamepadAsSecondPlayer();
  keys.AddPlayer();
  keys.ActivatePlayersAll(true);
  FileBasedPrefs::SetInt("autoTarget", 0);  // with a gamepad he does all the same
  const auto first = enter("CharacterWarrior"), second = enter("CharacterWarrior", {20, 0}, 1);
  dummy({0, -1.5f});
  dummy({20, -1.5f});
  fake::mouseMove({640, 700});
  frames(10);
  EXPECT_FALSE(first->playerTarget);
  EXPECT_TRUE(second->playerTarget);

  fake::key("Left Ctrl", true);
  fake::padAxis(pad, "leftx", 1);
  frames(25);
  EXPECT_LT(second->object().forward().y, -0.5f) << "the first player's button is not his";
  fake::padButton(pad, "leftshoulder", true);
  frames(25);
  EXPECT_GT(second->object().forward().x, 0.9f);
}

// A pointer aims for itself; without one, who shoots needs targets that stand farther away.
TEST_F(Duel, whoShootsWithoutAPointerLocksOnFromAfar) {
  fake::connectPad();
  keys.TrySetGamepadAsSecondPlayer();
  keys.AddPlayer();
  keys.ActivatePlayersAll(true);
  const struct {
    const char* hero;
    int player;
    bool locks;
  } cases[] = {{"CharacterArcher", 0, false},  {"CharacterArcher", 1, true},
               {"CharacterWizard", 1, true},   {"CharacterNecromancer", 1, true},
               {"CharacterWarrior", 1, false}, {"CharacterBerserker", 1, false}};
  fake::mouseMove({640, 700});
  float x = 0;
  for (const auto& [name, player, locks] : cases) {
    x += 20;
    const auto hero = enter(name, {x, 0}, player);
    dummy({x, -3.4f});
    frames(30);
    EXPECT_EQ(bool(hero->playerTarget), locks) << name << " of player " << player;
    run.playerList.clear();
    destroy(Ref(&hero->object()));
  }
}

TEST_F(Duel, aTapStrikesOnceAndAHeldButtonGoesOn) {
  const auto hero = enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  const auto blowsIn = [&](int held, int total) {
    int blows = 0;
    float before = target->HP;
    for (int i = 0; i < total; ++i) {
      fake::mouseButton(0, i < held);
      frames();
      blows += target->HP < before;
      before = target->HP;
    }
    return blows;
  };
  fake::mouseMove({1200, 360});
  frames(20);
  EXPECT_EQ(blowsIn(1, 60), 1);
  const int many = blowsIn(100, 100);
  EXPECT_GE(many, 3);
  EXPECT_LE(many, 6);
}

TEST_F(Duel, aSecondSkillWaitsForTheBlowOfTheFirst) {
  const auto hero = enter("CharacterWarrior");
  hero->characterSkillHolder_Str.skill =
      engine::resources::find<CharacterSkill>("skill_strAtck360");
  EXPECT_TRUE(hero->UseSkill(hero->characterSkillHolder_Spd, true, false));
  EXPECT_TRUE(hero->IsPendingAnimSkill(&hero->characterSkillHolder_Spd));
  frames(6);  // the pause after the press is over, the blade still on its way
  EXPECT_FALSE(hero->UseSkill(hero->characterSkillHolder_Str, true, false));
  frames(40);
  EXPECT_FALSE(hero->IsPendingAnimSkill(&hero->characterSkillHolder_Spd));
  EXPECT_TRUE(hero->UseSkill(hero->characterSkillHolder_Str, true, false));

  hero->get<engine::Animator>()->speed = 0;  // its blow never comes
  frames(70);
  hero->UseSkill(hero->characterSkillHolder_Str, false, false);
  EXPECT_TRUE(hero->UseSkill(hero->characterSkillHolder_Spd, true, false));
}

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

TEST_F(Duel, theShieldWaitsForTheAttack) {
  const auto hero = enter("CharacterWarrior");
  const int pad = fake::connectPad();
  for (const bool byPad : {false, true}) {
    SCOPED_TRACE(byPad);
    FileBasedPrefs::SetInt("input", int(byPad ? InputTypes::GAMEPAD : InputTypes::PC));
    const auto press = [&](int slot, bool down, int thenFrames) {
      byPad ? fake::padButton(pad, slot == 0 ? "x" : "b", down) : fake::mouseButton(slot, down);
      frames(thenFrames);
    };
    press(0, true, 5);
    press(2, true, 60);
    EXPECT_FALSE(hero->anim->getBool("Block")) << "the held attack comes first";
    press(0, false, 40);
    EXPECT_TRUE(hero->anim->getBool("Block"));
    press(2, false, 20);
    press(2, true, 1);
    EXPECT_TRUE(hero->anim->getBool("Block"));
    press(2, false, 20);
    EXPECT_FALSE(hero->anim->getBool("Block"));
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

TEST_F(Duel, aTappedHeavyBlowStaysHeavyWhenTheNextFollows) {
  const auto hero = enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  fake::mouseButton(1, true);
  frames(2);
  fake::mouseButton(1, false);
  frames(5);
  fake::mouseButton(0, true);
  const float before = hero->_creature->ST;
  while (target->HP == target->hpMax) frames();
  EXPECT_GT(before - hero->_creature->ST, 4) << "it has the heavy one's price";
}

TEST_F(Duel, whoLetsGoOfAButtonNeverFightsOn) {
  using enum GameManager::ScreenStates;
  const auto hero = enter("CharacterWarrior");
  const auto nothing = [] {};
  const auto fights = [&] { return hero->anim->state() != "Idle" || hero->anim->getBool("Block"); };
  const struct {
    const char* when;
    std::function<void()> before, after;
  } cases[] = {
      {"right behind a window", [&] { run.ChangeState(PAUSE), run.ChangeState(GAME); }, nothing},
      {"in a window", [&] { run.ChangeState(PAUSE); }, [&] { run.ChangeState(GAME); }},
      {"on the stairs", [] { GameManager::Instance = {}; }, [&] { GameManager::Instance = &run; }},
      {"in somebody's grip", [&] { hero->Staing(0); }, [&] { hero->Staing(1); }}};
  for (const auto& [when, before, after] : cases)
    for (const int button : {0, 2}) {
      SCOPED_TRACE(testing::Message() << when << ", button " << button);
      fake::mouseButton(button, true);
      frames(10);
      EXPECT_TRUE(fights());
      before();
      fake::mouseButton(button, false);
      frames(2);
      after();
      frames(60);
      EXPECT_FALSE(fights());
    }
  for (const bool down : {true, false}) fake::mouseButton(0, down);  // between two frames
  frames();
  EXPECT_TRUE(fights());
  frames(60);
  EXPECT_FALSE(fights());
}

TEST_F(Duel, aTapOfTheShieldDoesNotHoldUpTheNextBlow) {
  enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  fake::mouseButton(2, true);
  frames();
  fake::mouseButton(2, false);
  fake::mouseButton(0, true);
  frames(30);
  EXPECT_LT(target->HP, target->hpMax);
}

TEST_F(Duel, aBlowThatNeverComesHoldsUpNobody) {
  const auto tap = [this](int button, int held) {
    fake::mouseButton(button, true);
    frames(held);
    fake::mouseButton(button, false);
  };
  const auto roll = [&](Ref<PlayerController> hero) {
    fake::key("W", true);
    fake::key("Space", true);
    frames();
    fake::key("W", false);
    fake::key("Space", false);
    while (!hero->canMove) frames();
  };
  const struct {
    const char *when, *hero;
    std::function<void(Ref<PlayerController>)> before;
    int next;  // the button that he presses then
  } cases[] = {
      {"a roll breaks off a swing", "CharacterWarrior", [&](auto hero) { tap(0, 3), roll(hero); },
       2},
      {"a roll breaks off a heavy blow", "CharacterWarrior",
       [&](auto hero) { tap(1, 3), frames(2), roll(hero); }, 0},
      {"a hit breaks off a swing", "CharacterWarrior",
       [&](auto hero) { tap(0, 3), hero->_creature->GetDamageState(), frames(20); }, 1},
      {"no mana for a tap", "CharacterNecromancer",
       [&](auto hero) { hero->_creature->ST = 0, tap(2, 3), frames(5), hero->_creature->ST = 30; },
       0},
      {"the button was held for something else", "CharacterNecromancer",
       [&](auto) { tap(2, 42), frames(2); }, 0},
  };
  for (const auto& [when, name, before, next] : cases) {
    SCOPED_TRACE(when);
    const auto hero = enter(name);
    hero->characterSkillHolder_Str.lvl = 3;
    frames(5);
    before(hero);
    fake::mouseButton(next, true);
    for (int i = 0; i < 10 && !hero->IsSkillActive(SkillType(next)); ++i) frames();
    EXPECT_TRUE(hero->IsSkillActive(SkillType(next)));
    fake::mouseButton(next, false);
    run.playerList.clear();
    destroy(Ref(&hero->object()));
    frames(2);
  }
}

TEST_F(Duel, aBlowThatAHitForestalledNeverComes) {
  const auto hero = enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  hero->_creature->GetDamageState();
  frames(2);
  fake::mouseButton(0, true);
  frames(2);
  fake::mouseButton(0, false);
  ASSERT_TRUE(hero->IsSkillActive(SkillType::SpeedAttack));
  hero->_creature->GetDamageState();
  frames(60);
  EXPECT_EQ(target->HP, target->hpMax);
}

TEST_F(Duel, aFriendsNextPressCountsBeforeHisLastBlowHasFallenHere) {
  const auto hero = enter("CharacterWarrior");
  for (const SkillType slot : {SkillType::SpeedAttack, SkillType::SpecialSkill}) {
    hero->UseSkill(slot, true, true);
    EXPECT_TRUE(hero->IsSkillActive(slot));
    hero->UseSkill(slot, false, true);
  }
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
    run.playerList.clear();
    destroy(Ref(&hero->object()));
    destroy(Ref(&target->object()));
    frames(2);
  }
}

TEST_F(Duel, whatEndsAnArchersHidingTooEarlyLeavesNoHalfOfIt) {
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
      run.playerList.clear();
      destroy(Ref(&hero->object()));
      frames(2);
    }
}

TEST_F(Duel, whatIsStillHeldGoesOnAfterAStun) {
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
        slots::letGoOfSpecial(*hero);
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
      run.playerList.clear();
      destroy(Ref(&hero->object()));
      frames(2);
    }
}

TEST(Charging, isFasterForTheAgileButNeverInstant) {
  const struct {
    float base;
    int agility, mod;
    float expected;
  } cases[] = {{1, 0, 0, 1}, {1, 100, 0, 0.5f}, {1, 100, 20, 0.4f}, {0.6f, 100, 0, 0.35f}};
  for (const auto& [base, agility, mod, expected] : cases)
    EXPECT_FLOAT_EQ(chargeSegment(base, quickness(agility, mod)), expected) << agility;
}

TEST_F(Duel, aRollCostsStaminaProtectsAndStopsAtWalls) {
  const auto hero = enter("CharacterWarrior");
  const auto rolls = [&] {
    fake::key("D", true);
    fake::key("Space", true);
    frames();
    const float began = hero->_creature->ST;
    EXPECT_TRUE(hero->_creature->Immortal);
    EXPECT_FALSE(hero->canMove);
    fake::key("Space", false);
    fake::key("D", false);
    frames(12);
    EXPECT_TRUE(hero->_creature->Immortal) << "until the blow that he saw coming has fallen";
    frames(15);
    EXPECT_FALSE(hero->_creature->Immortal);
    EXPECT_TRUE(hero->canMove);
    return began;
  };
  EXPECT_LT(rolls(), 27);
  EXPECT_NEAR(place(hero).x, 2.2f, 0.15f);

  wall({4.2f, 0}, {1, 4});
  rolls();
  const float reach = hero->get<engine::CircleCollider>()->bounds().width / 2;
  EXPECT_NEAR(place(hero).x, 3.7f - reach, 0.03f);

  fake::key("Space", true);
  frames();
  EXPECT_TRUE(hero->canMove) << "where to?";
  run.veterans = 0;
  fake::key("Space", false);
  fake::key("A", true);
  frames();
  fake::key("Space", true);
  frames();
  EXPECT_TRUE(hero->canMove) << "he has not learned it yet";
}

// All walls of a floor are one object.
TEST_F(Duel, theWallThatARollMeetsEndsIt) {
  const auto hero = enter("CharacterWarrior");
  const float body = hero->get<engine::CircleCollider>()->bounds().width / 2;
  const auto walls = wall({-body - 0.505f, 0}, {1, 4});  // he stands with his back to it
  walls->tag = "Wall";
  engine::BoxCollider& ahead = walls->add<engine::BoxCollider>();
  ahead.size({1, 4});
  ahead.offset({body + 2.505f, 0});
  fake::key("D", true);
  fake::key("Space", true);
  frames();
  fake::key("Space", false);
  int tumbling = 0;
  for (int frame = 0; frame < 40 && !hero->canMove; ++frame) {
    const float before = place(hero).x;
    frames(1);
    tumbling += place(hero).x == before;
  }
  EXPECT_NEAR(place(hero).x, 1.5f - body, 0.03f);
  EXPECT_LE(tumbling, 2);

  frames(60);
  fake::key("Space", true);
  frames();
  fake::key("Space", false);
  frames(8);
  EXPECT_FALSE(hero->canMove) << "who stands at it already can dodge a blow there";
}

TEST_F(Duel, aTrainedRollHurtsOnceAllWhomItTouches) {
  const auto hero = enter("CharacterWarrior");
  hero->get<Character>()->PassiveSkills().AddParams(PerkEffectTypes::special_dashDmg, 100);
  struct {
    Vec2 at;
    int blows;
    Ref<Mob> who = {};
    float health = 10000;
  } others[] = {{{-0.7f, 0}, 1}, {{1.8f, 0.33f}, 1}, {{1.8f, -0.33f}, 1}, {{1.8f, 3}, 0}};
  for (auto& other : others) other.who = dummy(other.at);
  fake::key("D", true);
  fake::key("Space", true);
  for (int frame = 0; frame < 30; ++frame) {
    frames(1);
    for (auto& other : others)
      if (const float left = other.who->HP; left < std::exchange(other.health, left)) --other.blows;
  }
  for (const auto& other : others) EXPECT_EQ(other.blows, 0) << other.at.x << " " << other.at.y;

  hero->_creature->alive = false;
  hero->get<Character>()->SetGhostState();
  hero->object().position({});
  fake::key("Space", false);
  frames();
  fake::key("Space", true);
  frames(30);
  EXPECT_GT(place(hero).x, 2) << "a ghost passes through them";
  for (const auto& other : others) EXPECT_GE(other.who->HP, other.health);
}

// An orb gives him some health, but not his life.
TEST_F(Duel, aGhostDrinksNoPotions) {
  const auto hero = enter("CharacterWarrior")->get<Character>();
  const auto potion = engine::as<SO_ItemUsable>(
      Character::ItemCopy(engine::resources::find<SO_Item>("healthPotion")));
  hero->usablesSize = 1;
  hero->inventory = {potion};
  hero->usables = {potion};
  for (const bool lives : {false, true}) {
    hero->alive = lives;
    hero->HP = 5;
    dispatcher.UseSlotButton(0, 0);
    EXPECT_EQ(hero->inventory.empty(), lives);
  }
}

TEST_F(Duel, aMenuSwallowsPressesButNotThoseOfOtherPlayers) {
  const auto hero = enter("CharacterWarrior");
  run.screenState = GameManager::ScreenStates::PAUSE;  // online, time runs on
  dispatcher.SpdAttackPress(true);
  dispatcher.StrAttackPress(true);
  dispatcher.SpecAttackPress(true);
  EXPECT_TRUE(hero->activeSkills.empty());
  dispatcher.BlockCharacter(hero->get<Character>(), true, true);
  EXPECT_TRUE(hero->IsSkillActive(SkillType::SpecialSkill)) << "what another player sends counts";
  dispatcher.BlockCharacter(hero->get<Character>(), false, true);
  frames(30);
  for (const char* key : {"D", "Space"}) fake::key(key, true);
  frames(10);
  EXPECT_LT(place(hero).x, 0.5f) << "he rolls";
}

TEST_F(Duel, overTheInterfaceAKeyStrikesAndAClickDoesNot) {
  auto bindings = KeyBinding::GetPlayer()->bindings();
  bindings.push_back({.action = "AttackMain", .element = "Q"});
  KeyBinding::GetPlayer()->bind(bindings);
  const auto page = engine::createObject("page");
  page->add<engine::RectTransform>();
  page->add<engine::Canvas>();
  page->add<engine::Image>();
  enter("CharacterWarrior");
  const auto target = dummy({0.9f, 0});
  fake::mouseMove({1200, 360});
  frames(20);
  ASSERT_TRUE(engine::pointer::isOverInterface());
  for (const bool byKey : {false, true}) {
    const float before = target->HP;
    for (const bool down : {true, false}) {
      byKey ? fake::key("Q", down) : fake::mouseButton(0, down);
      frames(30);
    }
    EXPECT_EQ(target->HP < before, byKey);
  }
  const float before = target->HP;
  fake::mouseButton(0, true);
  frames(2);
  engine::destroy(page);  // as a button that is used up
  frames(30);
  EXPECT_EQ(target->HP, before);
  fake::mouseButton(0, false);
}

TEST_F(Duel, aGamepadStepsOverEmptyQuickSlotsAndUsesTheChosenOne) {
  FileBasedPrefs::SetInt("input", int(InputTypes::GAMEPAD));
  const int pad = fake::connectPad();
  const auto hero = enter("CharacterWarrior")->get<Character>();
  const auto first = engine::makeAsset<SO_ItemUsable>(), last = engine::makeAsset<SO_ItemUsable>();
  first->count = last->count = 3;
  hero->usablesSize = 3;
  hero->usables = {first, nullptr, last};
  const auto press = [&](const char* button) {
    for (const bool down : {true, false}) {
      fake::padButton(pad, button, down);
      frames(2);
    }
  };
  for (const char* button : {"dpright", "dpup", "dpleft", "dpup", "dpup"}) press(button);
  EXPECT_EQ(first->count, 1);
  EXPECT_EQ(last->count, 2);
  frames(30);
  hero->usables[0] = nullptr;  // he has sold it
  press("dpup");
  EXPECT_EQ(last->count, 1);
  hero->usables[0] = first;
  for (const char* button : {"dpup", "dpup"}) press(button);  // he has looked only once
  EXPECT_EQ(first->count, 1);
}

TEST_F(Duel, aClickOfTheStickMakesHimRunUntilItRests) {
  FileBasedPrefs::SetInt("input", int(InputTypes::GAMEPAD));
  FileBasedPrefs::SetInt("inp_gamepadManualSprint", 0);
  const int pad = fake::connectPad();
  const auto hero = enter("CharacterWarrior");
  fake::padAxis(pad, "leftx", 1);
  for (const bool down : {true, false}) {
    fake::padButton(pad, "leftstick", down);
    frames(3);
  }
  EXPECT_TRUE(hero->run);
  for (const float tilt : {0.f, 1.f}) {
    fake::padAxis(pad, "leftx", tilt);
    frames(3);
  }
  EXPECT_FALSE(hero->run);
}

TEST_F(Duel, whoHasRunOutOfBreathMustLetGoFirst) {
  const auto hero = enter("CharacterWarrior");
  fake::key("D", true);
  fake::key("Left Shift", true);
  frames(3);
  EXPECT_TRUE(hero->run);
  hero->_creature->ST_cur(0.5f);
  frames();
  EXPECT_FALSE(hero->run);
  hero->_creature->ST_cur(20);
  frames(2);
  EXPECT_FALSE(hero->run);
  fake::key("Left Shift", false);
  frames();
  fake::key("Left Shift", true);
  frames();
  EXPECT_TRUE(hero->run);
}

TEST_F(Duel, heTurnsToThePointerUnlessHeRuns) {
  const auto hero = enter("CharacterArcher");
  engine::createObject("camera")->add<engine::CameraView>();
  fake::mouseMove({640, 700});
  fake::key("Left Shift", true);
  frames(60);
  EXPECT_NEAR(hero->object().angle(), 0, 1);
  fake::key("Left Shift", false);
  frames(60);
  EXPECT_NEAR(hero->object().angle(), 90, 5);
}

TEST_F(Duel, heFacesHisTargetUntilThePlayerWantsOtherwise) {
  const auto hero = enter("CharacterWarrior");
  dummy({0, 1.5f});
  fake::key("D", true);
  frames(60);
  fake::key("D", false);
  fake::key("A", true);
  frames(60);
  EXPECT_TRUE(hero->playerTarget);
  EXPECT_NEAR(hero->object().angle(), 90, 30) << "he walks sideways";
  fake::key("A", false);
  FileBasedPrefs::SetInt("autoTarget", 0);
  hero->playerTarget = nullptr;
  fake::key("D", true);
  frames(60);
  EXPECT_FALSE(hero->playerTarget);
}

TEST_F(Duel, theStuckReturnToFreeGround) {
  const auto hero = enter("CharacterWarrior", {5, 0});
  frames(55);
  wall({60, 0}, {60, 60});
  hero->rigid->kind(engine::Body::Kind::Kinematic);  // else he is pushed out at once
  hero->object().position({60, 0});
  frames(55);
  EXPECT_GT(place(hero).x, 50) << "it may be nothing";
  frames(55);
  EXPECT_NEAR(place(hero).x, 5, 0.1f);

  hero->ResetLastStablePosition();
  hero->object().position({60, 29.5f});
  hero->CheckStablePosition();
  EXPECT_EQ(place(hero), Vec2(60, 29.5f)) << "the way back is forgotten";
  hero->needResetPos = false;
  for (int second = 0; second < 19; ++second) hero->CheckStablePosition();
  EXPECT_FALSE(hero->needResetPos);
  for (int second = 0; second < 40 && !hero->needResetPos; ++second) hero->CheckStablePosition();
  EXPECT_TRUE(hero->needResetPos) << "there is room not far away";
}

TEST_F(Duel, wornThingsBringTheirSkills) {
  const auto hero = enter("CharacterWarrior");
  const auto character = hero->get<Character>();
  const auto classSkill = hero->characterSkillHolder_Spd.skill;
  const auto other = engine::resources::find<CharacterSkill>("skill_spdAtckStun");
  ASSERT_TRUE(classSkill && other && classSkill != other);
  character->_attIntelegence = 9;

  const auto weapon = engine::makeAsset<SO_ItemWeapon>();
  weapon->defaultSkill = other;
  weapon->defSkillStat = CharacterStats::INT;
  weapon->weaponType = character->weaponType;
  character->Weapon = weapon;
  hero->LoadDefault(false);
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, classSkill) << "his own weapon changes nothing";
  weapon->weaponType = WeaponTypes::bows;
  hero->LoadDefault(false);
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, other);
  EXPECT_EQ(hero->characterSkillHolder_Spd.lvl, 5);
  EXPECT_EQ(hero->GetReplaceSkills(SkillType::SpeedAttack).size(), 2u);
  EXPECT_FALSE(hero->HasReplaceSkills(SkillType::SpecialSkill));

  character->Head = engine::makeAsset<SO_ItemHead>();
  character->Head->defaultSkill = engine::resources::find<CharacterSkill>("skill_blockIron");
  character->Head->defSkillType = SkillType::SpecialSkill;
  hero->LoadDefault(false);
  for (const SkillType slot : {SkillType::SpeedAttack, SkillType::SpecialSkill})
    hero->ActivateSkill(hero->GetSkill(slot));
  character->Weapon = {};
  character->Head = {};
  hero->LoadDefault(false);
  EXPECT_TRUE(hero->activeSkills.empty()) << "they end with the things that brought them";

  character->Weapon = weapon;
  hero->LoadDefault(false);
  hero->ChooseSkill(SkillType::SpeedAttack, classSkill);
  hero->LoadDefault(false);  // as with each thing that he puts on
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, classSkill) << "his player's choice stays";

  character->Weapon = {};
  hero->LoadDefault(false);
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, classSkill);
  FileBasedPrefs::SetInt("curSkill0_spd", 77);  // of a later version
  hero->LoadDefault(true);
  EXPECT_EQ(hero->characterSkillHolder_Spd.skill, classSkill);
}

// Bow, blade and staff bring those who have not learnt their use a skill, and it strikes.
TEST_F(Duel, everybodyCanFightWithEveryWeapon) {
  float y = 0;
  for (const char* name : {"CharacterWarrior", "CharacterArcher", "CharacterWizard",
                           "CharacterHunter", "CharacterBerserker", "CharacterNecromancer"})
    for (const char* item : {"rustySword", "longBow", "oakStaff"}) {
      SCOPED_TRACE(std::string(name) + " with " + item);
      const auto hero = enter(name, {0, y += 20});
      const auto character = hero->get<Character>();
      const auto own = hero->characterSkillHolder_Spd.skill;
      character->Weapon = engine::clone(engine::resources::find<SO_ItemWeapon>(item));
      hero->LoadDefault(false);
      character->EquipCheckDefaults();
      const bool isOwn = character->Weapon->weaponType == character->weaponType;
      EXPECT_EQ(hero->characterSkillHolder_Spd.skill == own, isOwn);
      EXPECT_EQ(hero->HasReplaceSkills(SkillType::SpeedAttack), !isOwn);

      const auto target = dummy({0.9f, y}), farther = dummy({3, y});
      fake::mouseMove({1200, 360});
      frames(10);
      fake::mouseButton(0, true);
      frames(3);
      fake::mouseButton(0, false);
      frames(40);
      EXPECT_LT(target->HP, target->HP_max());
      if (character->Weapon->weaponType == WeaponTypes::melee)
        EXPECT_EQ(farther->HP, farther->HP_max()) << "a blade reaches nobody there";
      EXPECT_EQ(character->RightHandSprite->picture, character->Weapon->EquipSprite);
      run.playerList.clear();
      destroy(Ref(&hero->object()));
      destroy(Ref(&target->object()));
      destroy(Ref(&farther->object()));
    }
}

TEST_F(Duel, blowsTakeTurnsAndFallAtTheSameMoment) {
  const struct {
    const char* hero;
    std::size_t movements;
  } cases[] = {{"CharacterWarrior", 3},
               {"CharacterHunter", 2},
               {"CharacterBerserker", 2},
               {"CharacterWizard", 2},
               {"CharacterNecromancer", 2}};
  float y = 0;
  for (const auto& [name, movements] : cases) {
    const auto hero = enter(name, {0, y += 20});
    const auto target = dummy({0.9f, y});
    fake::mouseMove({1200, 360});
    frames(10);
    std::set<std::string> seen;
    std::set<int> waits;
    for (int blow = 0; blow < 6; ++blow) {
      const float before = target->HP;
      fake::mouseButton(0, true);
      frames(2);
      fake::mouseButton(0, false);
      seen.insert(hero->anim->state());
      int wait = 0;
      for (; wait < 60 && target->HP == before; ++wait) frames();
      waits.insert(wait);
      frames(60);
    }
    EXPECT_EQ(seen.size(), movements) << name;
    EXPECT_LE(*waits.rbegin() - *waits.begin(), 1) << name;
    run.playerList.clear();
    destroy(Ref(&hero->object()));
    destroy(Ref(&target->object()));
  }
}

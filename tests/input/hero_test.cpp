#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"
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
  FileBasedPrefs::SetInt("autoTarget", 0);  // ignored for gamepads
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

// Players aim with the mouse. Without one, heroes who shoot lock on to targets farther away.
TEST_F(Duel, shootersWithoutAPointerLockOnFromAfar) {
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

// A healing orb gives dead heroes health, but doesn't revive them.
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
  run.screenState = GameManager::ScreenStates::PAUSE;  // online, the game is not paused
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
  engine::destroy(page);  // like a button that disappears when pressed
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
  hero->usables[0] = nullptr;  // as if sold
  press("dpup");
  EXPECT_EQ(last->count, 1);
  hero->usables[0] = first;
  for (const char* button : {"dpup", "dpup"}) press(button);  // the first only shows them
  EXPECT_EQ(first->count, 1);
}

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/physics/layers.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/rect_transform.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/ui/popups/warning_popup.h"

using engine::Ref;
namespace fake = engine::input::fake;
using Prefs = FileBasedPrefs;
using States = GameManager::ScreenStates;

// Whole runs by keys, mouse, touch and gamepad, from the first screen to the first screen.
class RunEnd : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  int pad = -1;

  RunEnd() {
    Prefs::SetInt("helloWorld", 1);  // he has been greeted
    engine::scenes::load("Base");
    game.run(1);
  }
  ~RunEnd() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  GameManager& run() { return *GameManager::Instance; }
  void press(const char* key) {
    fake::key(key, true);
    game.run(0.1);
    fake::key(key, false);
    game.run(0.4);
  }
  void padPress(const char* button) {
    fake::padButton(pad, button, true);
    game.run(0.1);
    fake::padButton(pad, button, false);
    game.run(0.4);
  }
  engine::Vec2 placeOf(const char* name) {
    return engine::findByName(name)->get<engine::RectTransform>()->onScreen().centre();
  }
  void click(const char* name) {
    fake::mouseMove(placeOf(name));
    fake::mouseButton(0, true);
    game.run(0.1);
    fake::mouseButton(0, false);
    game.run(0.4);
  }
  void touch(const char* name) {
    fake::touch(1, placeOf(name), true);
    game.run(0.1);
    fake::touch(1, placeOf(name), false);
    game.run(0.4);
  }
  bool arrives(const std::string& scene) {
    for (int i = 0; i < 80; ++i) {
      game.run(0.25);
      if (engine::scenes::active()->name() == scene && Fading::GameStarted()) return true;
    }
    return false;
  }
  // Monsters would only disturb.
  void goDown() {
    ASSERT_TRUE(arrives("floor_catacombs"));
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) engine::destroy(Ref(&monster->object()));
    game.run(0.3);
  }
  void goDownTogether() {
    pad = fake::connectPad();
    game.run(0.1);
    padPress("start");
    padPress("a");
    padPress("a");
    goDown();
    ASSERT_EQ(run().playerList.size(), 2u);
    EXPECT_NE(run().Player_Mine(0)->charClass, run().Player_Mine(1)->charClass);
  }
  void kill(int player) {
    const auto hero = run().Player_Mine(player);
    for (int blow = 0; blow < 5 && hero->alive; ++blow) {  // the first can leave him a last chance
      hero->SetDamage(9999, {.ignoreShield = true, .ignoreDefencePersent = 100});
      game.run(0.1);
    }
    EXPECT_FALSE(hero->alive);
  }
  int heroes() { return int(engine::findAll<PlayerController>().size()); }
};

TEST_F(RunEnd, deathLeadsToTheFirstScreenAndIntoAFreshRun) {
  press("Return");
  goDown();
  run().AddMoney(70, false, false, false);
  run().curDungLvl = 4;
  Prefs::SetInt("curDeep", 4);
  kill(0);
  game.run(0.5);
  EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");  // it is seen
  EXPECT_EQ(run().screenState, States::DEATHSCREEN);
  press("Escape");
  EXPECT_EQ(run().screenState, States::DEATHSCREEN);
  ASSERT_TRUE(arrives("Base"));
  EXPECT_FALSE(GameManager::Instance);
  EXPECT_EQ(Prefs::GetInt("money", 0), 70);

  press("Right");
  press("Return");
  goDown();
  ASSERT_EQ(heroes(), 1);
  const auto hero = run().Player_Mine();
  EXPECT_EQ(hero->charClass, CharacterClasses::ARCHER);
  EXPECT_TRUE(hero->alive);
  EXPECT_EQ(hero->HP, hero->HP_max());
  EXPECT_EQ(run().curDungLvl, 1);
  EXPECT_EQ(run().curMoney, 70);
  EXPECT_EQ(run().moneyDefault, 70);  // what he brought along
  EXPECT_EQ(engine::time::scale(), 1);
}

TEST_F(RunEnd, pauseLeadsBackOrOutByKeysMouseAndTouch) {
  press("Return");
  goDown();
  press("Escape");
  EXPECT_EQ(run().screenState, States::PAUSE);
  EXPECT_EQ(engine::time::scale(), 0);
  press("Return");
  EXPECT_EQ(run().screenState, States::GAME);
  press("Escape");
  touch("BtnLeave");
  EXPECT_TRUE(run().WarningPopup->IsActive());
  press("Escape");
  press("Escape");
  EXPECT_EQ(run().screenState, States::GAME);

  press("Escape");
  press("Left");
  press("Return");
  press("Right");
  press("Return");  // are you sure?
  EXPECT_TRUE(run().WarningPopup->IsActive());
  click("btn_confirm");
  ASSERT_TRUE(arrives("Base"));
  EXPECT_EQ(Prefs::GetInt("maxRaids", 0), 1);
  press("Return");
  goDown();
  EXPECT_EQ(heroes(), 1);
}

TEST_F(RunEnd, aFallenPlayerIsAGhostUntilTheOtherRaisesHim) {
  goDownTogether();
  const auto first = run().Player_Mine(0), second = run().Player_Mine(1);
  second->object().position(first->object().position());
  game.run(0.2);
  kill(0);
  game.run(0.5);
  EXPECT_EQ(run().screenState, States::GAME);
  EXPECT_FALSE(first->alive);
  second->HP = 40;
  fake::padButton(pad, "a", true);
  game.run(2.5);
  fake::padButton(pad, "a", false);
  EXPECT_TRUE(first->alive);
  EXPECT_GT(first->HP, 10);
  EXPECT_LT(second->HP, 30);

  kill(0);
  game.run(0.2);
  kill(1);
  ASSERT_TRUE(arrives("Base"));
  padPress("a");
  padPress("a");
  goDown();
  EXPECT_EQ(heroes(), 2);
  EXPECT_EQ(run().Players_Alived().size(), 2u);
}

TEST_F(RunEnd, aLifeCrossRaisesWhoeverCarriesIt) {
  goDownTogether();
  const auto first = run().Player_Mine(0), second = run().Player_Mine(1);
  const auto cross = engine::makeAsset<SO_ItemUsable>();
  cross->effect = engine::makeAsset<Buff>();
  cross->effect->buffType = BuffTypes::Ressurection;
  first->inventory.push_back(cross);
  kill(0);
  kill(1);
  EXPECT_TRUE(run().isCrossReviving);
  press("Escape");
  game.run(2);
  EXPECT_EQ(run().screenState, States::GAME);
  EXPECT_EQ(engine::time::scale(), 1);
  EXPECT_TRUE(first->alive && first->object().isActive());
  EXPECT_EQ(first->HP, first->HP_max());
  EXPECT_EQ(first->object().layer, engine::layers::number("Character"));
  EXPECT_EQ(second->object().layer, engine::layers::number("CharacterGhost"));
  EXPECT_FALSE(std::ranges::count(first->inventory, cross));
  kill(0);
  EXPECT_TRUE(arrives("Base"));
}

TEST_F(RunEnd, theSecondPlayerPausesAndLeaves) {
  goDownTogether();
  padPress("start");
  EXPECT_EQ(run().screenState, States::PAUSE);
  padPress("b");
  EXPECT_EQ(run().screenState, States::GAME);
  padPress("start");
  padPress("dpleft");
  padPress("a");
  EXPECT_TRUE(run().WarningPopup->IsActive());
  padPress("b");
  EXPECT_EQ(run().screenState, States::PAUSE);
  padPress("a");
  padPress("a");
  padPress("a");
  ASSERT_TRUE(arrives("Base"));
}

TEST_F(RunEnd, escapeEndsThePauseOfASecondPlayerWhoseGamepadIsGone) {
  goDownTogether();
  padPress("start");
  EXPECT_EQ(run().screenState, States::PAUSE);
  fake::disconnectPad(pad);
  game.run(0.1);
  press("Escape");
  EXPECT_EQ(run().screenState, States::GAME);
}

TEST_F(RunEnd, eachOfTwoPlayersPicksHisOwnPerkWhileTheNextFloorWaits) {
  goDownTogether();
  const auto place = GameManager::Instance;
  const auto perks = [&](int player) { return run().Player_Mine(player)->PerksCounter(); };
  run().ClearProgressIncrement(1);
  game.run(4);
  padPress("a");
  EXPECT_EQ(perks(0), 0);
  press("Return");
  EXPECT_EQ(perks(0), 1);

  Fading::LoadScene("floor_catacombs");
  game.run(6);
  ASSERT_TRUE(place);
  press("Return");
  EXPECT_EQ(perks(1), 0);
  padPress("a");
  EXPECT_EQ(perks(1), 1);
  game.run(4);
  ASSERT_FALSE(place);
  for (const int player : {0, 1})
    EXPECT_EQ(run().Player_Mine(player)->PassiveSkills().skills().size(), 1u);
  EXPECT_EQ(engine::time::scale(), 1);
}

TEST_F(RunEnd, storedNumbersOutOfRangeStopNothing) {
  constexpr int most = std::numeric_limits<int>::max();
  for (const char* key : {"curChar", "money", "gems", "gamepadStyle_forced"})
    Prefs::SetInt(key, most);
  engine::destroy(Ref(&KeyBinding::Instance->object()));
  engine::scenes::load("Base");
  game.run(1);
  EXPECT_EQ(KeyBinding::GetButtonTitle(4), "Y");
  press("Return");
  Prefs::SetInt("curDeep", most);
  ASSERT_TRUE(arrives("floor_catacombs"));
  EXPECT_EQ(run().curDungLvl, 9999);
  run().AddMoney(70, true, false, false);
  run().AddCrystall(1, false, false);
  run().AddMoney(-5, false, false, false);
  for (const Ref<Mob>& monster : engine::findAll<Mob>())
    monster->get<Creature>()->SetDamage(1e12f, {});
  game.run(2);
  EXPECT_GE(run().curMoney, most - 5);
  EXPECT_EQ(Prefs::GetInt("gems"), most);
}

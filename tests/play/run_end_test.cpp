/*
 * Plays raids to their end by death, by the pause menu and by falling in pairs, and checks what is
 * left at home and in the next raid. The tests share the fixture's game and drive it by keys,
 * mouse, touch and a second player's gamepad. After each input they let frames pass and read the
 * GameManager, whose instance is gone once the heroes are home. So run() is only used again after
 * another descent.
 */
#include <gtest/gtest.h>

#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/physics/layers.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "tests/play/runs/whole_run.h"
#include "tests/start.h"

using engine::Ref;
using States = GameManager::ScreenStates;

TEST_F(RunEnd, deathLeadsHomeAndIntoAFreshRun) {
  goDown();
  run().AddMoney(70, false, false, false);
  run().curDungLvl = 4;
  Prefs::SetInt("curDeep", 4);
  // Escape follows the death at once, and must not keep the death screen from opening within two
  // seconds.
  kill(0);
  press("Escape");
  game.run(2);
  EXPECT_EQ(run().screenState, States::DEATHSCREEN);
  // On the death screen itself, Escape doesn't lead to the pause either.
  press("Escape");
  EXPECT_EQ(run().screenState, States::DEATHSCREEN);
  ASSERT_TRUE(goesHome());
  EXPECT_FALSE(GameManager::Instance);
  // The 70 coins of the raid are now stored as money at home, and the next raid starts with them.
  EXPECT_EQ(Prefs::GetInt("money", 0), 70);

  goDown({.hero = CharacterClasses::ARCHER});
  ASSERT_EQ(heroes(), 1);
  const auto hero = run().Player_Mine();
  EXPECT_EQ(hero->charClass, CharacterClasses::ARCHER);
  EXPECT_TRUE(hero->alive);
  EXPECT_EQ(hero->HP, hero->HP_max());
  EXPECT_EQ(run().curDungLvl, 1);
  EXPECT_EQ(run().curMoney, 70);
  EXPECT_EQ(run().moneyDefault, 70);  // brought from home
  EXPECT_EQ(engine::time::scale(), 1);
}

TEST_F(RunEnd, pauseLeadsBackOrOutByKeysMouseAndTouch) {
  goDown();
  press("Escape");
  EXPECT_EQ(run().screenState, States::PAUSE);
  EXPECT_EQ(engine::time::scale(), 0);
  press("Return");
  EXPECT_EQ(run().screenState, States::GAME);
  press("Escape");
  touch("BtnLeave");
  EXPECT_TRUE(run().WarningPopup->IsActive());
  // The first Escape closes the question and the second the pause. If one closed both, the other
  // would pause the game again, and the state would not be GAME.
  press("Escape");
  press("Escape");
  EXPECT_EQ(run().screenState, States::GAME);

  press("Escape");
  press("Left");
  press("Return");
  press("Right");
  press("Return");  // confirms the question
  EXPECT_TRUE(run().WarningPopup->IsActive());
  click("btn_confirm");
  ASSERT_TRUE(goesHome());
  // Leaving through the menu counts as a raid too, not only dying.
  EXPECT_EQ(Prefs::GetInt("maxRaids", 0), 1);
  goDown();
  EXPECT_EQ(heroes(), 1);
}

TEST_F(RunEnd, noQuestionAndNoWayDownOutlivesTheRaid) {
  goDown();
  // Three things overlap here: an open question, a change of floor that has run for 0.1 s, and the
  // end of the raid. The end must win, so the death screen opens, the question is gone and no new
  // floor replaces the raid.
  run().ButtonSaveAndExitWarning();
  Fading::LoadScene("floor_catacombs", false, true, false);
  game.run(0.1);
  run().FinishGame();
  game.run(6);
  ASSERT_TRUE(DeathScreenNew::isOpen());
  EXPECT_FALSE(run().WarningPopup->IsActive());
  run().ButtonSaveAndExit();
  EXPECT_TRUE(goesHome());
}

TEST_F(RunEnd, aFallenPlayerIsAGhostUntilTheOtherRaisesHim) {
  goDownTogether();
  const auto first = run().Player_Mine(0), second = run().Player_Mine(1);
  // The helper must stand next to the fallen hero to raise him.
  second->object().position(first->object().position());
  game.run(0.2);
  kill(0);
  game.run(0.5);
  EXPECT_EQ(run().screenState, States::GAME);
  EXPECT_FALSE(first->alive);
  // A known value makes the price of the rescue measurable: from 40 to below 30 means that he gave
  // more than 10 of his own health.
  second->HP = 40;
  // The button is held for 2.5 s instead of being tapped, as raising takes time.
  fake::padButton(pad, "a", true);
  game.run(2.5);
  fake::padButton(pad, "a", false);
  EXPECT_TRUE(first->alive);
  EXPECT_GT(first->HP, 10);
  EXPECT_LT(second->HP, 30);

  // Now both fall, one after the other, so nobody is left to raise anyone and the raid ends.
  kill(0);
  game.run(0.2);
  kill(1);
  ASSERT_TRUE(goesHome());
  goDownTogether();
  EXPECT_EQ(heroes(), 2);
  EXPECT_EQ(run().Players_Alived().size(), 2u);
}

TEST_F(RunEnd, aLifeCrossRaisesTheHeroWhoCarriesIt) {
  goDownTogether();
  const auto first = run().Player_Mine(0), second = run().Player_Mine(1);
  // The cross is built by hand from an item and a buff, and put straight into the inventory, so
  // the test doesn't depend on finding one.
  const auto cross = engine::makeAsset<SO_ItemUsable>();
  cross->effect = engine::makeAsset<Buff>();
  cross->effect->buffType = BuffTypes::Ressurection;
  first->inventory.push_back(cross);
  kill(0);
  kill(1);
  EXPECT_TRUE(run().isCrossReviving);
  // A pause requested during the revival must not leave the game paused or its time stopped when
  // the hero is back.
  press("Escape");
  game.run(2);
  EXPECT_EQ(run().screenState, States::GAME);
  EXPECT_EQ(engine::time::scale(), 1);
  EXPECT_TRUE(first->alive && first->object().isActive());
  EXPECT_EQ(first->HP, first->HP_max());
  // The cross only raises its carrier: he returns to the layer of the living, while his friend
  // stays a ghost.
  EXPECT_EQ(first->object().layer, engine::layers::number("Character"));
  EXPECT_EQ(second->object().layer, engine::layers::number("CharacterGhost"));
  EXPECT_FALSE(std::ranges::count(first->inventory, cross));
  // The cross is used up and the friend is still down, so this death ends the raid.
  kill(0);
  EXPECT_TRUE(goesHome());
}

TEST_F(RunEnd, aHeroWhoFallsWhileHisFriendIsRaisedWaitsAsAGhost) {
  goDownTogether();
  const auto first = run().Player_Mine(0), second = run().Player_Mine(1);
  // Marks him as fallen without kill(), so that the revival can be started directly and the second
  // hero falls while it runs.
  first->alive = false;
  run().start(run().RessurectionCoroutine(first));
  kill(1);
  game.run(3);
  EXPECT_EQ(run().screenState, States::GAME);
  EXPECT_TRUE(first->alive);
  EXPECT_EQ(second->object().layer, engine::layers::number("CharacterGhost"));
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
  // Button b goes back one step at a time: from the question to the pause here, and from the pause
  // to the game above.
  padPress("b");
  EXPECT_EQ(run().screenState, States::PAUSE);
  padPress("a");
  padPress("a");
  padPress("a");
  ASSERT_TRUE(goesHome());
}

TEST_F(RunEnd, escapeEndsThePauseOfASecondPlayerWhoseGamepadIsGone) {
  goDownTogether();
  padPress("start");
  EXPECT_EQ(run().screenState, States::PAUSE);
  // The player who opened the pause can no longer close it, so the keyboard has to.
  fake::disconnectPad(pad);
  game.run(0.1);
  press("Escape");
  EXPECT_EQ(run().screenState, States::GAME);
}

TEST_F(RunEnd, eachOfTwoPlayersPicksHisOwnPerkWhileTheNextFloorWaits) {
  goDownTogether();
  Prefs::SetInt("bld_perkLvls", 4);
  Prefs::SetInt("bld_perkSlots", 5);
  // Kept to tell whether the floor was replaced: it tests true while the old manager lives and
  // false once the next floor has taken over.
  const auto place = GameManager::Instance;
  const auto perks = [&](int player) { return run().Player_Mine(player)->PerksCounter(); };
  // Input from the wrong player may neither move the selection away from 1 nor open a dialog.
  const auto isUntouched = [] {
    return PassiveSkillsUI::Instance->_selected == 1 && !WindowLayer::isDialogOpen();
  };
  run().AddCrystall(100, true, true);
  run().ClearProgressIncrement(1);
  game.run(4);
  // It is the first player's turn, so none of the gamepad's buttons may have an effect.
  for (const char* button : {"a", "x", "y", "dpleft", "dpdown", "a"}) padPress(button);
  EXPECT_TRUE(isUntouched());
  EXPECT_EQ(perks(0), 0);
  press("Return");
  EXPECT_EQ(perks(0), 1);

  Fading::LoadScene("floor_catacombs");
  game.run(6);
  // The floor must wait, as the second player hasn't picked yet. Keyboard, mouse and touch belong
  // to the first player and are ignored now.
  ASSERT_TRUE(place);
  for (const char* key : {"Return", "Left"}) press(key);
  click("btn_skip");
  touch("btn_reroll");
  EXPECT_TRUE(isUntouched());
  EXPECT_EQ(perks(1), 0);
  // From his own gamepad the same window does react: x opens a dialog, b closes it and a takes the
  // perk.
  padPress("x");
  EXPECT_TRUE(WindowLayer::isDialogOpen());
  padPress("b");
  padPress("a");
  EXPECT_EQ(perks(1), 1);
  game.run(4);
  ASSERT_FALSE(place);
  for (const int player : {0, 1})
    EXPECT_EQ(run().Player_Mine(player)->PassiveSkills().skills().size(), 1u);
  EXPECT_EQ(engine::time::scale(), 1);
}

TEST_F(RunEnd, storedNumbersOutOfRangeStopNothing) {
  // The largest int: adding anything to it would overflow unless the game limits the sum.
  constexpr int most = std::numeric_limits<int>::max();
  for (const char* key : {"curChar", "money", "gems", "gamepadStyle_forced"})
    Prefs::SetInt(key, most);
  KeyBinding::Instance->created();  // loads them, as at the start of the game
  EXPECT_EQ(KeyBinding::GetButtonTitle(4), "Y");
  skipLessons();
  engine::scenes::load("Base");
  game.run(1);
  beginRaid();
  // Set after the raid has begun but before the floor is loaded, which limits it to 9999.
  Prefs::SetInt("curDeep", most);
  ASSERT_TRUE(arrives("floor_catacombs"));
  EXPECT_EQ(run().curDungLvl, 9999);
  run().AddMoney(70, true, false, false);
  run().AddCrystall(1, false, false);
  run().AddMoney(-5, false, false, false);
  // The damage is far beyond the range of an int as well.
  for (const Ref<Mob>& monster : engine::findAll<Mob>())
    monster->get<Creature>()->SetDamage(1e12f, {});
  game.run(2);
  // A sum that wrapped around would be negative; a limited one is the maximum less the 5 coins
  // taken away.
  EXPECT_GE(run().curMoney, most - 5);
  EXPECT_EQ(Prefs::GetInt("gems"), most);
}

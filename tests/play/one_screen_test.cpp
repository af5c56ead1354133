// Two players on one screen: whose window is open, and what the other one sees and does meanwhile.
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/npc.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/flow/kept_raid.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/settings.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/input/rebinding.h"
#include "game/items/equipment.h"
#include "game/items/item.h"
#include "game/maps/play.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/companions/companion_panel.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/quick_slots_ui.h"
#include "game/ui/hud/target_frame.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/kit/action_key.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/runs/result.h"
#include "tests/play/runs/whole_run.h"
#include "tests/visitor.h"

using engine::Ref;
using States = GameManager::ScreenStates;

// Hero 0 is driven by keyboard and mouse through press and click, hero 1 by the gamepad in pad
// through padPress. Tests that connect another gamepad store it in pad, so that they can
// disconnect that one later.
class OneScreen : public RunEnd {
 protected:
  // Moves the mouse onto the named object, then presses and releases the button. The game runs for
  // 0.1 s after each of the two, so it sees them as separate events.
  void clickWith(int button, const char* name) {
    fake::mouseMove(placeOf(name));
    for (const bool down : {true, false}) {
      fake::mouseButton(button, down);
      game.run(0.1);
    }
  }
  // Asks the run anew on each call, so a test may go on using it after it has loaded another
  // scene.
  Ref<Character> hero(int player) { return run().Player_Mine(player); }
};

// Each hero opens the bag once, the second one first. Meanwhile the other player tries the inputs
// of their own device, and neither the items nor the open window may change.
TEST_F(OneScreen, aBagHoldsTheTimeAndObeysItsOwnerAlone) {
  goDownTogether();
  constexpr int right = 1, middle = 2;
  for (const int owner : {1, 0}) {
    SCOPED_TRACE(owner);
    // The bag needs something that a stray click could move or use. With empty cells, the
    // comparison below would prove little.
    hero(owner)->AddItem(engine::resources::find<SO_Item>("hood"), {}, false, false);
    const auto carried = hero(owner)->inventory;
    owner == 1 ? padPress("back") : press("Tab");
    EXPECT_EQ(run().screenState, States::INVENTORY);
    EXPECT_EQ(run().Inventory->character, hero(owner));
    EXPECT_EQ(engine::time::scale(), 0);
    // Tab and Escape are among the keys tried, because they open and close windows for the first
    // player elsewhere. The left mouse button is not tried here.
    if (owner == 1) {
      for (const int button : {right, middle}) clickWith(button, "cell0");
      for (const char* key : {"Return", "Tab", "Escape"}) press(key);
    } else {
      for (const char* button : {"dpright", "a", "x", "start"}) padPress(button);
    }
    EXPECT_EQ(hero(owner)->inventory, carried);
    EXPECT_EQ(run().screenState, States::INVENTORY);
    owner == 1 ? padPress("b") : press("Tab");
    EXPECT_EQ(run().screenState, States::GAME);
    EXPECT_EQ(engine::time::scale(), 1);
  }
}

// Both heroes stand at one pot, and each must be able to open it in turn. Later the first one gets
// a find and then walks away, which must not touch what is offered to the second.
TEST_F(OneScreen, heroesWhoStandTogetherCanUseTheSameThing) {
  goDownTogether();
  const engine::Vec3 here = hero(0)->object().position();
  const auto pot =
      engine::spawn(engine::resources::find<engine::SceneObject>("Usables/CampPot"), {here})
          ->getInChildren<UsableObject>();
  for (const int player : {0, 1}) {
    // The offsets are -0.5 and 0.5 across and half a unit down, so the heroes stand on either side
    // of the pot at the same distance.
    hero(player)->object().position(here + engine::Vec3{player - 0.5f, -0.5f, 0});
    game.run(0.3);
  }
  // The order covers every change of hands: from 0 to 1, from 1 to 0, and the same player twice in
  // a row for both of them.
  for (const int player : {0, 1, 0, 0, 1, 1}) {
    player == 0 ? press("E") : padPress("a");
    ASSERT_EQ(run().screenState, States::INVENTORY) << player;
    EXPECT_EQ(run().Inventory->playerID(), player);
    player == 0 ? press("Escape") : padPress("b");
    game.run(0.3);
  }
  auto& offers = run().PIM->offers;
  // Without automatic looting, the sword stays on the floor as something to take, and it comes
  // before the pot in his offers.
  FileBasedPrefs::SetInt(keys::autoloot, 0);
  engine::resources::find<SO_Item>("gladius")->CreateDrop(hero(0)->object().position(), false);
  game.run(2);
  ASSERT_TRUE(offers[0].canTake());
  press("E");
  EXPECT_TRUE(offers[0].thing() == pot) << "it is his turn again after a find";
  // Only hero 0 is moved. Hero 1 stays at the pot, so the last two checks show that each player
  // has an entry of their own in offers.
  hero(0)->object().position(engine::findByTag("Stairs").at(0)->position());
  game.run(0.3);
  EXPECT_FALSE(offers[0].thing() == pot) << "it lies far behind him";
  EXPECT_TRUE(offers[1].thing() == pot);
}

// Forge and chest are single windows that both players share, so the title has to be set anew at
// each opening. A title left from player 1 would fail in the second round.
TEST_F(OneScreen, forgeAndChestTellWhoseTheyAre) {
  goDownTogether();
  for (const int player : {1, 0}) {
    // Players are counted from 0 in the code and from 1 on the screen: player 1 is marked "P2".
    const std::string mark = "P" + std::to_string(player + 1);
    CraftingForgeUI::Instance->Show(player);
    game.run(0.5);
    EXPECT_TRUE(Visitor::find("forgeAnvil")
                    ->child("title")
                    ->get<engine::Label>()
                    ->text()
                    .starts_with(mark));
    CraftingForgeUI::Instance->Hide();
    game.run(1);
    run().ShowChestScreen("", player);
    game.run(0.5);
    EXPECT_TRUE(Visitor::find("chestPanel")
                    ->child("title")
                    ->get<engine::Label>()
                    ->text()
                    .starts_with(mark));
    run().ChestScreen->get<ChestContainer>()->HideChest();
    game.run(1);
  }
}

// With one quick slot, the pause must show no hint for a last potion. With three, the hint must
// name the action of the third slot.
TEST_F(OneScreen, thePauseNamesTheKeysOfHisOwnQuickSlots) {
  goDown();
  for (const int slots : {1, 3}) {
    // The size changes while the pause is closed, so the next opening has to take it into account.
    hero(0)->usablesSize = slots;
    press("Escape");
    const auto last = Visitor::find("lastPotion");
    // A missing hint counts as an empty action, so one comparison covers both cases and no null is
    // followed.
    EXPECT_EQ(last ? last->get<ActionKey>()->action : "", slots > 1 ? "SlotsQuick3" : "");
    EXPECT_EQ(bool(Visitor::find("toLastPotion")), slots > 1);
    press("Escape");
    game.run(0.5);
  }
}

// The first player holds the button beside a fallen friend while a lever and a sword lie at the
// same place. Afterwards the offers must come in order: the friend, the sword, the lever.
TEST_F(OneScreen, holdingTheButtonRaisesAFallenFriend) {
  goDownTogether();
  for (const int player : {0, 1}) hero(player)->object().position(hero(0)->object().position());
  game.run(0.2);
  for (const char* wound : {"TornWound", "Leeched", "eff_d_stun"})  // must not remain after death
    hero(1)->AddEffect(engine::resources::find<Debuff>(wound));
  kill(1);
  game.run(0.5);
  // Objects that he reaches later must wait.
  const engine::Vec2 here = hero(0)->object().position();
  const auto lever =
      engine::spawn(engine::resources::find<engine::SceneObject>("SwitchLever"), {here});
  FileBasedPrefs::SetInt(keys::autoloot, 0);
  engine::resources::find<SO_Item>("gladius")->CreateDrop(here, false);
  game.run(2);
  // The key stays down for five seconds, because raising needs a held button. A press would let go
  // too early.
  fake::key("E", true);
  game.run(5);
  fake::key("E", false);
  EXPECT_TRUE(hero(1)->alive);
  EXPECT_EQ(hero(1)->ctrl->staing, 1);
  Offers& offers = run().PIM->offers[0];
  // The first round moves away a friend who has been raised, the second one who has fallen again.
  // Both times the sword must be offered next, which shows as canTake() without a thing.
  for (const bool hasFallenAgain : {false, true}) {
    SCOPED_TRACE(hasFallenAgain);
    if (hasFallenAgain) {
      hero(1)->object().position(here);
      kill(1);
      game.run(0.2);
      // The friend lies within reach again, so there is a thing to use. Without this check, the
      // move below could pass without having changed anything.
      EXPECT_TRUE(offers.thing());
    }
    hero(1)->object().position(here + engine::Vec2{0, 3});
    game.run(0.2);
    EXPECT_TRUE(offers.canTake() && !offers.thing());
  }
  // This takes the sword. Only then does the lever, which has been in reach all the time, become
  // the offer.
  press("E");
  EXPECT_TRUE(offers.thing() == lever->getInChildren<UsableObject>());
}

TEST_F(OneScreen, pressingOnAfterATalkBeginsNoNewOneWhenAFriendHasCome) {
  goDownTogether();
  engine::scenes::load("_shop");
  game.run(3);
  const engine::Vec3 at = engine::findByName("NPC_StrangeMerchant")->position();
  // The friend waits nine units below, out of reach of the merchant, so the talk begins with the
  // first player alone.
  hero(1)->object().position(at - engine::Vec3{0, 9, 0});
  hero(0)->object().position(at - engine::Vec3{0.3f, 0.7f, 0});
  game.run(1);
  press("E");
  // Now the friend stands at the same distance on the merchant's other side, as a second possible
  // partner for a talk.
  hero(1)->object().position(at - engine::Vec3{-0.3f, 0.7f, 0});
  game.run(0.5);
  ASSERT_TRUE(DialogueSystem::isOpenFor(0));
  DialogueSystem::Instance->CloseDialog();
  // Two presses, because a new talk could also begin with the second one, after the first has been
  // spent.
  for (int i = 0; i < 2; ++i) press("E");
  EXPECT_FALSE(DialogueSystem::isOpen());
}

// The second player talks to the trader. The first player's view must stay where it was, their
// buttons must stay uncovered, and their mouse and keyboard must not answer for the friend.
TEST_F(OneScreen, aTalkLeavesTheFriendTheirViewAndControls) {
  goDownTogether();
  engine::scenes::load("_shop");
  game.run(3);
  const auto trader = engine::findByName("_Trader")->get<NPC>();
  const engine::Vec3 beside = trader->object().position() - engine::Vec3{0, 1, 0};
  // Three units to the side, he is near enough to share one view, but he does not stand at the
  // trader.
  hero(0)->object().position(beside - engine::Vec3{3, 0, 0});
  hero(1)->object().position(beside);
  game.run(1);
  const engine::Vec2 view = CameraController::Instance->cam()->object().position();
  padPress("a");
  game.run(4);
  ASSERT_TRUE(DialogueSystem::isOpenFor(1) && !DialogueSystem::isOpenFor(0));
  EXPECT_LT(
      engine::distance(view, engine::Vec2(CameraController::Instance->cam()->object().position())),
      0.5f);
  const auto& answers = DialogueSystem::Instance->currentButtons;
  ASSERT_FALSE(answers.empty());
  // x is the left edge of the rectangle, so the whole answer has to lie to the right of 640.
  for (const auto& answer : answers)
    EXPECT_GT(answer->get<engine::RectTransform>()->onScreen().x, 640);
  const auto words = DialogueSystem::Instance->NPC_Text->object().parent();
  // The first player still needs these two buttons during the talk, so the spoken words must not
  // cover them.
  for (const char* button : {"openBag", "pause"})
    EXPECT_FALSE(words->get<engine::RectTransform>()->onScreen().overlaps(
        Visitor::find(button)->get<engine::RectTransform>()->onScreen()));

  const auto line = DialogueSystem::Instance->currentNode;
  // A click on the first answer and the key 1 would both choose it, if they were taken from the
  // wrong player. The line must remain the same after both.
  fake::mouseMove(answers[0]->get<engine::RectTransform>()->onScreen().centre());
  for (const bool down : {true, false}) {
    fake::mouseButton(0, down);
    game.run(0.2);
  }
  press("1");
  EXPECT_TRUE(DialogueSystem::isOpen());
  EXPECT_EQ(DialogueSystem::Instance->currentNode, line);
  padPress("a");
  // The first answer may lead to another line or end the talk. Either proves that the owner's
  // button was obeyed.
  EXPECT_TRUE(!DialogueSystem::isOpen() || DialogueSystem::Instance->currentNode != line);
}

TEST_F(OneScreen, nobodyEndsHisFriendsTalkOrRaidByOnePress) {
  goDownTogether();
  engine::scenes::load("_shop");
  game.run(3);
  // Puts a hero just below the named object and waits a second, so that the offers have followed
  // before a button is pressed.
  const auto goTo = [this](int player, const char* thing) {
    hero(player)->object().position(engine::findByName(thing)->position() -
                                    engine::Vec3{0, 0.7f, 0});
    game.run(1);
  };
  // He stands beside a merchant of his own, so pressing E would begin a talk if the friend's were
  // not open.
  goTo(0, "NPC_StrangeMerchant");
  goTo(1, "_Trader");
  padPress("a");
  ASSERT_TRUE(DialogueSystem::isOpenFor(1));
  press("E");
  EXPECT_TRUE(DialogueSystem::isOpenFor(1));
  fake::disconnectPad(pad);  // otherwise, nobody could end this dialogue
  game.run(1);
  // Escape ends the talk that the lost gamepad has left behind, and E then begins his own with the
  // merchant. That is why the talk is now open for player 0.
  for (const char* key : {"Escape", "E"}) press(key);
  EXPECT_TRUE(DialogueSystem::isOpenFor(0));

  pad = fake::connectPad();
  goTo(1, "WayHome");
  padPress("a");
  EXPECT_TRUE(run().WarningPopup->IsActive());
  press("Escape");  // has no effect, because the question is for the other player
  EXPECT_TRUE(run().WarningPopup->IsActive());
  padPress("b");
  EXPECT_EQ(run().screenState, States::GAME);
  EXPECT_FALSE(run().WarningPopup->IsActive());
  run().FinishGame();
  game.run(2);
  ASSERT_TRUE(DeathScreenNew::isOpen());
  // Hero 1 still stands at the way home, but the raid is over, so it must no longer be offered.
  EXPECT_FALSE(run().PIM->offers[1].thing()) << "he could ask once more";
}

// The bar is moved over each hero and then above him. It must become faint in the first place and
// opaque in the second, also when the view is split.
TEST_F(OneScreen, aBossBarFadesOverEitherHeroWhereHisOwnViewShowsHim) {
  goDownTogether();
  engine::scenes::load("_shop");
  game.run(3);
  const engine::Vec3 trader = engine::findByName("_Trader")->position();
  hero(0)->object().position(trader - engine::Vec3{0, 1, 0});
  // Thirteen units are too far for one view. The split is needed because a hero's place on the
  // screen then depends on whose camera is asked.
  hero(1)->object().position(trader - engine::Vec3{13, 1, 0});
  game.run(3);
  CameraController& rig = *CameraController::Instance;
  ASSERT_TRUE(rig.IsShowingTwoCameras());

  const auto hud = engine::spawn(engine::resources::find<engine::SceneObject>("ui/hud/hud_boss"));
  const auto bar = hud->child("bossBar")->get<engine::RectTransform>();
  // With both anchors at one point, the bar keeps its own size instead of stretching with its
  // parent. At a width of 100 it can cover one hero without reaching the other.
  bar->anchorMin = bar->anchorMax = {0.5f, 0.5f};
  bar->size.x = 100;
  // Moves the bar to a place on the screen and waits a second for the fade to finish. An alpha
  // read at once would still belong to the former place.
  const auto alphaAt = [&](engine::Vec2 screen) {
    bar->anchored = hud->get<engine::RectTransform>()->fromScreen(screen);
    game.run(1);
    return bar->get<engine::CanvasGroup>()->alpha;
  };
  for (const int player : {0, 1}) {
    SCOPED_TRACE(player);
    const auto view = rig.GetAllCameras()[std::size_t(player)].camera;
    const engine::Vec2 place = view->toScreen(hero(player)->object().position());
    EXPECT_LT(alphaAt(place), 0.5f);
    EXPECT_EQ(alphaAt(place + engine::Vec2{0, 200}), 1);
  }
}

TEST_F(OneScreen, aHalfShowsItsHeroAtTheFloorsEdgeToo) {
  goDownTogether();
  Generation& floor = *GenerationManager::Instance->GEN;
  // The stairs are far from the first hero, which forces the split view that this test is about.
  hero(1)->object().position(floor.stairsOnThisFloor->position());
  const engine::Vec2 here = hero(0)->object().position();
  // Brings the right edge of the floor close to the hero: at x = 10.6 the width becomes 14, which
  // leaves 3.4 units. A view that stopped at this edge would show him too far to the right,
  // outside his half.
  floor.sizeX = int(here.x) + 4;
  game.run(3);
  CameraController& rig = *CameraController::Instance;
  ASSERT_TRUE(rig.IsShowingTwoCameras());
  EXPECT_LT(rig.GetAllCameras()[0].camera->toScreen(here).x, engine::window::size().x / 2);
}

// Losing the second gamepad must open a pause that names its owner and that the first player can
// close. Further rounds repeat the loss while a bag or a pause is already open.
TEST_F(OneScreen, aLostGamepadPausesForTheOtherPlayerAndSaysWhose) {
  goDownTogether();
  fake::disconnectPad(pad);
  game.run(0.2);
  EXPECT_EQ(run().screenState, States::PAUSE);
  EXPECT_EQ(engine::time::scale(), 0);
  EXPECT_EQ(run().locationName->text(), "P2 – Gamepad: not connected");
  EXPECT_TRUE(KeyBinding::Instance->UsesGamepad(1)) << "the first one's keys are not hers";
  // The mouse belongs to the player who still has a device, so the game can go on without the
  // gamepad.
  click("DefPause");
  EXPECT_EQ(run().screenState, States::GAME);
  game.run(1);
  EXPECT_EQ(run().screenState, States::GAME) << "once is enough";

  const int second = int(hero(1)->charClass);
  // Kept under the class of the second hero, so the (+7) below can appear only if the pause reads
  // her data.
  Prefs::SetInt(WorldManager::skippedFloorsKey(second, KeptRaid::placeOf(second)), 7);
  // "back" opens the bag and "start" the pause. Only the pause has the texts to check, but after
  // the loss both must end in a pause.
  for (const char* window : {"back", "start"}) {
    SCOPED_TRACE(window);
    pad = fake::connectPad("another");
    game.run(0.2);
    EXPECT_EQ(run().screenState, States::GAME);
    padPress(window);
    if (run().screenState == States::PAUSE) {
      EXPECT_TRUE(run().locationName->text().starts_with("P2 – "));
      EXPECT_TRUE(run().locationCleared->text().ends_with("(+7)</size>")) << "hers, not his";
    }
    fake::disconnectPad(pad);
    game.run(0.2);
    EXPECT_EQ(run().screenState, States::PAUSE);
    // When a gamepad returns, the notice gives way to the usual place name. The pause stays open
    // until its owner closes it.
    pad = fake::connectPad("a third");
    game.run(0.2);
    EXPECT_EQ(run().locationName->text(), "P2 – Catacombs Lv.1");
    padPress("a");
    EXPECT_EQ(run().screenState, States::GAME);
    fake::disconnectPad(pad);
    game.run(0.5);
    // Closes the pause that the last loss has opened, because the next round expects to start in
    // the game.
    press("Escape");
  }

  // Here the first player has opened the pause before the gamepad is lost. Neither the loss nor
  // the return may hand it over to the second.
  pad = fake::connectPad();
  game.run(0.2);
  press("Escape");
  ASSERT_EQ(run().screenState, States::PAUSE);
  fake::disconnectPad(pad);
  game.run(0.2);
  pad = fake::connectPad();
  game.run(0.2);
  EXPECT_TRUE(KeyBinding::GetPlayer(0)->playing) << "his pause stays his";
  press("Escape");
  EXPECT_EQ(run().screenState, States::GAME);

  run()._isConnected = true;  // shared games are not paused by menus
  fake::disconnectPad(pad);
  game.run(0.2);
  run()._isConnected = false;
  EXPECT_EQ(run().screenState, States::GAME);
}

TEST_F(OneScreen, theSecondPlayerCanChooseTheButtonsOfHerGamepad) {
  goDownTogether();
  for (const char* button : {"start", "dpdown", "a"}) padPress(button);
  SettingsManager::Instance->Inp_ButKeyBinding();
  game.run(0.2);
  // Starts the choice of a gamepad button for this action, so the next button pressed on the
  // gamepad becomes its binding.
  for (const auto& row : engine::findAll<KeyContainer>())
    if (row->action == "ActionDush") row->OnBindingButtonClickedForJoystick();
  game.run(0.1);
  padPress("leftshoulder");
  // The buttons of a gamepad are the same for both players, so the new one must be found under
  // either number.
  for (const int player : {0, 1}) {
    const auto button = glyphs::bindingOf(player, "ActionDush", true);
    EXPECT_TRUE(button && button->element == "leftshoulder") << player;
  }
}

TEST_F(OneScreen, theMapNamesAButtonOnlyWhileTheFirstPlayerHasAGamepad) {
  Prefs::SetInt("bld_map", 3);
  goDownTogether();
  const auto hint = run().rightBar->buttons.at(1)->object().child("hint");
  padPress("start");
  EXPECT_FALSE(hint->isActive()) << "he has the keyboard, whoever pauses";
  padPress("start");
  pad = fake::connectPad("his own");
  game.run(0.2);
  for (const bool usesIt : {true, false}) {
    // The second player counts as the last active one in both rounds. The hint must follow the
    // device of the first player nevertheless.
    KeyBinding::Instance->lastActivePlayer(1);  // as after opening a chest
    usesIt ? padPress("x") : press("W");
    EXPECT_EQ(hint->isActive(), usesIt);
  }
}

// The same gamepad is lost twice: after the first player has used the keyboard, which must change
// nothing, and after he has used the gamepad. This order leaves the pause open for the check of
// its title.
TEST_F(OneScreen, theFirstOfTwoIsMissedOnlyIfHePlaysWithAGamepad) {
  goDownTogether();
  for (const bool usesIt : {false, true}) {
    SCOPED_TRACE(usesIt);
    pad = fake::connectPad("his own");
    game.run(0.2);
    usesIt ? padPress("x") : press("W");
    fake::disconnectPad(pad);
    game.run(0.2);
    EXPECT_EQ(run().screenState, usesIt ? States::PAUSE : States::GAME);
  }
  EXPECT_EQ(run().locationName->text(), "P1 – Gamepad: not connected");
}

// A loss while the bag is open must leave the bag as it is. After it is closed, a new loss opens
// the pause, whose title has no "P1" because nobody else plays.
TEST_F(OneScreen, aLostGamepadIsReportedToALonePlayerAndLeavesTheBagOpen) {
  pad = fake::connectPad();
  goDown();
  padPress("back");
  fake::disconnectPad(pad);
  game.run(0.5);
  EXPECT_EQ(run().screenState, States::INVENTORY);

  pad = fake::connectPad();
  game.run(0.2);
  padPress("b");
  fake::disconnectPad(pad);
  game.run(0.2);
  EXPECT_EQ(run().locationName->text(), "Gamepad: not connected");
  pad = fake::connectPad();
  game.run(0.2);
  EXPECT_EQ(run().locationName->text(), "Catacombs Lv.1");
}

TEST_F(OneScreen, offersFollowTheLanguage) {
  goDownTogether();
  // At the stairs there is something to use, so the label has a text that can change with the
  // language.
  hero(1)->object().position(engine::findByTag("Stairs").at(0)->position());
  game.run(0.5);
  const auto hud = PlayerInputManager::Instance;
  const auto offer = hud->characterStatsUI[1]->txt_useObject, title = hud->floorTitle;
  // These are copies of the words, because the labels themselves are rewritten in place. Comparing
  // them with the new texts needs no knowledge of either translation.
  const std::string before[] = {offer->text(), title->text()};
  SettingsManager::Instance->_main_language->value(1);
  game.run(0.1);
  EXPECT_NE(offer->text(), before[0]);
  EXPECT_NE(title->text(), before[1]);
}

// Two players are signed in, but this map has one hero. Bag, bars and camera must then use the
// whole screen, and the gamepad of the second player must open nothing.
TEST_F(OneScreen, onAPlayersMapOneHeroHasAllOfIt) {
  pad = fake::connectPad();
  game.run(0.1);
  KeyBinding::Instance->AutoAddSecondPlayer();
  Prefs::SetString(keys::customMapDATA,
                   engine::resources::find<engine::TextAsset>("Maps/TollHouse")->text);
  engine::scenes::load("CUSTOM_MAP");
  game.run(4);
  ASSERT_EQ(heroes(), 1);
  // Even with halves switched on, a single hero gets the whole bag. The setting is static, so it
  // is put back below by hand.
  KeyBinding::_splitScreenHalfInventory = true;
  press("Tab");
  EXPECT_FALSE(InventoryTabs::usesHalves());
  press("Tab");
  KeyBinding::_splitScreenHalfInventory = false;
  padPress("start");
  EXPECT_EQ(run().screenState, States::GAME) << "a menu whose keys nobody has";
  game.run(2);
  EXPECT_FALSE(PlayerInputManager::Instance->hudSplit->isActive());
  EXPECT_EQ(CameraController::Instance->cam()->viewport.width, 1);
}

// Returns a place with free space in this direction. Walls would push a hero back.
static engine::Vec2 placeToWalk(engine::Vec2 size) {
  const auto& floor = *Generation::Instance->floor;
  // Rounds up to whole cells. A way of {0, 5.2} becomes {0, 6}, and as the loops below include
  // both ends, they check a strip of 1 by 7 tiles.
  const engine::Int2 cells{int(std::ceil(size.x)), int(std::ceil(size.y))};
  for (int x = 0; x + cells.x < floor.GetWidth(); ++x)
    for (int y = 0; y + cells.y < floor.GetHeight(); ++y) {
      bool isFree = true;
      for (int i = 0; i <= cells.x; ++i)
        for (int j = 0; j <= cells.y; ++j)
          isFree &= floor.TileEquals(x + i, y + j, c::TileTypes::floor);
      if (isFree) return {float(x), float(y)};
    }
  // Stops the test at once. Any place returned here would have walls in the way, and the heroes
  // would not stand where the test puts them.
  throw std::runtime_error("there is no such room");
}

TEST_F(OneScreen, theUpperHeroIsNotHiddenBehindTheBars) {
  goDownTogether();
  CameraController& rig = *CameraController::Instance;
  const auto hud = PlayerInputManager::Instance;
  // The view is still shared at 5.2 units of height but no longer at 5.5, so these two lie on
  // either side of the limit. The third case is level, with 7.8 units between the heroes.
  const struct {
    engine::Vec2 way;
    bool sharesView;
  } cases[] = {{{0, 5.2f}, true}, {{0, 5.5f}, false}, {{7.8f, 0}, true}};
  for (const int upper : {1, 0})
    for (const auto& [way, sharesView] : cases) {
      SCOPED_TRACE(testing::Message() << upper << " " << way.x << " " << way.y);
      const engine::Vec2 low = placeToWalk(way), high = low + way;
      const auto rat =
          engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Rat"), {high});
      // A hundred steps of 0.03 s hold everyone in place for three seconds, long enough for the
      // camera to settle. Setting the target each time keeps its frame on the screen.
      for (int step = 0; step < 100; ++step) {  // otherwise, they would fight
        hero(1 - upper)->object().position(low);
        for (const auto& fighter : {Ref(&hero(upper)->object()), rat}) fighter->position(high);
        hero(upper)->ctrl->playerTarget = rat->get<Creature>();
        game.run(0.03);
      }
      EXPECT_NE(rig.IsShowingTwoCameras(), sharesView);
      // A shared view is drawn by the first camera for both heroes. After a split, each hero has
      // the camera with his own number.
      const auto view = rig.GetAllCameras()[sharesView ? 0 : std::size_t(upper)].camera;
      const engine::Vec2 head{0, 0.6f};
      const auto frame = hud->targetStatsUI[std::size_t(upper)];
      EXPECT_TRUE(frame->object().isActiveInHierarchy());
      // Screen heights grow upwards, so the top of the head has to stay under the lower edge of
      // the frame.
      EXPECT_LT(view->toScreen(high + head).y, frame->Rect().onScreen().y);
      engine::destroy(rat);
    }
}

// Measures the rectangles of the message, target frames, effects, companions, map and quests
// against each other, on two floors and for each way of sharing the corner between map and
// companions.
TEST_F(OneScreen, theRunsOwnWordsAndCompanionsHaveAPlaceOfTheirOwn) {
  Prefs::SetInt("bld_map", 3);
  Prefs::SetInt("RTB_state", int(UI_RightTopBar::States::minimap));
  Prefs::SetString("pet0", "dog0");
  Prefs::SetInt("dog0", 1);
  goDownTogether();
  hero(0)->get<PlayerController>()->LoadPets();
  // The second round runs on a newly loaded floor, so the interface is looked up again inside the
  // loop.
  for (int floor = 0; floor < 2; ++floor) {
    const auto hud = PlayerInputManager::Instance;
    const auto title = Visitor::find("message")->get<engine::RectTransform>()->onScreen();
    for (const int player : {0, 1}) hero(player)->pois = 5;  // its meter moves the effects down
    game.run(0.1);
    for (const int player : {0, 1}) {
      const auto frame = hud->targetStatsUI[std::size_t(player)]->Rect().onScreen();
      const auto effects = hud->characterStatsUI[std::size_t(player)]->buffsRoot();
      EXPECT_LE(title.y + title.height, frame.y);
      EXPECT_FALSE(frame.overlaps(effects->get<engine::RectTransform>()->onScreen()));
    }
    const auto attack =
        engine::findByName("hudSplit")->child("attack2")->get<engine::RectTransform>()->onScreen();
    const auto slot =
        hud->playerQuickSlots[1]->quickSlots.back()->get<engine::RectTransform>()->onScreen();
    for (const int sharing : {0, 1, 2}) {
      SettingsManager::Instance->_main_showMapAndPets->value(sharing);
      run().rightBar->HasPets(true);
      // With 0, the companions have a tab of their own. With 1 and 2 they are shown beside the
      // map, and only then is there a map to compare with.
      const auto tab = sharing > 0 ? UI_RightTopBar::States::minimap : UI_RightTopBar::States::pets;
      run().rightBar->ChangeTab(int(tab));
      game.run(0.1);
      ASSERT_FALSE(run().PetUI->pets.empty());
      const auto dog = run().PetUI->pets[0]->get<engine::RectTransform>()->onScreen();
      EXPECT_FALSE(dog.overlaps(attack)) << sharing;
      const auto use = hud->characterStatsUI[1]->object().child("btn_useObject");
      EXPECT_FALSE(dog.overlaps(use->get<engine::RectTransform>()->onScreen())) << sharing;
      EXPECT_FALSE(dog.overlaps(hud->targetStatsUI[1]->Rect().onScreen())) << sharing;
      const auto map = sharing > 0 ? Visitor::find("minimapBar") : nullptr;
      if (map) EXPECT_FALSE(dog.overlaps(map->get<engine::RectTransform>()->onScreen()));
    }
    run().rightBar->ShowObjectives();
    const auto quests = Visitor::find("questsBar");
    // Unused lines are shown too, so that the longest possible list is measured.
    for (const auto& line : quests->children()) line->setActive(true);
    game.run(0.1);
    for (const auto& line : quests->children())
      EXPECT_GT(line->get<engine::RectTransform>()->onScreen().x, slot.max().x);
    engine::scenes::load("floor_catacombs");
    game.run(3);
  }
}

TEST_F(OneScreen, aBagLeavesTheSharedViewAsItWas) {
  goDownTogether();
  hero(1)->object().position(hero(0)->object().position() + engine::Vec3{3, 0, 0});
  game.run(2);
  CameraController& rig = *CameraController::Instance;
  const engine::Vec2 view = rig.cam()->object().position();
  // The same button opens the bag in the first round and closes it in the second. Neither may
  // split the view or move it.
  for (const char* when : {"open", "closed"}) {
    padPress("back");
    EXPECT_FALSE(rig.IsShowingTwoCameras()) << when;
    EXPECT_LT(engine::distance(view, engine::Vec2(rig.cam()->object().position())), 0.3f) << when;
  }
}

// Plays three runs, one ending in death and two in a return home. The totals must be the same each
// time, so a continued run must not count the former deeds again.
TEST_F(OneScreen, theResultCountsWhatBothHaveDone) {
  for (const bool comesHome : {false, true, true}) {  // the last time, they continue their run
    goDownTogether();
    // Together 2 + 3 + 1 = 6 kills, normal and elite ones in one sum.
    hero(0)->killedMobs_normal += 2;
    hero(1)->killedMobs_normal += 3;
    hero(1)->killedMobs_elite += 1;
    for (const int player : {0, 1})
      hero(player)->AddXP(int(hero(player)->xp_max) + 1, false, {}, false);
    game.run(3);
    if (comesHome) {
      run().ReturnToTheFortress();
    } else {
      for (const int player : {0, 1}) kill(player);
    }
    ASSERT_TRUE(skipsResult());
    const ResultLines lines = resultLines();
    EXPECT_EQ(lines.at(DeathResultLine::ResultType::KilledMonsters), "6") << comesHome;
    EXPECT_EQ(lines.at(DeathResultLine::ResultType::SkillPoints), "2") << comesHome;
    ASSERT_TRUE(goesHome());
  }
}

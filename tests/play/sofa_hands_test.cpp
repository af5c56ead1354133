// Two players on one screen with their devices, even when a gamepad is switched off.
#include "engine/assets/resources.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/hero_select.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/usables/ressurect_creature.h"
#include "game/flow/kept_raid.h"
#include "game/flow/main_menu.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/companion.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/runs/sofa.h"

using engine::Ref;
using engine::SceneObject;

TEST_F(Sofa, noScreenWaitsForAPlayerWhoseGamepadIsGone) {
  goDownTogether();
  run().ReturnToTheFortress();
  ASSERT_TRUE(goesHome());
  beginRaid({.second = CharacterClasses::ARCHER});
  switchOff();  // while the screen goes dark
  goDown();
  EXPECT_EQ(heroes(), 1);
  EXPECT_FALSE(KeyBinding::isSplitScreen());
  EXPECT_TRUE(hero(0).Weapon);
  kill(0);
  ASSERT_TRUE(goesHome());
  EXPECT_FALSE(KeptRaid::of(0).isWaiting());
  EXPECT_TRUE(KeptRaid::of(1).isWaiting()) << "his raid is not lost with the other's";

  goDownTogether();
  run().ShowInventory(1);
  switchOff();
  game.run(0.5);
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::PAUSE) << "says that he is missing";
  EXPECT_FALSE(run().InventoryGO->isActive()) << "the other one can use up what is in it";
  press("Escape");
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  run().ShowGetSkillsScreen(&hero(1));
  game.run(4);
  press("Return");
  EXPECT_EQ(hero(1).PerksCounter(), 1);
  game.run(4);
  kill(1);
  kill(0);
  ASSERT_TRUE(goesHome());
  goDown();
  EXPECT_EQ(heroes(), 1);
}

TEST_F(Sofa, aGamepadThatSleepsForAWhileCostsNobodyTheRaid) {
  pad = fake::connectPad();
  game.run(0.1);
  KeyBinding::Instance->TrySetGamepadAsSecondPlayer();
  KeyBinding::Instance->AddPlayer();
  engine::scenes::load("world");
  ASSERT_TRUE(arrives("world"));
  switchOff();
  game.run(0.2);
  EXPECT_FALSE(KeyBinding::isSplitScreen());
  pad = fake::connectPad();
  game.run(0.2);
  click("Btn_Start");
  goDown();
  ASSERT_EQ(heroes(), 2);

  ASSERT_TRUE(run().AutoSave(false));
  switchOff();
  engine::scenes::load("mainMenu");
  game.run(4);
  const auto question = engine::findFirst<MainMenuManager>()->LoadDungWarn;
  const auto names = [&] {
    return question->getInChildren<engine::Label>()->text().find("P2 – Gamepad") !=
           std::string::npos;
  };
  ASSERT_TRUE(question->isActive());
  EXPECT_TRUE(names()) << "he goes home if they go on without him";
  pad = fake::connectPad();
  game.run(0.2);
  EXPECT_FALSE(names());
}

TEST_F(Sofa, atHomeTheButtonsOfEitherWork) {
  goDownTogether();
  run().ReturnToTheFortress();
  ASSERT_TRUE(goesHome());
  game.run(1);
  for (const int player : {1, 0, 1}) {
    SCOPED_TRACE(player);
    press(player, "Escape", "b");
    EXPECT_TRUE(WindowLayer::innermost()) << "he is asked whether he leaves";
    EXPECT_EQ(KeyBinding::menusUseGamepad(), player == 1);
    press(player, "Escape", "b");
    EXPECT_FALSE(WindowLayer::innermost());
  }
}

TEST_F(Sofa, aWindowIsItsOpenersAgainOnceHisGamepadIsBack) {
  goDownTogether();
  const engine::Vec3 here = hero(1).object().position() + engine::Vec3{0, 0.6f, 0};
  const auto use = [&](const char* thing) {
    engine::spawn(engine::resources::find<SceneObject>(thing), {here});
    game.run(0.5);
    padPress("a");
  };
  const std::pair<const char*, std::function<void()>> windows[] = {
      {"chest", [&] { use("Objects/CharacterChest"); }},
      {"forge", [&] { use("Objects/Forge_table"); }}};
  for (const auto& [name, open] : windows) {
    SCOPED_TRACE(name);
    open();
    const auto state = run().screenState;
    EXPECT_NE(state, GameManager::ScreenStates::GAME);
    switchOff();
    game.run(0.3);
    pad = fake::connectPad();
    game.run(0.3);
    press("Escape");
    EXPECT_EQ(run().screenState, state) << "the other one has closed it";
    padPress("b");
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
    game.run(0.5);
  }
}

TEST_F(Sofa, keysCloseThePauseThatTheyOpenAndNoOther) {
  goDownTogether();
  using States = GameManager::ScreenStates;
  padPress("start");
  press("Escape");
  EXPECT_EQ(run().screenState, States::PAUSE) << "the other one has closed it";
  padPress("b");
  EXPECT_EQ(run().screenState, States::GAME);

  KeyBinding::GetPlayer(0)->usesKeyboard = false;  // he also has a gamepad
  for (const auto state : {States::PAUSE, States::GAME}) {
    press("Escape");
    EXPECT_EQ(run().screenState, state);
  }
  KeyBinding::GetPlayer(0)->usesKeyboard = true;
}

TEST_F(Sofa, keysReleasedWhileTheOtherPausesStayReleased) {
  goDownTogether();
  const auto& inverted = PlayerInputManager::Instance->tempInverseLockOn;
  const InputData& first = KeyBinding::Instance->InputData(0);
  const auto hold = [&](bool down) {
    for (const char* key : {"Left Shift", "E"}) fake::key(key, down);
    game.run(0.1);
  };
  const auto isRaised = [&] {
    return hero(1).object().getInChildren<UO_RessurectCreature>()->_pressed;
  };
  hold(true);
  EXPECT_TRUE(first.runButtonPressed && first.interactPressed);
  padPress("start");
  hold(false);
  padPress("start");
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  EXPECT_FALSE(first.runButtonPressed || first.interactPressed);

  fake::padButton(pad, "leftshoulder", true);
  game.run(0.1);
  EXPECT_TRUE(inverted[1]);
  press("Escape");
  fake::padButton(pad, "leftshoulder", false);
  press("Escape");
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  EXPECT_FALSE(inverted[1]);

  kill(1);
  hero(1).object().position(hero(0).object().position());
  game.run(0.5);
  hold(true);
  EXPECT_TRUE(isRaised());
  padPress("start");
  hold(false);
  padPress("start");
  EXPECT_FALSE(isRaised());
}

TEST_F(Sofa, thePlayerWhoHoldsTheTriggerHasMapAndCompanions) {
  Prefs::SetInt("bld_map", 3);
  Prefs::SetString("pet0", "dog0");
  Prefs::SetInt("dog0", 1);
  goDownTogether();
  const int pads[] = {fake::connectPad("his own"), pad};
  hero(0).get<PlayerController>()->LoadPets();
  SettingsManager::Instance->_main_showMapAndPets->value(2);
  run().rightBar->HasPets(true);
  PlayerInputManager::Instance->CharacterStats_ShowHeal(true);
  const engine::Vec3 here = hero(0).object().position();
  engine::spawn(engine::resources::find<SceneObject>("Usables/CampPot"), {here});
  const Ref<SceneObject>& shown = CameraController::Instance->customTarget;
  const PetUI_container& bar = *run().PetUI;
  for (const int player : {1, 0}) {
    SCOPED_TRACE(player);
    hero(player).object().position(here + engine::Vec3{0, -0.5f, 0});
    hero(1 - player).object().position(here + engine::Vec3{3, 0, 0});
    game.run(0.5);
    const auto holdA = [&](bool down, double seconds) {
      fake::padButton(pads[player], "a", down);
      game.run(seconds);
    };
    fake::padAxis(pads[player], "righttrigger", 1);
    game.run(0.1);
    EXPECT_EQ(MinimapController::Instance->_ffc->GetTarget(), &hero(player).object());
    holdA(true, 0.8);
    EXPECT_TRUE(shown && shown->get<MobPet>());
    EXPECT_TRUE(PlayerInputManager::Instance->offers[player].mayHeal);
    holdA(false, 0.1);
    EXPECT_FALSE(shown);
    holdA(true, 0.1);
    holdA(false, 0.1);
    EXPECT_TRUE(bar.tempSettingsCreature);
    EXPECT_TRUE(bar.gamepadPreviewContainer->isBelow(*bar.petBehSettingsGo)) << "on his orders";
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME) << "the pot is not meant";
    fake::padAxis(pads[player], "righttrigger", 0);
    game.run(0.1);
    EXPECT_EQ(MinimapController::Instance->_ffc->GetTarget(), &hero(0).object());
  }
}

TEST_F(Sofa, eachFeelsInHisOwnHandsWhatBefallsHim) {
  goDownTogether();
  const int pads[] = {fake::connectPad("his own"), pad};
  const auto strongest = [&] {
    std::array<float, 2> felt{};
    for (int frame = 0; frame < 10; ++frame) {
      game.frame();
      for (const int one : {0, 1}) felt[one] = std::max(felt[one], fake::rumbling(pads[one]).x);
    }
    game.run(1);
    for (const int one : {0, 1}) EXPECT_EQ(fake::rumbling(pads[one]).x, 0);
    return felt;
  };
  const auto put = [&](const char* path, int player) {
    const auto thing = engine::resources::find<SceneObject>(path);
    return engine::spawn(thing, {hero(player).object().position() + engine::Vec3{1, 0, 0}});
  };
  const std::function<void(int)> blows[] = {
      [&](int player) {
        hero(player).SetDamage(5, {.ignoreShield = true, .ignoreDefencePersent = 100});
      },
      [&](int player) {
        put("Objects/DestrWall_Catacombs", player)
            ->get<DestroyableWall>()
            ->strike(hero(player).object(), 0.1f, true);
      }};
  hero(1).object().position(hero(0).object().position() + engine::Vec3{0, 1, 0});
  for (const auto& blow : blows)
    for (const int player : {1, 0}) {
      blow(player);
      const auto felt = strongest();
      EXPECT_GT(felt[player], 0.1f) << player;
      EXPECT_EQ(felt[1 - player], 0) << player;
    }
  for (const bool isAlone : {false, true}) {
    if (isAlone) KeyBinding::Instance->RemovePlayer();  // his gamepad is still connected
    KeyBinding::Vibrate(0.5f, 0.2f, false, KeyBinding::everybody);
    const auto felt = strongest();
    EXPECT_GT(felt[0], 0.2f);
    EXPECT_EQ(felt[1] > 0.2f, !isAlone);
  }
}

TEST_F(Sofa, onTheWayDownEachChoosesInHisTurn) {
  Prefs::SetInt("bld_hunt", 0);
  pad = fake::connectPad();
  engine::scenes::load("characters");
  ASSERT_TRUE(arrives("characters"));
  const auto screen = engine::findFirst<ChoseCharsManager>();
  const auto lead = [&](std::initializer_list<std::pair<const char*, const char*>> steps) {
    for (const auto& [button, hero] : steps) {
      padPress(button);
      EXPECT_EQ(Visitor::selected(), hero) << button;
    }
  };
  padPress("back");
  ASSERT_TRUE(KeyBinding::isSplitScreen());
  lead({{"dpright", "WarriorButton"}, {"start", "WarriorButton"}});
  press("Right");
  press("Right");
  padPress("a");
  EXPECT_EQ(screen->classIndex, 0) << "the second has chosen for the first";
  press("Return");
  EXPECT_EQ(screen->classIndex, 2);
  click("NextButton");
  // One hero is already taken, and the next one's building doesn't exist yet.
  lead({{"dpright", "ArcherButton"},
        {"dpright", "BerserkerButton"},
        {"dpright", "NecromButton"},
        {"dpleft", "BerserkerButton"},
        {"dpleft", "ArcherButton"}});
  padPress("a");
  padPress("start");
  for (const char* late : {"a", "back"}) padPress(late);
  ASSERT_TRUE(arrives("world"));
  EXPECT_TRUE(KeyBinding::isSplitScreen()) << "he has left while it got dark";
  EXPECT_EQ(Prefs::GetInt("curChar"), 2);
  press("Right");
  const std::string place = Visitor::selected();
  for (const char* arrow : {"dpright", "dpleft", "dpup", "dpdown"}) lead({{arrow, place.c_str()}});
}

// The same keys are used for healing, the stairs, reviving a friend and zooming.
TEST_F(Sofa, whoRaisesHisFriendOrZoomsKeepsWhatTheFloorOffers) {
  Prefs::SetInt("bld_veterans", 4);
  goDownTogether();
  for (const int one : {0, 1}) hero(one).ClearCounterProgress(-9);  // so no perk pauses the game
  run().FloorCleared();
  const auto& offers = run().PIM->offers;
  hero(1).object().position(hero(0).object().position() + engine::Vec3{0.3f, 0, 0});
  kill(1);
  game.run(2);
  fake::key("E", true);
  game.run(2.5);
  fake::key("E", false);
  game.run(0.2);
  EXPECT_TRUE(hero(1).alive);
  EXPECT_TRUE(offers[0].mayHeal);

  fake::padButton(pad, "rightstick", true);
  fake::padAxis(pad, "righty", 1);
  game.run(1);
  EXPECT_TRUE(offers[1].mayOpenPortal);
  fake::padAxis(pad, "righty", 0);
  game.run(1);
  EXPECT_TRUE(offers[1].mayOpenPortal) << "he still zooms";
  for (const bool down : {false, true, false}) {
    fake::padButton(pad, "rightstick", down);
    game.run(1);
  }
  EXPECT_FALSE(offers[1].mayOpenPortal);
}

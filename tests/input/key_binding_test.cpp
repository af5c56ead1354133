#include "engine/core/time.h"
#include "engine/ui/dropdown.h"
#include "game/input/glyphs.h"
#include "game/input/touch.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/hud/control_tips.h"
#include "game/ui/popups/notifications_manager.h"
#include "tests/input/table.h"
#include "tests/start.h"

using engine::Vec2;
using Mode = KeyBinding::SplitScreenMod;

TEST_F(Table, heldButtonsStaySetAndPressesLastOneFrame) {
  const InputData& in = keys.InputData(0);
  const struct {
    const char* key;
    bool InputData::*held;
    IDTrigger InputDataTriggers::*trigger;
  } cases[] = {{"E", &InputData::A_pressed, &InputDataTriggers::Btn_A},
               {"Left", &InputData::dir_left_pressed, &InputDataTriggers::Btn_Left},
               {"Left Shift", &InputData::runButtonPressed, nullptr},
               {"3", nullptr, &InputDataTriggers::Btn_Key3}};
  for (const auto& [key, held, trigger] : cases) {
    SCOPED_TRACE(key);
    fake::key(key, true);
    frames();
    if (held) EXPECT_TRUE(in.*held);
    if (trigger) EXPECT_TRUE((in.WasPressed.*trigger).triggered());
    frames();
    if (held) EXPECT_TRUE(in.*held);
    if (trigger) EXPECT_FALSE((in.WasPressed.*trigger).triggered());
    fake::key(key, false);
    frames();
    if (held) EXPECT_FALSE(in.*held);
  }

  fake::mouseButton(0, true);
  frames(3);
  EXPECT_TRUE(in.attackMainPressed && in.WasPressed.Btn_AttackMain.triggered())
      << "the main attack goes on";
  fake::key("Tab", true);
  game.focus(false);
  frames();
  game.focus(true);
  EXPECT_FALSE(in.dir_left_pressed || in.A_pressed);
}

TEST_F(Table, theBarKeyTakesTheButtonsOnlyWhileTheStickRests) {
  const int pad = fake::connectPad();
  const InputData& in = keys.InputData(0);
  fake::padButton(pad, "x", true);
  frames();
  EXPECT_TRUE(in.attackMainPressed);
  fake::padAxis(pad, "righttrigger", 1);
  frames();
  EXPECT_TRUE(in.RT_pressed);
  fake::padButton(pad, "y", true);
  fake::padButton(pad, "x", false);
  frames();
  EXPECT_FALSE(in.attackStrPressed) << "it belongs to the bar";
  EXPECT_FALSE(in.attackMainPressed) << "what was held is let go all the same";
  fake::padButton(pad, "y", false);
  fake::padAxis(pad, "righttrigger", 0);
  frames(2);

  fake::padAxis(pad, "rightx", 1);
  frames();
  fake::padAxis(pad, "righttrigger", 1);
  frames();
  EXPECT_FALSE(in.RT_pressed);
  EXPECT_TRUE(in.attackMainPressed) << "the trigger strikes where the stick aims";
  fake::padAxis(pad, "rightx", 0);
  frames();
  EXPECT_FALSE(in.attackMainPressed) << "the blow ends with the aiming";
}

TEST_F(Table, playingFollowsTheDeviceInTheHand) {
  const int pad = fake::connectPad();
  FileBasedPrefs::SetInt("autoTarget", 0);
  const auto tap = [&](auto move) {
    for (bool down : {true, false}) {
      move(down);
      frames();
    }
    frames(3);
  };
  tap([&](bool down) { fake::padButton(pad, "a", down); });
  EXPECT_TRUE(keys.isGamepad());
  EXPECT_EQ(SettingsManager::input_type(), InputTypes::GAMEPAD);
  tap([](bool down) { fake::mouseButton(1, down); });
  EXPECT_TRUE(keys.isGamepad()) << "a mouse is easily bumped";
  tap([](bool down) { fake::key("W", down); });
  EXPECT_FALSE(keys.isGamepad());
  EXPECT_EQ(SettingsManager::input_type(), InputTypes::PC);
  EXPECT_FALSE(SettingsManager::main_autoTarget()) << "another device is no wish to aim otherwise";

  FileBasedPrefs::SetInt("inp_autoSwitch", 0);
  tap([&](bool down) { fake::padButton(pad, "a", down); });
  EXPECT_FALSE(keys.isGamepad());

  FileBasedPrefs::DeleteKey("inp_autoSwitch");
  for (const bool down : {true, false}) {
    fake::padButton(pad, "a", down);
    frames();
  }
  EXPECT_TRUE(keys.isGamepad());
  frames();
  EXPECT_FALSE(keys.isGamepad()) << "unless the player asks for more, it lasts one frame";

  FileBasedPrefs::SetInt("input", 2);
  fake::disconnectPad(pad);
  frames();
  EXPECT_FALSE(keys.isGamepad());
}

TEST_F(Table, onAComputerAFingerIsTheMouse) {
  fake::touch(0, {900, 300}, true);
  frames(2);
  EXPECT_TRUE(keys.InputData(0).attackMainPressed);
  fake::touch(0, {900, 300}, false);
  frames(2);
  EXPECT_EQ(SettingsManager::input_type(), InputTypes::PC);
}

TEST_F(Table, aSecondPlayerTakesTheGamepadAndGivesItBack) {
  keys.TrySetGamepadAsSecondPlayer();
  EXPECT_EQ(keys.splitScreenMod(), Mode::SinglePlayer) << "there is none";
  const int pad = fake::connectPad();
  fake::padButton(pad, "start", true);
  frames();
  keys.TrySetGamepadAsSecondPlayer();
  frames();
  EXPECT_FALSE(KeyBinding::GetPlayer(1)->pressed("Start")) << "the press that handed it over";
  fake::padButton(pad, "start", false);
  keys.AddPlayer();
  keys.AddPlayer();
  EXPECT_EQ(keys.activePlayersCount(), 2);
  keys.ActivatePlayersAll(true);
  ASSERT_EQ(keys.splitScreenMod(), Mode::KeyboardAndGamepad);

  fake::key("A", true);
  fake::padAxis(pad, "leftx", 1);
  fake::padButton(pad, "y", true);
  frames();
  EXPECT_EQ(keys.InputData(0).movementDirection, Vec2(-1, 0));
  EXPECT_EQ(keys.InputData(1).movementDirection, Vec2(1, 0));
  EXPECT_TRUE(keys.InputData(1).attackStrPressed && !keys.InputData(0).attackStrPressed);
  fake::padButton(pad, "y", false);
  fake::key("A", false);
  frames(2);
  EXPECT_EQ(keys.InputType(0), InputTypes::PC) << "each keeps his way to aim";
  EXPECT_EQ(keys.InputType(1), InputTypes::GAMEPAD);
  const int own = fake::connectPad("Another");
  for (const bool down : {true, false}) {
    fake::padButton(own, "a", down);
    frames();
  }
  EXPECT_EQ(keys.InputType(0), InputTypes::GAMEPAD) << "the first player has one, too";
  fake::disconnectPad(own);

  keys.ActivatePlayerOnly(1);
  EXPECT_EQ(&keys.InputData(), &keys.InputData(1));
  EXPECT_TRUE(keys.isGamepad());
  fake::padAxis(pad, "leftx", 0);

  fake::disconnectPad(pad);
  frames();
  keys.CheckSecondPlayer();
  EXPECT_EQ(keys.splitScreenMod(), Mode::SinglePlayer);
  EXPECT_EQ(keys.activePlayersCount(), 1);

  const int back = fake::connectPad();
  frames();
  fake::padAxis(back, "leftx", 1);
  frames();
  EXPECT_EQ(keys.InputData(0).movementDirection, Vec2(1, 0)) << "whoever is alone may use it";
  fake::padAxis(back, "leftx", 0);
  keys.TrySetGamepadAsSecondPlayer();
  EXPECT_EQ(keys.splitScreenMod(), Mode::KeyboardAndGamepad);

  const int first = fake::connectPad("Of the first");
  fake::disconnectPad(back);
  frames();
  keys.CheckSecondPlayer();
  const int second = fake::connectPad();
  frames();
  keys.TrySetGamepadAsSecondPlayer();
  EXPECT_EQ(KeyBinding::GetPlayer(0)->pads, std::vector{first}) << "each keeps his own";
  EXPECT_EQ(KeyBinding::GetPlayer(1)->pads, std::vector{second});
}

TEST_F(Table, aSavedRunOfTwoFindsItsDevices) {
  const struct {
    int pads;
    Mode mode;
    int players;
  } cases[] = {
      {0, Mode::SinglePlayer, 1}, {1, Mode::KeyboardAndGamepad, 2}, {2, Mode::TwoGamepads, 2}};
  for (const auto& [pads, mode, players] : cases) {
    SCOPED_TRACE(pads);
    std::vector<int> connected;
    for (int i = 0; i < pads; ++i)
      connected.push_back(fake::connectPad("Pad " + std::to_string(pads) + std::to_string(i)));
    keys.AutoAddSecondPlayer();
    keys.ActivatePlayersAll(true);
    keys.CheckSecondPlayer();  // heroes are placed in the same frame
    frames();
    EXPECT_EQ(keys.splitScreenMod(), mode);
    EXPECT_EQ(keys.activePlayersCount(), players);
    EXPECT_EQ(KeyBinding::GetPlayer(1)->pads.size(), players - 1u);
    for (const bool down : {true, false}) {
      fake::key("W", down);
      frames();
    }
    EXPECT_EQ(keys.InputType(0), InputTypes::PC) << "a gamepad may lie beside his mouse";
    if (mode == Mode::KeyboardAndGamepad) {
      Dung both;
      both.posSecChar = {1, 1};
      connected.push_back(fake::connectPad("spare"));
      frames();
      DungeonSaving::welcomeSecondPlayer(both);  // as when returning from a place beside the floor
      EXPECT_EQ(keys.splitScreenMod(), mode) << "the first one keeps mouse and keyboard";
    }
    for (int pad : connected) fake::disconnectPad(pad);
    frames();
    keys.CheckSecondPlayer();
  }
}

TEST(TwoPlayers, fromTheHeroScreenBothArriveOnTheFloor) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  startNewGame();
  storeProgress();
  fake::connectPad();
  game.run(0.5);
  beginRaid({.second = CharacterClasses::WIZARD});
  ASSERT_TRUE(arrivesAt("floor_catacombs"));
  EXPECT_EQ(engine::findAll<KeyBinding>().size(), 1u);
  EXPECT_EQ(KeyBinding::Instance->splitScreenMod(), Mode::KeyboardAndGamepad);
  EXPECT_EQ(GameManager::Instance->playerList.size(), 2u);
}

TEST(Beginner, learnsOnceWhoTeachesRollingAndLosesTheHintsAfterRunning) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  startNewGame();
  beginRaid();
  ASSERT_TRUE(arrivesAt("floor_catacombs"));
  game.run(2);
  const auto hold = [&](std::initializer_list<const char*> pressed) {
    for (const bool down : {true, false}) {
      for (const char* key : pressed) fake::key(key, down);
      game.run(0.3);
    }
  };
  const auto notices = [] { return engine::findAll<NotificationPopup>().size(); };
  const auto before = notices();
  hold({"Space"});
  hold({"Space"});
  EXPECT_EQ(notices(), before + 1);

  const auto hint = ControlTips::Instance->tipsPC.at(0);
  EXPECT_TRUE(hint->isActive());
  hold({"D", "Left Shift"});
  EXPECT_FALSE(hint->isActive());
}

// Older versions only changed and showed the first player's bindings, and left the second player's
// alone.
TEST_F(Table, bindingsOfTheFirstPlayerAreStoredForBothUntilReset) {
  for (int i : {0, 1}) {
    std::vector<engine::input::Binding> bindings = KeyBinding::GetPlayer(i)->bindings();
    for (auto& b : bindings)
      if (b.action == "ActionDush" && b.element == "Space") b.element = i ? "G" : "F";
    KeyBinding::GetPlayer(i)->bind(bindings);
  }
  keys.SaveBindings();
  const auto bound = [](int player, const char* key) {
    const auto& all = KeyBinding::GetPlayer(player)->bindings();
    return std::any_of(all.begin(), all.end(), [key](const engine::input::Binding& b) {
      return b.action == "ActionDush" && b.element == key;
    });
  };
  for (int i : {0, 1}) KeyBinding::GetPlayer(i)->resetBindings();
  keys.LoadBindings();
  EXPECT_TRUE(bound(0, "F") && bound(1, "F"));
  keys.Button_RemoveBinding();
  EXPECT_TRUE(bound(0, "Space") && bound(1, "Space"));
}

TEST_F(Table, olderSettingsGetTheKeyOfTheSpecialSkillUnlessThePlayerChoseOtherwise) {
  using engine::input::Binding;
  const struct {
    const char *action, *from, *to, *shown;
  } cases[] = {{"AttackSpecial", "Middle", "Middle", "F"},
               {"AttackSpecial", "Middle", "Back", "Back"},
               {"ActionDush", "Space", "F", "Middle"}};
  for (const auto& [action, from, to, shown] : cases) {
    SCOPED_TRACE(to);
    for (int i : {0, 1}) {
      KeyBinding::GetPlayer(i)->resetBindings();
      std::vector<Binding> old = KeyBinding::GetPlayer(i)->bindings();
      std::erase_if(old, [](const Binding& b) { return b.element == "F"; });
      for (Binding& b : old)
        if (b.action == action && b.element == from) b.element = to;
      KeyBinding::GetPlayer(i)->bind(old);
    }
    keys.SaveBindings();
    FileBasedPrefs::DeleteKey("specialHasKey");
    for (const char* start : {"the first one", "a later one"}) {
      keys.enabled();
      for (int i : {0, 1})
        EXPECT_EQ(glyphs::bindingOf(i, "AttackSpecial", false)->element, shown) << start;
    }
  }
}

TEST_F(Table, aNewVibrationReplacesTheOldOneOnAnotherPad) {
  const int first = fake::connectPad("A"), second = fake::connectPad("B");
  keys._splitScreenMod = Mode::TwoGamepads;
  keys.ActivatePlayersAll(true);
  frames();
  KeyBinding::Vibrate(0.5f, 9, false, 0);
  frames(2);
  EXPECT_NEAR(fake::rumbling(first).x, 0.5f, 0.11f);
  KeyBinding::Vibrate(0.5f, 0.4f, false, 1);
  frames(2);
  EXPECT_EQ(fake::rumbling(first), Vec2());
  EXPECT_GT(fake::rumbling(second).x, 0.39f);
  engine::time::scale(0);  // vibration must also end during a pause
  frames(21);
  EXPECT_EQ(fake::rumbling(second), Vec2());

  FileBasedPrefs::SetInt("gamepadVibration", 0);
  KeyBinding::Vibrate(1, 0.4f, false, 0);
  frames(2);
  EXPECT_EQ(fake::rumbling(first), Vec2());
}

TEST_F(Table, captionsFollowTheGamepadsMaker) {
  using Style = KeyBinding::GamepadType;
  const struct {
    int id;
    Style style;
    const char* expected;
  } cases[] = {{6, Style::XBox, "A"},   {6, Style::PS4, "X"},     {6, Style::Switch, "B"},
               {11, Style::XBox, "RT"}, {9, Style::Switch, "ZL"}, {3, Style::XBox, ""},
               {12, Style::XBox, ""}};
  for (const auto& [id, style, expected] : cases) {
    keys.activeGamepadType = style;
    EXPECT_EQ(KeyBinding::GetButtonTitle(id), expected) << id;
  }

  const std::pair<const char*, Style> pads[] = {{"Nintendo Switch Pro Controller", Style::Switch},
                                                {"PS5 Controller", Style::PS4},
                                                {"Gamepad", Style::XBox}};
  const auto press = [&](int pad) {
    for (const bool down : {true, false}) {
      fake::padButton(pad, "a", down);
      frames(2);
    }
  };
  const int first = fake::connectPad(pads[0].first), second = fake::connectPad(pads[1].first);
  keys._splitScreenMod = Mode::TwoGamepads;
  keys.ActivatePlayersAll(true);
  for (const int pad : {first, second}) {
    press(pad);
    EXPECT_EQ(keys.activeGamepadType, Style::Switch) << "two players see those of the first";
  }
  for (const int pad : {first, second}) fake::disconnectPad(pad);
  frames();
  keys.CheckSecondPlayer();

  settings.inp_gamepadIconsType = &engine::createObject("icons")->add<engine::Dropdown>();
  for (const auto& [model, style] : pads) {
    settings.Initialize();  // called by each scene
    const int pad = fake::connectPad(model);
    press(pad);
    EXPECT_EQ(keys.activeGamepadType, style) << model;
    EXPECT_EQ(FileBasedPrefs::GetInt("gamepadStyle"), int(style)) << model;
    if (style == Style::XBox) FileBasedPrefs::SetInt("gamepadStyle_forced", int(Style::Switch));
    keys.activeGamepadType = Style::Switch;
    press(pad);
    EXPECT_EQ(keys.activeGamepadType, style == Style::XBox ? Style::Switch : style)
        << "what the player chose stays";
    fake::disconnectPad(pad);
    frames();
  }
}

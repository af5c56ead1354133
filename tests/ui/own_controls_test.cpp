// Keys, buttons and touch controls that the player has changed.
#include "engine/input/devices.h"
#include "engine/render/picture.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/input/key_binding.h"
#include "game/input/rebinding.h"
#include "game/net/chat.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/key_icon_object.h"
#include "tests/ui/settings_support.h"

using engine::Vec2;
using With = Visitor::With;
namespace input = engine::input;
namespace fake = input::fake;

namespace {

// Lists the elements in the order of the bindings, with a minus before those for the negative
// direction: "D -J" means D for right and J for left.
std::string boundTo(const std::string& action) {
  std::string all;
  for (const input::Binding& b : input::player(0).bindings())
    if (b.action == action)
      all += (all.empty() ? "" : " ") + std::string(b.positive ? "" : "-") + b.element;
  return all;
}

std::string textOf(const char* name) { return Visitor::find(name)->get<engine::Label>()->text(); }

// In screen coordinates, which makes it fit both for placing a touch and for comparing positions.
Vec2 middleOf(const std::string& name) {
  return Visitor::find(name)->get<engine::RectTransform>()->onScreen().centre();
}

void openKeys(SettingsScene& scene, Visitor& player) {
  scene.open();
  player.use("tab_input");
  player.use("inp_keyBindingButton");
}

}  // namespace

// Follows a row from the question to the answer, then through saving, loading and resetting. While
// a row is asking, the next key or button is its answer and must not act on the menu as well.
TEST(Rebinding, givesARowExactlyTheKeyOrMouseButtonThatWasPressed) {
  SettingsScene scene;
  Visitor player(With::Mouse);
  openKeys(scene, player);
  player.use("1/bindingButton1");
  EXPECT_EQ(textOf("1/bindingButton1/caption"), ".....");
  player.press("J");
  // The row stands for the negative direction of the axis, hence the minus. The positive keys and
  // the stick stay as they were.
  EXPECT_EQ(boundTo("MoveHorizontal"), "D Right leftx -J");
  player.use("4/bindingButton1");
  // Escape would otherwise go back, but here it becomes the new key.
  player.press("Escape");
  EXPECT_EQ(boundTo("AttackMain"), "x Escape") << "in place of the mouse button";
  player.use("4/bindingButton1");
  // Return also presses the selected button, so the same key press could start another question
  // right after answering this one.
  player.press("Return");
  EXPECT_FALSE(input::isCapturing()) << "the answer does not ask again";
  player.use("7/bindingButton2");
  // The first click asks and the second is the answer, so the left mouse button itself gets bound.
  player.use("7/bindingButton2");
  EXPECT_EQ(boundTo("ActionRun"), "leftstick Left");
  EXPECT_FALSE(input::isCapturing());

  player.use("0/bindingButton1");
  // Without an answer, the question lapses in this time and the caption shows the old key again.
  scene.game.run(5);
  EXPECT_EQ(textOf("0/bindingButton1/caption"), "D");
  player.use("0/bindingButton1");
  player.use("closeKeys");
  EXPECT_FALSE(input::isCapturing());

  scene.resume();
  // Drops the bindings in memory, so that whatever works after loading must have come from
  // storage.
  input::player(0).resetBindings();
  KeyBinding::Instance->LoadBindings();
  fake::key("J", true);
  scene.game.run(0.1);
  EXPECT_EQ(KeyBinding::Instance->InputData(0).movementDirection, Vec2(-1, 0));
  EXPECT_EQ(textOf("skillKeys/attack/key/caption"), "Enter");
  fake::key("J", false);

  openKeys(scene, player);
  player.use("resetKeys");
  player.use("agree");
  // Loaded once more to prove that the reset was stored too, and not just applied.
  KeyBinding::Instance->LoadBindings();
  EXPECT_EQ(boundTo("AttackMain"), "Left x");
  EXPECT_EQ(textOf("1/bindingButton1/caption"), "A");
}

// The same letter is pressed with and without the chat's input field in use. It must open its
// screen in the second case and stay mere text in the first.
TEST(Rebinding, opensNothingByALetterOfTheChat) {
  SettingsScene scene;
  Visitor player(With::Mouse);
  std::vector<input::Binding> bindings = input::player(0).bindings();
  // Adds to the existing bindings, because bind() is given the complete list and the mouse and
  // menu controls are still needed.
  for (const auto& [action, letter] : {std::pair{"Inventory", "I"}, {"Pause", "P"}})
    bindings.push_back({action, input::Device::Keyboard, letter});
  input::player(0).bind(bindings);
  display::show(ChatSystem::Instance->UI, true);
  for (const bool writes : {false, true})
    for (const char* letter : {"I", "P"}) {
      // Takes the focus off the chat, so that a field selected earlier does not swallow the
      // letter.
      engine::selection::clear();
      if (writes) player.use("chat/inputField");
      player.press(letter);
      EXPECT_EQ(GameManager::isInGame(), writes) << letter;
      // Closes what the letter has opened, or the next letter would not start from the running
      // game.
      if (!writes) player.back();
    }
}

TEST(Rebinding, isDoneWithAGamepadAloneAndItsHintsFollow) {
  SettingsScene scene;
  Visitor player(With::Gamepad);
  openKeys(scene, player);
  player.use("4/gamepadBindingButton");
  // B usually leaves a screen, so the screen must still be there after B was given as the answer.
  player.press("b");
  EXPECT_EQ(boundTo("AttackMain"), "Left b");
  ASSERT_TRUE(Visitor::find("inp_keyBindingScreen")) << "that B was the answer";
  player.use("2/gamepadBindingButton");
  player.press("dpup");
  EXPECT_EQ(boundTo("MoveVertical"), "W -S Up -Down dpup");
  // The d-pad normally moves the selection, but as an answer it must leave it where it was.
  EXPECT_EQ(engine::selection::get(), Visitor::find("2/gamepadBindingButton"));
  player.use("3/gamepadBindingButton");
  // Pushing the stick binds the whole axis: although it goes to -1, the result is "righty" without
  // a minus. It replaces the "dpup" that the row for the other direction had received.
  fake::padAxis(input::gamepads()[0].id, "righty", -1);
  scene.game.run(0.1);
  fake::padAxis(input::gamepads()[0].id, "righty", 0);
  EXPECT_EQ(boundTo("MoveVertical"), "W -S Up -Down righty");

  player.use("27/gamepadBindingButton");
  player.press("a");
  EXPECT_EQ(boundTo("GamepadUseRightTop"), "a");
  // The last row lies far down the list, so selecting it has to scroll it into the visible area.
  EXPECT_TRUE(
      Visitor::find("actions")->get<engine::RectTransform>()->contains(middleOf("actions/27")));
  player.back();
  EXPECT_EQ(Visitor::selected(), "inp_keyBindingButton");
  player.use("inp_gamepadIconsType");
  // Chooses the next kind of icons from the opened list, which the hints in the game must then
  // show for the new buttons.
  player.press("dpdown");
  player.press("a");
  scene.resume();
  EXPECT_EQ(Visitor::find("skillKeys/attack/key/picture")->get<engine::Image>()->picture,
            KeyIconsContainer::Instance->DATA[int(KeyIconData::KeyID::Btn_B)].icon_PS4);
  const auto use = engine::findFirst<CharacterStatsUI>()->btn_useObject;
  GameManager::Instance->showCustomTxtButton = true;
  scene.game.run(0.1);
  EXPECT_EQ(use->object().child("key")->get<engine::Image>()->picture,
            KeyIconsContainer::Instance->DATA[int(KeyIconData::KeyID::Btn_A)].icon_PS4);
}

// Tries each row with a key, a mouse button and a gamepad button, and watches the action itself
// rather than the list of bindings.
TEST(Rebinding, offersEveryActionOfAFightAndEachFollowsItsNewKeyOrButton) {
  SettingsScene scene;
  Visitor player(With::Gamepad);
  openKeys(scene, player);
  const int pad = input::gamepads()[0].id;
  // Each pair holds how to ask for a new binding and how to press the element that answers. The
  // two must belong to the same kind of device.
  const std::pair<void (*)(KeyContainer&), std::function<void(bool)>> devices[] = {
      {[](KeyContainer& row) { row.OnBindingButtonClicked(0); },
       [](bool down) { fake::key("K", down); }},
      {[](KeyContainer& row) { row.OnBindingButtonClicked(1); },
       [](bool down) { fake::mouseButton(3, down); }},
      {[](KeyContainer& row) { row.OnBindingButtonClickedForJoystick(); },
       [&](bool down) { fake::padButton(pad, "rightshoulder", down); }}};
  const auto rows = engine::findAll<KeyContainer>();
  ASSERT_EQ(rows.size(), 28);
  for (const auto& row : rows)
    for (const auto& [ask, press] : devices) {
      // Returns whether the action is active after the change. An axis has to reach exactly 1, or
      // -1 for a row of the negative direction, so a key bound to the wrong side fails. At rest it
      // is 0 and gives false.
      const auto after = [&](bool down) {
        press(down);
        scene.game.run(0.04);
        const float way = row->axisRange == AxisRange::Negative ? -1 : 1;
        return input::isAxis(row->action) ? input::player(0).axis(row->action) == way
                                          : input::player(0).held(row->action);
      };
      if (!Visitor::find("inp_keyBindingScreen")) {  // closed by the new key for the pause
        scene.open();
        scene.settings().Inp_SetInputType(int(InputTypes::GAMEPAD));
        scene.settings().Inp_ButKeyBinding();
      }
      ask(*row);
      scene.game.run(0.04);
      // This first press and release only answers the question. The next pair tests the new
      // binding.
      after(true);
      after(false);
      EXPECT_TRUE(after(true)) << row->action;
      EXPECT_FALSE(after(false)) << row->action;
      // The same three elements serve all rows, so without a reset they would trigger the actions
      // of earlier rows as well.
      input::player(0).resetBindings();
    }
}

// Arranges the controls by touch, then checks them at once, after a reload and after a reset, for
// both ways of moving.
TEST(TouchLayout, staysAsThePlayerHasArrangedIt) {
  for (const auto& [type, movement] :
       {std::pair{"typeStick", "ring"}, {"typeArrows", "arrowPanel"}}) {
    SettingsScene scene(SettingsScene::Device::Phone, {1280, 720});
    Visitor player(With::Touch);
    scene.open();
    for (const char* name : {"tab_input", type, "inp_stickButSettings"}) player.use(name);
    const std::pair<const char*, Vec2> moves[] = {{movement, {300, 300}},
                                                  {"touchButtons/attack", {1100, 400}},
                                                  {"touchButtons/runPanel", {900, 330}},
                                                  {"player1/btn_useObject", {640, 250}}};
    // Taken before anything is dragged, to compare with after the reset.
    const Vec2 home = middleOf("touchButtons/attack");
    for (const auto& [name, to] : moves) {
      const Vec2 from = middleOf(name);
      // Puts the finger down, drags it to the target, holds it there for another step and lifts it
      // at the same point. Each step needs frames of its own to be noticed.
      for (const auto& [at, down] : {std::pair{from, true}, {to, true}, {to, true}, {to, false}}) {
        fake::touch(1, at, down);
        scene.game.run(0.05);
      }
    }
    player.use("skillsButtonsSize");  // clicks the middle of the slider
    player.use("skillsButtonsAlpha");
    const auto expectArranged = [&] {
      // A control that the current screen does not show is passed over, as the same check runs in
      // the layout editor and in the game.
      for (const auto& [name, to] : moves)
        if (Visitor::find(name)) EXPECT_NEAR(distance(middleOf(name), to), 0, 1) << name;
      const auto attack = Visitor::find("touchButtons/attack");
      EXPECT_NEAR(attack->localScale().x, 1.45f, 0.01f);
      EXPECT_NEAR(attack->get<engine::Image>()->colour.a, 0.5f, 0.01f);
      EXPECT_NEAR(attack->child("face")->get<engine::Image>()->colour.a, 0.5f, 0.01f);
    };
    expectArranged();
    player.use("finishLayout");
    player.use("closeSettings");
    player.use("DefPause");
    EXPECT_TRUE(GameManager::isInGame());
    // A newly loaded scene has to take the arrangement from storage.
    scene.load();
    expectArranged();

    scene.open();
    for (const char* name : {"tab_input", "inp_stickButSettings", "resetLayout"}) player.use(name);
    EXPECT_EQ(middleOf("touchButtons/attack"), home);
    // Going back from the editor must lead to the settings, with the game still paused.
    player.back();
    EXPECT_EQ(scene.run().screenState, GameManager::ScreenStates::PAUSE);
    EXPECT_TRUE(Visitor::find("SettingsGO")) << "where he came from";
  }
}

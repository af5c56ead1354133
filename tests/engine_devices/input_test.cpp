/*
 * Feeds made-up keys, touches and gamepads into the input code and checks what players and menus
 * see. The fake functions only queue or set device states; a change shows after the next frames(),
 * so each check follows a frame. Actions are read through player(n), raw pointer and text input
 * through free functions such as mouse() and typed(). Unlike presses, the state of a device lasts:
 * a key stays down until the test lets it go, and some steps rely on that.
 */
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "support.h"

using namespace engine::input;
using engine::Vec2;

namespace {

// Compared as a whole, so that a wrong mix, such as released while still held, fails too. The
// output operator makes failures readable.
struct Seen {
  bool pressed, held, released;
  friend bool operator==(Seen, Seen) = default;
  friend std::ostream& operator<<(std::ostream& out, Seen s) {
    return out << (s.pressed ? "pressed " : "") << (s.held ? "held " : "")
               << (s.released ? "released" : "");
  }
};
constexpr Seen pressedNow{true, true, false}, heldOn{false, true, false},
    releasedNow{false, false, true}, resting{false, false, false};

Seen see(const Player& player, const char* action) {
  return {player.pressed(action), player.held(action), player.released(action)};
}

}  // namespace

TEST_F(DevicesTest, everyPressAndReleaseLastsOneFrameHoweverShortTheTap) {
  int pad = fake::connectPad();
  const struct {
    const char *device, *action;
    std::function<void(bool)> move;
  } cases[] = {
      {"key", "Inventory", [](bool down) { fake::key("Tab", down); }},
      {"mouse", "AttackPower", [](bool down) { fake::mouseButton(1, down); }},
      {"touch", "AttackMain",
       [](bool down) {
         fake::touch(3, {50, 60}, down);
       }},
      {"button", "Btn_X", [=](bool down) { fake::padButton(pad, "x", down); }},
      {"trigger", "R2", [=](bool down) { fake::padAxis(pad, "righttrigger", down); }},
  };
  const Player& p = player(0);
  for (const auto& [device, action, move] : cases) {
    SCOPED_TRACE(device);
    move(true);
    frames();
    EXPECT_EQ(see(p, action), pressedNow);
    EXPECT_EQ(see(p, action), pressedNow) << "for the second reader too";
    frames();
    EXPECT_EQ(see(p, action), heldOn);
    move(false);
    frames();
    EXPECT_EQ(see(p, action), releasedNow);
    frames();
    EXPECT_EQ(see(p, action), resting);
    if (std::string_view(device) == "trigger") continue;  // only its current position is known

    // Two presses within one frame.
    for (bool down : {true, false, true, false}) move(down);
    for (Seen expected : {pressedNow, releasedNow, pressedNow, releasedNow, resting}) {
      frames();
      EXPECT_EQ(see(p, action), expected);
    }
  }
  EXPECT_TRUE(engine::resources::mistakes().empty());
}

TEST_F(DevicesTest, twoPlayersShareTheDevices) {
  int pad = fake::connectPad("Pad of the first"), other = fake::connectPad("Pad of the second");
  // As long as the second player is not playing, the first one has all gamepads.
  EXPECT_EQ(player(0).pads, (std::vector{pad, other}));
  EXPECT_EQ(gamepads().at(1).model, "Pad of the second");

  player(1).playing = true;  // without a device
  frames();
  EXPECT_EQ(player(0).pads, std::vector{pad});
  EXPECT_EQ(player(1).pads, std::vector{other});

  // The keyboard stays with the first player, so each player must see the input of their own
  // device alone.
  fake::padButton(other, "a", true);
  fake::key("D", true);
  frames();
  EXPECT_FALSE(player(0).held("Accept"));
  EXPECT_TRUE(player(1).pressed("Accept"));
  EXPECT_EQ(player(1).lastDevice(), Device::Gamepad);
  EXPECT_EQ(player(0).axis("MoveHorizontal"), 1);
  EXPECT_EQ(player(1).axis("MoveHorizontal"), 0);
  EXPECT_EQ(player(0).lastDevice(), Device::Keyboard);

  // The second player's gamepad is disconnected while a button is held.
  fake::disconnectPad(other);
  frames();
  // The lost gamepad can't send a release, so the held action has to end by itself.
  EXPECT_TRUE(player(1).released("Accept"));
  EXPECT_TRUE(player(1).pads.empty());
  // The second player no longer plays, but the gamepad of the same name must still return to them
  // and not go to the first.
  player(1).playing = false;
  int again = fake::connectPad("Pad of the second");
  frames();
  EXPECT_EQ(player(1).pads, std::vector{again}) << "it comes back to him";
}

TEST_F(DevicesTest, sticksAreStillInsideTheDeadZoneAndGrowFromThere) {
  int pad = fake::connectPad();
  // The dead zone is a circle of 0.2 around the centre: (0.14, -0.14) is 0.198 long and counts as
  // rest. Beyond it the length is stretched to start from 0, so 0.6 becomes (0.6 - 0.2) / (1 -
  // 0.2) = 0.5, and a full push stays 1 in its direction.
  const struct {
    Vec2 stick, expected;
  } cases[] = {{{0, 0}, {0, 0}},          {{0.19f, 0}, {0, 0}},
               {{0.14f, -0.14f}, {0, 0}}, {{0.6f, 0}, {0.5f, 0}},
               {{0, 1}, {0, 1}},          {{-1, 0}, {-1, 0}},
               {{0.1f, -1}, {0.1f, -1}},  {{0.6f, 0.8f}, {0.6f, 0.8f}}};
  for (auto [stick, expected] : cases) {
    fake::padAxis(pad, "rightx", stick.x);
    fake::padAxis(pad, "righty", stick.y);
    frames();
    Vec2 seen{player(0).axis("RotationHorizontal"), player(0).axis("RotationVertical")};
    EXPECT_NEAR(seen.x, expected.x, 0.01) << stick.x << ", " << stick.y;
    EXPECT_NEAR(seen.y, expected.y, 0.01) << stick.x << ", " << stick.y;
    if (expected == Vec2()) EXPECT_TRUE(seen.x == 0 && seen.y == 0) << "exactly";
  }
}

TEST_F(DevicesTest, aNewBindingIsCapturedStoredAndReset) {
  Player& p = player(0);
  std::optional<Binding> found;
  int answers = 0;
  // Clears the last result first, so that found tells about this capture alone. If 5 s pass
  // without an answer, the callback still comes, with null.
  auto capture = [&](std::vector<Device> devices) {
    found.reset();
    engine::input::capture(std::move(devices), 5, [&](const Binding* b) {
      ++answers;
      if (b) found = *b;
    });
  };

  fake::key("Space", true);
  frames();
  ASSERT_TRUE(p.held("ActionDush"));
  capture({Device::Keyboard});
  fake::mouseButton(1, true);
  frames();
  EXPECT_TRUE(isCapturing()) << "not this device, and a key that was down before is no answer";
  EXPECT_FALSE(p.held("ActionDush") || p.held("AttackPower")) << "actions rest meanwhile";
  fake::key("F", true);
  frames();
  ASSERT_TRUE(found);
  EXPECT_EQ(found->element, "F");
  EXPECT_EQ(elementCaption(*found), "F");

  std::vector<Binding> bindings = p.bindings();
  // F is still down from the capture at this point. The new binding must wait for a fresh press,
  // or choosing a key in a menu would at once trigger its action.
  for (Binding& b : bindings)
    if (b.action == "Inventory" && b.device == Device::Keyboard) b.element = found->element;
  p.bind(bindings);
  frames();
  EXPECT_FALSE(p.held("Inventory")) << "the captured press itself does nothing";
  fake::key("F", false);
  frames();
  fake::key("F", true);
  frames();
  EXPECT_TRUE(p.pressed("Inventory"));

  std::string stored = p.bindingsText();
  p.resetBindings();
  EXPECT_NE(p.bindings(), bindings);
  // Broken text is refused with false and must not keep the good text after it from being read.
  EXPECT_FALSE(p.bindingsText("{\"bindings\": [{"));
  EXPECT_TRUE(p.bindingsText(stored));
  EXPECT_EQ(p.bindings(), bindings);
  // Saved by a version with only one action.
  fake::key("F", false);
  frames();
  // Actions that the text doesn't name get their default, so Inventory is back on Tab and no
  // longer on F.
  EXPECT_TRUE(p.bindingsText(R"({"bindings":[{"action":"Pause","device":1,"element":"P"}]})"));
  fake::key("P", true);
  fake::key("Tab", true);
  frames();
  EXPECT_TRUE(p.pressed("Pause") && p.pressed("Inventory"));

  engine::time::scale(0);  // menus pause the game
  int pad = fake::connectPad();
  frames();
  // The mouse button from the first capture is still down. It may not answer here, although the
  // mouse is allowed now.
  capture({Device::Mouse, Device::Gamepad});
  fake::padAxis(pad, "leftx", -1);
  frames();
  ASSERT_TRUE(found);
  EXPECT_EQ(*found, (Binding{"", Device::Gamepad, "leftx", false}));
  capture({Device::Mouse});
  // 5 s are 250 frames, so the capture is open after 249 and over after 251, even though the
  // game's time stands still.
  frames(249);
  EXPECT_TRUE(isCapturing());
  frames(2);
  EXPECT_FALSE(isCapturing() || found);
  // The key, the stick and the timeout: each capture answers exactly once.
  EXPECT_EQ(answers, 3);
}

TEST_F(DevicesTest, theMouseFollowsASingleTouch) {
  fake::mouseMove({10, 20});
  frames();
  fake::mouseMove({13, 24});
  fake::wheel(2);
  fake::text("Жук");
  frames();
  EXPECT_EQ(mouse(), Vec2(13, 24));
  EXPECT_EQ(mouseMoved(), Vec2(3, 4));
  // One step of the wheel counts as 0.1.
  EXPECT_FLOAT_EQ(wheel(), 0.2f);
  EXPECT_EQ(typed(), "Жук");

  fake::touch(1, {100, 200}, true);
  frames();
  EXPECT_EQ(wheel(), 0);
  EXPECT_EQ(typed(), "");
  EXPECT_TRUE(mousePressed(0));
  EXPECT_NEAR(distance(mouse(), {100, 200}), 0, 0.01);
  EXPECT_EQ(mouseMoved(), Vec2()) << "a finger lands, it does not travel";
  // The mouse stays with the finger that landed first, wherever the second one is.
  fake::touch(2, {300, 300}, true);
  fake::touch(1, {110, 200}, true);
  frames();
  ASSERT_EQ(touches().size(), 2u);
  EXPECT_TRUE(touches()[1].began);
  EXPECT_NEAR(touches()[0].moved.x, 10, 0.01);
  EXPECT_NEAR(mouse().x, 110, 0.01);
  fake::touch(1, {110, 200}, false);
  frames();
  EXPECT_TRUE(mouseReleased(0));
  // A lifted finger stays in the list for one frame, marked as ended, so that readers can notice
  // it, and is gone in the next.
  EXPECT_TRUE(touches()[0].ended);
  frames();
  EXPECT_EQ(touches().size(), 1u);
  EXPECT_FALSE(mouseHeld(0)) << "the second finger does not take over";
}

// Reads the input in each physics step, like code that notices absent players.
class Sleeper : public engine::Component {
 public:
  // Static, so that the test can read it without holding on to the component.
  static inline std::string steps;
  void physicsStep() override { steps += anyInputSinceStep() ? 'x' : '.'; }
};
COMPONENT(Sleeper)

TEST(Input, eachPressCountsForOnePhysicsStep) {
  const struct {
    double frameSeconds;
    const char* expected;  // one character per step, with a press before the third frame
  } cases[] = {{0.02, "..x.."}, {0.01, ".x"}, {0.04, "....x....."}};
  // Physics steps are 0.02 s long, and each round runs five frames. At 0.01 s a frame, only every
  // second one has a step, so the press before the third frame must wait for the step in the
  // fourth. At 0.04 s, the third frame holds steps five and six, and only the fifth may see the
  // press.
  for (auto [frameSeconds, expected] : cases) {
    engine::Game game({.headless = true, .frameSeconds = frameSeconds});
    engine::createObject("sleeper")->add<Sleeper>();
    Sleeper::steps.clear();
    for (int frame = 0; frame < 5; ++frame) {
      if (frame == 2) fake::key("A", true);
      game.frame();
    }
    EXPECT_EQ(Sleeper::steps, expected) << frameSeconds;
  }
}

TEST_F(DevicesTest, gamepadsRumble) {
  int pad = fake::connectPad();
  rumble(pad, 1, 0.5f, 0.4f);
  EXPECT_NEAR(distance(fake::rumbling(pad), {1, 0.5f}), 0, 0.001);
  rumble(pad, 0, 0, 0);
  EXPECT_EQ(fake::rumbling(pad), Vec2());
  // Must simply do nothing.
  rumble(pad + 1, 1, 1, 1);  // an unknown gamepad
}

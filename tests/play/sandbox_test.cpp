/*
 * Moves a hero through the sandbox scene with faked keyboard, gamepad and mouse, and checks where
 * he gets to and when his blow lands. The fixture loads the scene, removes the monsters and finds
 * the hero before each test. walked runs the game and returns how far he moved meanwhile.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
namespace fake = engine::input::fake;

// Counts the blows in the clips' events.
class BlowCounter : public engine::Component {
 public:
  int landed = 0;
  void AttackEvent(float) { ++landed; }
};
// Registers the method by name, so that events in the clips can reach it.
COMPONENT(BlowCounter, AttackEvent)

// The sandbox, used with input events only, and without monsters.
class Sandbox : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  Ref<SceneObject> hero;

  Sandbox() {
    engine::scenes::load("sandbox");
    game.frame();
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) destroy(Ref(&monster->object()));
    game.run(0.3);
    hero = engine::findByName("hero");
  }
  ~Sandbox() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  Vec2 walked(double seconds) {
    Vec2 from = hero->position();
    game.run(seconds);
    return Vec2(hero->position()) - from;
  }
};

TEST_F(Sandbox, heroWalksByEveryDeviceAndStopsAtWalls) {
  fake::key("A", true);
  EXPECT_LT(walked(0.3).x, -0.4f);
  fake::key("A", false);

  int pad = fake::connectPad();
  fake::padAxis(pad, "leftx", 1);
  EXPECT_GT(walked(0.3).x, 0.4f);
  fake::padAxis(pad, "leftx", 0);

  fake::key("W", true);
  // Three seconds bring him to the wall, after which 0.2 more must hardly move him.
  game.run(3);
  EXPECT_LT(std::abs(walked(0.2).y), 0.01f);
  EXPECT_GT(hero->position().y, -3.5f);
}

TEST_F(Sandbox, swordLandsAMomentAfterTheButton) {
  auto& blows = hero->add<BlowCounter>().landed;
  fake::mouseButton(0, true);
  // One step of 1/30 second is too short for the blow, which must land once in the second after
  // it.
  game.run(1 / 30.);
  EXPECT_EQ(blows, 0);
  fake::mouseButton(0, false);
  game.run(1);
  EXPECT_EQ(blows, 1);
}

TEST_F(Sandbox, walkerFindsItsWayRoundTheCorner) {
  Ref<SceneObject> walker = engine::findByName("walker");
  float lowest = 0;
  // Keeps the lowest point over 20 seconds, since the walker may have left the corridor by the
  // end.
  for (int i = 0; i < 100; ++i) {
    game.run(0.2);
    lowest = std::min(lowest, walker->position().y);
  }
  EXPECT_LT(lowest, -7);  // went through the corridor in the south
}

// The game as players see it, to be looked at: `./test --long Pictures` leaves PNG files in
// build/release/pictures.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/animation/animator.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "tests/play/journey.h"
#include "tests/play/player.h"

using engine::Ref;
using engine::Vec2;
namespace fake = engine::input::fake;

// Gives each test a game of its own, with a fixed seed so that runs can be compared. Drawing is
// off except inside take, which saves time in long runs.
class Pictures : public testing::Test {
 protected:
  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = 2}};
  // Names of the pictures so far. Tests also read it to learn whether a moment was caught.
  std::set<std::string> taken;

  Pictures() { game.draws = false; }

  // Only the first call with a name has an effect, so callbacks may ask for the same picture again
  // and again. A call that does take one moves the game on by two frames.
  void take(const std::string& name) {
    if (!taken.insert(name).second) return;
    std::filesystem::create_directory("pictures");
    game.draws = true;
    game.frame();
    game.frame();  // lights need a second one
    game.draws = false;
    game.screenshot("pictures/" + name + ".png");
  }
};

TEST_F(Pictures, ofARun) {
  engine::scenes::load("Base");
  game.run(1.5);
  take("first screen");

  long cleared = 0;
  const auto look = [&](const Player& player, long frame) {
    const Ref<Character> hero = player.hero();
    const Vec2 here = hero->object().position();
    // Nearer than 0.8 a thing would be hidden by the hero, and from 2.5 on it is too far away to
    // be the subject.
    const auto isNear = [&](const engine::Component& thing) {
      const float cells = distance(here, Vec2(thing.object().position()));
      return cells > 0.8f && cells < 2.5f;
    };
    const auto animator = hero->get<engine::Animator>();
    // A fight is worth a picture only in the middle of a stroke, with at least two living monsters
    // near.
    if (player.doing().starts_with("fighting") && animator->state() == "Attack" &&
        std::ranges::count_if(engine::findAll<Mob>(),
                              [&](const auto& mob) { return mob->alive && isNear(*mob); }) > 1)
      take("fight");
    for (const auto& drop : engine::findAll<ItemDrop>())
      if (drop->item && isNear(*drop)) take("drop");
    // Counts calls in a row with the floor cleared and falls back to 0 on the next floor. The
    // picture waits for the 45th.
    cleared = GameManager::Instance->floorWasCleared ? cleared + 1 : 0;
    if (cleared == 45) take("cleared floor");  // its message stands
  };
  Journey{.lastFloor = 4, .look = look}.play(game);
  // The moments depend on how the run goes, so the test fails if one never came.
  for (const char* name : {"fight", "drop", "cleared floor"}) EXPECT_TRUE(taken.contains(name));
}

TEST_F(Pictures, ofTwoPlayers) {
  engine::scenes::load("Base");
  const int pad = fake::connectPad();
  game.run(1);
  // Holds the button for 0.1 s, then gives the menu 0.4 s to react before the next press.
  const auto press = [&](const char* button) {
    fake::padButton(pad, button, true);
    game.run(0.1);
    fake::padButton(pad, button, false);
    game.run(0.4);
  };
  press("start");
  press("a");
  press("a");
  // The first one stays behind.
  Player second(1, pad);
  // Only the second hero is played, so the distance grows until the screen splits. The loop ends
  // with the picture or after 7200 frames.
  for (int frame = 0; frame < 7200 && taken.empty(); ++frame) {
    second.play();
    game.frame();
    const auto run = GameManager::Instance;
    // The run may not exist yet, and the second hero may not have joined.
    if (run && run->playerList.size() == 2 &&
        distance(Vec2(run->playerList[0]->object().position()),
                 Vec2(run->playerList[1]->object().position())) > 12)
      take("split screen");
  }
  EXPECT_FALSE(taken.empty());
}

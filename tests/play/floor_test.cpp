/*
 * Starts a new game, begins a raid and steers the hero with simulated keys and mouse. It waits for
 * the scene to create the hero, checks his starting weapon, and then measures the way he goes and
 * the animation of his attack.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"
#include "tests/start.h"

namespace fake = engine::input::fake;
using engine::Vec2;

// Goes from the fortress to the dungeon, where the hero must react to input.
TEST(Floor, theChosenHeroObeysInTheDungeon) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  FileBasedPrefs::SetInt("bld_veterans", 1);
  startNewGame();
  storeProgress();
  beginRaid();
  // Loading takes an unknown number of frames, so this waits up to 20 times 0.5 for exactly one
  // player.
  for (int i = 0; i < 20 && engine::findByTag("Player").size() != 1; ++i) game.run(0.5);
  game.run(2);
  const auto heroes = engine::findByTag("Player");
  ASSERT_EQ(heroes.size(), 1u);
  const auto hero = heroes[0]->get<PlayerController>();
  ASSERT_TRUE(hero);
  const auto armed = hero->get<Character>();
  ASSERT_TRUE(armed->Weapon);
  EXPECT_EQ(armed->Weapon->Name, "rustySword");

  // One free direction is enough, since walls may block the others. Only the longest way of the
  // four counts.
  float farthest = 0;
  for (const char* key : {"A", "D", "W", "S"}) {
    const Vec2 from = hero->object().position();
    fake::key(key, true);
    game.run(0.3);
    farthest = std::max(farthest, distance(from, Vec2(hero->object().position())));
    // Released before the next key, or opposite directions would cancel each other.
    fake::key(key, false);
  }
  EXPECT_GT(farthest, 0.4f);
  fake::mouseButton(0, true);
  game.run(0.05);
  EXPECT_TRUE(hero->anim->state().starts_with("Attack"));
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

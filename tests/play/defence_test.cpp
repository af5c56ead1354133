/*
 * Holds or taps the special button and compares the hero's state before, during and after the
 * skill. begin must come first: it stores the chosen class, loads the floor and removes the
 * monsters, whose blows would disturb the measured values.
 */
#include <gtest/gtest.h>

#include "engine/render/figure.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "tests/play/player/hands.h"

// The special skills with which heroes start, on an empty floor.
class Defence : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Hands hands;

  Character& begin(CharacterClasses hero) {
    // Stored before loading, because the scene creates the hero from it.
    FileBasedPrefs::SetInt("curChar", int(hero));
    engine::scenes::load("floor_catacombs");
    game.run(3);
    for (const auto& monster : engine::findAll<Mob>()) destroy(engine::Ref(&monster->object()));
    return *GameManager::localHero();
  }
};

TEST_F(Defence, onlyARaisedShieldRings) {
  Character& hero = begin(CharacterClasses::WARRIOR);
  const engine::Figure& figure = *hero.get<engine::Figure>();
  for (const bool blocks : {false, true}) {
    hands.hold(Hands::Deed::Special, blocks);
    game.run(0.5);
    EXPECT_EQ(figure.guard, blocks ? 1 : 0);
    hero.SetDamage(4);
    game.frame();
    // Checked one frame after the blow, because the glow has faded completely 0.5 later.
    EXPECT_EQ(figure.glow.a > 0, blocks);
    game.run(0.5);
    EXPECT_EQ(figure.glow.a, 0);
  }
}

TEST_F(Defence, hidingLastsAsLongAsHerMana) {
  Character& hero = begin(CharacterClasses::ARCHER);
  hands.tap(Hands::Deed::Special);
  game.run(0.1);
  hands.endTaps();
  game.run(4);
  EXPECT_TRUE(hero.ctrl->stealth);
  // Halfway through, less than half of her mana is left; after 8 she is visible again, and 5 more
  // refill it.
  EXPECT_LT(hero.ST, hero.ST_max() / 2);
  game.run(4);
  EXPECT_FALSE(hero.ctrl->stealth);
  game.run(5);
  EXPECT_EQ(hero.ST, hero.ST_max());
}

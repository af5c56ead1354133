/*
 * Fights the worm repeatedly until its animator has been in all the wanted states, or twelve
 * fights are over. Each round builds a new Arena, clears the floor of its monsters and spawns the
 * boss in the burrow that the generation has dug. The callback given to arena.fight samples the
 * state, and the set of states outlives the single fight.
 */
#include <set>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "game/dungeon/generation/generation.h"
#include "game/monsters/champions/boss_worm.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/runs/arena.h"
#include "tests/play/runs/burrow.h"

class WormOfTheGrotto : public Pictures {};

TEST_F(WormOfTheGrotto, isBeatenAndShowsAllItsMoves) {
  const std::set<std::string> wanted{"Rises", "Bite",     "Slam",      "Shoots",
                                     "Spit",  "SpitLeft", "SpitRight", "Hidden"};
  std::set<std::string> moves;
  int victories = 0;
  for (int fight = 0; fight < 12 && (fight < 1 || !std::ranges::includes(moves, wanted)); ++fight) {
    const bool shoots = fight % 2;
    // After the first fight, fights last longer, so that the worm shows more moves.
    const Arena::Strength strength =
        fight == 0 ? Arena::Strength{300, 16} : Arena::Strength{1000, 6};
    Arena arena(game, "floor_dirtDung",
                shoots ? CharacterClasses::ARCHER : CharacterClasses::WARRIOR, strength);
    game.run(3);
    for (const auto& monster : engine::findAll<Mob>()) destroy(engine::Ref(&monster->object()));
    const auto burrow = findBurrow(*Generation::Instance);
    ASSERT_TRUE(burrow);
    const auto model = engine::resources::find<engine::SceneObject>("Bosses/H_DirtDungWorm");
    arena.boss = engine::spawn(model, {burrow->mouth, burrow->angle})->get<BossAI>();
    arena.player.hero()->object().position(burrow->mouth +
                                           engine::Vec2::fromAngle(burrow->angle) * 4);
    // The worm spits at heroes out of its reach. They stay on each side until it has attacked.
    const auto stepBack = [&] {
      // The side changes after 240 frames. Frame 500 gives 500 / 240 = 2, 2 % 3 = 2 and 2 - 1 = 1,
      // so the hero stands 50 degrees to one side.
      const float side = 50 * float(engine::time::frameNumber() / 240 % 3 - 1);
      const engine::Vec2 way = engine::Vec2::fromAngle(burrow->angle + side);
      if (const auto hero = arena.player.hero())
        hero->object().position(burrow->mouth + way * 2.5f);
    };
    arena.fight([&] {
      if (shoots && engine::time::frameNumber() % 60 == 0) stepBack();
      const std::string& now = arena.boss->get<engine::Animator>()->state();
      moves.insert(now);
      // A picture waits until the wind-up is more than 80% done, while "Hidden" is taken at any
      // progress.
      if (arena.boss->get<WindUp>()->progress > 0.8f || now == "Hidden")
        if (!taken.contains("worm " + now)) take("worm " + now);
    });
    victories += !arena.boss->_creature->alive;
  }
  EXPECT_GE(victories, 1);
  // The difference puts the names of the missing moves into the failure message.
  std::vector<std::string> missing;
  std::ranges::set_difference(wanted, moves, std::back_inserter(missing));
  EXPECT_EQ(missing, std::vector<std::string>{});
}

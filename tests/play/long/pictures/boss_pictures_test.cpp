/*
 * Lets a warrior fight the boss of each case, and watches the boss's animation and wind-up to
 * choose the moments for pictures. The hero gets plenty of health and a fixed damage, so that the
 * fight can last for many moves.
 */
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/runs/boss_cases.h"

class PicturesOfBosses : public Pictures, public testing::WithParamInterface<BossCase> {};
INSTANTIATE_TEST_SUITE_P(All, PicturesOfBosses, testing::ValuesIn(bossCases));

// Shows each of a boss's moves just before it strikes, and a moment later.
TEST_P(PicturesOfBosses, atWork) {
  const std::string name = std::string("boss ") + GetParam().boss;
  Arena arena = enter(game, GetParam(), CharacterClasses::WARRIOR);
  arena.player.hero()->HP = arena.player.hero()->hpMax = 3000;
  arena.player.hero()->attackDamage = 6;
  std::string move;
  double after = 0;
  arena.fight([&] {
    const std::string& now = arena.boss->get<engine::Animator>()->state();
    // A move waits here for its second picture, and an empty name means that none is due. There is
    // room for one: another move photographed within the 0.4 takes its place.
    if (!move.empty() && engine::time::now() > after) {
      take(name + " " + move + ", after");
      move.clear();
    }
    // The names in taken keep a state from being photographed again when the boss repeats it.
    if (arena.boss->get<WindUp>()->progress < 0.8f || taken.contains(name + " " + now)) return;
    take(name + " " + now);
    move = now;
    after = engine::time::now() + 0.4;
  });
}

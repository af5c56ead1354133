#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "game/dungeon/objects/breakable.h"
#include "game/monsters/bosses/beam.h"
#include "game/monsters/bosses/boss_wizard.h"
#include "game/monsters/mob.h"
#include "tests/play/boss_cases.h"
#include "tests/play/witness.h"

namespace {

engine::GameOptions newGame(int seed = 2) {
  return {.content = "content", .baked = "baked", .headless = true, .seed = std::uint64_t(seed)};
}

const BossCase& caseOf(const std::string& boss) {
  return *std::ranges::find_if(bossCases, [&](const BossCase& c) { return c.boss == boss; });
}

}  // namespace

TEST(Masters, areBeatenAndLeaveTheWayOpen) {
  for (const BossCase& c : bossCases) {
    if (!std::string(c.scene).starts_with("_miniBoss_")) continue;
    SCOPED_TRACE(c.boss);
    engine::Game game(newGame());
    Arena arena = enter(game, c, CharacterClasses::WARRIOR);
    arena.player.hero()->HP = arena.player.hero()->hpMax = 2000;
    EXPECT_TRUE(engine::findByTag("Stairs").empty());
    Witness witness;
    arena.fight([&] { witness.look(arena.player); });
    game.run(1);
    EXPECT_EQ(witness.faults, std::vector<std::string>{});
    ASSERT_FALSE(arena.boss->_creature->alive);
    EXPECT_EQ(engine::findByTag("Stairs").size(), 1);
  }
}

TEST(Masters, darkWizardTearsDownHisHallAsHeWeakens) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_DARK_WIZARD"), CharacterClasses::WARRIOR);
  auto& wizard = *arena.boss->get<BossAI_M_DarkWizard>();
  game.run(4);
  arena.player.hero()->Immortal = true;
  EXPECT_TRUE(wizard.FightStarted);
  const auto pillars = [] { return engine::findAll<DestroyableWall>().size(); };
  for (const auto& [health, left] : {std::pair{0.81f, 6}, {0.79f, 4}, {0.54f, 2}, {0.39f, 0}}) {
    wizard._creature->HP = health * wizard._creature->HP_max();
    game.run(8);
    EXPECT_EQ(pillars(), left) << health;
  }
}

// A strong blow counts twice; whoever strikes him puts out his hands.
TEST(Masters, darkWizardsShieldBreaksAfterFivePoints) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_DARK_WIZARD"), CharacterClasses::WARRIOR);
  auto& wizard = *arena.boss->get<BossAI_M_DarkWizard>();
  game.run(1);
  for (const auto& [strong, blows] : {std::pair{false, 5}, {true, 3}}) {
    wizard.Event_EnableShield();
    wizard.BeamSetActive(true);
    int struck = 0;
    for (; wizard.wizShield->isActive() && struck < 9; ++struck)
      wizard._creature->SetDamage(1, {.source = arena.player.hero()->ctrl, .strAttack = strong});
    EXPECT_EQ(struck, blows);
    EXPECT_FALSE(wizard.beamL->object().isActive());
  }
}

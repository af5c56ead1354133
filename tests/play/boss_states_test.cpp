/*
 * Puts bosses into awkward states, such as a stun in the middle of a change, lasting poison or
 * death with webs still in the air, and checks that they carry on as they should. A typical test
 * starts a new game, enters the arena of a case, provokes the boss and then sets health or effects
 * directly instead of fighting for them. Rules about idle bosses are checked by measuring the
 * longest peace between their attacks.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/asset_holder.h"
#include "game/monsters/bosses/boss_ghost.h"
#include "game/monsters/bosses/boss_paladin.h"
#include "game/monsters/champions/boss_skeleton_giant.h"
#include "game/monsters/masters/boss_spider.h"
#include "game/monsters/masters/boss_wizard.h"
#include "game/monsters/mob.h"
#include "tests/play/runs/boss_moves.h"

using engine::Ref;
using Assets = AssetsContainerManager;

namespace {

// The fixed seed makes a failure repeatable.
engine::GameOptions newGame() {
  return {.content = "content", .baked = "baked", .headless = true, .seed = 2};
}

const BossCase& caseOf(const std::string& boss) {
  // The name must be in the table, because the result of the search is dereferenced unchecked.
  return *std::ranges::find_if(bossCases, [&](const BossCase& c) { return c.boss == boss; });
}

}  // namespace

// The long test tries all moves of all bosses.
TEST(Bosses, leaveTheirVictorInPeace) {
  for (const auto& [boss, move] : {std::pair{"MiniBoss_DARK_WIZARD", "FireRain"},
                                   {"H_SkeletonGiant", "Throw"},
                                   {"H_ZombieGuardian", "SpearThrow"}}) {
    const Aftermath after = dieBehind(caseOf(boss), move);
    EXPECT_LT(after.harm, 0.5f) << boss;
    EXPECT_EQ(after.carries, 0) << boss;
  }
}

// The stun ends the animation that would normally make the change.
TEST(Bosses, changeTheirShapeAlsoAfterAStun) {
  // The move is the animator's state during which the boss changes, and health is the share of the
  // maximum at which it begins. The paladin, for instance, isn't ready at 0.6 but is at 0.59.
  const struct {
    const char *boss, *move;
    float health;
    bool (*hasChanged)(const BossAI&);
  } cases[] = {{"H_SkeletonGiant", "Kindles", 0.5f,
                [](const BossAI& one) { return one.get<BossAI_H_SkeletonGiant>()->fireSwords; }},
               {"MiniBoss_DARK_WIZARD", "Rage", 0.39f,
                [](const BossAI& one) {
                  // The wall may have been destroyed or only switched off; both count.
                  const auto& wall = one.get<BossAI_M_DarkWizard>()->walls_Left.at(2);
                  return !wall || !wall->object().isActive();
                }},
               {"Boss_Paladin", "Grows", 0.59f,
                [](const BossAI& one) { return one.get<BossAI_Paladin>()->speed_rotate == 3; }}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.boss);
    engine::Game game(newGame());
    Arena arena = enter(game, caseOf(c.boss), CharacterClasses::WARRIOR);
    provoke(arena);
    if (const auto wizard = arena.boss->get<BossAI_M_DarkWizard>()) wizard->stateCounter = 2;
    Creature& body = *arena.boss->_creature;
    body.HP = c.health * body.HP_max();
    const auto animator = arena.boss->get<engine::Animator>();
    // Waits at most 900 frames. The stun must fall into this very move, so the test stops if the
    // boss never begins it.
    for (int i = 0; i < 900 && animator->state() != c.move; ++i) game.frame();
    ASSERT_EQ(animator->state(), c.move);
    game.run(0.4);
    body.AddEffect(Assets::shared(&Assets::eff_d_stun));
    game.run(0.4);
    // The change mustn't have happened yet, or the stun would have come too late to interrupt
    // anything and the last check would prove nothing.
    EXPECT_FALSE(c.hasChanged(*arena.boss));
    game.run(10);
    EXPECT_TRUE(c.hasChanged(*arena.boss));
  }
}

TEST(Bosses, fightOnWhilePoisoned) {
  for (const char* boss : {"MiniBoss_DARK_WIZARD", "Boss_Ghost"}) {
    engine::Game game(newGame());
    Arena arena = enter(game, caseOf(boss), CharacterClasses::WARRIOR);
    provoke(arena);
    Creature& body = *arena.boss->_creature;
    const double peace = longestPeace(arena, 40, 0, [&] {
      // Full health in each step keeps the poison from killing the boss or driving it into another
      // phase. New poison is added only when the old has worn off, so it doesn't pile up.
      body.HP = body.HP_max();
      if (!body.BuffsContainsType(DebuffTypes::Poison)) body.AddPoison(1000);
    });
    EXPECT_LT(peace, 9) << boss;
  }
}

TEST(Bosses, ghostStrikesWheneverItsPauseIsOver) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("Boss_Ghost"), CharacterClasses::WARRIOR);
  provoke(arena);
  arena.boss->get<BossAI_Ghost>()->circleOrbsTime = engine::infinity;
  EXPECT_LT(longestPeace(arena, 20), 3);
}

TEST(Bosses, cannotBeParalysed) {
  for (const char* boss : {"MiniBoss_BUTCHER", "Boss_Paladin", "H_GiantRat"}) {
    engine::Game game(newGame());
    Arena arena = enter(game, caseOf(boss), CharacterClasses::WARRIOR);
    provoke(arena);
    arena.player.hero()->eff_paralysis = 1;
    // The blows name the hero's controller as their source, so that his paralysis can take effect.
    // Thirty of them add up to only 3 points of damage, which leaves the boss alive.
    for (int blow = 0; blow < 30; ++blow)
      arena.boss->_creature->SetDamage(0.1f, {.source = arena.player.hero()->ctrl});
    EXPECT_FALSE(arena.boss->_creature->BuffsContainsType(DebuffTypes::Stun)) << boss;
  }
}

TEST(Bosses, websOfTheGiantSpiderFallAlsoAfterItsDeath) {
  engine::Game game(newGame());
  const Arena arena = enter(game, caseOf("MiniBoss_GIANT_SPIDER"), CharacterClasses::WARRIOR);
  auto& spider = *arena.boss->get<BossAI_M_GiantSpider>();
  // The name is copied into the lambda, because the webs are counted again after the spider's
  // death, when it can no longer be asked.
  const auto webs = [name = spider.webTemplate->templateName()] {
    return std::ranges::count_if(engine::findAll<Container>(), [&](const Ref<Container>& one) {
      return one->object().templateName() == name;
    });
  };
  spider.SpawnWeb();
  game.run(0.5);
  // One web for each position must exist first; otherwise the zero at the end would be no proof.
  EXPECT_EQ(webs(), std::ssize(spider.webPositions));
  spider._creature->SetDamage(1e6f);
  standIdle(game, 13);
  EXPECT_EQ(webs(), 0);
}

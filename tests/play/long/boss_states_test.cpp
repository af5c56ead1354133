// Each boss against a passive hero, and what remains after its death: `./test --long Bosses`.
#include <gtest/gtest.h>

#include "game/combat/effects/effect_asset.h"
#include "game/foundation/asset_holder.h"
#include "game/monsters/masters/boss_spider.h"
#include "tests/play/runs/boss_moves.h"
#include "tests/together.h"

using Assets = AssetsContainerManager;

namespace {

// `work` returns what is wrong with a boss.
void tryEachBoss(const std::function<std::string(const BossCase&)>& work) {
  std::vector<BossCase> cases(std::begin(bossCases), std::end(bossCases));
  cases.push_back({"floor_catacombsBoss", "Boss_Slime", {90, 13}});
  const auto faults =
      doTogether(int(cases.size()), 900, [&](int i) { return work(cases[std::size_t(i)]); });
  for (std::size_t i = 0; i < cases.size(); ++i) EXPECT_EQ(faults[i], "") << cases[i].boss;
}

Arena against(engine::Game& game, const BossCase& c) {
  Arena arena = enter(game, c, CharacterClasses::WARRIOR);
  provoke(arena);
  // Otherwise, the spider runs along its paths, and only comes close now and then.
  if (const auto spider = arena.boss->get<BossAI_M_GiantSpider>()) {
    spider->curState = BossAI_M_GiantSpider::States::AttackMelee;
    spider->nextStateTimer = engine::infinity;
  }
  return arena;
}

engine::GameOptions newGame(unsigned seed) {
  return {.content = "content", .baked = "baked", .headless = true, .seed = seed};
}

struct Ailment {
  const char* name;
  engine::Ref<Debuff> Assets::*effect;  // null: poison
  float pause;                          // seconds until it is given again
};

// Whether the boss leaves the hero alone for too long. That may be chance, but not with each seed.
bool spares(const BossCase& c, double patience, float towards, const Ailment* ailment = nullptr) {
  for (const unsigned seed : {2u, 3u, 5u}) {
    engine::Game game(newGame(seed));
    Arena arena = against(game, c);
    Creature& body = *arena.boss->_creature;
    double next = 0, time = 0;
    const auto ail = [&] {
      if (!ailment) return;
      body.HP = body.HP_max();
      if ((time += 1 / 60.) < next) return;
      next = time + ailment->pause;
      if (ailment->effect)
        body.AddEffect(Assets::shared(ailment->effect));
      else
        body.AddPoison(1000);
    };
    if (longestPeace(arena, 60, towards, ail) <= patience) return false;
  }
  return true;
}

}  // namespace

TEST(Bosses, leaveTheirVictorInPeaceBehindEachMove) {
  tryEachBoss([](const BossCase& c) {
    std::vector<std::string> moves;
    {
      engine::Game game(newGame(2));
      moves = movesOf(*enter(game, c, CharacterClasses::WARRIOR).boss);
    }
    std::string faults;
    for (const std::string& move : moves) {
      const Aftermath after = dieBehind(c, move);
      if (after.harm >= 0.5f) faults += move + " still harms; ";
      if (after.carries > 0) faults += move + " leaves something in him; ";
    }
    return faults;
  });
}

TEST(Bosses, hurtHeroesWhoStandWalkAwayOrPressAgainstThem) {
  tryEachBoss([](const BossCase& c) {
    std::string harmless;
    const struct {
      float towards;
      double patience;  // in seconds; some halls take long to cross
      const char* who;
    } cases[] = {
        {0, 15, "who stands"}, {-1, 30, "who walks away"}, {1, 15, "who presses against it"}};
    for (const auto& [towards, patience, who] : cases)
      if (spares(c, patience, towards)) harmless += std::string("leaves him alone ") + who + "; ";
    return harmless;
  });
}

TEST(Bosses, fightOnAfterAStunAndWithPoisonFireAndFrost) {
  tryEachBoss([](const BossCase& c) {
    std::string harmless;
    for (const Ailment& ailment : {Ailment{"stun", &Assets::eff_d_stun, 15},
                                   {"fire", &Assets::eff_d_damageFireLongEffect, 1},
                                   {"frost", &Assets::eff_d_damageFrost, 1},
                                   {"poison", nullptr, 1}})
      if (spares(c, 18, 0, &ailment))
        harmless += std::string("harmless with ") + ailment.name + "; ";
    return harmless;
  });
}

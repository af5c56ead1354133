// A monster's level, and the experience, coins and items that it gives.
#include "game/items/drop.h"
#include "tests/heroes/heroes.h"

using engine::Ref;

namespace {

struct Rewards : HeroArena {
  Character& warrior = hero();

  Rewards() { run.Player_Add(&warrior); }

  // A monster that is not set up yet, and only drops coins.
  Mob& rat() {
    const auto model = engine::resources::find<engine::SceneObject>("Rat");
    Mob& mob = *engine::spawn(model, {engine::Vec2{30, 30}})->get<Mob>();
    // Init() is left to the caller, so that a test can set level, prices and rank before it. The
    // three lists are emptied because whatever the model brings would mix with the loot that a
    // test counts.
    mob.dropItems.clear();
    mob.dropHeals.clear();
    mob.dropTrash.clear();
    return mob;
  }

  // Picks the drops of one kind from dropedGo. Each object in that list must have an ItemDrop,
  // since its effect is read without a check.
  static std::vector<Ref<ItemDrop>> carried(const Mob& mob, DropEffect kind) {
    std::vector<Ref<ItemDrop>> drops;
    for (const auto& object : mob.dropedGo)
      if (const auto drop = object->get<ItemDrop>(); drop->effect == kind) drops.push_back(drop);
    return drops;
  }
};

}  // namespace

TEST_F(Rewards, aKillPaysByTheMonstersLevel) {
  Mob& mob = rat();
  mob.lvl = 8;
  mob.XP_price = 20;
  mob.mobPrice = 30;
  mob.Init();
  mob.OnDie();
  // The rewards are read 40 frames after the death, not straight away. By then level 8 has raised
  // 20 experience to 28.
  frames(40);
  EXPECT_NEAR(warrior.xp_cur, 28, 0.01f);
  EXPECT_EQ(engine::as<PlayerController>(warrior.ctrl)->score, 34);
}

TEST_F(Rewards, monstersMostlyReachTheLevelOfTheirKind) {
  const struct {
    bool rollsItsOwn;
    int depth;
    float percent;  // share of monsters with at least level 60
    int highest;
  } cases[] = {{false, 6, 80, 60}, {true, 6, 80, 60}, {false, 7, 100, 61}};
  for (const auto& c : cases) {
    FileBasedPrefs::SetInt("realDeep", c.depth);
    int reached = 0, highest = 0;
    for (int i = 0; i < 100; ++i) {
      Mob& mob = rat();
      mob.autoSetLvl = c.rollsItsOwn;
      // Starts far below normalLvl, so a level of 60 can only come from Init().
      mob.lvl = 1;
      mob.normalLvl = 60;
      mob.mobPrice = 0;
      mob.Init();
      reached += mob.lvl >= 60;
      highest = std::max(highest, mob.lvl);
      destroy(Ref(&mob.object()));
    }
    // With 80 % expected, 68 to 92 of the 100 monsters may reach level 60. At 100 % the tolerance
    // is 0, so a single one that falls short fails the test.
    EXPECT_NEAR(reached, c.percent, c.percent < 100 ? 12 : 0) << c.rollsItsOwn << c.depth;
    EXPECT_EQ(highest, c.highest) << c.rollsItsOwn << c.depth;
  }
}

TEST_F(Rewards, coinsGoByRankAndMergedPilesKeepTheirWorth) {
  const struct {
    MobPriority rank;
    int price;
    std::size_t leastPiles, mostPiles;
    float coins;  // on average
  } cases[] = {
      {MobPriority::normal, 620, 1, 1, 29},   // one large pile uses all of its value
      {MobPriority::upper, 0, 3, 3, 33},      // piles of 8 to 14
      {MobPriority::elite, 0, 4, 6, 54},      // sometimes merged
      {MobPriority::hero, 0, 3, 4, 154},      // 15 piles; merging costs 5 %
      {MobPriority::boss, 0, 12, 15, 148.f},  // and each pile is limited
  };
  Mob& mob = rat();
  mob.Init();
  mob.minLoot = 0;
  for (const auto& c : cases) {
    mob.mobPriority = c.rank;
    mob.mobPrice = c.price;
    int coins = 0;
    for (int i = 0; i < 40; ++i) {
      // The same monster drops its loot 40 times for each rank. Without clearing, the piles of
      // earlier rounds would be counted again.
      mob.ClearRuntimeDeathLootDrops();
      mob.GenerateLoot();
      const auto piles = carried(mob, DropEffect::ADD_GOLD);
      EXPECT_GE(piles.size(), c.leastPiles) << engine::enumName(c.rank);
      EXPECT_LE(piles.size(), c.mostPiles) << engine::enumName(c.rank);
      for (const auto& pile : piles) coins += pile->Value;
    }
    // The average of 40 rounds may be 7 % off: for 29 coins, from about 27 to 31.
    EXPECT_NEAR(float(coins) / 40, c.coins, c.coins * 0.07f) << engine::enumName(c.rank);
  }
}

// Most monsters are common, as on real floors. Strong ones are generous at any difficulty.
TEST_F(Rewards, monstersOfHarderRunsLeaveAtLeastTheGoldThatIsPromised) {
  Mob& mob = rat();
  mob.Init();
  const auto goldOfAFloor = [&](int difficulty) {
    run.ActualDifficulty(DifficultySettings::Levels(difficulty));
    float gold = 0;
    for (int i = 0; i < 400; ++i) {
      // Of each 20 monsters 14 are normal, 4 upper and 2 elite, so a floor of 400 has 280, 80 and
      // 40 of them.
      mob.mobPriority = i % 20 < 14   ? MobPriority::normal
                        : i % 20 < 18 ? MobPriority::upper
                                      : MobPriority::elite;
      mob.ClearRuntimeDeathLootDrops();
      mob.GenerateLoot();
      for (const auto& pile : carried(mob, DropEffect::ADD_GOLD)) gold += float(pile->Value);
    }
    return gold;
  };
  const float usual = goldOfAFloor(0);
  // Gold at difficulty 0 is the base, so the modifier is a lower limit for the ratio, not for the
  // gold itself.
  for (const int difficulty : {1, 2})
    EXPECT_GE(goldOfAFloor(difficulty) / usual,
              DifficultySettings::GetLootGoldCountModifier(difficulty));
}

TEST_F(Rewards, noThingFallsTwiceNorOneThatTheHeroCarries) {
  warrior.AddItem(item("cheese"), {}, false, false);
  Mob& mob = rat();
  mob.Init();
  mob.ClearRuntimeDeathLootDrops();
  mob.dropItems = {item("bread"), item("cheese"), item("bread"), item("bread")};
  mob.dropTrash = {item("silver"), item("silver")};
  // Asks for more things than may fall: the three breads count once, the cheese is already
  // carried, and the two silvers count once.
  mob.minLoot = 5;
  mob.mobPrice = 2000;
  mob.GenerateLoot();
  const auto food = carried(mob, DropEffect::ITEM_USABLE);
  ASSERT_EQ(food.size(), 1u);
  EXPECT_EQ(food[0]->item->Name, "bread");
  EXPECT_EQ(carried(mob, DropEffect::ITEM_TRASH).size(), 1u);
}

TEST_F(Rewards, luckBringsMoreThings) {
  Mob& mob = rat();
  mob.Init();
  mob.Coins = {};
  mob.minLoot = 0;
  mob.maxLoot = 1000;
  mob.mobPrice = 20;
  // Counts the breads that fall in 4000 rounds. load is the number of silver pieces in the bag;
  // dropItems is refilled so that each round starts with the same single candidate.
  const auto things = [&](float clovers, int load) {
    warrior.art_itemDropChanceMod = clovers;
    warrior.inventory.assign(std::size_t(load), item("silver"));
    std::size_t found = 0;
    for (int i = 0; i < 4000; ++i) {
      mob.ClearRuntimeDeathLootDrops();
      mob.dropItems = {item("bread")};
      mob.GenerateLoot();
      found += carried(mob, DropEffect::ITEM_USABLE).size();
    }
    return found;
  };
  const std::size_t usual = things(0, 10);
  EXPECT_GT(things(1, 10), 2 * usual) << "a clover";
  EXPECT_GT(things(0, 0), 2 * usual) << "an empty bag";
}

TEST_F(Rewards, theBestiaryPaysEachRankOnce) {
  Mob& mob = rat();
  mob.mobPriority = MobPriority::elite;
  mob.mobPrice = 10;  // 540 per unit of weight
  const struct {
    int kills, paidRank, payout;
  } cases[] = {{49, 0, 0}, {50, 0, 550}, {199, 2, 0}, {350, 2, 2700}, {500, 0, 5400}};
  // The payouts fit 1, 5 and 10 units of 540, the single unit coming out as 550. 49 kills are one
  // short of the first payment, and with rank 2 already paid, 199 kills give nothing more.
  for (auto [kills, paidRank, payout] : cases) {
    FileBasedPrefs::SetInt("besty_count_rat", kills);
    FileBasedPrefs::SetInt("besty_rankReward_rat", paidRank);
    EXPECT_EQ(mob.GetRankRewardPayout(), payout) << kills << " kills";
  }
}

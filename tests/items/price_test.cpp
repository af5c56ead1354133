/*
 * Checks the numbers behind trade, damage and loot: what an item costs and brings at given house
 * levels, how quality and properties set its price, how far damage rolls spread, and which prices
 * may turn up at which depth. Fixed results are compared exactly. Random ones are drawn 10000
 * times and compared as extremes, means or percentages with a tolerance. House levels are written
 * to the store right before the items are asked, because the answers depend on what is stored at
 * that moment.
 */
#include "game/items/rules.h"
#include "support.h"

TEST_F(ItemTest, tradersPayMoreWhenTheirHouseGrows) {
  // Returns the base type, so that items of different classes fit into one column of the table.
  const auto priced = [](auto item, int price) {
    item->PriceNormal = price;
    return engine::Ref<SO_Item>(item);
  };
  const auto usable = [&](int price, bool passive) {
    auto item = engine::makeAsset<SO_ItemUsable>();
    item->passive = passive;
    return priced(item, price);
  };
  // One object serves both treasure rows. The first row sets its price to 100, and the last relies
  // on that, as braced lists are evaluated from left to right.
  const auto treasure = engine::makeAsset<SO_ItemTrash>();
  treasure->Quality = Qualities::TREASURES;
  const auto weapon = priced(engine::makeAsset<SO_ItemWeapon>(), 100);
  const auto ring = priced(engine::makeAsset<SO_ItemRing>(), 100);
  const auto bones = priced(engine::makeAsset<SO_ItemTrash>(), 100);

  // The rows come in pairs, one level below and one at the trader level that doubles the selling
  // price: a weapon goes from 39 to 78 at level 3, bones from 50 to 100 at level 1. The asked
  // price is twice PriceNormal, so the shop level that lifts a weapon from 100 to 120 leaves it at
  // 200.
  const struct {
    const char* what;
    engine::Ref<SO_Item> item;
    int shop, trader, price, sells, asked;
  } cases[] = {
      {"weapon", weapon, 4, 2, 120, 39, 200},
      {"weapon, good trader", weapon, 4, 3, 120, 78, 200},
      {"ring", ring, 0, 2, 100, 35, 200},
      {"ring, good trader", ring, 0, 3, 100, 70, 200},
      {"potion", usable(60, false), 4, 1, 60, 15, 120},
      {"potion, good trader", usable(60, false), 4, 2, 60, 30, 120},
      {"charm", usable(10, true), 0, 1, 10, 75, 20},
      {"charm, good trader", usable(10, true), 0, 2, 10, 150, 20},
      {"bones", bones, 0, 0, 100, 50, 200},
      {"bones, any trader", bones, 0, 1, 100, 100, 200},
      {"treasure", priced(treasure, 100), 0, 5, 100, 50, 200},
      {"treasure, the best trader", treasure, 0, 6, 100, 100, 200},
  };
  for (const auto& c : cases) {
    engine::store::set("bld_shop", c.shop);
    engine::store::set("bld_trader", c.trader);
    EXPECT_EQ(c.item->Price(), c.price) << c.what;
    EXPECT_EQ(c.item->PriceSell(), c.sells) << c.what;
    EXPECT_EQ(c.item->PriceTrade(), c.asked) << c.what;
  }
}

TEST_F(ItemTest, qualitySetsThePrice) {
  SO_ItemWeapon sword;
  sword.PriceNormal = 1000;
  EXPECT_EQ(sword.GetPriceWithQuality(Qualities::COMMON1), 400);
  // A rare weapon costs 2.6 times the common price, 400 x 2.6 = 1040. The same factor turns 1000
  // into 2600 in qualityStrengthensWeapons, so the two tests change together.
  EXPECT_EQ(sword.GetPriceWithQuality(Qualities::RARE3), 1040);

  sword.savingObjectPath = "Items/Weapons/rustySword";
  sword.Quality = Qualities::UNCOMMON2;
  sword.RecalculatePrice();
  EXPECT_EQ(sword.PriceNormal, 230);
}

TEST_F(ItemTest, proposesPricesByWhatAThingIsWorth) {
  SO_ItemBody robe;
  robe.Armor = 10, robe.ArmorType_main = c::ArmorTypes::Magic;
  robe.Armor_alt = 2, robe.Speed = -0.5f;
  robe.Calculate();
  EXPECT_EQ(robe.GetPriceCalculated(), 230);
  EXPECT_EQ(robe.priceProcess, "150x[125%]+40-10=");
  robe.curseEffects.push_back(engine::makeAsset<ItemEffectCurse>());
  robe.Calculate();
  // One curse takes a quarter off: 230 x 0.75 = 172.5, and the half is dropped.
  EXPECT_EQ(robe.GetPriceCalculated(), 172);
}

TEST_F(ItemTest, damageStaysInTheWidenedRange) {
  SO_ItemWeapon sword;
  sword._damageMin = 10, sword._damageMax = 20;
  // With a shift of 50 a roll grows by half and stops at 20, so all rolls above 13.33 end there.
  // The mean is a third of 17.5 plus two thirds of 20, which is 19.17. The modifiers move the ends
  // instead: 20 percent each way turns 10 to 20 into 8 to 24.
  const struct {
    float shift, minMod, maxMod, lowest, highest, mean;
  } cases[] = {{0, 0, 0, 10, 20, 15},
               {50, 0, 0, 15, 20, 19.17f},  // two thirds of the rolls are limited to the maximum
               {0, -20, 20, 8, 24, 16}};
  for (const auto& c : cases) {
    float lowest = 99, highest = 0, sum = 0;
    for (int i = 0; i < 10000; ++i) {
      const float damage = sword.GetDamageMain(c.shift, c.minMod, c.maxMod);
      lowest = std::min(lowest, damage);
      highest = std::max(highest, damage);
      sum += damage;
    }
    EXPECT_NEAR(lowest, c.lowest, 0.02f) << c.shift;
    EXPECT_NEAR(highest, c.highest, 0.02f) << c.shift;
    EXPECT_NEAR(sum / 10000, c.mean, 0.2f) << c.shift;
  }
}

TEST(Loot, isCheapInShallowPlaces) {
  const struct {
    LootPlace place;
    int price;
    double percent;  // of all calls; must allow this price
  } cases[] = {{{.depth = 1}, 700, 100},   {{.depth = 1}, 701, 1.3},   {{.depth = 1}, 2001, 0},
               {{.depth = 5}, 1150, 100},  {{.depth = 5}, 1151, 1.3},  {{.depth = 11}, 1401, 1.3},
               {{.depth = 12}, 2000, 100}, {{.depth = 20}, 3000, 100}, {{.depth = 29}, 3001, 0},
               {{.depth = 30}, 9999, 100}, {{12, true, 1}, 950, 100},  {{12, true, 1}, 951, 4},
               {{12, true, 4}, 1400, 100}, {{30, true, 9}, 2001, 4},   {{30, true, 10}, 2001, 100}};
  // All rows draw from this one sequence, so a new row changes the numbers for the rows after it.
  engine::Random random(5);
  for (const auto& c : cases) {
    int allowed = 0;
    for (int i = 0; i < 10000; ++i)
      allowed += isLootPrice(c.price, c.place, [&] { return random.unit(); });
    // Rows of 0 and 100 percent get no tolerance: a single roll that differs fails them.
    EXPECT_NEAR(allowed / 100., c.percent, 0.8 * (c.percent > 0 && c.percent < 100))
        << "depth " << c.place.depth << ", price " << c.price;
  }
}

TEST_F(ItemTest, ringsAreFoundOnceTheJewellerIsThere) {
  SO_ItemRing ring;
  EXPECT_FALSE(ring.CanGenerateItem());
  // The same ring changes its answer, so the house is looked up at each call and not remembered by
  // the item.
  engine::store::set("bld_jeweler", 1);
  EXPECT_TRUE(ring.CanGenerateItem());
  SO_ItemShield shield;
  EXPECT_FALSE(shield.CanGenerateItem()) << "no hero can bear it";
}

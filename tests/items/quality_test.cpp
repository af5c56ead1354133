/*
 * Covers how an item gets its quality and what the quality then does to it. The first tests feed
 * rollQuality with given numbers or a seeded generator and compare the outcome with chances worked
 * out beforehand. The others let items roll or take a quality and check damage, armour, price,
 * effects and empty slots, at the end for every authored piece of equipment. An item takes a
 * quality once, so tests that use the same one again call ResetInitialization in between.
 */
#include <set>

#include "engine/assets/resources.h"
#include "engine/render/picture.h"
#include "game/items/effect_kinds.h"
#include "game/items/rules.h"
#include "support.h"

namespace {

// Returns these numbers, one after the other.
Dice fixedDice(std::vector<float> numbers) {
  // The lambda keeps its own copy of the numbers and its position, so each roll needs a new one.
  // Asking for more numbers than a row has makes at() throw, which shows a second chance that
  // should not have been asked for.
  return [numbers, next = std::size_t(0)]() mutable { return numbers.at(next++); };
}

}  // namespace

TEST(QualityRoll, asksForSecondChancesInOrder) {
  using Q = Qualities;
  // The first number picks the quality to try for, and each further one is a second chance that
  // must stay below a limit. In "epic, missed twice", 0.995 tries for epic, 0.31 misses it, 0.41
  // misses rare as well, and uncommon is left. Soon after a legendary that chance is not even
  // drawn: 0.29 decides about the epic at once, and a third number would be missing.
  const struct {
    const char* what;
    QualityOdds odds;
    std::vector<float> dice;
    Q quality;
  } cases[] = {
      {"plain", {}, {0.82f}, Q::COMMON1},
      {"uncommon needs no second chance", {}, {0.9f}, Q::UNCOMMON2},
      {"rare", {}, {0.97f, 0.39f}, Q::RARE3},
      {"rare, missed", {}, {0.97f, 0.41f}, Q::UNCOMMON2},
      {"epic", {}, {0.995f, 0.29f}, Q::EPIC4},
      {"epic, missed twice", {}, {0.995f, 0.31f, 0.41f}, Q::UNCOMMON2},
      {"legendary", {}, {0.999f, 0.09f}, Q::LEGENDARY5},
      {"legendary, missed", {}, {0.999f, 0.11f, 0.29f}, Q::EPIC4},
      {"too soon after a legendary", {.sinceLegendary = 100}, {0.999f, 0.29f}, Q::EPIC4},
      {"too soon after an epic", {.sinceEpic = 350}, {0.995f, 0.39f}, Q::RARE3},
      {"a ring shortens the pause", {0, 20, 481}, {0.999f, 0.11f}, Q::LEGENDARY5},
      {"a ring lowers the threshold", {.ringPercent = 20}, {0.8f}, Q::UNCOMMON2},
      {"a lucky place", {.luck = 0.154f}, {0.7f}, Q::UNCOMMON2},
  };
  for (const auto& c : cases)
    EXPECT_EQ(rollQuality(c.odds, fixedDice(c.dice)), c.quality) << c.what;
}

// Each row adds up to 100. Rings of 20 percent make every quality above common 1.2 times as
// frequent as in the first row, for example 16.0047 x 1.2 = 19.2056.
TEST(QualityRoll, meetsItsChancesIn100000Rolls) {
  // Percentages for COMMON1 to LEGENDARY5, calculated from the thresholds and second chances.
  const struct {
    const char* where;
    QualityOdds odds;
    double percent[5];
  } cases[] = {
      {"first floor", {}, {82.55, 16.0047, 1.2698, 0.1605, 0.015}},
      {"with rings of 20 %", {.ringPercent = 20}, {79.06, 19.2056, 1.5238, 0.1926, 0.018}},
      {"deep in the inferno", {.luck = 0.184f}, {64.15, 22.9599, 5.9066, 5.1285, 1.855}},
  };
  constexpr int rolls = 100000;
  for (const auto& c : cases) {
    // Every row starts its own generator with the same seed, so rows can be added or moved without
    // changing the others.
    engine::Random random(3);
    int found[5] = {};
    for (int i = 0; i < rolls; ++i)
      ++found[int(rollQuality(c.odds, [&] { return random.unit(); }))];
    for (int quality = 0; quality < 5; ++quality) {
      const double percent = c.percent[quality];
      // The standard deviation of a share, in percent. For 16.0047 it is about 0.116, so the share
      // found may be off by about 0.46.
      const double deviation = std::sqrt(percent * (100 - percent) / rolls);
      EXPECT_NEAR(100. * found[quality] / rolls, percent, 4 * deviation)
          << c.where << ", quality " << quality;
    }
  }
}

TEST(QualityRoll, isLuckierInDeepPlaces) {
  EXPECT_FLOAT_EQ(placeLuck(10, false, Locations::catacombs), 0.0045f);
  // In the same place and at the same level, the flag adds 0.005.
  EXPECT_FLOAT_EQ(placeLuck(10, true, Locations::catacombs), 0.0095f);
  EXPECT_FLOAT_EQ(placeLuck(200, true, Locations::waterDung), 0.092f);
}

TEST_F(ItemTest, rollsOnceAndSeldomTwoLegendaries) {
  // Less than 20 hours have passed since the last one.
  engine::store::set("leg_time", 72000.f);
  engine::store::set("ep_time", 72000.f);
  // Great depth on the hardest level makes epics and legendaries likely enough that 2000 rolls
  // without one show the pause at work and not bad luck.
  run.curDungLvl = 200;
  run.ActualDifficulty(DifficultySettings::Levels::Inferno);
  SO_ItemAmulet amulet;
  std::set<Qualities> rolled;
  for (int i = 0; i < 2000; ++i) {
    // Without this the amulet would keep its first quality and the other rolls would do nothing.
    amulet.ResetInitialization();
    amulet.RandomQuality();
    rolled.insert(amulet.Quality);
  }
  EXPECT_EQ(rolled, (std::set{Qualities::COMMON1, Qualities::UNCOMMON2, Qualities::RARE3}));

  // Puts the last epic far enough back to end its pause, without which the loop below would not
  // finish. The legendary pause stays in force. The epic roll then has to replace this negative
  // time with its own.
  engine::store::set("ep_time", -72000.f);
  for (amulet.Quality = {}; amulet.Quality != Qualities::EPIC4;) {
    amulet.ResetInitialization();
    amulet.RandomQuality();
  }
  EXPECT_GE(engine::store::getFloat("ep_time"), 0) << "the time of the epic roll is kept";

  amulet.PriceNormal = 5;
  amulet.RandomQuality();
  EXPECT_EQ(amulet.PriceNormal, 5) << "what has a quality keeps it";
}

TEST_F(ItemTest, qualityStrengthensWeapons) {
  // The factors for damage are 1.25, 1.4, 1.75 and 2.25, so 10 to 20 becomes 22.5 to 45 for a
  // legendary. Each step above common also brings one more effect. SET7 leaves everything as it
  // was.
  const struct {
    Qualities quality;
    float min, max;
    int price, effects;
  } cases[] = {
      {Qualities::COMMON1, 10, 20, 1000, 0},       {Qualities::UNCOMMON2, 12.5f, 25, 1580, 1},
      {Qualities::RARE3, 14, 28, 2600, 2},         {Qualities::EPIC4, 17.5f, 35, 3620, 3},
      {Qualities::LEGENDARY5, 22.5f, 45, 4550, 4}, {Qualities::SET7, 10, 20, 1000, 0}};
  for (const auto& c : cases) {
    SO_ItemWeapon sword;
    sword._damageMin = 10, sword._damageMax = 20, sword.PriceNormal = 1000;
    // Twelve effects to choose from are more than the four a legendary needs, so no slot stays
    // empty for lack of choice.
    sword.allPossibleEffects = weaponEffects(12);
    sword.ChangeQuality(c.quality, true, true);
    EXPECT_FLOAT_EQ(sword._damageMin, c.min) << int(c.quality);
    EXPECT_FLOAT_EQ(sword._damageMax, c.max) << int(c.quality);
    EXPECT_EQ(sword.PriceNormal, c.price) << int(c.quality);
    EXPECT_EQ(sword.EffectsCount(), c.effects) << int(c.quality);
    for (const auto& effect : sword.effects) EXPECT_TRUE(sword.effectsLvl.Contains(effect));

    // Even a change to COMMON1 or SET7, which alters no numbers, counts as the one change an item
    // gets.
    sword.ChangeQuality(Qualities::LEGENDARY5, true, true);
    EXPECT_EQ(sword.Quality, c.quality) << "only once";
  }
}

TEST_F(ItemTest, thingsWithoutNewEffectsAreStrengthenedInTheirOwnWay) {
  SO_ItemHead helmet;
  helmet.Armor = 5, helmet.Armor_alt = 3;
  helmet.allEffects = armourEffects(8);
  helmet.ChangeQuality(Qualities::LEGENDARY5, true, true);
  EXPECT_EQ(helmet.Armor, 11);
  EXPECT_EQ(helmet.Armor_alt, 6);

  SO_ItemHead poorHelmet;
  poorHelmet.Armor = 5;
  // A legendary helmet wants four effects. With two to choose from it gets both, counts the other
  // two as empty slots and keeps its armour of 5, where the helmet above rose from 5 to 11.
  poorHelmet.allEffects = armourEffects(2);
  poorHelmet.ChangeQuality(Qualities::LEGENDARY5, true, true);
  EXPECT_EQ(poorHelmet.Armor, 5);
  EXPECT_EQ(poorHelmet.EffectsCount(), 2);
  EXPECT_EQ(poorHelmet.emptySlotsCount, 2);

  // No effects are offered here, and yet the quality raises both armour and defence.
  SO_ItemShield shield;
  shield.Armor = 10, shield.DamageDefence = 0.2f;
  shield.ChangeQuality(Qualities::EPIC4, true, true);
  EXPECT_FLOAT_EQ(shield.Armor, 22);
  EXPECT_FLOAT_EQ(shield.DamageDefence, 0.3f);
}

TEST_F(ItemTest, ringsGetOneLevelMoreThanTheirQuality) {
  for (int quality = 0; quality < 5; ++quality)
    for (bool hasDefault : {false, true}) {
      SO_ItemRing ring;
      for (int kind = 0; kind < 12; ++kind)
        ring.AllRandomEffects.push_back(ringEffect(ArtifactEffects(kind)));
      if (hasDefault) ring.DefaultRingEffect = ring.AllRandomEffects[3];
      ring.ChangeQuality(Qualities(quality), true, true);
      // An effect at level 0 counts as one unit, and each level above adds another. A common ring
      // has 2 units and a legendary 6, whether they are spread over several effects or gathered in
      // a few. A default effect is part of that sum and not an extra.
      int units = 0;
      for (const auto& effect : ring.RingResultEffects) units += effect->customLvl + 1;
      EXPECT_EQ(units, quality + 2) << hasDefault;
      // The outer parentheses keep the macro from splitting its arguments at the commas in the
      // braces.
      EXPECT_EQ(ring.PriceNormal, (std::array{700, 1200, 2000, 3500, 5000}[quality]));
      for (const auto& effect : ring.AllRandomEffects)
        EXPECT_EQ(effect->customLvl, 0) << "the assets stay as they are";
    }
}

// Handing out units has to stop when no effect can take another. Six are due here, but a single
// effect with five levels can hold five, so it ends at level 4, and with no effects at all the
// ring stays empty.
TEST_F(ItemTest, ringsWithTooFewEffectsEnd) {
  SO_ItemRing ring;
  ring.ChangeQuality(Qualities::LEGENDARY5, true, true);
  EXPECT_EQ(ring.EffectsCount(), 0);

  ring.ResetInitialization();
  ring.AllRandomEffects = {ringEffect(ArtifactEffects::AddHP)};
  ring.ChangeQuality(Qualities::LEGENDARY5, true, true);
  ASSERT_EQ(ring.EffectsCount(), 1);
  EXPECT_EQ(ring.RingResultEffects[0]->customLvl, 4);
}

TEST_F(ItemTest, gemsOfHighQualityNeedHardRuns) {
  using Levels = DifficultySettings::Levels;
  // The prices are 4, 8 and 15 times the 10 each gem starts with.
  const struct {
    Levels level;
    Qualities best;
    int price;
  } cases[] = {{Levels::Normal, Qualities::RARE3, 40},
               {Levels::Nightmare, Qualities::EPIC4, 80},
               {Levels::Inferno, Qualities::LEGENDARY5, 150}};
  for (const auto& c : cases) {
    run.ActualDifficulty(c.level);
    Qualities best{};
    int price = 0;
    // The maximum is compared exactly, so the best quality has to turn up at least once in these
    // rolls and must never be exceeded.
    for (int i = 0; i < 2000; ++i) {
      SO_ItemTrash gem;
      gem.PriceNormal = 10;
      gem.GemEffects = {weaponEffect(WeaponEffects::damageFire)};
      for (int picture = 0; picture < 5; ++picture)
        gem.craftGem_sprites.push_back(engine::resources::find<engine::Picture>("art/item_ruby_1"));
      gem.CraftGem_RandomQuality();
      best = std::max(best, gem.Quality);
      price = std::max(price, gem.PriceNormal);
    }
    EXPECT_EQ(best, c.best) << int(c.level);
    EXPECT_EQ(price, c.price) << int(c.level);
  }
}

TEST_F(ItemTest, everyAuthoredThingFindsItsEffectsInAnyQuality) {
  for (const auto& model : engine::resources::all<SO_ItemEquip>())
    for (int quality = 0; quality < 5; ++quality) {
      // Works on a clone, because the model is needed unchanged for the next quality and for the
      // price comparison below.
      auto item = engine::clone(model);
      item->ChangeQuality(Qualities(quality), true, true);
      // Rings are left out, since they may raise an effect they have instead of adding another.
      if (!engine::is<SO_ItemRing>(item))
        EXPECT_EQ(item->EffectsCount(), item->NormalEffectsCount()) << model->name << quality;
      EXPECT_EQ(item->emptySlotsCount, 0) << model->name << quality;
      for (const auto& effect : item->GetAllEffects())
        EXPECT_TRUE(item->effectsLvl.Contains(effect) || !hasLevels(*effect))
            << model->name << effect->name;

      // Undoes the quality and reads the basic values back from the authored item, so the price
      // has to match the model again.
      item->ResetInitialization();
      ASSERT_TRUE(item->RestoreBaseCombatStatsFromResourcesTemplate()) << model->name;
      EXPECT_EQ(item->PriceNormal, model->PriceNormal);
    }
}

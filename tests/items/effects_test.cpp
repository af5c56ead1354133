#include "game/combat/effects/effect_asset.h"
#include "support.h"

namespace {

std::vector<std::string> namesOf(const SO_ItemEquip& item) {
  std::vector<std::string> names;
  for (const auto& effect : item.GetAllEffects()) names.push_back(effect->name);
  return names;
}

using Names = std::vector<std::string>;

}  // namespace

TEST_F(ItemTest, weaponsKeepOneEffectOfAKindAndNoForbiddenOne) {
  using W = WeaponEffects;
  const auto fire = weaponEffect(W::damageFire, "fire"),
             moreFire = weaponEffect(W::damageFire, "b");
  const auto frost = weaponEffect(W::frostChance, "Weapon Effect - Frost");
  const auto hide = weaponEffect(W::pain, "AE CustomSkill Spec - Hide");
  const auto stun = weaponEffect(W::stan, "stun"), poison = weaponEffect(W::damagePoison, "poison");
  const struct {
    const char* what;
    Qualities quality;
    std::vector<engine::Ref<ItemEffectWeapon>> defaults, effects;
    Names left;
    int emptySlots;
  } cases[] = {
      {"the first of a kind stays",
       Qualities::RARE3,
       {},
       {fire, moreFire, stun},
       {"fire", "stun"},
       0},
      {"too many", Qualities::UNCOMMON2, {}, {stun, fire, poison}, {"stun"}, 0},
      {"too few", Qualities::EPIC4, {fire}, {fire, stun}, {"fire", "stun"}, 2},
      {"frost from birth", Qualities::COMMON1, {frost}, {frost}, {}, 1},
      {"frost that was rolled", Qualities::UNCOMMON2, {}, {frost}, {"Weapon Effect - Frost"}, 0},
      {"forbidden", Qualities::RARE3, {}, {fire, hide}, {"fire"}, 1},
  };
  for (const auto& c : cases) {
    SO_ItemWeapon sword;
    sword.Quality = c.quality;
    sword.defaultEffects = c.defaults;
    sword.effects = c.effects;
    for (const auto& effect : c.effects) sword.effectsLvl[effect] = 1;
    sword.NormalizeEffects();
    EXPECT_EQ(namesOf(sword), c.left) << c.what;
    EXPECT_EQ(sword.emptySlotsCount, c.emptySlots) << c.what;
    if (std::string(c.what) != "the first of a kind stays")
      EXPECT_EQ(sword.effectsLvl.Count(), c.left.size()) << c.what;
  }
}

TEST_F(ItemTest, armourTellsGivenBuffsAndPerksApart) {
  const auto buff = [](BuffTypes type) {
    auto made = engine::makeAsset<Buff>();
    made->buffType = type;
    return made;
  };
  const auto giving = [&](BuffTypes type, std::string name) {
    auto effect = armourEffect(ArmorEffect::_addEffect, std::move(name));
    effect->effectBuff = buff(type);
    return effect;
  };
  const auto raising = [](PerkEffectTypes type, std::string name) {
    auto effect = armourEffect(ArmorEffect::_addPerkStats, std::move(name));
    effect->perkStats.push_back({.type = type});
    return effect;
  };
  const auto health = raising(PerkEffectTypes::stats_HP, "health");
  const auto mana = raising(PerkEffectTypes::stats_MP, "mana");

  SO_ItemBody body;
  body.Quality = Qualities::LEGENDARY5;
  body.effects = {giving(BuffTypes::Light, "light"),
                  giving(BuffTypes::Light, "light again"),
                  giving(BuffTypes::Rage, "rage"),
                  health,
                  mana,
                  health};
  body.NormalizeEffects();
  EXPECT_EQ(namesOf(body), (Names{"light", "rage", "health", "mana"}));

  body.effects = {health};
  EXPECT_FALSE(body.ItemContainsEffect(mana));
  SO_ItemShield shield;
  shield.effects = {health};
  EXPECT_TRUE(shield.ItemContainsEffect(mana)) << "a shield gets only one effect that grants perks";
}

TEST_F(ItemTest, ringsStayWithinTheBudgetOfTheirQuality) {
  const struct {
    Qualities quality;
    std::vector<int> levels, left;
  } cases[] = {{Qualities::LEGENDARY5, {0, 2, 1, 0}, {0, 2, 1}},
               {Qualities::COMMON1, {3}, {1}},
               {Qualities::COMMON1, {3, 0}, {1}},
               {Qualities::RARE3, {0, 0, 0}, {0, 0, 0}}};
  for (const auto& c : cases) {
    SO_ItemRing ring;
    ring.Quality = c.quality;
    for (int level : c.levels)
      ring.RingResultEffects.push_back(
          ringEffect(ArtifactEffects(ring.RingResultEffects.size()), level));
    ring.NormalizeEffects();
    std::vector<int> left;
    for (const auto& effect : ring.RingResultEffects) left.push_back(effect->customLvl);
    EXPECT_EQ(left, c.left);
  }
}

TEST_F(ItemTest, highEffectLevelsAreRare) {
  const struct {
    int highest;
    std::vector<double> percent;
  } cases[] = {{0, {100}}, {2, {71.94, 21.58, 6.47}}, {4, {70.17, 21.05, 6.32, 1.89, 0.57}}};
  constexpr int draws = 100000;
  for (const auto& c : cases) {
    std::vector<int> found(5);
    for (int i = 0; i < draws; ++i)
      ++found[SO_ItemEquip::GenerateEffectLevelWithDecreasingProbability(c.highest)];
    for (std::size_t level = 0; level < c.percent.size(); ++level)
      EXPECT_NEAR(100. * found[level] / draws, c.percent[level], 0.6) << c.highest << level;
  }
}

TEST_F(ItemTest, effectsWithoutLevelTableGetNoLevel) {
  const auto plain = armourEffect(ArmorEffect::life), zero = armourEffect(ArmorEffect::mirror);
  const auto levelled = armourEffect(ArmorEffect::asceticism);
  plain->customLvlValues.clear();
  zero->customLvlValues = {0, 5, 10};
  SO_ItemHead helmet;
  helmet.effects = {plain, zero, levelled};

  GameManager::Instance = {};
  helmet.AddEffectLevels();
  EXPECT_TRUE(helmet.effectsLvl.empty()) << "outside a run";
  GameManager::Instance = &run;
  helmet.AddEffectLevels();
  EXPECT_EQ(helmet.effectsLvl.keyData, std::vector<engine::Ref<ItemEffect>>{levelled});

  helmet.effectsLvl[levelled] = 9;
  helmet.effectsLvl[plain] = 3;
  EXPECT_FLOAT_EQ(helmet.GetEffectCustomValue(levelled), 25) << "levels end with the table";
  int level = 7;
  EXPECT_TRUE(helmet.TryGetEffectLevel(plain, level));
  EXPECT_EQ(level, 0);
  EXPECT_FALSE(helmet.TryGetEffectLevel(zero, level));
  EXPECT_FLOAT_EQ(helmet.GetEffectCustomValue(zero), 0);
}

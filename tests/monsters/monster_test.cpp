/*
 * Checks how monsters get their strength, affixes, names, loot and offspring. Table tests call
 * static functions without a game, while the others work in Den's hall, often with a monster from
 * raw() whose fields are set by hand. Order matters there: base values and the affix are written
 * first, then UseUppers or Init works from them, and only then are the results compared.
 */
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/foundation/prefs.h"
#include "game/monsters/affix.h"
#include "game/monsters/affix_names.h"
#include "tests/monsters/den.h"

using engine::Ref;
using engine::Vec2;

TEST(MonsterLevel, raisesHealthDamageAndStaminaInBands) {
  // Rows such as 24 and 25 or 69 and 70 lie on both sides of a band. Health at level 24 is 10 + 24
  // * 1.05 = 35.2, but at 25 it is 10 + 25 * 1.55 = 48.75, as the higher rate applies to all
  // levels at once. Stamina gains 0.5 per level throughout.
  const struct {
    int level;
    float health, damage, stamina;  // for base values of 10
  } cases[] = {{1, 11.05f, 10.3f, 10.5f}, {24, 35.2f, 17.2f, 22},      {25, 48.75f, 17.5f, 22.5f},
               {30, 56.5f, 34, 25},       {69, 116.95f, 65.2f, 44.5f}, {70, 174.5f, 150, 45}};
  for (auto [level, health, damage, stamina] : cases) {
    float h = 0, d = 0, s = 0;
    Mob::ScaleCombatStatsForLevel(10, 10, 10, level, h, d, s);
    EXPECT_NEAR(h, health, 0.05f) << level;
    EXPECT_NEAR(d, damage, 0.05f) << level;
    EXPECT_NEAR(s, stamina, 0.05f) << level;
  }
  // Up to level 100 each level adds half a point, so 10 + 100 / 2 = 60. The next level already
  // gives 70.
  const struct {
    int level, experience;  // for a base value of 10
  } rewards[] = {{0, 10}, {20, 20}, {100, 60}, {101, 70}, {200, 110}, {300, 150}, {500, 210}};
  for (auto [level, experience] : rewards)
    EXPECT_EQ(Mob::ExperienceAtLevel(10, level), experience) << level;
}

class Monsters : public Den {
 protected:
  // A monster before its level and special power are applied.
  Mob& raw(const char* name) {
    const auto ai = monster(name, {10, 10});
    return *ai->get<Mob>();
  }
};

TEST_F(Monsters, takeOnlyAffixesThatSuitThem) {
  const struct {
    const char* name;
    MobUppers affix;
    bool suits;
  } cases[] = {{"Rat", MobUppers::ghostly, true},
               {"SkeletonArcher", MobUppers::ghostly, false},  // only uses ranged attacks
               {"Rat", MobUppers::poison_1, true},
               {"Spider1", MobUppers::poison_1, false},  // is already poisonous
               {"Skeleton", MobUppers::undead, false},
               {"GoblinSwordsman", MobUppers::undead, true},
               {"Rat", MobUppers::small, false},
               {"SkeletonArcher", MobUppers::strong, true}};
  for (auto [name, affix, suits] : cases) {
    Mob& mob = raw(name);
    mob.upper = affix;
    mob.UseUppers();
    const std::string what = name + (" " + engine::enumName(affix));
    EXPECT_EQ(mob.upperWasUsed, suits) << what;
    // An affix that does not suit is dropped, and the monster must then look like one that never
    // had any.
    EXPECT_EQ(mob.upper, suits ? affix : MobUppers::normal) << what;
    EXPECT_EQ(mob.mobPriority, suits ? MobPriority::upper : MobPriority::normal) << what;
  }
}

TEST_F(Monsters, areCalledByTheirAffix) {
  const Mob& rat = raw("Rat");
  EXPECT_EQ(fullName(MobUppers::normal, rat), "Rat");
  EXPECT_EQ(fullName(MobUppers::ghostly, rat), "Ghostly Rat");
  EXPECT_EQ(fullName(MobUppers::vampire, rat), "Vampire-Rat");
  EXPECT_EQ(titleOf(MobUppers::vampire, rat), "Vampire");

  engine::texts::language("pt-BR");  // adjectives follow the name
  EXPECT_EQ(fullName(MobUppers::ghostly, rat), "Rato espectral");
  EXPECT_EQ(titleOf(MobUppers::ghostly, rat), "Espectral");
  // The language outlives this test, so it is set back for those that compare English names.
  engine::texts::language("en");
}

TEST_F(Monsters, growStrangerWithAnAffix) {
  Mob& mob = raw("Rat");
  const auto ai = mob.get<AIController>();
  // Round base values make the factors easy to read. Health becomes 100 * 1.25 = 125, and a second
  // use that took effect would make it 156.25.
  mob.hpMax = 100;
  mob.attackDamage = 10;
  mob.XP_price = 10;
  mob.mobPrice = 10;
  mob.object().localScale(1);
  const float speed = ai->speed_move;
  mob.upper = MobUppers::big;
  mob.UseUppers();
  mob.UseUppers();  // has no effect the second time
  EXPECT_FLOAT_EQ(mob.HP, 125);
  EXPECT_FLOAT_EQ(mob.attackDamage, 13.8f);
  EXPECT_FLOAT_EQ(ai->speed_move, speed * 0.9f);
  EXPECT_FLOAT_EQ(mob.object().localScale().x, 1.45f);
  EXPECT_TRUE(ai->HasBehavior(BEHAVIORS::STRENGTH_ATTACK));
  EXPECT_EQ(mob.XP_price, 15);
  EXPECT_EQ(mob.mobPrice, 14);

  // Has to be set before UseUppers, since the demonic bonus grows with the depth: 100 * 1.2 + 15 +
  // 2 * 10 = 155.
  FileBasedPrefs::SetInt("realDeep", 10);
  Mob& deep = raw("Rat");
  deep.hpMax = 100;
  deep.upper = MobUppers::demonic;
  deep.UseUppers();
  EXPECT_FLOAT_EQ(deep.hpMax, 155);  // 120 + 15, and 2 per floor
}

TEST_F(Monsters, haveWhatTheBestiaryTellsOfTheirAffix) {
  // Provides the MobUpgradesData instance that the loop reads.
  engine::spawn(engine::resources::find<engine::SceneObject>("DB/Affixes"));
  for (const auto& [affix, told] : MobUpgradesData::Instance->upgradesDictionary) {
    if (affix == MobUppers::normal) continue;
    SCOPED_TRACE(engine::enumName(affix));
    Mob& mob = raw("Troll");
    const auto ai = mob.get<AIController>();
    mob.hpMax = 100;
    mob.Armor = 200;
    mob.object().localScale(2);
    const float speed = ai->speed_move;
    mob.upper = affix;
    mob.UseUppers();
    // Stops here if the troll refuses the affix, because the values below would then be those of a
    // normal monster.
    ASSERT_EQ(mob.upper, affix);
    // The factor applies to the base health first, and the fixed amount is added afterwards.
    EXPECT_FLOAT_EQ(mob.hpMax, 100 * told.HP_multiplier_mod + float(told.HP_value_mod));
    EXPECT_EQ(mob.Armor, 200 + told.Armor_value_mod);
    EXPECT_FLOAT_EQ(mob.object().localScale().x, 2 * told.sizeMod);
    EXPECT_FLOAT_EQ(ai->speed_move, speed * told.SpeedMove_multiplier_mod);
  }
}

TEST_F(Monsters, anInfectedOneLeavesLivingYoung) {
  Mob& slime = raw("Slime");
  slime.upper = MobUppers::poison_2;
  slime.UseUppers();
  slime.SetDamage(9999);
  pass(0.1);
  // The dead slime must be missing from this list as well, since everything in it is expected to
  // be alive.
  const auto young = engine::findAll<Mob>();
  EXPECT_FALSE(young.empty());
  for (const Ref<Mob>& one : young) EXPECT_TRUE(one->alive && one->HP >= 1);
}

TEST_F(Monsters, onOneFloorAreOfOneSide) {
  // Goes through the templates, not spawned monsters. Only the obsidian tower may have monsters of
  // other sides.
  for (const Ref<Mob>& one : engine::resources::all<Mob>())
    for (const LocationData& place : one->locations)
      if (place.location != Locations::obsidianTower)
        EXPECT_EQ(one->faction, c::Factions::Monster) << one->object().name;
}

TEST_F(Monsters, affixesComeWithTheLevel) {
  int special = 0, early = 0;
  for (int i = 0; i < 150; ++i) {
    const auto model = engine::resources::find<engine::SceneObject>("GoblinSwordsman");
    for (int level : {5, 30}) {
      const auto mob = engine::spawn(model, {Vec2{10, 10}})->get<Mob>();
      // The level has to be there before Init, which chooses the affix by it.
      mob->lvl = level;
      mob->Init();
      (level < 10 ? early : special) += mob->upper != MobUppers::normal;
      destroy(Ref(&mob->object()));
    }
  }
  EXPECT_EQ(early, 0);
  // The choice is random, so the bounds are wide: 4 to 39 out of 150 monsters at level 30.
  EXPECT_GT(special, 3);
  EXPECT_LT(special, 40);
}

TEST(GuaranteedLoot, picksByWeightAndNeverTwice) {
  using Utility = QD_ContainerGuaranteedLootUtility;
  // The blank name must never be chosen in spite of its weight, which leaves three entries. Meat
  // outweighs the other two by 9999 to 2, so even a single pick is expected to be meat.
  const std::vector<Utility::Entry> entries{{"bread", 1}, {" ", 500}, {"meat", 9999}, {"honey", 1}};
  // With FixedRandomCount, 0 still gives one entry, and 5 is cut down to the three that exist.
  const struct {
    GuaranteedLootPickMode mode;
    int fixed;
    std::size_t least, most;
  } cases[] = {{GuaranteedLootPickMode::DropAll, 0, 3, 3},
               {GuaranteedLootPickMode::RandomCount, 0, 1, 3},
               {GuaranteedLootPickMode::FixedRandomCount, 0, 1, 1},
               {GuaranteedLootPickMode::FixedRandomCount, 2, 2, 2},
               {GuaranteedLootPickMode::FixedRandomCount, 5, 3, 3}};
  for (auto [mode, fixed, least, most] : cases) {
    const auto chosen = Utility::Choose(entries, mode, fixed);
    EXPECT_GE(chosen.size(), least);
    EXPECT_LE(chosen.size(), most);
    std::set<std::string> names;
    for (const auto& entry : chosen) names.insert(entry.itemName);
    EXPECT_EQ(names.size(), chosen.size());
    EXPECT_TRUE(names.count("meat"));
  }
}

TEST_F(Monsters, slimesBurstIntoSmallOnes) {
  const auto ai = monster("Slime", {10, 10});
  pass(0.1);
  // Held before the death, to check the object itself afterwards.
  const Ref<engine::SceneObject> slime = &ai->object();
  ai->_creature->OnDie();
  EXPECT_FALSE(slime->isActive());
  EXPECT_GE(engine::findAll<Mob>().size(), 1u);
  for (const auto& small : engine::findAll<Mob>()) {
    EXPECT_EQ(small->creatureID, "slimeSmall");
    // No frame has run since the burst, so this blow reaches them at the moment they appear, and
    // they must survive it.
    small->SetDamage(1);  // as if hit by the same blow
    EXPECT_TRUE(small->object().isActive());
    EXPECT_GT(small->HP, 0);
  }
}

TEST_F(Monsters, aBossThatIsStruckAsItAppearsIsNoWeaker) {
  const auto healthOf = [&](bool struck) {
    const auto boss = monster("Bosses/Hero_JackKiller", {10, 10});
    // The blow comes before the boss has lived through its first frame.
    if (struck) boss->_creature->SetDamage(1);
    pass(0.5);
    // A boss that is gone counts as 0, so losing it to the early blow alone makes the two results
    // differ.
    const float health = boss->object().isActive() ? boss->_creature->HP_max() : 0;
    // Both runs need an empty hall, whichever of them comes first.
    sweep();
    return health;
  };
  EXPECT_EQ(healthOf(true), healthOf(false));
}

TEST_F(Monsters, infectedBeastsSplitAboveLevelTen) {
  for (const int level : {10, 21}) {
    Mob& whole = raw("Rat");
    whole.upper = MobUppers::poison_2;
    whole.UseUppers();
    whole.lvl = level;
    // Read from the template, because an affix can change the price of the monster itself.
    const int experience = engine::resources::find<Mob>("Rat")->XP_price;
    whole.OnDie();
    const auto parts = engine::findAll<Mob>();
    EXPECT_EQ(parts.empty(), level == 10);
    for (const auto& part : parts) {
      // A fifth of 21, rounded down. The experience is also a fifth, but at least 1.
      EXPECT_EQ(part->lvl, 4);
      EXPECT_EQ(part->XP_price, std::max(experience / 5, 1));
      EXPECT_EQ(part->fightSpeedMod, -25);
      // The parts must not split again, or one death would lead to endless others.
      EXPECT_FALSE(part->get<AIController>()->HasBehavior(BEHAVIORS::SPAWN_SELF_ON_DIE));
    }
  }
}

TEST_F(Den, hurtCaptainsShowTheirNamesUntilTheyDie) {
  const auto names = [] {
    int shown = 0;
    // Counts the labels instead of looking for one, so a name shown twice fails too.
    for (const auto& label : engine::findAll<engine::Label>())
      shown += label->text() == "Captain Skeleton";
    return shown;
  };
  auto ai = monster("Skeleton", {6, 10});
  Mob& captain = *ai->get<Mob>();
  captain.SetHeroCaptain();
  pass(0.1);
  EXPECT_EQ(names(), 0);
  captain.HP_cur(captain.HP_max() / 2);
  pass(0.1);
  EXPECT_EQ(names(), 1);
  captain.OnDie();
  pass(1);
  EXPECT_EQ(names(), 0);
}

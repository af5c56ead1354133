// A hero from the first frame until death.
#include "engine/physics/layers.h"
#include "engine/render/renderer.h"
#include "game/heroes/perks/perk.h"
#include "tests/heroes/heroes.h"

struct Growth : HeroArena {};

TEST_F(Growth, startsWithWhatWasBuiltAndLearned) {
  FileBasedPrefs::SetInt("WARRIOR_endurance", 150);
  FileBasedPrefs::SetInt("WARRIOR_agility", -5);
  FileBasedPrefs::SetInt("curPoints0", 3);
  FileBasedPrefs::SetInt("curChar", 4);  // the first player's hero has another class
  FileBasedPrefs::SetInt("realLvl_0", 12);
  FileBasedPrefs::SetInt("bld_hsptl", 10);
  FileBasedPrefs::SetInt("bld_boat", 5);
  FileBasedPrefs::SetInt("bld_pockets", 2);
  const Character& warrior = hero();
  EXPECT_EQ(warrior.Att_Endurance(), 100);
  EXPECT_EQ(warrior.Att_Agility(), 0);
  EXPECT_EQ(warrior.lvl, 3);
  EXPECT_EQ(warrior.realLvl, 12);
  EXPECT_FLOAT_EQ(warrior.hpMax, 104);     // 80 × 1.3
  EXPECT_FLOAT_EQ(warrior.HP, 104 + 150);  // for warriors, endurance counts 1.5 times
  EXPECT_EQ(int(warrior.invSize), 35);
  EXPECT_EQ(warrior.usables.size(), 2u);
}

TEST_F(Growth, experienceFillsTheBarAndRaisesTheLevel) {
  FileBasedPrefs::SetInt("curPoints0", 1);
  Character& warrior = hero();
  warrior.ring_xpPercentMod = 50;
  warrior.AddXP(100, false, {}, false);
  frames(5);
  EXPECT_GT(warrior.xp_cur, 0);
  EXPECT_LT(warrior.xp_cur, 150);
  frames(40);
  EXPECT_FLOAT_EQ(warrior.xp_cur, 150);
  EXPECT_EQ(warrior.lvl, 1);

  warrior.AddXP(90, false, {}, true);  // in steps of 3, the 17th of which goes beyond 200
  frames(40);
  EXPECT_EQ(warrior.lvl, 2);
  EXPECT_FLOAT_EQ(warrior.xp_cur, 39);
  EXPECT_FLOAT_EQ(warrior.xp_max, 250);
  EXPECT_EQ(FileBasedPrefs::GetInt("curPoints0", 0), 2);
  EXPECT_EQ(FileBasedPrefs::GetInt("LvlUp", 0), 1);

  warrior.AddXP(-20, false, {}, true);
  EXPECT_FLOAT_EQ(warrior.xp_cur, 39) << "nothing is lost alone";
}

TEST_F(Growth, theEndOfARunWaitsForNoBar) {
  const struct {
    const char* end;
    std::function<void(Character&)> come;
  } cases[] = {{"death", [](Character& hero) { hero.Death(); }},
               {"return", [this](Character&) { run.ReturnToTheFortress(); }}};
  for (const auto& [end, come] : cases) {
    FileBasedPrefs::SetInt("curPoints0", 1);
    Character& warrior = hero();
    run.playerList = {&warrior};
    warrior.AddXP(500, false, {}, true);  // 200 and 250 for two levels
    frames(2);
    come(warrior);
    EXPECT_EQ(FileBasedPrefs::GetInt("curPoints0", 0), 3) << end;
  }
}

TEST_F(Growth, whatPerksShowGoesWithHimFromFloorToFloor) {
  const auto blast = PerkEffectTypes::special_onLevelUp_DmgExpl;
  const auto perk = engine::makeAsset<PassiveSkill>();
  perk->skillLvls = {{{{.type = blast, .value = 50, .customGO = engine::createTemplate("flash")}}}};
  Character& warrior = hero();
  const auto floor = engine::scenes::create("floor"), home = engine::scenes::active();
  engine::scenes::setActive(floor);
  warrior.PassiveSkills().AddSkill(perk);
  engine::scenes::setActive(home);
  engine::scenes::unload(floor);
  frames(2);

  const auto flash = warrior.PassiveSkills().effectObjectsDictionary[blast];
  ASSERT_TRUE(flash);
  EXPECT_FALSE(flash->isActive());
  warrior.AddXP(200, false, {}, true);
  frames(40);
  EXPECT_TRUE(flash->isActive());
  engine::destroy(engine::Ref(&warrior.object()));
  frames(1);
  EXPECT_FALSE(flash);
}

TEST_F(Growth, theDeadAreGhostsUntilRevived) {
  Character &warrior = hero(), &partner = hero("Heroes/CharacterArcher");
  run.playerList = {&warrior, &partner};
  warrior.xp_cur = 50;
  warrior.HP = 1;
  warrior.SetDamage(DamageStruct(500));
  EXPECT_FALSE(warrior.alive);
  EXPECT_EQ(warrior.xp_cur, 0);
  EXPECT_EQ(engine::layers::name(warrior.object().layer), "CharacterGhost");
  ASSERT_FALSE(warrior.customBodySprites.empty());
  for (const auto& part : warrior.customBodySprites)
    EXPECT_LT(part->colour.a, 1) << part->object().name;

  warrior.AddXP(10, false, {}, true);
  EXPECT_EQ(warrior.xp_localCounter, 0) << "ghosts learn nothing";
  warrior.alive = true;
  warrior.SetGhostState();
  EXPECT_EQ(engine::layers::name(warrior.object().layer), "Character");
  EXPECT_EQ(warrior.customBodySprites[0]->colour.a, 1);

  partner.alive = false;
  warrior.xp_cur = 50;
  warrior.Death();
  EXPECT_EQ(engine::layers::name(warrior.object().layer), "Character") << "the last is no ghost";
  EXPECT_EQ(warrior.xp_cur, 50);
}

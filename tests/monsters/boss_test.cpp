#include "engine/render/renderer.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/foundation/prefs.h"
#include "game/monsters/bosses/beam.h"
#include "game/monsters/bosses/boss_parts.h"
#include "game/monsters/bosses/boss_slime.h"
#include "tests/monsters/den.h"

using engine::Ref;

TEST(BossLevels, raiseHealthDamageArmourAndName) {
  const struct {
    int level;
    float health, damage, heroHealth, heroDamage;
    int armour;
    const char* suffix;
  } cases[] = {{0, 0.083f, 1.35f, 0.067f, 1.2f, 100, ""},
               {15, 1.25f, 20.25f, 1, 18, 100, " XV"},
               {21, 1.523f, 23.85f, 1.214f, 21.6f, 120, " XXI"},
               {30, 1.932f, 29.25f, 1.536f, 27, 120, " XXX"},
               {51, 3.247f, 41.264f, 2.204f, 33.696f, 144, " 51"},
               {100, 7.715f, 71.438f, 4.207f, 50.02f, 172, " 100"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.level);
    float health, damage;
    BossAI::GetLevelStatMods(c.level, false, health, damage);
    EXPECT_NEAR(health, c.health, 0.002);
    EXPECT_NEAR(damage, c.damage, 0.002);
    BossAI::GetLevelStatMods(c.level, true, health, damage);
    EXPECT_NEAR(health, c.heroHealth, 0.002);
    EXPECT_NEAR(damage, c.heroDamage, 0.002);
    EXPECT_EQ(BossAI::ScaleBossArmor(100, c.level, false), c.armour);
    EXPECT_EQ(BossAI::LvlStr(c.level), c.suffix);
  }
}

class Boss : public Den {
 protected:
  // A boss with 100 health and 10 damage that does nothing on its own.
  BossAI& boss() {
    BossAI& made = *as<BossAI>(monster("Boss_Slime", {5, 5}));
    made.setEnabled(false);
    made._creature->hpMax = 100;
    made._creature->attackDamage = 10;
    return made;
  }
};

TEST_F(Boss, takesItsLevelFromTheDepthTheTowerOrASave) {
  FileBasedPrefs::SetInt("curDeep", 35);
  BossAI& fresh = boss();
  auto& zone = fresh.object().add<TrapSpikesTrigger>();
  fresh.damageZones = {&zone};
  fresh.Initialize();
  fresh.Initialize();
  EXPECT_EQ(run.curBossLvl, 12);
  EXPECT_FLOAT_EQ(fresh._creature->HP, 920);
  EXPECT_FLOAT_EQ(fresh._creature->attackDamage, 172);
  EXPECT_FLOAT_EQ(zone.damage, 11.34f);

  BossAI& saved = boss();
  saved.PrepareFromSave(40, 70, 500, 33);
  saved.Initialize();
  EXPECT_EQ(saved._creature->HP, 70);
  EXPECT_EQ(saved._creature->HP_max(), 500);
  EXPECT_EQ(saved._creature->attackDamage, 33);

  for (const auto& [stored, level] : {std::pair{24, 24}, {25, 12}}) {
    BossAI& old = boss();
    old.PrepareFromSave(stored, -1, 0, 0);
    old.Initialize();
    EXPECT_EQ(old._creature->lvl, level);
  }

  FileBasedPrefs::SetInt("ObsidianTowerMode", 1);
  FileBasedPrefs::SetInt("towerBossLvlCounter0", 7);
  BossAI& ofTheTower = boss();
  Mob& prize = *ofTheTower.get<Mob>();
  prize.XP_price = 151;
  prize.mobPrice = 300;
  prize.maxLoot = 9;
  EXPECT_EQ(ofTheTower.ComputeFreshSpawnLvl(), 7);
  EXPECT_EQ(prize.XP_price, 75);
  EXPECT_EQ(prize.mobPrice, 150);
  EXPECT_EQ(prize.maxLoot, 4);
  ofTheTower.Initialize();
  EXPECT_EQ(ofTheTower._creature->lvl, 7);
  ofTheTower.OnDeath();
  EXPECT_FALSE(FileBasedPrefs::HasKey("SlimeBoss"));
  EXPECT_FALSE(FileBasedPrefs::HasKey("prison"));
}

TEST_F(Boss, enrichesItsChestsUpToLevelTenAndCountsVictoriesUpToThirty) {
  for (const auto& [depth, price] : {std::pair{12, 160.f}, {100, 250.f}}) {
    FileBasedPrefs::SetInt("curDeep", depth);
    auto& chest = engine::createObject("chest")->add<Container>();
    chest.price = 100;
    chest.object().setActive(false);  // inactive until the boss is dead
    BossAI& it = boss();
    it.ActiveOnDeath = {&chest.object()};
    it.Initialize();
    EXPECT_FLOAT_EQ(chest.price, price);
  }
  for (const auto& [before, after] : {std::pair{29, 30}, {30, 30}, {-7, 0}}) {
    FileBasedPrefs::SetInt("SlimeBoss", before);
    BossAI& it = boss();
    it.KillEveryoneOnDeath = false;
    it.OnDeath();
    EXPECT_EQ(FileBasedPrefs::GetInt("SlimeBoss"), after);
  }
}

TEST_F(Boss, strikesAheadButNotItsMasterNorThroughWallsThatCanBeBroken) {
  BossAI& it = boss();
  it.Initialize();
  it._creature->attackDistance = it._creature->attackRange = 2;
  it.destrObstaclesLayer = engine::LayerMask::of({21});
  Creature& victim = hero({7, 5});
  victim.ctrl = &victim.object().add<Controller>();
  victim.ctrl->setEnabled(false);
  int hits = 0;
  victim.OnDamageEvent.add(&victim, [&] { ++hits; });
  it.DamageFront(1);
  EXPECT_EQ(hits, 1);
  const c::Factions own = std::exchange(it._creature->faction, victim.faction);
  it.DamageFront(1);
  EXPECT_EQ(hits, 1);
  it._creature->faction = own;

  const auto barrier = engine::createObject("cracked wall");
  barrier->position({6.2f, 5});
  barrier->layer = 21;
  barrier->add<engine::BoxCollider>().size({0.2f, 3});
  pass(1);
  it.DamageFront(1);
  EXPECT_EQ(hits, 1);
}

TEST_F(Boss, isHarderToStaggerEachTimeAndStandsStillForIt) {
  BossAI& it = boss();
  it.Initialize();
  pass(2);
  for (const int hits : {14, 21}) {
    for (int i = 1; i <= hits; ++i) EXPECT_EQ(it.AddDamageLimitValue(2.5f), i == hits);
    pass(0.2);
    EXPECT_EQ(it.staing, 0);
    pass(2);
    EXPECT_EQ(it.staing, 1);
  }
  it.hyperArmor = true;
  EXPECT_FALSE(it.AddDamageLimitValue(1000));
}

TEST_F(Boss, slimesPartsAreOfItsSideAndRecoverFromAStun) {
  auto& slime = *as<BossAI_Slime>(monster("Boss_Slime", {5, 5}));
  pass(0.1);
  slime._target = &hero({9, 5}).object();
  slime.FightStarted = true;
  slime.BossPhase = BossAI_Slime::BOSS_SLIME_PHASES::POISONED;
  slime.nextPois = 100;
  slime._creature->faction = c::Factions::Demons;
  slime.OnDamage();
  ASSERT_EQ(slime.spawned.size(), 1);
  Creature& part = *slime.spawned[0]->get<Creature>();
  EXPECT_EQ(part.faction, c::Factions::Demons);
  part.AddEffect(slime._creature->stuning);
  EXPECT_TRUE(part.BuffsContainsType(DebuffTypes::Stun));
  pass(4);
  EXPECT_FALSE(part.BuffsContainsType(DebuffTypes::Stun));
}

TEST_F(Boss, hasPartsThatBreakAfterEnoughSeparateHits) {
  BossAI& it = boss();
  it.Initialize();
  it._creature->HP = it._creature->hpMax = 5000;
  auto& part = engine::createObject("leg", &it.object())->add<BodyPartGetDamage>();
  part.parentAI = &it;
  const DamageStruct blow(c::DamageTypes::Phys_slash, 40);
  for (const int counted : {1, 2, 3, 0}) {
    part.SetDamage(blow, {});
    const float health = it._creature->HP;
    part.SetDamage(blow, {});  // too soon after the last hit
    EXPECT_EQ(it._creature->HP, health);
    EXPECT_EQ(part._curAttacks, counted);
    pass(0.2);
  }
  EXPECT_LT(it._creature->HP, 4900);

  Ref<Creature> whose;
  EXPECT_TRUE(part.SetDamageFromArrow(blow, &hero({10, 5}), whose));
  EXPECT_TRUE(whose == it._creature);
  EXPECT_EQ(part._curHP, part.partHP);  // shot from too far away
}

TEST_F(Boss, beamsEndAtAWallAndSpareHeroesBehindIt) {
  Creature &before = hero({4, 5}), &behind = hero({8, 5});
  wall({6.5f, 5}, {1, 3});
  const auto object = engine::createObject("beam");
  object->setActive(false);
  object->position({2, 5, 0});
  auto& beam = object->add<BeamController>();
  beam._beamRenderer = &object->add<engine::Line>();
  beam.obstacleLayers = engine::LayerMask::of({8});
  beam.targetLayers = engine::LayerMask::of({11});
  beam.parentFaction = c::Factions::Monster;
  int hits = 0;
  before.OnDamageEvent.add(&before, [&] { ++hits; });
  for (int round = 1; round <= 2; ++round) {
    object->setActive(true);
    beam.SetDamage(10, {});
    pass(0.2);
    EXPECT_NEAR(beam._beamRenderer->points.at(1).x, 4, 0.25);
    pass(0.84);
    EXPECT_NEAR(beam._beamRenderer->points.at(1).x, 6, 0.05);
    EXPECT_EQ(hits, 5 * round);
    object->setActive(false);
  }
  EXPECT_EQ(behind.HP, 1000);
}

#include "engine/storage/texts.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/circle_of_spheres.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/traps/runes.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "tests/dungeon/trap_yard.h"

using engine::Ref;
using engine::Vec2;

class Traps : public TrapYard {
 protected:
  static void strengthenInTheTower() {
    FileBasedPrefs::SetInt(keys::ObsidianTowerMode, 1);
    FileBasedPrefs::SetInt("towerMods_TrapsPower", 3);
  }
  static bool warns(const engine::SceneObject& trap) {
    return std::ranges::any_of(trap.getAllInChildren<engine::Sprite>(), [](const auto& sprite) {
      return sprite->glows && sprite->colour.a > 0.2f;
    });
  }
  Ref<ArrowForTrap> shootAt(Vec2 at) { return put<ArrowForTrap>("TrapsArrow", at - Vec2{1, 0}); }
};

TEST_F(Traps, showTheirGroundBeforeTheyHurtAMonsterAndAreNamed) {
  for (const char* name : {"TrapSpikes", "StatueSpikes", "TrapFireVent", "Rune_Fire", "TrapArrowGo",
                           "TrapArrowFireball", "TrapArrowGo_x3", "TrapAxe", "TrapSawObj",
                           "TrapSpikesOnWall", "PoisonBomb"}) {
    SCOPED_TRACE(name);
    const auto trap = engine::spawn(model(name), {middle});
    const auto victim = goblin(middle + Vec2{0.49f, 0});
    double warned = 0;
    for (int i = 0; i < 200 && victim->HP == 100; ++i) {
      game.frame();
      if (trap && warns(*trap)) warned += 0.02;
    }
    EXPECT_LT(victim->HP, 97);
    EXPECT_GE(warned, 0.5);
    for (const auto& part : engine::findAll<TrapObject>()) {
      EXPECT_TRUE(engine::texts::isKnown("Objects/Traps/" + part->TrapID));
      EXPECT_TRUE(part->TrapIcon);
    }
    engine::destroy(trap);
    engine::destroy(Ref(&victim->object()));
  }
}

TEST_F(Traps, breakContainersOnThemAndStillHurtVictimsBesideThose) {
  for (const char* name : {"TrapFire", "TrapSpikes", "TrapBlades", "TrapAxe", "TrapSawObj",
                           "GraveHands", "TrapRockfall", "bottleFlames"}) {
    SCOPED_TRACE(name);
    const auto trap = engine::spawn(model(name), {middle});
    const auto jug = put<Container>("Jug", middle + Vec2{0.4f, 0});
    jug->hp = 1000;
    const auto victim = goblin(middle - Vec2{0.4f, 0});
    pass(8);
    EXPECT_LT(jug->hp, 1000);
    EXPECT_LT(victim->HP, 97);
    jug->hp = 0.1f;
    pass(8);
    EXPECT_FALSE(jug);
    for (const auto& thing : {trap, Ref(&victim->object())}) engine::destroy(thing);
  }
}

TEST_F(Traps, spikesStrikeAgainOnceALeverHasSwitchedThemOnAgain) {
  for (const double beforeThat : {0.2, 4.}) {
    const auto spikes = engine::spawn(model("TrapSpikes"), {middle});
    pass(beforeThat);
    spikes->setActive(false);
    pass(0.1);
    spikes->setActive(true);
    const auto victim = goblin(middle);
    pass(6);
    EXPECT_LT(victim->HP, 97) << beforeThat << " s after they were laid";
    engine::destroy(spikes);
    engine::destroy(Ref(&victim->object()));
  }
}

TEST_F(Traps, spikesGrowWithTheDepthAndInTheTower) {
  const auto struck = [&](auto prepare, c::Factions side = c::Factions::Monster) {
    auto& spikes = zone<TrapSpikesTrigger>();
    spikes.damage = 10;
    prepare(spikes);
    const auto victim = goblin();
    victim->faction = side;
    pass(0.1);
    const auto amount = float(spikes.damageStruct);
    engine::destroy(Ref(&spikes.object()));
    engine::destroy(Ref(&victim->object()));
    return amount;
  };
  const auto plain = [](auto&) {};
  run.curDungLvl = 32;
  EXPECT_FLOAT_EQ(struck(plain), 36);
  EXPECT_FLOAT_EQ(struck([](auto& s) { s.floorDmgMaxDeep = 16; }), 27);
  EXPECT_FLOAT_EQ(struck([](auto& s) { s.floorDmgModifierPercent = 25; }), 22.5f);
  strengthenInTheTower();
  EXPECT_FLOAT_EQ(struck(plain), 0);
  EXPECT_FLOAT_EQ(struck(plain, c::Factions::Human), 108);
  EXPECT_FLOAT_EQ(struck([](auto& s) { s.ignoreTrapsPowerMod = true; }), 18);
}

TEST_F(Traps, fireBurnsOneVictimAtATimeAndNeverByMoreThanTen) {
  zone<TrapDamageContinus>(1).damage = 20;
  const auto first = goblin({9.6f, 10}), second = goblin({10.4f, 10});
  std::vector<float> hits;
  for (const auto& victim : {first, second})
    victim->OnDamageWithParamsEvent.add(&run,
                                        [&](DamageStruct hit) { hits.push_back(float(hit)); });
  pass(0.4);
  ASSERT_EQ(hits.size(), 2u);
  EXPECT_NEAR(hits[0], 10, 2);
}

TEST_F(Traps, fireLightsAnArrowThatPasses) {
  put("TrapFire");
  const auto arrow = put<ArrowController>("Arrow", {9, 10});
  arrow->Init(DamageStruct(c::DamageTypes::Phys_pierc, 8),
              {.parent = c::Factions::Human, .direction = {1, 0}});
  pass(0.3);
  ASSERT_TRUE(arrow);
  EXPECT_EQ(arrow->damageStruct,
            DamageStruct(c::DamageTypes::Phys_pierc, 4) + DamageStruct(c::DamageTypes::Fire, 4));
}

TEST_F(Traps, arrowsAddAShareOfHealthAndBreakOnWalls) {
  goblin();
  const auto plain = shootAt(middle);
  plain->damage = 2;
  pass(0.3);
  EXPECT_FLOAT_EQ(float(plain->trapDamage), 9);
  EXPECT_FALSE(plain->object().isActive());

  const auto capped = shootAt(middle), friendly = shootAt(middle);
  capped->damage = 50;
  capped->ignoreTowerMod = true;
  friendly->faction = c::Factions::Monster;
  wall({13, 10}, {1, 1});
  pass(1);
  EXPECT_FLOAT_EQ(float(capped->trapDamage), 35);
  EXPECT_FLOAT_EQ(float(friendly->trapDamage), 0);
  EXPECT_FALSE(friendly->object().isActive());
  EXPECT_NEAR(friendly->object().position().x, 12.5f, 0.3f);

  ASSERT_TRUE(capped) << "it sticks in the first";
  const auto another = goblin(capped->object().position());
  pass(0.3);
  EXPECT_FLOAT_EQ(another->HP, 100);
}

TEST_F(Traps, arrowsPointWhereTheyFly) {
  for (const char* name : {"TrapsArrow", "TrapsBallista"}) {
    const auto arrow = put<ArrowForTrap>(name, middle);
    const auto body = arrow->object().getInChildren<engine::Sprite>();
    const float tip = body->object().angle() + body->picture->angle;
    EXPECT_NEAR(std::remainder(tip - arrow->object().angle(), 360), 0, 0.1) << name;
  }
}

TEST_F(Traps, seedsLeaveSapThatSlows) {
  const auto victim = goblin();
  put<ArrowForTrap>("TrapsSeed", middle - Vec2{1, 0});
  pass(0.4);
  EXPECT_TRUE(victim->BuffsContainsType(DebuffTypes::Slowly));
}

TEST_F(Traps, aSphereHitsForItsCircleAndRestsUntilItsTimeComesAgain) {
  const auto victim = goblin();
  const auto sphere = put<ArrowForTrap>("TrapsArrow", middle);
  sphere->speed = 0;
  sphere->destroyOnHitCreature = false;
  auto& circle = engine::createObject("ring")->add<CircleOfSpheresController>();
  circle.parentCharacter = warrior;
  circle.spheresList = {sphere};
  circle.enabled();
  int hits = 0;
  victim->OnDamageWithParamsEvent.add(&run, [&](DamageStruct) { ++hits; });
  for (const auto& [seconds, expected] : {std::pair{2.2, 1}, {4.5, 1}, {0.6, 2}}) {
    move(victim, middle);
    pass(seconds);
    EXPECT_EQ(hits, expected);
    EXPECT_FALSE(sphere->object().isActive());
  }
}

TEST_F(Traps, aLauncherWithALeverIsDarkUntilItIsPulledAndShootsForAWhile) {
  const auto launcher = put<TrapArrow>("LauncherWithLever");
  const auto lever = launcher->object().getInChildren<UsableObject>();
  pass(1);
  EXPECT_EQ(launcher->poolIndex, 0);
  EXPECT_FALSE(warns(launcher->object()));
  lever->OnUse();
  pass(1);
  EXPECT_EQ(launcher->poolIndex, 2);
  pass(5.1);
  EXPECT_FALSE(launcher->isEnabled());
  EXPECT_FALSE(warns(launcher->object()));
}

TEST_F(Traps, launchersAlternateTheirIntervalsAndReplaceArrowsThatGotStuck) {
  wall({12, 10}, {1, 3});
  const auto launcher = put<TrapArrow>("TrapArrowGo");
  launcher->timeOffset = 1;
  launcher->timeOffsetAlt = 0.5f;
  launcher->timeNext = 0;
  for (const auto& arrow : launcher->arrowsPool) arrow->get<ArrowForTrap>()->destroyOnHit = false;
  for (const auto& [seconds, shot] : {std::pair{0.9, 1}, {0.4, 2}, {0.4, 3}, {1.0, 4}}) {
    pass(seconds);
    EXPECT_EQ(launcher->poolIndex, shot);
  }
  pass(1.8);
  launcher->timeOffset = 0;
  ASSERT_EQ(launcher->poolIndex, 0);
  const auto victim = goblin({11, 10});
  launcher->Arch();
  pass(0.3);
  EXPECT_LT(victim->HP, 95);
}

TEST_F(Traps, runesGiveTheirEffectsSummonAndAreSpent) {
  const auto victim = goblin(), bystander = goblin({12, 10});
  const auto frost = put<TrapRune>("Rune_Slow"), call = put<TrapRune>("Rune_Summon_Skeletons");
  call->minCount = call->maxCount = 3;
  pass(0.5);
  const std::size_t known = run.mobsAI.size();
  pass(0.8);
  EXPECT_FALSE(frost);
  EXPECT_TRUE(victim->BuffsContainsType(DebuffTypes::Slowly));
  EXPECT_FALSE(bystander->BuffsContainsType(DebuffTypes::Slowly));
  pass(2);
  EXPECT_FALSE(call);
  EXPECT_EQ(engine::findAll<Mob>().size(), 5u);
  EXPECT_EQ(run.mobsAI.size(), known + 3);
}

TEST_F(Traps, aRuneBlastsByTheDepthAndAShareOfHealth) {
  float taken = 0;
  goblin()->OnDamageWithParamsEvent.add(&run, [&](DamageStruct hit) { taken += float(hit); });
  put<TrapRune>("Rune_Fire")->damage = 16;
  pass(1.1);
  EXPECT_NEAR(taken, (16 + 4) * 1.5f, 3);
}

TEST_F(Traps, teleportRunesThrowAHeroToAnotherOneAndTheLastOneHurts) {
  put<TrapTeleport>("Rune_TeleportTrap");
  put<TrapTeleport>("Rune_TeleportTrap", {15, 5});
  const float health = warrior->HP;
  move(warrior, middle);
  pass(1.2);
  EXPECT_EQ(Vec2(warrior->object().position()), Vec2(15, 5));
  EXPECT_FALSE(engine::findFirst<TrapTeleport>());
  EXPECT_EQ(warrior->HP, health);

  put<TrapTeleport>("Rune_TeleportTrap", {15, 5});
  pass(1.2);
  EXPECT_LT(warrior->HP, health - 5);
}

TEST_F(Traps, aTeleportRuneThrowsAllOnItTogetherSoThatNoOtherGoesOffUnderThem) {
  const float health = warrior->HP;
  for (int time = 0; time < 4; ++time) {
    for (const Vec2 at : {middle, Vec2{15, 5}, {5, 5}, {15, 15}})
      put<TrapTeleport>("Rune_TeleportTrap", at);
    const auto companion = goblin();
    move(warrior, middle);
    pass(3);
    EXPECT_EQ(engine::findAll<TrapTeleport>().size(), 2u);
    EXPECT_EQ(warrior->HP, health);
    for (const auto& rune : engine::findAll<TrapTeleport>()) engine::destroy(Ref(&rune->object()));
    engine::destroy(Ref(&companion->object()));
    move(warrior, {1, 1});
  }
}

TEST_F(Traps, nameThemselvesAsKillersEvenWhenTheyAreGone) {
  const struct {
    const char *name, *term;
    Vec2 victim;
  } cases[] = {
      {"Rune_Fire", "runeFire", {}}, {"TrapsArrow", "arrow", {1, 0}}, {"SapSpout", "sap", {0, -1}}};
  for (const auto& [name, term, at] : cases) {
    SCOPED_TRACE(name);
    const auto victim = put<Character>("CharacterWarrior", middle + at);
    pass(0.1);
    victim->HP = 0.1f;
    const auto trap = engine::spawn(model(name), {middle});
    pass(4);
    if (trap) engine::destroy(trap);
    pass(0.1);
    ASSERT_TRUE(victim);
    EXPECT_EQ(victim->DamageSourceStringNormalized(),
              engine::texts::translate(std::string("Objects/Traps/") + term));
    engine::destroy(Ref(&victim->object()));
  }
}

TEST_F(Traps, killsByTrapsCountForTheRaidLikeTheHerosOwn) {
  const auto companion = goblin({5, 5});
  companion->faction = c::Factions::Human;
  const Ref<engine::Object> killers[] = {{},
                                         put<TrapObject>("Rune_Fire", {15, 15}),
                                         companion->ctrl,
                                         effect("eff_d_damageFire"),
                                         warrior->ctrl};
  int kills = 0;
  for (const auto& killer : killers) {
    goblin()->SetDamage(9999, {.source = killer});
    EXPECT_EQ(warrior->killedMobs_normal, ++kills);
  }
  goblin()->SetDamage(9999, {.source = goblin({5, 5})->ctrl});
  EXPECT_EQ(warrior->killedMobs_normal, kills) << "they have fought among themselves";
}

TEST_F(Traps, cloudsPoisonEveryoneWhoStaysInThem) {
  const auto barrel = put("BarrelAlt", middle);
  const auto puffball = engine::spawn(model("TrapPuffball"), {Vec2{5, 5}});
  barrel->SetDamage(99, false, false, {});
  for (const Vec2 at : {middle + Vec2{0.8f, 0}, Vec2{5.5f, 5}}) {
    const auto victim = goblin(at);
    pass(6);
    EXPECT_TRUE(victim->BuffsContainsType(DebuffTypes::Poison)) << at.x;
  }
  pass(10);
  const auto late = goblin(middle);  // after the gas is gone
  pass(3);
  EXPECT_EQ(late->pois, 0);
}

TEST_F(Traps, aPadPoisonsAllButTheSideThatItSpares) {
  put<TrapDebuffOnEnter>("TrapPoisonPad")->ignoreFaction = c::Factions::Human;
  move(warrior, middle);
  EXPECT_FALSE(warrior->BuffsContainsType(DebuffTypes::Poison));
  move(warrior, {1, 1});
  const auto victim = goblin();
  pass(0.1);
  EXPECT_TRUE(victim->BuffsContainsType(DebuffTypes::Poison));
}

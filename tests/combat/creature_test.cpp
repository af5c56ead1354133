/*
 * Puts creatures through their derived values, fixed ticks and hits, down to the corpse or
 * explosion that a death leaves. The value tests build a bare Mob, while the others take creatures
 * from the Arena fixture, set fields by hand and then drive them with FixedUpdateTick, SetDamage
 * or frames. Expected numbers rest on the fixture: monster() starts with 100 health unless given
 * another amount, and a fixed step lasts 0.02 seconds.
 */
#include "arena.h"
#include "engine/core/time.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"

using engine::Ref;
using engine::Vec2;

// HP_max sums the base and both modifiers, 40 + 10 + 5 = 55, and does not fall below 1: with -100
// the sum would be -55.
TEST(CreatureValues, growWithLevelAndEffects) {
  Mob mob;
  mob.hpMax = 40;
  mob.hpMod = 10;
  mob.hpMod_companion = 5;
  EXPECT_FLOAT_EQ(mob.HP_max(), 55);
  mob.hpMod = -100;
  EXPECT_FLOAT_EQ(mob.HP_max(), 1);

  // The speed is 1 plus the percentage, held between 0.3 and 2.7. So 500 percent would be 6 but
  // gives 2.7, and -90 percent would be 0.1 but gives 0.3.
  const struct {
    int fightSpeedMod;
    float speed;
  } speeds[] = {{0, 1}, {50, 1.5f}, {500, 2.7f}, {-90, 0.3f}};
  for (auto [mod, speed] : speeds) {
    mob.fightSpeedMod = mod;
    EXPECT_FLOAT_EQ(mob.AttackSpeed(), speed) << mod << " percent";
  }

  const struct {
    MobPriority rank;
    float bonus;
  } ranks[] = {{MobPriority::normal, 1.8f}, {MobPriority::elite, 1.8f}, {MobPriority::boss, 7.2f}};
  mob.lvl = 16;
  for (auto [rank, bonus] : ranks) {
    mob.mobPriority = rank;
    // The bonus depends on level and rank, so it is worked out again after both are set. At level
    // 16 a boss gets 7.2, four times the 1.8 of the other two ranks.
    mob.RefreshStatusResistLevelBonuses();
    EXPECT_FLOAT_EQ(mob.BleedMaxFull(), 15 + bonus) << engine::enumName(rank);
  }
}

TEST(CreatureValues, attackDamageCountsItsFactorTwiceAndCanBecomeHoly) {
  Mob mob;
  mob.attackDamage = 10;
  mob.damageMod_Value = 5;
  mob.damageMod = 0.5f;
  mob.damageModPersent = 30;
  mob.damageMod_companion = 20;
  EXPECT_FLOAT_EQ(mob.Damage().dmg_phys_slash, 40);  // (5 + 15) × (1.5 + 0.5)
  // A quarter of the 40 turns into light damage, 10, and 30 stays slashing, so the sum does not
  // change.
  mob.replaceDmg_Holy = 25;
  EXPECT_FLOAT_EQ(mob.DamageFull().dmg_phys_slash, 30);
  EXPECT_FLOAT_EQ(mob.DamageFull().dmg_magic_light, 10);
}

class CreatureTick : public Arena {};

TEST_F(CreatureTick, regeneratesUnlessSomethingForbidsIt) {
  const struct {
    const char* what;
    std::function<void(Creature&)> prepare;
    float change;
  } cases[] = {
      {"plainly", [](Creature&) {}, 0.32f},
      {"under a torch", [](Creature& c) { c.regenSuppressPercent = 75; }, 0.08f},
      {"never", [](Creature& c) { c.canRegen = false; }, 0},
      {"the other way round", [](Creature& c) { c.antiRegen = 50; }, -0.16f},
      {"as a shadow that fades", [](Creature& c) { c.hpDamagePerSecond = 0.1f; }, -0.2f},
      {"slower when little is left",
       [](Creature& c) {
         c.hpDamagePerSecond = 0.1f;
         c.HP = 5;
       },
       -0.08f},
      {"full already", [](Creature& c) { c.HP = 100; }, 0},
  };
  for (const auto& [what, prepare, change] : cases) {
    Mob& mob = monster();
    mob.hp_reg = 10;
    mob.HP = 50;
    prepare(mob);
    // Read after prepare, because some cases set their own health.
    const float before = mob.HP;
    mob.FixedUpdateTick();
    EXPECT_NEAR(mob.HP - before, change, 1e-4f) << what;
  }
}

// Running turns the gain into a loss: for a monster a third of what it would gain, 0.126 / 3 =
// 0.042, and for a hero half of that gain.
TEST_F(CreatureTick, givesStaminaBackUnlessItRuns) {
  const struct {
    const char* what;
    Creature& creature;
    bool runs;
    float change;
  } cases[] = {{"a monster", monster(), false, 0.126f},
               {"a running monster", monster(), true, -0.042f},
               {"a running hero", hero(), true, -0.063f}};
  for (const auto& [what, creature, runs, change] : cases) {
    creature.initialed = true;
    creature.ST = 20;
    creature.ctrl->run = runs;
    creature.FixedUpdateTick();
    EXPECT_NEAR(creature.ST - 20, change, 1e-4f) << what;
  }
}

TEST_F(CreatureTick, statusDamageComesOnceASecondAndMetersSink) {
  Mob& mob = monster();
  mob.canRegen = false;
  mob.debuffDamageBleeding = 4;
  mob.pois = mob.bleed = 1;
  for (int i = 0; i < 60; ++i) {  // 1.2 seconds
    game.frame();
    mob.FixedUpdateTick();
  }
  // 8 lost in 1.2 seconds is two bites of 4, so the first does not wait for a whole second.
  EXPECT_FLOAT_EQ(mob.HP, 92);
  EXPECT_EQ(mob.pois, 0);
  EXPECT_EQ(mob.bleed, 0);

  mob.debuffDamageBleeding = 0;
  // At most 15 % of the maximum health, of which 3.5 % is resisted. Most kinds take only 0.8 of it.
  mob.debuffDamagePoison = 50;
  mob.pois = 5;
  mob.FixedUpdateTick();
  // The 50 is cut to 15, resistance leaves 14.475 and the factor 11.58, so about 80.42 health
  // remains.
  EXPECT_NEAR(mob.HP, 92 - 15 * 0.965f * 0.8f, 0.01f);
  EXPECT_EQ(mob.pois, 5);
}

TEST_F(CreatureTick, endsACreatureWithoutHealth) {
  Mob& mob = monster();
  int died = 0;
  mob.OnDieEvent.add(&mob, [&] { ++died; });
  mob.HP = 0;
  mob.FixedUpdateTick();
  // The second tick finds the creature already dead and must not raise OnDieEvent again.
  mob.FixedUpdateTick();
  EXPECT_FALSE(mob.alive);
  EXPECT_EQ(died, 1);
}

class CreatureHit : public Arena {};

TEST_F(CreatureHit, takesHealthAndKillsOnce) {
  Mob& mob = monster({}, 20);
  std::vector<float> heard;
  mob.OnDamageWithParamsEvent.add(
      &mob, [&](DamageStruct damage) { heard.push_back(static_cast<float>(damage)); });
  Ref<Creature> dead;
  Creature::OnAnyCreatureDiedEvent.add(&mob,
                                       [&](Ref<Creature> c, Ref<engine::Object>) { dead = c; });

  mob.SetDamage(5, plain());
  EXPECT_FLOAT_EQ(mob.HP, 15);
  EXPECT_FALSE(mob.lastHitNegatedForEffects);
  HitTerms piercing = plain();
  piercing.ignoreDefencePersent = 100;  // otherwise, the second hit in a row is weaker
  // Half a point remains of the 15, too little for a monster, while a hero lives on with the same
  // rest.
  mob.SetDamage(14.5f, piercing);
  EXPECT_FALSE(mob.alive);  // monsters die below one point
  EXPECT_EQ(dead, &mob);
  EXPECT_EQ(heard, (std::vector<float>{5, 14.5f}));
  // The event belongs to the class and outlives this monster, and the listener writes to the local
  // variable dead, so it has to go before the test returns.
  Creature::OnAnyCreatureDiedEvent.removeAll(&mob);
}

TEST_F(CreatureHit, leavesAHeroAliveWithHalfAPoint) {
  Character& man = hero();
  man.HP = 20;
  man.nextAliveMiracle = 1000;
  man.SetDamage(19.5f, plain());
  EXPECT_FLOAT_EQ(man.HP, 0.5f);
  EXPECT_TRUE(man.alive);
}

TEST_F(CreatureHit, isRefusedByTheDeadAndTheImmortal) {
  Mob& mob = monster();
  const auto poison = engine::makeAsset<Debuff>();
  mob.Immortal = true;
  mob.SetDamage(10, plain());
  EXPECT_FLOAT_EQ(mob.HP, 100);
  EXPECT_TRUE(mob.lastHitNegatedForEffects);
  // A hit whose terms carry a debuff gets through immortality, which stops only the plain one.
  mob.SetDamage(10, plain(poison));
  EXPECT_FLOAT_EQ(mob.HP, 90);

  // Health and alive are cleared by hand, so no death has run yet. The hit on the dead monster
  // must itself mark it as checked and switch its object off.
  mob.Immortal = false;
  mob.alive = false;
  mob.HP = 0;
  mob.SetDamage(10, plain());
  EXPECT_TRUE(mob.wasCheckedInGM);
  EXPECT_FALSE(mob.object().isActive());
}

TEST_F(CreatureHit, countsInASessionWhenNoPeerKnowsTheVictim) {
  Mob& mob = monster();
  run._isConnected = true;
  EXPECT_FLOAT_EQ(taken(mob, 10), 10);
  run._isConnected = false;
}

TEST_F(CreatureHit, ofNegativeDamageHeals) {
  Mob& mob = monster();
  mob.HP = 50;
  mob.SetDamage(-10, plain());
  EXPECT_FLOAT_EQ(mob.HP, 60);
  frames(10);
  // With 40 percent suppressed, only 6 of the 10 points arrive.
  mob.regenSuppressPercent = 40;
  mob.SetDamage(-10, plain());
  EXPECT_FLOAT_EQ(mob.HP, 66);
}

TEST_F(CreatureHit, reddensTheBodyForAMoment) {
  Mob& mob = monster();
  engine::Sprite& body = mob.object().add<engine::Sprite>();
  body.sortingLayer = engine::SortingLayer::Mob;
  body.colour = {0.5f, 1, 1, 1};
  mob.SetDamage(5, plain());
  EXPECT_LT(body.colour.g, 0.6f);
  // This hit must not take the red for the body's own colour, or the red would stay after both
  // flashes.
  mob.SetDamage(5, plain());  // while the body is still red
  frames(20);
  EXPECT_EQ(body.colour, (engine::Colour{0.5f, 1, 1, 1}));
  // A deadly hit leaves the body red, even after the time in which a living one gets its colour
  // back.
  mob.SetDamage(100);
  frames(20);
  EXPECT_LT(body.colour.g, 0.6f);
}

TEST(DamageText, isColouredByWhatTheArmourKeepsOff) {
  using c::ArmorTypes;
  using c::DamageTypes;
  const auto good = Creature::popupGetDamage_Effective, fair = Creature::popupGetDamage_Normal,
             poor = Creature::popupGetDamage_NotEffective;
  const struct {
    DamageTypes type;
    ArmorTypes armour;
    engine::Colour colour;
  } cases[] = {
      {DamageTypes::Phys_slash, ArmorTypes::Heavy, poor},
      {DamageTypes::Phys_bludge, ArmorTypes::Heavy, good},
      {DamageTypes::Phys_pierc, ArmorTypes::Medium, fair},
      {DamageTypes::Dark, ArmorTypes::Magic, fair},
      {DamageTypes::Electricity, ArmorTypes::Elemental, fair},
      {DamageTypes::Fire, ArmorTypes::None, good},
      {DamageTypes::_none, ArmorTypes::Heavy, good},
  };
  for (auto [type, armour, colour] : cases)
    EXPECT_EQ(monsterDamageColour(type, armour), colour)
        << engine::enumName(type) << engine::enumName(armour);
  // A monster's colour follows from the kind of armour alone, a hero's from the amount worn. Heavy
  // armour of 150 keeps off 150 / 3 = 50 percent of a slash, which is fair rather than poor, and
  // nothing of magic.
  const ArmorStruct worn(ArmorTypes::Heavy, 150);
  EXPECT_EQ(heroDamageColour(DamageTypes::Phys_slash, worn), fair);
  EXPECT_EQ(heroDamageColour(DamageTypes::Magic, worn), good);
}

class Corpse : public Arena {
 protected:
  Corpse() {
    const auto model = engine::createTemplate("DeadBody");
    model->add<engine::Sprite>();
    assets.template_dec_deadBodyObject = model;
  }
  Mob& mortal(Vec2 at) {
    Mob& mob = monster(at, 10);
    mob.deadBodySprites = {engine::makeAsset<engine::Picture>()};
    return mob;
  }
  // Finds every sprite in the scene, so the count is right only while the monsters themselves have
  // none.
  static std::vector<Ref<engine::Sprite>> corpses() { return engine::findAll<engine::Sprite>(); }
};

TEST_F(Corpse, isThrownFromTheKillerAndStays) {
  Mob &victim = mortal({}), &killer = monster({-2, 0});
  // The killer stands to the left, so the body must fly to the right and stay at the same height.
  victim.SetDamage(10, {.source = killer.ctrl});
  frames(100);
  ASSERT_EQ(corpses().size(), 1u);
  const engine::SceneObject& corpse = corpses()[0]->object();
  EXPECT_GT(corpse.position().x, 0.3f);
  EXPECT_NEAR(corpse.position().y, 0, 0.01f);
  EXPECT_EQ(corpse.localScale(), Vec2(1, 1));
}

TEST_F(Corpse, ofAShadowFades) {
  Mob& victim = mortal({});
  victim.isShadow = true;
  victim.SetDamage(10);
  // The first wait is short enough to see the shadow's corpse still there, the second long enough
  // for it to be gone.
  frames(60);
  EXPECT_EQ(corpses().size(), 1u);
  frames(150);
  EXPECT_EQ(corpses().size(), 0u);
}

class Explosion : public Arena {};

TEST_F(Explosion, ofTheDyingHurtsFriendsUnlessItIsFrozenOut) {
  Mob &bomb = monster({}, 10), &friendly = monster({1, 0}), &enemy = monster({0, 1}),
      &distant = monster({4, 0});
  enemy.faction = c::Factions::Human;
  bomb.explOnDie = true;
  bomb.explDamage = 10;
  const auto ai = engine::as<AIController>(bomb.ctrl);
  ai->explorateAll = false;
  // OnDeath_Root is called directly, so the same bomb can go off twice. First it spares the other
  // faction and its friend loses 10 × 1.35 = 13.5. With explorateAll set the enemy is hit too and
  // loses 27, twice as much, while the monster 4 units away stays out of reach.
  bomb.OnDeath_Root();
  EXPECT_FLOAT_EQ(friendly.HP, 86.5f);  // includes the bonus for surprise
  EXPECT_FLOAT_EQ(enemy.HP, 100);
  ai->explorateAll = true;
  bomb.OnDeath_Root();
  EXPECT_FLOAT_EQ(enemy.HP, 73);
  EXPECT_FLOAT_EQ(distant.HP, 100);
}

/*
 * Checks how a hit turns into lost health, from direction, distance, armour, surprise and blocking
 * to what follows it: damage thrown back, lightning that leaps, and the rewards of a kill. Some
 * tests read the result of a single hit from taken(); others call SetDamage and look at the
 * health, where one hit has to influence the next or reach other creatures. plain() supplies terms
 * that bring in neither surprise nor critical luck, so the expected numbers are exact. Block adds
 * a raised guard to the mobs, and in Kill the victims die.
 */
#include "arena.h"
#include "engine/physics/layers.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/traps/trap_arrows.h"

using c::ArmorTypes;
using c::DamageTypes;
using engine::Ref;
using engine::Vec2;

// The limits belong to the gentler side: 80 degrees are still the front and 140 still the flank.
// rangeFactor takes the squared distance. Relief gives back part of what distance costs: at 8
// cells 0.4 is lost, and a relief of 0.5 returns half of it, 0.6 + 0.2 = 0.8.
TEST(Hit, dependsOnDirectionAndDistance) {
  const struct {
    float degrees, factor;
  } sides[] = {{0, 1}, {80, 1}, {81, 1.25f}, {140, 1.25f}, {141, 1.5f}, {180, 1.5f}};
  for (auto [degrees, factor] : sides)
    EXPECT_FLOAT_EQ(facingFactor(degrees), factor) << degrees << " degrees";

  const struct {
    float distance, relief, factor;
  } shots[] = {{1.5f, 0, 1.15f}, {5, 0, 1}, {8, 0, 0.6f}, {8, 0.5f, 0.8f}};
  for (auto [distance, relief, factor] : shots)
    EXPECT_FLOAT_EQ(rangeFactor(distance * distance, relief), factor) << distance << " cells";
}

class HitStages : public Arena {};

// The two modifiers of the weakened mob add up, 30 + 20 = 50 percent, so 10 becomes 15. Armour of
// 150 takes off half, and once half of it is ignored only a quarter, which leaves 7.5. Even
// maxDefence lets 2 percent through.
TEST_F(HitStages, changeDamageByTheVictimsState) {
  const struct {
    const char* what;
    std::function<void(Mob&)> prepare;
    DamageStruct damage;
    float taken;
  } cases[] = {
      {"nothing special", [](Mob&) {}, 10, 10},
      {"weakened", [](Mob& m) { m.getDamageModPersent = 30, m.getDamageMod_companion = 20; }, 10,
       15},
      {"marked", [](Mob& m) { m.debuffGetDamageMod = 50; }, 10, 15},
      {"defended", [](Mob& m) { m.defenceMod = 0.4f; }, 10, 6},
      {"shrugs off", [](Mob& m) { m.damageResist = 25; }, 10, 7.5f},
      {"untouchable", [](Mob& m) { m.maxDefence = true; }, 10, 0.2f},
      {"heavy armour", [](Mob& m) { m.ArmorType = ArmorTypes::Heavy, m.Armor = 150; }, 10, 5},
      {"that counts half",
       [](Mob& m) { m.ArmorType = ArmorTypes::Heavy, m.Armor = 150, m.ignoreDefence_phys = 50; },
       10, 7.5f},
      {"resists the dark",
       [](Mob& m) { m.ResistStruct.dark = 50; },
       {DamageTypes::Dark, 10},
       4},  // all kinds but beasts and humans take 0.8 of dark damage, and this one half of that
      {"burns well", [](Mob& m) { m.mobClass = MobClassess::animal; }, {DamageTypes::Fire, 10}, 15},
      {"summoned, in holy light",
       [](Mob& m) { m.isSummoned = true; },
       {DamageTypes::Light, 10},
       12.5f},
  };
  for (const auto& [what, prepare, damage, expected] : cases) {
    Mob& mob = monster();
    prepare(mob);
    EXPECT_NEAR(taken(mob, damage), expected, 0.01f) << what;
  }
}

TEST_F(HitStages, seeTheAttackerFromWhereTheVictimLooks) {
  const struct {
    Vec2 from;
    float taken;
  } cases[] = {{{0, 1}, 10}, {{1, 0}, 12.5f}, {{-1, 0}, 12.5f}, {{0, -1}, 15}};
  for (const auto& [from, expected] : cases) {
    Mob& mob = monster();
    // The mob now looks along {0, 1}: an attacker there meets its front, those at {1, 0} and {-1,
    // 0} its flanks, and the one at {0, -1} its back.
    mob.object().angle(90);
    EXPECT_NEAR(taken(mob, 10, plain(monster(from).ctrl)), expected, 0.01f) << from.angle();
    // The other player's game may notice a trap's shot only after it has passed through the hero.
    const auto shot = engine::createObject("shot");
    // For from = {0, 1} the shot is already at {0, -1}, behind the mob and flying away, and must
    // still count as a frontal hit of 10. The direction of flight decides, not the place.
    shot->position(-from);
    shot->angle((-from).angle());
    EXPECT_NEAR(taken(mob, 10, plain(&shot->add<ArrowForTrap>())), expected, 0.01f) << from.angle();
  }
}

TEST_F(HitStages, surpriseTheMonsterAndTurnItToItsAttacker) {
  Mob& mob = monster();
  Mob& attacker = monster({1, 0});
  // Monsters share a faction by default, so this makes the attacker an enemy that the mob can turn
  // to.
  attacker.faction = c::Factions::Human;
  const auto ai = engine::as<AIController>(mob.ctrl);
  // The terms are written out because plain() leaves surprise out. The blow comes from the front,
  // so the surprise alone adds 35 percent: 10 * 1.35 = 13.5.
  EXPECT_NEAR(taken(mob, 10, {.critical = 0, .source = attacker.ctrl}), 13.5f, 0.01f);
  EXPECT_EQ(ai->_target, &attacker.object());
}

// The second blow lands while the first still protects, and counts half: 100 - 10 - 5 = 85. Ten
// frames later the protection is over. The test uses SetDamage since two calls of taken() in a row
// do not show this softening.
TEST_F(HitStages, softenTheNextHitForAMoment) {
  Mob& mob = monster();
  mob.SetDamage(10, plain());
  mob.SetDamage(10, plain());
  EXPECT_FLOAT_EQ(mob.HP, 85);
  frames(10);
  mob.SetDamage(10, plain());
  EXPECT_FLOAT_EQ(mob.HP, 75);
}

TEST_F(HitStages, letSomeMonstersDodgeAndTheArrowFlyOn) {
  // The mob needs health enough to outlive 2000 hits.
  Mob& mob = monster({}, 1e6f);
  mob.ctrl->get<AIController>()->behaviorsMask = AIController::BehaviorBit(BEHAVIORS::DODGE_CHANCE);
  const auto object = engine::createObject("arrow");
  object->setActive(false);
  ArrowController& arrow = object->add<ArrowController>();
  HitTerms shot = plain();
  shot.arrowSource = &arrow;
  int dodged = 0;
  for (int i = 0; i < 2000; ++i) {
    mob.SetDamage(1, shot);
    if (mob.lastHitNegatedForEffects) ++dodged;
  }
  // 300 of 2000 is a chance of 15 percent, with a standard deviation of about 16, so 60 leaves
  // ample room for luck.
  EXPECT_NEAR(dodged, 300, 60);
  // A dodge gives the arrow one target back. Without that, an arrow for a single target would be
  // used up by a victim it did not hurt.
  EXPECT_EQ(arrow.maxTargets, 1 + dodged);
}

TEST_F(HitStages, multiplyCriticalHits) {
  Mob& mob = monster();
  int heard = 0;
  mob.OnGetCritEvent.add(&mob, [&] { ++heard; });
  HitTerms sure = plain();
  sure.critical = 200;
  EXPECT_NEAR(taken(mob, 10, sure), 15, 0.01f);
  // This cancels even a chance of 200, so it is not simply subtracted: that would leave 100, still
  // a certain critical hit.
  mob.critChanceDefenceMod = 100;
  EXPECT_NEAR(taken(mob, 10, sure), 10, 0.01f);
  EXPECT_EQ(heard, 1);
}

// Half of the 20 goes back to the attacker, and the victim's own loss is not lowered by it.
TEST_F(HitStages, throwDamageBackAtTheAttacker) {
  Mob &mob = monster(), &attacker = monster({1, 0});
  mob.mirrorDamageMod = 0.5f;
  mob.SetDamage(20, plain(attacker.ctrl));
  EXPECT_FLOAT_EQ(attacker.HP, 90);
  EXPECT_FLOAT_EQ(mob.HP, 80);
}

TEST_F(HitStages, feedVampires) {
  Mob &mob = monster(), &vampire = monster({1, 0});
  vampire.ctrl->get<AIController>()->behaviorsMask = AIController::BehaviorBit(BEHAVIORS::VAMPIRE);
  vampire.HP = 50;
  mob.SetDamage(20, plain(vampire.ctrl));
  EXPECT_FLOAT_EQ(vampire.HP, 60);
  // The first hit healed the vampire by half its damage, 50 + 10 = 60. The undead give nothing;
  // otherwise even a softened second hit would raise that number.
  mob.mobClass = MobClassess::undead;
  mob.SetDamage(20, plain(vampire.ctrl));
  EXPECT_FLOAT_EQ(vampire.HP, 60);
}

TEST_F(HitStages, letLightningLeapToTheVictimsFriends) {
  Mob &wet = monster({}, 1000), &friendly = monster({3, 0}, 1000), &enemy = monster({0, 3}, 1000),
      &distant = monster({5, 0}, 1000);
  enemy.faction = c::Factions::Human;
  wet.currentFloorType = FloorSurfaceTypes::Water;
  wet.ctrl->targets = engine::LayerMask::all();
  // Twenty strikes of 5 stay far below 1000 health, so nobody dies, and one leap among them is
  // enough for the test. Three cells are within reach and five are not; the enemy, also at three,
  // is spared for its faction.
  for (int i = 0; i < 20; ++i) wet.SetDamage({DamageTypes::Electricity, 5}, plain());
  EXPECT_LT(friendly.HP, 1000);
  EXPECT_FLOAT_EQ(enemy.HP, 1000);
  EXPECT_FLOAT_EQ(distant.HP, 1000);
}

// In water, the lightning of a weapon also reaches the creature that the weapon hits.
TEST_F(HitStages, countAVictimOfTheirLightningOnlyOnce) {
  // With a single point of health, whichever damage arrives first kills, and the other finds the
  // victim dead.
  Mob &wet = monster({}, 1), &attacker = monster({1, 0});
  wet.currentFloorType = FloorSurfaceTypes::Water;
  attacker.ctrl->targets = engine::LayerMask::all();
  int kills = 0;
  attacker.OnKillCreature.add(&attacker, [&](const Ref<Creature>&) { ++kills; });
  wet.SetDamage({DamageTypes::Electricity, 5}, plain(attacker.ctrl));
  EXPECT_FALSE(wet.alive);
  EXPECT_EQ(kills, 1);
}

// Fractions are dropped: 4.7 and 3.2 store 7, where rounding would make it 8. emptyBowl_max counts
// hits and not damage, as the store may exceed 3; the third hit empties it.
TEST_F(HitStages, storeDamageInTheBowl) {
  Mob& mob = monster();
  mob.emptyBowl_max = 3;
  mob.emptyBowl_mod = 2;
  taken(mob, 4.7f);
  taken(mob, 3.2f);
  EXPECT_EQ(mob.emptyBowl_dmgCounter, 7);
  taken(mob, 5.9f);
  EXPECT_EQ(mob.emptyBowl_dmgCounter, 0);
}

class Block : public HitStages {
 protected:
  // The Block parameter starts at 1, so the guard is up without a call to raise it. The graph has
  // to be in place before rebind(), and the controller gets the animator through ctrl->anim.
  Mob& guard() {
    const auto graph = engine::makeAsset<engine::AnimatorGraph>();
    graph->parameters = {{"Block", engine::AnimatorParameter::Kind::Bool, 1}};
    graph->layers = {{.states = {{.name = "Idle"}}}};
    Mob& mob = monster();
    engine::Animator& animator = mob.object().add<engine::Animator>();
    animator.graph = graph;
    animator.rebind();
    mob.ctrl->anim = &animator;
    return mob;
  }
};

// taken() leaves the stamina alone, so costs add up over the calls: 50 - 20 = 30, then the least
// price of 3 for a damage of 1. A hit that ignores the shield costs nothing.
TEST_F(Block, costsStaminaUntilTheGuardFalls) {
  Mob& mob = guard();
  taken(mob, 20);
  EXPECT_FLOAT_EQ(mob.ST, 30);
  taken(mob, 1);  // at least 3
  EXPECT_FLOAT_EQ(mob.ST, 27);
  HitTerms through = plain();
  through.ignoreShield = true;
  taken(mob, 20, through);
  EXPECT_FLOAT_EQ(mob.ST, 27);
  mob.mobPriority = MobPriority::boss;  // bosses have no guard
  taken(mob, 20);
  EXPECT_FLOAT_EQ(mob.ST, 27);
}

// The first blow costs 30 of his 50 stamina and drops by 40 percent to 18. The second finds only
// 20, less than its price: it takes them as well and lands in full. The perk's automatic block
// differs, as it still protects when the stamina runs out.
TEST_F(Block, ofAHeroTakesNothingOffOnceHisStaminaIsSpent) {
  Character& man = hero();
  // He borrows the animator of a guarding mob for its raised Block parameter.
  man.ctrl->anim = guard().ctrl->anim;
  man.PassiveSkills().AddParams(PerkEffectTypes::stats_blockShieldPhysDmg, 40);
  EXPECT_NEAR(taken(man, 30), 18, 0.01f);
  EXPECT_NEAR(taken(man, 30), 30, 0.01f);
  EXPECT_EQ(man.ST, 0);
}

class Kill : public HitStages {};

// One killer serves the whole table. Each rank has a counter of its own, so each must read 1 after
// its kill, even though the hero has killed before.
TEST_F(Kill, paysTheHeroWhoStruck) {
  Character& killer = hero({1, 0});
  killer.eff_devouring = 50;
  killer.eff_bum = 30;
  const struct {
    MobPriority rank;
    int Character::*counter;
  } ranks[] = {{MobPriority::normal, &Character::killedMobs_normal},
               {MobPriority::elite, &Character::killedMobs_elite},
               {MobPriority::miniBoss, &Character::killedMobs_bosses}};
  for (auto [rank, counter] : ranks) {
    Mob& victim = monster({}, 10);
    victim.mobPriority = rank;
    victim.XP_price = 20;
    victim.SetDamage(50, plain(killer.ctrl));
    EXPECT_EQ(killer.*counter, 1) << engine::enumName(rank);
    EXPECT_EQ(victim.XP_price, 30);
    // 30 percent of the blow of 50, not of the 10 health it took. The experience grew by
    // eff_devouring, 20 * 1.5 = 30.
    EXPECT_FLOAT_EQ(victim.explDamage.dmg_phys_slash, 15);
    EXPECT_TRUE(victim.ctrl->get<AIController>()->wasAttackedFromPlayer);
  }
}

TEST_F(Kill, paysPerksByTheClassOfTheVictim) {
  const struct {
    MobClassess kind;
    int experience;
    float health, mana;
  } cases[] = {{MobClassess::humanoid, 220, 10, 10},
               {MobClassess::demon, 100, 17, 10},
               {MobClassess::undead, 100, 10, 14},
               {MobClassess::animal, 100, 10, 10}};
  for (const auto& [kind, experience, health, mana] : cases) {
    Character& killer = hero({1, 0});
    // Both start low to leave room for a gain. The table's mana is compared with ST: an undead
    // victim raises it from 10 to 14, while a demon raises HP to 17. The killer has the three
    // perks in every case, so only the victim's class decides.
    killer.HP = killer.ST = 10;
    killer.PassiveSkills().AddParams(PerkEffectTypes::special_humanoidsKill_XP, 20);
    killer.PassiveSkills().AddParams(PerkEffectTypes::special_demonAndMutantKillHp, 7);
    killer.PassiveSkills().AddParams(PerkEffectTypes::special_undeadAndElemKillMp, 4);
    Mob& victim = monster({}, 10);
    victim.mobClass = kind;
    victim.XP_price = 100;
    victim.SetDamage(50, plain(killer.ctrl));
    EXPECT_EQ(std::tuple(victim.XP_price, killer.HP, killer.ST),
              std::tuple(experience, health, mana))
        << engine::enumName(kind);
  }
}

TEST_F(Kill, leapsToMarkedNeighboursAndKillsEachOnce) {
  Mob& killer = monster({1, 0});
  killer.faction = c::Factions::Demons;
  killer.attackDamage = 40;
  killer.ctrl->targets = engine::LayerMask::all();
  const auto mark = engine::makeAsset<Debuff>();
  mark->debuffType = DebuffTypes::DamageOtherOnKill;
  mark->value(50);
  Mob &first = monster({}, 10), &second = monster({0, 1}, 10), &unmarked = monster({0, -1}, 10);
  int deaths = 0;
  // Both carry the mark, so the death of the second looks for neighbours in its turn. It must not
  // kill the first again, which would make three deaths.
  for (Mob* one : {&first, &second}) {
    one->AddEffect(mark, {.pop = false});
    one->OnDieEvent.add(&run, [&] { ++deaths; });
  }
  frames(1);
  first.HP = 0.5f;  // too little to survive
  // A blow of 0.1 cannot explain the death of the second mob with its 10 health; that comes from
  // the mark. The unmarked one stands just as near and lives.
  first.SetDamage(0.1f, plain(killer.ctrl));
  EXPECT_EQ(deaths, 2);
  EXPECT_FALSE(first.alive || second.alive);
  EXPECT_TRUE(unmarked.alive);
}

// The maximum grows first, from 100 to 105, and the healing is 30 percent of the new one: 10 +
// 31.5 = 41.5. With the old maximum it would be 40.
TEST_F(Kill, feedsTheDeadEater) {
  Mob &eater = monster({1, 0}), &victim = monster({}, 10);
  eater.ctrl->get<AIController>()->additionalBehaviorsMask =
      AIController::AdditionalBehaviorBit(ADDITIONAL_BEHAVIORS::DEAD_EATER);
  eater.HP = 10;
  victim.SetDamage(10, plain(eater.ctrl));
  EXPECT_FLOAT_EQ(eater.HP_max(), 105);
  EXPECT_FLOAT_EQ(eater.HP, 41.5f);
  EXPECT_EQ(eater.lvl, 1);
}

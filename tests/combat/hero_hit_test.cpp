/*
 * Checks what a hero's perks, class and effects do to hits, both those he takes and those he
 * deals. The tests with tables take a hero for each case, add perks through give(), send one hit
 * and compare health, stamina or flags with worked numbers. Stages that roll dice are instead run
 * alone and many times through share(), and the frequency of an outcome is compared within a
 * tolerance.
 */
#include "arena.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/foundation/prefs.h"

using c::DamageTypes;
using engine::Ref;
using Perks = PerkEffectTypes;

// Hits on heroes and by heroes.
class HeroHits : public Arena {
 protected:
  static void give(Character& hero, std::initializer_list<std::pair<Perks, int>> perks) {
    // AddParams adds to what the hero already has, so a second give() stacks: 40 and then 90
    // percent of blocking count together in the stamina test.
    for (auto [perk, value] : perks) hero.PassiveSkills().AddParams(perk, value);
  }

  // Repeats a single stage of a hit, and returns how often this outcome occurs.
  template <class Outcome>
  static float share(Creature& victim, const Hit& model, HitStage stage, Outcome outcome) {
    // With 4000 tries the standard deviation of a share is at most 0.008, so tolerances of 0.03
    // and 0.04 leave more than three deviations for bad luck.
    constexpr int tries = 4000;
    int yes = 0;
    for (int i = 0; i < tries; ++i) {
      // The stage changes its hit, so a try starts from a copy of the model. The victim is not
      // reset here; where that matters, outcome has to do it.
      Hit hit = model;
      stage(victim, hit);
      if (outcome(hit)) ++yes;
    }
    return static_cast<float>(yes) / tries;
  }
};

// Two fitting perks work in turn and are not summed: 20 dark damage falls to 16 and then to 8,
// where 70 percent at once would leave 6. A reduction of 150 percent would go below zero but is
// held at a tenth, 2.
TEST_F(HeroHits, areSoftenedByTheVictimsPerks) {
  Mob& dead = monster({1, 0});
  dead.mobClass = MobClassess::undead;
  const struct {
    const char* what;
    std::initializer_list<std::pair<Perks, int>> perks;
    DamageStruct damage;
    float taken;
  } cases[] = {
      {"none", {}, 20, 20},
      {"never less than a tenth", {{Perks::def_mType_undead, 150}}, 20, 2},
      {"against cuts", {{Perks::stats_DefPercent_dmg_PhysALL, 30}}, 20, 14},
      {"one after the other",
       {{Perks::stats_DefPercent_dmg_MagicALL, 20}, {Perks::stats_DefPercent_dmg_MagicDark, 50}},
       {DamageTypes::Dark, 20},
       8},
      {"not for this kind", {{Perks::stats_DefPercent_dmg_ElemFire, 50}}, 20, 20},
      {"at once", {{Perks::stats_DefPhys_IgnoreDmgPercent, 40}}, 20, 12},
      {"a curse", {{Perks::penalties_getDamagePercent, 50}}, 20, 30},
      {"dodged", {{Perks::stats_dodgeChance, 100}}, 20, 0},
      {"ignored", {{Perks::skills_ignoreDmgChance, 100}}, 20, 0},
  };
  for (const auto& [what, perks, damage, expected] : cases) {
    Character& victim = hero();
    give(victim, perks);
    EXPECT_NEAR(taken(victim, damage, plain(dead.ctrl)), expected, 0.01f) << what;
    // Only the dodged and ignored cases expect exactly 0. The flag must be clear for the others,
    // even where just a tenth of the damage is left.
    EXPECT_EQ(victim.lastHitNegatedForEffects, expected == 0) << what;
  }
}

// Bonuses add up: 20 against beasts and 30 for the prey make 50 percent, so 10 becomes 15, where
// multiplying would give 15.6. The 90 against demons adds nothing, as the wolf is an animal.
TEST_F(HeroHits, growWithTheAttackersPowers) {
  // The name must equal the wolf's creatureID below. Both settings hold for the whole table, yet
  // the first case still deals 10: the prey needs the hunter's perks, and the other setting a
  // critical hit.
  FileBasedPrefs::SetString("besty_prey_1", "wolf");
  FileBasedPrefs::SetInt("bld_critDmg", 4);
  const struct {
    const char* what;
    std::initializer_list<std::pair<Perks, int>> perks;
    int murderer;
    float critical, dealt, paid;
  } cases[] = {
      {"none", {}, 0, 0, 10, 0},
      {"enemy of beasts",
       {{Perks::dmg_mType_animal, 20}, {Perks::dmg_mType_demon, 90}},
       0,
       0,
       12,
       0},
      {"prey",
       {{Perks::dmg_mType_animal, 20},
        {Perks::perk_hunter_setAsPrey, 2},
        {Perks::perk_hunter_preyBonusDmg, 30}},
       0,
       0,
       15,
       0},
      {"murderer", {}, 30, 0, 13, 2},
      {"critical", {{Perks::stats_critDamageMod, 20}}, 0, 200, 17.6f, 0},
  };
  for (const auto& [what, perks, murderer, critical, dealt, paid] : cases) {
    Character& attacker = hero({1, 0}, 200);
    attacker.charClass = CharacterClasses::HUNTER;
    attacker.eff_murderer = murderer;
    give(attacker, perks);
    Mob& wolf = monster();
    wolf.mobClass = MobClassess::animal;
    wolf.creatureID = "wolf";
    HitTerms terms = plain(attacker.ctrl);
    // 0 rules a critical hit out and 200 makes it certain, so the table needs no luck.
    terms.critical = critical;
    EXPECT_NEAR(taken(wolf, 10, terms), dealt, 0.01f) << what;
    EXPECT_NEAR(200 - attacker.HP, paid, 0.5f) << what;  // a scratch's damage varies
  }
}

// Both perks count in melee: 40 + 20 percent of 20 is 12, which leaves the attacker 88, while the
// victim still takes the full 20.
TEST_F(HeroHits, comeBackToTheAttacker) {
  Character& victim = hero();
  give(victim, {{Perks::stats_MirrorDamage, 40}, {Perks::stats_MirrorDamage_OnlyMelee, 20}});
  Mob& attacker = monster({1, 0});
  EXPECT_FLOAT_EQ(taken(victim, 20, plain(attacker.ctrl)), 20);
  EXPECT_NEAR(attacker.HP, 88, 0.01f);

  const auto object = engine::createObject("arrow");
  object->setActive(false);
  HitTerms shot = plain(attacker.ctrl);
  // This turns the hit into a shot: the melee perk drops out, leaving 40 percent, and the distance
  // factor comes in, 20 * 1.15 = 23.
  shot.arrowSource = &object->add<ArrowController>();
  attacker.HP = 100;
  // A creature just hit takes less for a moment. Both flags are cleared by hand, so that the shot
  // and the damage it throws back count in full.
  attacker._defenceAfterDamage = false;
  victim.HP = 100;
  victim._defenceAfterDamage = false;
  victim.SetDamage(20, shot);  // 23 at close range
  EXPECT_NEAR(attacker.HP, 100 - 0.4f * 23, 0.01f);
}

// The price follows the whole blow, not the blocked part: 20 damage cost 20 stamina although only
// 8 are stopped. Halving comes after the cap, so 40 becomes 5 and then 2.5. A price above the 50
// he has takes all of it, and the block still holds: 60 becomes 36.
TEST_F(HeroHits, areBlockedByPerksForStamina) {
  const struct {
    const char* what;
    std::initializer_list<std::pair<Perks, int>> perks;
    float damage, taken, stamina;
  } cases[] = {
      {"plain", {}, 20, 12, 20},
      {"little costs 3 at least", {}, 2, 1.2f, 3},
      {"cheaper", {{Perks::stats_blockShieldPriceReducePercent, 25}}, 20, 12, 15},
      {"never dearer", {{Perks::stats_blockShieldMaxPrice, 5}}, 40, 24, 5},
      {"at half the price",
       {{Perks::stats_blockShieldMaxPrice, 5}, {Perks::perk_war_autoBlockPriceMP, 50}},
       40,
       24,
       2.5f},
      {"all of it", {{Perks::stats_blockShieldPhysDmg, 90}}, 20, 0, 20},
      {"although exhausted", {}, 60, 36, 50},
  };
  for (const auto& [what, perks, damage, expected, stamina] : cases) {
    Character& victim = hero();
    // The base of 40 percent lets 0.6 of the damage through. The case's own perks stack on it, and
    // a sum above 100 just stops everything.
    give(victim, {{Perks::perk_war_autoBlockChance, 100}, {Perks::stats_blockShieldPhysDmg, 40}});
    give(victim, perks);
    EXPECT_NEAR(taken(victim, damage), expected, 0.01f) << what;
    EXPECT_NEAR(50 - victim.ST, stamina, 0.01f) << what;
  }
}

// A cloak of 20 swallows a whole blow of 50 and is used up; the other 30 do not pass on to health.
// The share limit cuts the same blow to 30 percent of 100 health.
TEST_F(HeroHits, meetBonusHealthAndPerksBeforeHealth) {
  const struct {
    const char* what;
    std::initializer_list<std::pair<Perks, int>> perks;
    float cloak, damage, health;
  } cases[] = {{"a cloak takes all of it", {}, 20, 50, 100},
               {"never more than a share", {{Perks::special_maxGetDamage, 30}}, 0, 50, 70},
               {"a last stand", {{Perks::perk_bers_adrenaline_surviveChance, 60}}, 0, 500, 1}};
  for (const auto& [what, perks, cloak, damage, health] : cases) {
    Character& victim = hero();
    victim.charClass = CharacterClasses::BERSERKER;
    victim.specialClassPoinsMax = 10;
    victim.specialClassPoins = 5;
    victim.perk_bonusHP_bonesCloak = cloak;
    give(victim, perks);
    Hit hit;
    hit.hero = &victim;
    hit.damage = damage;
    // Called directly with a finished hit, so no earlier stage can alter the damage.
    victim.DamageReaction(hit);
    EXPECT_FLOAT_EQ(victim.HP, health) << what;
    EXPECT_EQ(victim.GetBonusHP(), 0) << what;
  }
}

TEST_F(HeroHits, rarelyKillAtOnce) {
  frames(1);
  const auto spared = [&](CharacterClasses kind, float health, float damage) {
    Character& victim = hero({}, 100);
    victim.charClass = kind;
    Hit hit;
    hit.hero = &victim;
    hit.damage = damage;
    return share(victim, hit, lastChance, [&](const Hit& left) {
      // This runs after a try and so prepares the next: health returns to the tested value, and a
      // rescue cannot bar the following ones. Only the first try sees the 100 health from hero(),
      // which the tolerance covers.
      victim.HP = health;
      victim.nextAliveMiracle = 0;
      return static_cast<float>(left.damage) < damage;
    });
  };
  // Heroes who fail the first roll get a last chance of one in ten.
  EXPECT_NEAR(spared(CharacterClasses::WARRIOR, 50, 80), 0.73f, 0.04f);
  // Two rolls make these numbers: 0.7 + 0.3 * 0.1 = 0.73 for the warrior and 0.5 + 0.5 * 0.1 =
  // 0.55 for the hunter.
  EXPECT_NEAR(spared(CharacterClasses::HUNTER, 50, 80), 0.55f, 0.04f);
  // With 4 health left after the blow only the roll of one in ten remains, and with 10 left, as in
  // the next case, there is none.
  EXPECT_NEAR(spared(CharacterClasses::HUNTER, 30, 26), 0.1f, 0.03f);
  EXPECT_EQ(spared(CharacterClasses::HUNTER, 90, 80), 0);

  Character& victim = hero({}, 200);
  Hit heavy;
  heavy.hero = &victim;
  heavy.damage = 300;
  // 136 to 204 is 170 give or take a fifth, and 170 is 85 percent of his 200 health. Four in five
  // blows of 300 thus shrink to a size he may survive.
  EXPECT_NEAR(share(victim, heavy, damageSpread,
                    [](const Hit& hit) { return hit.damage < 204.1f && hit.damage > 135.9f; }),
              0.8f, 0.03f);
}

// The second roll for a heavy blow succeeds with 0.4: 1 - 0.35 * 0.6 = 0.79. The chance falls with
// the rank except for the boss, who stays just above the mini boss.
TEST_F(HeroHits, staggerTheWeakMoreThanTheStrong) {
  Character& attacker = hero({1, 0});
  const struct {
    MobPriority rank;
    float damage, share;
  } cases[] = {{MobPriority::normal, 5, 0.65f},
               {MobPriority::normal, 20, 0.79f},  // a heavy blow gets a second roll
               {MobPriority::upper, 5, 0.35f},
               {MobPriority::elite, 5, 0.14f},
               {MobPriority::hero, 5, 0.08f},
               {MobPriority::miniBoss, 5, 0},
               {MobPriority::boss, 5, 0.03f}};
  for (auto [rank, damage, expected] : cases) {
    Mob& victim = monster();
    victim.mobPriority = rank;
    engine::Animator& animator = victim.object().add<engine::Animator>();
    victim.ctrl->anim = &animator;
    int staggered = 0;
    animator.onTrigger.add(&victim, [&](const std::string&) { ++staggered; });
    Hit hit;
    hit.monster = &victim;
    hit.attacker = hit.player = engine::as<PlayerController>(attacker.ctrl);
    hit.damage = damage;
    int before = 0;
    // exchange() returns the count after the previous try and stores the present one, so a try
    // counts if it fired a trigger.
    EXPECT_NEAR(share(victim, hit, stagger,
                      [&](const Hit&) { return std::exchange(before, staggered) < staggered; }),
                expected, 0.03f)
        << engine::enumName(rank);
    // The listener refers to staggered, which ends with this pass of the loop, so it has to go
    // first.
    animator.onTrigger.removeAll(&victim);
  }
}

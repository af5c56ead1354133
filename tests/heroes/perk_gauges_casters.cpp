// PerkGauges: the perks of wizards and necromancers.
#include "game/combat/hit/hit.h"
#include "game/items/equipment.h"
#include "game/monsters/chosen_level.h"
#include "game/monsters/companion.h"
#include "measures.h"
#include "perk_gauges.h"

using engine::Ref;
using enum PerkEffectTypes;
using Kind = MobClassess;
using namespace measures;

// Each measure sets up hero and foe when it is called, not here, and works by difference: one run
// with the perk's condition met, another without it, or a counter read after it was put to a known
// value.
void PerkGauges::addWizardGauges() {
  using enum Says;
  const auto fullOfCharges = [this] { hero->specialClassPoins = hero->specialClassPoinsMax; };
  // The gain in damage is divided by the mana that the blow cost. If a blow costs 20 mana and is
  // 1.1 times as strong as the plain one, the result is 100 * 0.1 / 20 = 0.5. The strong blow has
  // to come first, because the perks are cleared afterwards and not put back.
  gauges[special_mana_dmgPercentFromMpPrice] = {Itself, [this] {
                                                  Mob& victim = foe();
                                                  // With regeneration on, mana won back during the
                                                  // blow would make the price look too low.
                                                  hero->stRegModSkills = 0;
                                                  hero->ST = 500;
                                                  const float strong = strike(victim);
                                                  const float price = 500 - hero->ST;
                                                  hero->PassiveSkills().perkParams = {};
                                                  return 100 * (strong / strike(victim) - 1) /
                                                         price;
                                                }};
  // Tested with a skill that cannot be used at all without mana.
  gauges[special_mana_ignoreMpEmpty] = {Plus,
                                        [this] {
                                          learn(SkillType::SpecialSkill, "skill_wizHeal");
                                          hero->stRegModSkills = 0;
                                          // Mana and health are set again in each trial, since a
                                          // heal that worked leaves the hero above 500. The margin
                                          // of 5 keeps a slight gain in health from counting as a
                                          // heal.
                                          return percentOf([this] {
                                            hero->ST = 0;
                                            hero->HP = 500;
                                            press(SkillType::SpecialSkill);
                                            return hero->HP > 505;
                                          });
                                        },
                                        luck};
  gauges[stats_INT] = {Plus, [this] { return float(hero->Att_Intelegence()); }};
  gauges[stats_INT_dmgBonus] = {Itself, [this] {
                                  Mob& victim = deafTo({&ResistStruct::fire});
                                  hero->_attIntelegence = -hero->Att_Intelegence_Mod;
                                  const float simple = strike(victim);
                                  // Only these ten points differ between the two blows, so the
                                  // result is what ten points add, in units of the weapon's middle
                                  // damage: with 50 and a ratio of 1.2 it is 10.
                                  hero->_attIntelegence += 10;
                                  return hero->Weapon->MiddleDamage() *
                                         (strike(victim) / simple - 1);
                                }};
  // The number of levels that would make a blow as strong as full charges do.
  gauges[perk_wiz_arcaneOverload] = {Itself, [=, this] {
                                       Mob& victim = foe();
                                       fullOfCharges();
                                       const float overloaded = strike(victim);
                                       int levels = 0;
                                       // Break skips the increment, so levels is the number added
                                       // to level 1 at the first match. A match at skill level 4
                                       // gives 3, and so 15. Without any match the loop ends at 10
                                       // and the result is 50.
                                       for (float blow = 0; levels < 10; ++levels) {
                                         while (!hero->buffsList.empty())  // from the last blow
                                           hero->RemoveEffect(hero->buffsList.back());
                                         // Charges left from the overloaded blow or gained since
                                         // would strengthen this one and end the search too early.
                                         hero->specialClassPoins = 0;
                                         player->characterSkillHolder_Spd.lvl = 1 + levels;
                                         blow = strike(victim);
                                         // The small margin lets blows count as equal despite
                                         // float rounding.
                                         if (blow > overloaded - 0.01f) break;
                                       }
                                       return 5.f * float(levels);
                                     }};
  gauges[perk_wiz_arcaneOverload_magicKill] = {Plus, [this] {
                                                 learn(SkillType::SpeedAttack,
                                                       "skill_wizLightblade");
                                                 // Starting from zero makes the final count the gain
                                                 // from this one kill.
                                                 hero->specialClassPoins = 0;
                                                 kill(foe());
                                                 return float(hero->specialClassPoins);
                                               }};
  gauges[perk_wiz_arcaneOverload_lowMP] = {Itself, [this] {
                                             int most = 0;
                                             hero->stRegModSkills = 0;
                                             // Tries mana just below each multiple of five and
                                             // keeps the highest at which a blow still gave a
                                             // charge. With a limit of 30, the try at 29.9 percent
                                             // succeeds and the one at 34.9 fails, so 30 is
                                             // returned. Limits between the steps can't be told
                                             // apart.
                                             for (int percent = 5; percent < 100; percent += 5) {
                                               hero->specialClassPoins = 0;
                                               hero->ST =
                                                   hero->ST_max() * (float(percent) - 0.1f) / 100;
                                               press();
                                               if (hero->specialClassPoins > 0) most = percent;
                                             }
                                             return float(most);
                                           }};
}

// The helpers are locals, so the gauges capture them by copy and can still call them after this
// function has returned.
void PerkGauges::addNecromancerGauges() {
  using enum Says;
  // Relies on the press having added a mob at the end of SpawnedMobs; calling back() on an empty
  // list would be undefined.
  const auto summon = [this]() -> Mob& {
    press(SkillType::SpecialSkill);
    return *player->SpawnedMobs.back()->get<Mob>();
  };
  const auto hurt = [this](float damage) {
    return lossOf(*hero, {c::DamageTypes::Dark, damage}, {.critical = -100, .source = foe().ctrl});
  };
  const auto harvest = [this](int kills) {
    for (int i = 0; i < kills; ++i) {
      kill(foe());
      sendAway();
    }
  };
  // Unlike the assignments with [] further down, insert keeps an entry that is already there for
  // the same perk.
  gauges.insert({
      {perk_necr_summonHpMod, {PercentMore, [=] { return summon().HP_max(); }, 1}},
      {perk_necr_summonDmgMod, {PercentMore, [=] { return summon().attackDamage; }, 1}},
      {perk_necr_summonSpecialChance,
       {PercentMore,
        [=] {
          Mob& risen = summon();
          risen.lvl = 50;  // weak monsters have no special powers
          int gifts = 0;
          // At about 1 percent, 40000 rolls give some 400 hits with a random spread of about 20,
          // which is 5 percent of the count. Fewer rolls would need a still larger tolerance.
          for (int i = 0; i < 40000; ++i) {
            reapplyLevel(risen);
            gifts += risen.upperWasUsed;
            // Puts the mob back to normal, so that a gift from one roll doesn't carry over into
            // the next.
            risen.upper = MobUppers::normal;
            risen.mobPriority = MobPriority::normal;
          }
          return float(gifts);
        },
        60}},  // a large tolerance, because only about 1 % have any
      {perk_necr_darkEnergy,
       {Plus,
        [=, this] {
          // A lower maximum could cut off part of what the kill yields.
          hero->specialClassPoinsMax = 100;
          harvest(1);
          return float(hero->specialClassPoins);
        }}},
      {perk_necr_darkEnergyMax,
       {Itself,
        [=, this] {
          // The number gathered equals the maximum only if sixteen kills are enough to reach it.
          harvest(16);
          const int gathered = hero->specialClassPoins;
          const int lvl = summon().lvl;
          EXPECT_EQ(hero->specialClassPoins, 0);
          // The first summoning used the charges and the second has none. With 8 gathered and a
          // second mob of level 5, the first must be at least level 13.
          EXPECT_GE(lvl, summon().lvl + gathered);
          return float(gathered);
        }}},
      {perk_necr_painFlow, {PercentLess, [=] { return summon(), hurt(20); }, 1}},
      {perk_necr_painFlowReduce,
       {PercentLess,
        [=] {
          Mob& sharer = summon();
          // Read before the hero is hurt, so that the difference is the part of the blow that fell
          // on the summoned mob.
          const float before = sharer.HP;
          hurt(20);
          return before - sharer.HP;
        },
        1}},
      {perk_necr_bonesCloak_bonusHP,
       {Itself,
        [=, this] {
          harvest(26);
          return hero->perk_bonusHP_bonesCloak;
        }}},
      {stats_DefPercent_dmg_MagicDark, {PercentLess, [=] { return hurt(100); }}},
  });
  gauges[perk_necr_painFlowAllTypes] = {OnlyThatItRises, [=, this] {
                                          drink("slimeJar");
                                          frames(10);
                                          // Negated because a smaller loss must count as a rise:
                                          // going from 20 lost to 15 takes the result from -20 to
                                          // -15.
                                          return -hurt(20);
                                        }};
  gauges[perk_necr_darkEnergy_curseDmg] = {PercentMore, [this] {
                                             hero->specialClassPoins = hero->specialClassPoinsMax;
                                             return strike(foe());
                                           }};
  gauges[perk_necr_bonesCloak_dmgOnDestr] = {
      Plus,
      [=, this] {
        Mob& victim = foe();
        victim.Armor = 0;
        // A single point is left, so that the blow of 20 is more than enough to use it up. The
        // victim's loss is then given as a percentage of the hero's full damage: 30 lost at 60
        // damage is 50.
        hero->perk_bonusHP_bonesCloak = 1;
        lossOf(*hero, 20, {.critical = -100, .source = victim.ctrl});
        return 100 * (victim.HP_max() - victim.HP) / float(hero->DamageFull());
      },
      1};
  gauges[perk_necr_bonesCloak_dmgMirror] = {Plus,
                                            [=, this] {
                                              Mob& victim = foe();
                                              victim.Armor = 0;
                                              // Far more than the blow of 100, so that the cloak
                                              // outlasts it. As the blow is exactly 100, the
                                              // health the victim loses is already the percentage.
                                              hero->perk_bonusHP_bonesCloak = 1000;
                                              lossOf(*hero, 100,
                                                     {.critical = -100, .source = victim.ctrl});
                                              return victim.HP_max() - victim.HP;
                                            },
                                            1};
}

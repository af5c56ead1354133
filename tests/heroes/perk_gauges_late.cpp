// PerkGauges: effects that perks only have at later levels.
#include "engine/core/random.h"
#include "game/combat/effects/aura_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/ui/sheet/skill_price.h"
#include "measures.h"
#include "perk_gauges.h"

using c::DamageTypes;
using engine::Ref;
using engine::resources::find;
using enum PerkEffectTypes;
using namespace measures;
using Kind = MobClassess;

void PerkGauges::addKindGauges() {
  using enum Says;
  const auto from = [this](Kind kind) {
    return [=, this] { return lossOf(*hero, 100, {.critical = -100, .source = foe(kind).ctrl}); };
  };
  const auto against = [this](Kind kind) { return [=, this] { return strike(foe(kind)); }; };
  gauges.insert({
      {def_mType_undead, {PercentLess, from(Kind::undead)}},
      {def_mType_elemental, {PercentLess, from(Kind::elemental)}},
      {def_mType_demon, {PercentLess, from(Kind::demon)}},
      {def_mType_mutant, {PercentLess, from(Kind::mutant)}},
      {def_mType_humanoid, {PercentLess, from(Kind::humanoid)}},
      {def_mType_animal, {PercentLess, from(Kind::animal)}},
      {dmg_mType_elemental, {PercentMore, against(Kind::elemental)}},
      {dmg_mType_mutant, {PercentMore, against(Kind::mutant)}},
      {dmg_mType_animal, {PercentMore, against(Kind::animal)}},
  });
}

void PerkGauges::addStrengthGauges() {
  using enum Says;
  const auto blow = [this] { return strike(foe()); };
  const auto by = [this](DamageTypes type) { return [=, this] { return taken({type, 100}); }; };
  gauges.insert({
      {stats_STR, {Plus, [this] { return float(hero->Att_Strength()); }}},
      {stats_AGL, {Plus, [this] { return float(hero->Att_Agility()); }}},
      {stats_END, {Plus, [this] { return float(hero->Att_Endurance()); }}},
      {stats_DmgPercent_PhysALL, {PercentMore, blow}},
      {stats_DmgPercent_AllTypes, {PercentMore, blow}},
      {stats_DefPercent_dmg_AllTypes, {PercentLess, by(DamageTypes::Dark)}},
      {stats_DefPercent_dmg_PhysALL, {PercentLess, by(DamageTypes::Phys_slash)}},
      {stats_DefPercent_dmg_MagicALL, {PercentLess, by(DamageTypes::Light)}},
      {stats_DefPercent_dmg_ElementalALL, {PercentLess, by(DamageTypes::Ice)}},
      {stats_resist_pertif, {Plus, [this] { return hero->PertificationMaxFull(); }}},
      {stats_viewField, {PercentMore, [this] { return hero->FOV_mod(); }}},
  });
  gauges[special_dmgPercent_fromDebuffs] = {PercentMore, [this] {
                                              ailment();
                                              return struckBare(foe());
                                            }};
  gauges[stats_MirrorDamage_OnlyMelee] = {Plus, [this] {
                                            Mob& enemy = foe();
                                            enemy.Armor = 0;
                                            lossOf(*hero, 100,
                                                   {.critical = -100, .source = enemy.ctrl});
                                            return enemy.HP_max() - enemy.HP;
                                          }};
  gauges[items_onAttackPoison] = {Plus, [this] {
                                    Mob& victim = foe(Kind::animal);
                                    victim.PoisonMax = 100;
                                    dealt(victim, 1);
                                    return victim.PoisonCur();
                                  }};
  gauges[special_onStay_dodgeChance_END] = {Itself,
                                            [this] {
                                              hero->_attEndurance = 100;
                                              return percentOf([this] { return taken(10) == 0; }) /
                                                     10;
                                            },
                                            0.4f};
  gauges[special_onLevelUp_DmgExpl] = {Itself,
                                       [this] {
                                         Mob& victim = foe();
                                         levelUp();
                                         frames(2);
                                         return 100 * lostBy(victim) / float(hero->DamageFull());
                                       },
                                       1};
  gauges[perk_war_blockAura_otherDef] = {Itself, [this] {
                                           const float alone = armourOf(*hero).armor_elemental;
                                           const auto aura = underAura();
                                           return armourOf(*hero).armor_elemental - alone;
                                         }};
  gauges[perk_war_autoBlockEffective] = {PercentLess, [this] {
                                           Mob& enemy = foe();
                                           enemy.attackDamage = 100;
                                           player->EnsureAnim()->set("Block", true);
                                           const auto aura = underAura();
                                           AuraManager::Instance->RegisterCreature(&enemy);
                                           frames(40);
                                           return float(enemy.Damage());
                                         }};
  gauges[perk_bers_autoRage_timerMod] = {PercentMore, [this] {
                                           player->characterSkillHolder_Spec.Activate(1, player,
                                                                                      true);
                                           frames(2);
                                           return hero->BuffsGet(BuffTypes::Rage)->time();
                                         }};
}

void PerkGauges::addRecoveryGauges() {
  using enum Says;
  const auto healedIn = [this](int steps) {
    hero->HP = 500;
    frames(steps);
    return hero->HP - 500;
  };
  gauges[params_spheresEffs] = {Plus, [this] {
                                  hero->ST = 500;
                                  hero->st_reg = -hero->ST_reg();
                                  return picksUp("Drop_EatST", 0, &Character::ST) - 500;
                                }};
  gauges[stats_outOfCombat_regenHP] = {PercentMore, [=, this] {
                                         hero->hp_reg = 10;
                                         return healedIn(20);
                                       }};
  gauges[stats_outOfCombat_regenMP] = {PercentMore, [this] { return manaAfter(20); }, 1};
  gauges[stats_resist_StatusDmgReduce_CantKill] = {
      PercentLess,
      [=, this] {
        hero->hpReg_mod = -hero->HP_reg();
        hero->HP = 900;
        const auto wound = engine::clone(find<Debuff>("eff_d_damageBleeding"));
        wound->value(50);  // small wounds vary too much
        hero->AddEffect(wound);
        frames(60);
        return 900 - hero->HP;
      },
      1};
  gauges[params_vampirePowerMultiplier] = {PercentMore, [this] {
                                             hero->HP = 500;
                                             hero->VampireHP(20, {});
                                             return hero->HP - 500;
                                           }};
  gauges[params_coinsPrice] = {OnlyThatItRises, [this] {
                                 const int before = run.coinsCounter;
                                 const auto object = engine::createObject("coins");
                                 object->setActive(false);
                                 others.push_back(object);
                                 object->add<ItemDrop>().GetGoldEvent(10, hero);
                                 return float(run.coinsCounter - before);
                               }};
  gauges[params_coinsGetOnDrop] = {
      Plus,
      [this] {
        constexpr int coins = 300;
        run.coinsCounter = 0;
        std::vector<Ref<engine::SceneObject>> fallen;
        for (int i = 0; i < coins; ++i)
          fallen.push_back(
              engine::spawn(find<engine::SceneObject>("Drop_Coins"), engine::Place{{6, 6}}));
        frames(120);
        int taken = 0;
        for (const auto& coin : fallen) {
          taken += !coin || !coin->isActive();
          if (coin) others.push_back(coin);
        }
        return 100.f * float(taken) / coins;
      },
      7};
  gauges[special_onHit_XpBuffChance] = {Itself, [this] {
                                          Mob& enemy = foe();
                                          const engine::LoadedDice lucky;
                                          lossOf(*hero, 1,
                                                 {.critical = -100, .source = enemy.ctrl});
                                          const auto lesson = hero->BuffsGet(BuffTypes::XP_mod);
                                          return lesson ? lesson->value() : 0;
                                        }};
  gauges[special_speed_OutOfBattle] = {PercentMore, [this] { return walked(false); }, 0.01f};
  gauges[items_ReduceMpDmgType_ANY] = {PercentLess, [this] {
                                         hero->ST = 500;
                                         player->characterSkillHolder_Str.Activate(1, player, true);
                                         return 500 - hero->ST;
                                       }};
}

void PerkGauges::addDrawbackGauges() {
  using enum Says;
  gauges.insert({
      {stats_regenHP_percent,
       {PercentMore,
        [this] {
          hero->hp_reg = 10;
          hero->HP = 500;
          frames(20);
          return hero->HP - 500;
        }}},
      {penalties_getDamagePercent,
       {PercentMore,
        [this] { return lossOf(*hero, 100, {.critical = -100, .source = foe().ctrl}); }}},
      {penalties_getCritChance,
       {Plus,
        [this] {
          const HitTerms blow{.critical = 0, .source = foe().ctrl};
          return percentOf([&] { return lossOf(*hero, 100, blow) > 110; });
        },
        1.5f}},
      {penalties_SklPriceInDung,  // compared with the cost in the fortress
       {Plus,
        [this] {
          SkillHolder& skill = player->characterSkillHolder_Spec;
          skill.lvl = 20;
          return 100.f * float(skillPrice(skill, hero.get()) - 1) / 20;
        }}},
      {penalties_heavyArmor, {PercentMore, [this] { return hero->GetAttackPrice(1); }}},
      {penalties_spheresToCoin,
       {Plus,
        [this] {
          constexpr int spheres = 200;
          int coins = 0;
          for (int i = 0; i < spheres; ++i) {
            others.push_back(
                engine::spawn(find<engine::SceneObject>("Drop_EatST"), engine::Place{{6, 6}}));
            const auto drop = others.back()->get<ItemDrop>();
            drop->Init(0);
            coins += drop->effect == DropEffect::ADD_GOLD;
          }
          return 100.f * float(coins) / spheres;
        },
        4}},
  });
}

#include "perk_gauges.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "game/camp/people/quests.h"
#include "game/combat/effects/aura_manager.h"
#include "game/combat/hit/hit.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/companion.h"
#include "measures.h"

namespace {

using c::DamageTypes;
using engine::Ref;
using engine::resources::find;
using enum PerkEffectTypes;
using Kind = MobClassess;
using namespace measures;

// A monster that can be pushed, and doesn't walk on its own.
Mob& loosened(Mob& mob) {
  mob.get<engine::Body>()->kind(engine::Body::Kind::Dynamic);
  mob.get<AIController>()->_enableAI = false;
  return mob;
}

}  // namespace

PerkGauges::PerkGauges() {
  const auto shared = [](const std::string& name) {
    return find<IEffect>("Effects/Shared/" + name);
  };
  assets.eff_b_altarDefence = engine::as<Buff>(shared("eff_b_altarDefence"));
  assets.eff_b_addXP = engine::as<Buff>(shared("eff_b_addXP"));
  assets.eff_d_hunterSign = engine::as<Debuff>(shared("eff_d_hunterSign"));
  addAttackGauges();
  addDefenceGauges();
  addManaAndSpeedGauges();
  addRewardGauges();
  addChestGauges();
  addWarriorGauges();
  addArcherGauges();
  addHunterGauges();
  addBerserkerGauges();
  addKindGauges();
  addStrengthGauges();
  addRecoveryGauges();
  addDrawbackGauges();
  addWizardGauges();
  addNecromancerGauges();
}

// --- Companions ---

// Adds a companion that appears after the hero's last perk.
Mob& PerkGauges::companion(Kind kind) {
  const auto object = CustomNetwork::Instantiate("PetNew_Slime", start + engine::Vec2(0, 1));
  MobPet& pet = *object->get<MobPet>();
  frames(2);
  pet.companionType =
      kind == Kind::animal ? MobPet::companionTypes::constantPet : MobPet::companionTypes::summon;
  pet.mobClass = kind;
  pet.HP = pet.hpMax = 100;
  (kind == Kind::animal ? player->Pets : player->SpawnedMobs).push_back(object);
  others.push_back(object);
  hero->AddPassiveSkill({});
  return pet;
}

// --- Actions ---

float PerkGauges::dealt(Mob& victim, const DamageStruct& damage, float critical) {
  return lossOf(victim, damage, {.critical = critical, .source = player});
}

float PerkGauges::taken(const DamageStruct& damage) {
  return lossOf(*hero, damage, {.critical = 0, .notPlayerDamage = true});
}

float PerkGauges::struckBare(Mob& victim) {
  hero->Weapon = {};
  hero->ShieldWeapon = {};
  return strike(victim);
}

void PerkGauges::roll(engine::Vec2 direction) {
  tellFriend();
  player->_direction = direction;
  player->Roll();
}

Ref<ArrowController> PerkGauges::shoot(SkillType slot) {
  player->object().angle(0);
  hero->ST = hero->stMax;
  player->GetSkill(slot)->Activate(1, player, true);
  return engine::findFirst<ArrowController>();
}

float PerkGauges::manaAfter(int steps) {
  hero->ST = 500;
  frames(steps);
  return hero->ST - 500;
}

// Distance of one physics step at full speed.
float PerkGauges::walked(bool sprinting) {
  walk(true, sprinting);
  frames(80);
  const engine::Vec2 from = place(player);
  hero->ST = 500;
  frames();
  const float way = (place(player) - from).length();
  walk(false);
  return way;
}

void PerkGauges::kill(Mob& victim) {
  hero->HP = hero->ST = 500;
  victim.HP = 1;
  victim.ClearRuntimeDeathLootDrops();
  press();
}

void PerkGauges::levelUp() {
  hero->HP = 100;
  hero->hpReg_mod = -hero->HP_reg();
  const int before = hero->lvl, sharers = isAmongFriends ? 2 : 1;
  hero->AddXP(sharers * (int(hero->xp_max) + 1), false, {}, true);
  for (int i = 0; i < 300 && hero->lvl == before; ++i) frames();
}

void PerkGauges::wear(const char* armour) { hero->Body = engine::clone(find<SO_ItemBody>(armour)); }

// Auras check twice per second. This one ends when the result is destroyed.
engine::OnExit<std::function<void()>> PerkGauges::underAura() {
  AuraManager& auras = services->add<AuraManager>();
  auras.RegisterCreature(hero);
  auras.RegisterAuraSource(hero);
  frames(30);
  return engine::OnExit<std::function<void()>>(
      [&auras] { engine::destroy(Ref<engine::Component>(&auras)); });
}

void PerkGauges::raiseShield() { player->OnAcitvateSkill(player->characterSkillHolder_Spec.skill); }

Ref<IEffect> PerkGauges::potion() {
  drink("regenPotion");
  return hero->buffsList.at(0);
}

// Null if the hero resisted.
Ref<IEffect> PerkGauges::ailment() {
  hero->RemoveEffect(DebuffTypes::Slowly);
  hero->AddEffect(find<Debuff>("eff_d_onAttack_slowdown"), {.pop = false});
  return hero->BuffsGet(DebuffTypes::Slowly);
}

// For values that the host's game decides for everyone.
std::function<float()> PerkGauges::forAll(float (*measure)()) {
  return [=, this] { return isAmongFriends ? friends_game::measure(measure) : measure(); };
}

// --- Gauges by effect and class ---

void PerkGauges::addAttackGauges() {
  using enum Says;
  const auto against = [this](Kind kind) { return [=, this] { return strike(foe(kind)); }; };
  const auto criticals = [this](DamageTypes type, float base) {
    return [=, this] {
      Mob& victim = foe();
      const float usual = dealt(victim, {type, 100});
      return percentOf([&] { return dealt(victim, {type, 100}, base) > 1.2f * usual; });
    };
  };
  const auto baseDamage = [this] { return struckBare(foe()); };
  const auto hurt = [this](auto measure) {
    return [=, this] { return hero->HP = 400, measure(); };
  };
  const auto magicWith = [this](const char* effect) {
    return [=, this] {
      hero->AddEffect(find<IEffect>(effect));
      return hero->DamageFull().dmg_magic_main;
    };
  };
  gauges.insert({
      {dmg_mType_undead, {PercentMore, against(Kind::undead)}},
      {dmg_mType_demon, {PercentMore, against(Kind::demon)}},
      {dmg_mType_humanoid, {PercentMore, against(Kind::humanoid)}},
      {stats_critChance, {Plus, criticals(DamageTypes::Phys_slash, 0), luck}},
      {special_firstPucnh_critChance, {Plus, criticals(DamageTypes::Phys_slash, 0), luck}},
      {special_dmgElemental_critChance, {PercentMore, criticals(DamageTypes::Fire, 50), 8}},
      {stats_critDamageMod,
       {Plus,
        [this] {
          Mob& victim = foe();
          hero->criticalChance = -200;
          const float usual = strike(victim);
          hero->criticalChance = 200;
          return 100 * strike(victim) / usual;
        }}},
      {special_dmgMagic_critBonus,
       {PercentMore,
        [this] {
          return dealt(foe(), {DamageTypes::Magic, 100}, 100);
        }}},
      {stats_DmgPercent_ElementalALL,
       {PercentMore, [this] { return strike(deafTo({&ResistStruct::magic})); }, 0,
        "CharacterWizard"}},
      {stats_DmgPercent_MagicALL,
       {PercentMore,
        [this] {
          learn(SkillType::SpeedAttack, "skill_wizLightblade");
          return strike(deafTo({&ResistStruct::fire}));
        },
        0, "CharacterWizard"}},
      {stats_DmgMainSkillValue,
       {Plus,
        [this] {
          Mob& victim = foe();
          const float blow = struckBare(victim);
          ++hero->attackDamage;
          return blow / (strike(victim) - blow);  // in points of damage
        }}},
      {special_dmg_lowHP, {PercentMore, hurt(baseDamage)}},
      {special_atckSpd_lowHP, {PercentMore, hurt([this] { return hero->AttackSpeed(1, true); })}},
      {special_dmgMagic_fromBuffs, {OnlyThatItRises, magicWith("eff_b_altarDefence")}},
      {special_dmgMagic_fromDebuffs, {OnlyThatItRises, magicWith("eff_d_onAttack_slowdown")}},
  });
  gauges[stats_DmgWeaponPercent] = {PercentMore, [this] {
                                      hero->Weapon = engine::clone(find<SO_ItemWeapon>("gladius"));
                                      hero->ringEff_disableMinMaxWeapDamage = true;
                                      return float(hero->DamageFull()) - float(hero->Damage());
                                    }};
  gauges[special_afterDelay_bonusDmg] = {Itself, [this] {
                                           Mob& victim = foe();
                                           struckBare(victim);
                                           const float tooSoon = strike(victim);
                                           frames(220);
                                           return 100 * (strike(victim) / tooSoon - 1);
                                         }};
  gauges[special_dmgMagic_fromPassives] = {
      Plus, [this] {
        hero->Ring1 = engine::clone(find<SO_ItemRing>("plainRing"));
        hero->Ring1->RingResultEffects.resize(1);
        return 100 * hero->Damage().dmg_magic_main / hero->attackDamage;
      }};
  gauges[special_dmgMagic_ignoreDef] = {
      PercentLess, [this] {
        Mob& victim = foe();
        const float whole = dealt(victim, {DamageTypes::Magic, 100});
        victim.ResistStruct.magic = 50;
        return whole - dealt(victim, {DamageTypes::Magic, 100});
      }};
  gauges[special_dmgElemental_effChance] = {
      PercentMore,
      [this] {
        Mob& victim = foe(Kind::animal);
        assets.eff_d_damageFireLongEffect =
            find<Debuff>("Effects/Shared/eff_d_damageFireLongEffect");
        victim.customBodySprites = {&victim.object().add<engine::Sprite>()};  // only these can burn
        const float percent = percentOf([&] {
          dealt(victim, {DamageTypes::Fire, 1});
          const bool burns = victim.BuffsContainsType(DebuffTypes::FireEffect);
          victim.stop(victim.tempFireCoroutine);
          return burns;
        });
        assets.eff_d_damageFireLongEffect = {};  // in other tests, burning would add to the damage
        return percent;
      },
      20};
  gauges[special_dashDmg] = {Plus,
                             [this] {
                               Mob& victim = unarmoured(foe({0.7f, 0}));
                               roll({1, 0});
                               return 100 * lostBy(victim) / float(hero->DamageFull());
                             },
                             0.5f};
  gauges[special_dashPush] = {Plus, [this] {
                                Mob& victim = loosened(foe({0.7f, 0}));
                                roll({-1, 0});
                                frames(isAmongFriends ? 40 : 15);
                                return (victim.object().position().x - 0.7f) /
                                       0.15f;  // seconds that the push lasts
                              }};
  gauges[comp_mersAndPets_addHpPercent] = {PercentMore,
                                           [this] { return companion(Kind::animal).HP; }};
  gauges[comp_mersAndPets_addDmgPercent] = {
      PercentMore, [this] { return float(companion(Kind::animal).Damage()); }};
  gauges[comp_mersAndPets_addDef_Phys] = {
      Plus, [this] { return armourOf(companion(Kind::animal)).GetPhys(); }};
  gauges[comp_mersAndPets_necrSummonActive] = {OnlyThatItRises,
                                               [this] { return companion(Kind::undead).HP; }};
  gauges[comp_mersAndPets_druidSummonActive] = {OnlyThatItRises,
                                                [this] { return companion(Kind::demon).HP; }};
}

void PerkGauges::addDefenceGauges() {
  using enum Says;
  const auto softened = [this] {
    wear("breastplate");
    float most = 0;
    for (int i = 0; i < 20; ++i) most = std::max(most, taken(100));
    return percentOf([&] { return taken(100) < most - 0.5f; });
  };
  const auto physical = [this] { return wear("breastplate"), armourOf(*hero).GetPhys(); };
  gauges.insert({
      {stats_DefPhys, {Plus, physical, 0.01f}},
      {stats_ArmorPointEffective_Phys, {PercentMore, physical}},
      {special_doubleArmorChance, {Plus, softened, luck}},
      {special_chanceReduceGetDamageTwice, {Plus, softened, luck}},
      {skills_ignoreDmgChance,
       {Plus, [this] { return percentOf([&] { return taken(100) == 0; }); }, luck}},
      {special_maxGetDamage, {Itself, [this] { return 100 * taken(900) / hero->HP_max(); }}},
      {stats_resist_ALL, {Plus, [this] { return hero->PoisonMaxFull(); }}},
      {params_debuffs_reduceDebuffTime, {PercentLess, [this] { return ailment()->time(); }}},
      {params_debuffs_reduceDebuffEffect, {PercentLess, [this] { return ailment()->value(); }}},
      {params_debuffs_ignoreDebuff,
       {Plus, [this] { return percentOf([&] { return !ailment(); }); }, luck}},
      {params_potionsEffs, {PercentMore, [this] { return potion()->value(); }}},
      {params_potionsDuration, {PercentMore, [this] { return potion()->timeReal(); }}},
  });
  gauges[stats_resist_ALL_clearSpeed] = {PercentMore, [this] {
                                           hero->PoisonCur(8);
                                           frames(20);
                                           return 8 - hero->PoisonCur();
                                         }};
  gauges[special_critRestoreHP_percent] = {Plus, [this] {
                                             Mob& victim = foe();
                                             hero->HP = 500;
                                             dealt(victim, 10, 100);
                                             return 100 * (hero->HP - 500) / hero->HP_max();
                                           }};
}

void PerkGauges::addManaAndSpeedGauges() {
  using enum Says;
  const auto skillPrice = [this] {
    hero->ST = 500;
    player->characterSkillHolder_Str.Activate(1, player, true);
    return 500 - hero->ST;
  };
  gauges.insert({
      {stats_sprintSpeed, {PercentMore, [this] { return walked(true); }}},
      {params_sprintPriceMP, {PercentLess, [this] { return walked(true), 500 - hero->ST; }, 0.01f}},
      {special_onStay_mpReg, {PercentMore, [this] { return manaAfter(20); }}},
      {special_onStay_mpPriceReduce, {PercentLess, skillPrice}},
  });
  gauges[params_reduceHeavyArmorPenalty_MP] = {PercentLess, [=, this] {
                                                 const float unarmoured = skillPrice();
                                                 wear("breastplate");
                                                 return skillPrice() - unarmoured;
                                               }};
  gauges[params_reduceHeavyArmorPenalty_fightSpeed] = {
      PercentLess, [this] {
        const float unarmoured = hero->AttackSpeed(1, true);
        wear("breastplate");
        return unarmoured - hero->AttackSpeed(1, true);
      }};
  gauges[params_dashPriceMP] = {PercentLess, [this] {
                                  roll({1, 0});
                                  return hero->stMax - hero->ST;
                                }};
  gauges[special_speed_InBattle] = {PercentMore,
                                    [this] {
                                      run.mobsAI.push_back(foe({0, 9}).get<AIController>());
                                      return walked(false);
                                    },
                                    0.01f};
  gauges[special_sprintPush] = {OnlyThatItRises, [this] {
                                  Mob& victim = loosened(foe({1, 0.72f}));
                                  tellFriend();
                                  walked(true);
                                  return victim.object().position().y;
                                }};
}

void PerkGauges::addRewardGauges() {
  using enum Says;
  const auto atTheTrader = [this](int (SO_Item::*price)() const) {
    return [this, price] {
      bag.SetCharacter(hero);
      run.InventoryGO = services;
      const engine::OnExit close([this] { run.InventoryGO = {}; });
      return float((*find<SO_Item>("winSword").*price)());
    };
  };
  const auto pickUp = [this](int coins) {
    const auto object = engine::createObject("coins");
    object->setActive(false);
    others.push_back(object);
    return [coins, this, drop = Ref(&object->add<ItemDrop>())] { drop->GetGoldEvent(coins, hero); };
  };
  gauges.insert({
      {special_undeadAndElemKillMp, {Plus, [this] { return kill(foe(Kind::undead)), hero->ST; }}},
      {special_demonAndMutantKillHp, {Plus, [this] { return kill(foe(Kind::demon)), hero->HP; }}},
      {special_healOnGetLvl, {Plus, [this] { return levelUp(), 100 * hero->HP / hero->HP_max(); }}},
      {special_location_campChance, {Plus, forAll([] { return 100 * Fading::TraderChance(1); })}},
      {special_location_treasureChance,
       {Plus, forAll([] { return 100 * Fading::TreasuryChance(); })}},
      {special_location_ambushChanceReduce,
       {PercentLess, forAll([] {
          FileBasedPrefs::SetInt(keys::prisonEndless, 1);  // there are none before that
          return Fading::AmbushChance();
        })}},
      {items_sellPricePercentMod, {PercentMore, atTheTrader(&SO_Item::PriceSell), 0.01f}},
      {items_buyPricePercentMod, {PercentLess, atTheTrader(&SO_Item::PriceTrade), 0.01f}},
  });
  gauges[special_buffOnGetLvl_def] = {Itself, [this] {
                                        levelUp();
                                        const auto protection =
                                            hero->BuffsGet(BuffTypes::ArmorDefence_Mod);
                                        return protection ? protection->time() : 0;
                                      }};
  gauges[params_xpMod] = {PercentMore, [this] { return learns(); }};
  gauges[special_humanoidsKill_XP] = {Itself, [this] {
                                        Mob& victim = foe(Kind::humanoid);
                                        victim.XP_price = 100;
                                        kill(victim);
                                        return float(victim.XP_price - 2 * 100);
                                      }};
  gauges[special_humanoidsKill_gold] = {
      Plus, [this] {
        Mob& victim = foe(Kind::humanoid);
        victim.Coins = find<engine::SceneObject>("Drop_Coins");
        victim._coinsDrop = 100;
        kill(victim);
        int gold = 0;
        for (const auto& drop : engine::findAll<ItemDrop>(engine::SceneObject::Inactive::Include))
          if (drop->effect == DropEffect::ADD_GOLD) gold += drop->Value;
        return float(gold);
      }};
  gauges[params_coinsModPercent] = {PercentMore, [=, this] {
                                      const int before = run.coinsCounter;
                                      pickUp(10000)();
                                      return float(run.coinsCounter - before);
                                    }};
  gauges[params_coinsInHP] = {
      Plus,
      [=, this] {
        const auto take = pickUp(1);
        return percentOf([&] { return hero->HP = 500, take(), hero->HP == 501; });
      },
      luck};
}

void PerkGauges::addChestGauges() {
  using enum Says;
  gauges[drop_chestQuality] = {
      Plus, forAll([] {
        return percentOf([] {
          const auto place = engine::createObject("place");
          const auto plain = engine::createObject("plain", place);
          ObjectFloorRequired& group = place->add<ObjectFloorRequired>();
          group.objects = {{plain}, {.obj = engine::createObject("better", place), .chance = 10}};
          group.started();
          const bool isBetter = !plain->isActive();
          engine::destroy(place);
          return isBetter;
        });
      }),
      luck};
  gauges[drop_chestItems] = {PercentMore, forAll([] {
                               const auto object =
                                   engine::spawn(find<engine::SceneObject>("Chest1"));
                               Container& made = *object->get<Container>();
                               made.maxOtherDrop = 20;
                               made.started();
                               engine::destroy(object);
                               return float(made.maxOtherDrop);
                             })};
  gauges[params_containers_destrChest] = {Times, [this] {
                                            const Container& target = chest();
                                            player->characterSkillHolder_Spd.Activate(1, player,
                                                                                      true);
                                            frames(15);
                                            return 100 - target.hp;
                                          }};
}

void PerkGauges::addWarriorGauges() {
  using enum Says;
  const auto blocks = [this](float damage) {
    hero->Shield = find<SO_ItemShield>("roundShield");
    hero->ST = hero->stMax;
    taken(damage);
    return hero->stMax - hero->ST;  // the cost of the block
  };
  const auto secondsUntil = [this](auto happensAgain) {
    EXPECT_TRUE(happensAgain());
    const float start = engine::time::nowSeconds();
    engine::time::scale(isAmongFriends ? 3 : 10);  // friends' answers take some frames
    do frames();
    while (!happensAgain() && engine::time::nowSeconds() < start + 100);
    engine::time::scale(1);
    return engine::time::nowSeconds() - start;
  };
  gauges[perk_war_autoBlockChance] = {
      Plus, [=] { return percentOf([&] { return blocks(20) > 0; }); }, luck};
  gauges[perk_war_autoBlockPriceMP] = {PercentLess, [=] {
                                         float cost = 0;
                                         for (int i = 0; i < 50; ++i)
                                           cost = std::max(cost, blocks(20));
                                         return cost;
                                       }};
  gauges[perk_war_autoBlockDeathDamageTimer] = {Itself,
                                                [=, this] {
                                                  hero->Shield = find<SO_ItemShield>("roundShield");
                                                  return secondsUntil([this] {
                                                    hero->ST = 0;  // too little for a lucky block
                                                    Hit hit{.damage = 2 * hero->HP};
                                                    hit.hero = hero;
                                                    shieldBlock(*hero, hit);
                                                    return hit.blocked;
                                                  });
                                                },
                                                0.01f};
  gauges[perk_war_blockAura_physDef] = {Plus, [this] {
                                          const auto aura = underAura();
                                          return armourOf(*hero).GetPhys();
                                        }};
  gauges[perk_war_blockAura_critDefChance] = {
      PercentLess,
      [=, this] {
        const auto aura = underAura();
        const auto by = [&, enemy = foe().ctrl](float critical) {
          return lossOf(*hero, 20, {.critical = critical, .source = enemy});
        };
        const float usual = by(-100);
        return percentOf([&] { return by(90) > 1.2f * usual; });
      },
      luck};
  gauges[perk_war_blockThunder_dmgTimer] = {
      Itself,
      [=, this] {
        Mob& victim = unarmoured(foe());
        tellFriend();
        float lost = 0;
        return secondsUntil([&] {
          raiseShield();
          const float before = std::exchange(lost, lostBy(victim));
          return lost - before >= 1.49f * float(hero->DamageFull());
        });
      },
      0.01f};
  gauges[perk_war_blockThunder_debuff] = {PercentMore, [this] {
                                            Mob& victim = foe();
                                            press(SkillType::SpecialSkill);
                                            return strike(victim);
                                          }};
  gauges[perk_war_blockThunder_stunChance] = {
      Plus,
      [this] {
        Mob& victim = foe();
        return percentOf([&] {
          victim.RemoveEffect(DebuffTypes::Stun);
          victim.HP = victim.HP_max();
          hero->perk_war_blockThunderTimer = 0;
          raiseShield();
          return victim.BuffsContainsType(DebuffTypes::Stun);
        });
      },
      luck};
}

void PerkGauges::addArcherGauges() {
  using enum Says;
  const auto withTwoArrows = [this]() -> Mob& {
    Mob& victim = foe({2.5f, 0});
    for (int i = 0; i < 2; ++i) victim.AddArrowStuck(engine::createObject("arrow"), 10, player);
    return victim;
  };
  // The chance that the shot also hits a second monster at this position.
  const auto alsoStrikes = [this](engine::Vec2 at) {
    return [=, this] {
      foe({2.5f, 0});
      Mob& other = foe(at);
      return percentOf([&] {
        const float before = lostBy(other);
        shoot();
        frames(30);
        return lostBy(other) > before;
      });
    };
  };
  gauges[stats_arrowRicochetChance] = {Plus, alsoStrikes({2.5f, 1.2f}), luck};
  gauges[stats_arrowThrowChance] = {Plus,
                                    [=, this] {
                                      hero->PassiveSkills().perkParams[stats_arrowRicochetChance] =
                                          0;  // ricocheting arrows would fly on, too
                                      return alsoStrikes({4.5f, 0})();
                                    },
                                    luck};
  gauges[stats_arrowDuplicateChance] = {
      Plus,
      [this] {
        return percentOf([this] {
          const auto before = engine::findAll<ArrowController>().size();
          shoot();
          return engine::findAll<ArrowController>().size() > before + 1;
        });
      },
      luck};
  gauges[stats_arrowLongDistPenaltyReduce] = {PercentLess, [this] {
                                                const float near = strike(foe({3, 0}));
                                                sendAway();
                                                return near - strike(foe({7.5f, 0}));
                                              }};
  gauges[stats_arrowLongDistCritChance] = {
      Plus,
      [this] {
        Mob& victim = foe({7.5f, 0});
        const HitTerms shot{.critical = 0, .source = player, .arrowSource = shoot()};
        frames(30);  // until it arrives
        std::optional<engine::LoadedDice> unlucky(1);
        const float usual = lossOf(victim, 100, shot);
        unlucky.reset();
        return percentOf([&] { return lossOf(victim, 100, shot) > 1.2f * usual; });
      },
      luck};
  gauges[stats_arrowStuckCount_damageMod] = {Plus, [=, this] {
                                               const float plain = strike(foe({2.5f, 0}));
                                               sendAway();
                                               return 100 * (strike(withTwoArrows()) / plain - 1) /
                                                      2;
                                             }};
  gauges[stats_arrowStuckCount_slowdown] = {
      Plus, [=] { return 100 * (1 - withTwoArrows().ctrl->speedMod_arrowStucks) / 2; }};
  gauges[stats_arrowStuckCount_critChance] = {
      Plus, [=, this] {
        withTwoArrows();
        player->characterSkillHolder_Spd.Activate(1, player, true);
        const auto arrow = engine::findFirst<ArrowController>();
        frames(20);
        return arrow->criticalChance / 2;
      }};
}

void PerkGauges::addHunterGauges() {
  using enum Says;
  // Close enough for a short-range bonus. The bolt itself misses.
  const auto strikes = [this](Mob& victim, const Ref<ArrowController>& bolt) {
    lossOf(victim, 100, {.critical = -100, .source = player, .arrowSource = bolt});
  };
  gauges[stats_arrowShortDist_Dmg] = {
      Plus, [this] {  // compared with a shot from a few steps away
        const float near = strike(foe(), SkillType::StrengthSkill);
        sendAway();
        return 100 * near / strike(foe({3, 0}), SkillType::StrengthSkill);
      }};
  gauges[stats_arrowShortDist_Stun] = {Plus,
                                       [=, this] {
                                         Mob& victim = foe({0, 0.9f});
                                         victim.stuning = find<Debuff>("eff_d_stun");
                                         const auto bolt = shoot(SkillType::StrengthSkill);
                                         return percentOf([&] {
                                           strikes(victim, bolt);
                                           const bool stunned =
                                               victim.BuffsContainsType(DebuffTypes::Stun);
                                           victim.RemoveEffect(DebuffTypes::Stun);
                                           return stunned;
                                         });
                                       },
                                       luck};
  gauges[stats_arrowShortDist_ThrowTargets] = {Plus, [=, this] {
                                                 Mob& victim = foe({0, 0.9f});
                                                 const auto bolt = shoot(SkillType::StrengthSkill);
                                                 strikes(victim, bolt);
                                                 return float(bolt->maxTargets);
                                               }};
  // Prey gets twice as many critical hits.
  gauges[perk_hunter_setAsPrey] = {
      Itself, [this] {
        int kinds = 0;
        for (int i = 0; i < 8; ++i) {
          const std::string kind = "kind" + std::to_string(i);
          FileBasedPrefs::SetString(keys::besty_prey_ + std::to_string(i), kind);
          Mob& victim = foe();
          victim.creatureID = kind;
          const float usual = dealt(victim, 100);
          kinds += percentOf([&] { return dealt(victim, 100, 40) > 1.2f * usual; }) > 60;
        }
        return float(kinds);
      }};
  gauges[perk_hunter_preyBonusDmg] = {PercentMore, [this] {
                                        FileBasedPrefs::SetString(
                                            keys::besty_prey_ + std::string("0"), "boar");
                                        Mob& victim = foe();
                                        victim.creatureID = "boar";
                                        return dealt(victim, 100);
                                      }};
  gauges[perk_hunter_preyAllQuests] = {
      OnlyThatItRises, [this] {
        if (!QuestManager::Instance)
          engine::spawn(find<engine::SceneObject>("Run/Quests"), engine::Place{});
        FileBasedPrefs::SetString(keys::radiantToday, "0~rat*1~animal");
        Mob& victim = foe();
        victim.creatureID = "rat";
        return std::min(dealt(victim, 100), dealt(foe(Kind::animal), 100));
      }};
}

void PerkGauges::addBerserkerGauges() {
  using enum Says;
  const auto weapon = [](const char* name) { return engine::clone(find<SO_ItemWeapon>(name)); };
  const auto holdTwo = [=, this] {
    hero->Weapon = weapon("woodAxe");
    hero->ShieldWeapon = weapon("warAxe2");
  };
  const auto weaponDamage = [this] {
    hero->ringEff_disableMinMaxWeapDamage = true;
    return float(hero->WeaponDamage());
  };
  const auto excite = [this] {
    Mob& enemy = foe();
    for (int i = 0; i < 50; ++i) dealt(enemy, 1);
    return float(hero->specialClassPoins);
  };
  gauges.insert({
      {perk_bers_adrenalineSpecial, {Itself, excite}},
      {perk_bers_adrenaline_dmgBonus,
       {PercentMore,
        [=, this] {
          excite();
          return struckBare(foe());
        }}},
      {perk_bers_bothHandWeaponDmg,
       {PercentMore,
        [=] {
          holdTwo();
          return weaponDamage();
        }}},
      {perk_bers_bothHandMaxSpeed,
       {OnlyThatItRises,
        [=, this] {
          holdTwo();
          hero->Weapon = weapon("stiletto");
          return hero->AttackSpeed(1, true);
        }}},
  });
  gauges[perk_bers_secWeaponDmg] = {PercentLess, [=, this] {
                                      const float both = weaponDamage();
                                      const auto second = std::exchange(hero->ShieldWeapon, {});
                                      return second->MiddleDamage() - (both - weaponDamage());
                                    }};
  gauges[perk_bers_adrenaline_surviveChance] = {Itself, [=, this] {
                                                  excite();
                                                  hero->HP = 9;  // too little to survive by luck
                                                  hero->SetDamage(900, {.notPlayerDamage = true});
                                                  EXPECT_EQ(hero->HP, 1);
                                                  return hero->perk_bersAdrenalineSurviveTimer -
                                                         float(engine::time::nowSeconds());
                                                }};
  gauges[perk_bers_autoRage_chance] = {Plus,
                                       [this] {
                                         return percentOf([this] {
                                           hero->ST = 0;  // the skill costs nothing
                                           hero->RemoveEffect(BuffTypes::Rage);
                                           taken(1);
                                           return hero->BuffsContainsType(BuffTypes::Rage);
                                         });
                                       },
                                       luck};
  gauges[perk_bers_autoRage_reduceDmgLowHp] = {PercentLess, [this] {
                                                 hero->HP = 200;
                                                 hero->AddEffect(find<Buff>("fury_Rapture"),
                                                                 {.pop = false});
                                                 return taken(100);
                                               }};
}

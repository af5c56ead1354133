#include "gear_powers.h"

#include "engine/render/light.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/hit.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/trap.h"
#include "game/items/drop.h"
#include "game/monsters/companion.h"
#include "game/skills/character_skill.h"
#include "game/ui/inventory/prices.h"

namespace {

using engine::as;
using engine::Ref;
using engine::resources::find;
using Kind = MobClassess;

ArmorStruct armourOf(Character& hero) {
  Hit hit;
  hit.hero = &hero;
  dodgeAndArmour(hero, hit);
  return hit.armor;
}

}  // namespace

TEST_F(GearPowers, ofWeapons) {
  using enum Says;
  const auto against = [this](auto makeHim) {
    return [=, this] {
      Mob& enemy = foe();
      makeHim(enemy);
      return strike(enemy);
    };
  };
  const auto experience = [this] {
    Mob& enemy = foe();
    enemy.HP = enemy.hpMax = 50;
    enemy.XP_price = 1000;
    slay(enemy);
    return float(enemy.XP_price);
  };
  const auto own = [this] { return float(hero->DamageFull()); };
  check("Weapon Effect",
        {{"Demons", PercentMore, against([](Mob& enemy) { enemy.mobClass = Kind::demon; })},
         {"Kings", PercentMore, against([](Mob& enemy) { enemy.mobPriority = MobPriority::boss; })},
         {"Trophies", PercentMore,
          against([](Mob& enemy) { enemy.mobPriority = MobPriority::elite; })},
         {"Banishment", PercentMore, against([](Mob& enemy) { enemy.isSummoned = true; })},
         {"Reaper", Plus,
          [this] {
            return percentOf(60, [this] {
              Mob& enemy = foe();
              enemy.HP = 1000;
              enemy.ArmorType = c::ArmorTypes::Heavy;
              enemy.Armor = 100;
              const bool slain = strike(enemy, 1) > 900;
              engine::destroy(others.back());
              frames();
              return slain;
            });
          },
          30, 15},
         {"Clean Kill", PercentMore, experience, 40},
         {"Gluttony", PercentMore, experience},
         {"Mana Thief", Plus,
          [this] {
            hero->ST = 500;
            slay(foe());
            return hero->ST;
          }},
         {"Chisel", Plus,
          [this] {
            Mob& enemy = foe();
            enemy.Armor = 20;
            strike(enemy);
            return float(20 - enemy.Armor);
          }},
         {"Wrecker", PercentMore,
          [this] {
            others.push_back(
                engine::spawn(find<engine::SceneObject>("Chest1"), engine::Place{{0.9f, 0}}));
            Container& chest = *others.back()->get<Container>();
            frames(2);
            chest.hp = 100;
            player->characterSkillHolder_Spd.Activate(1, player, true);
            frames(15);
            return 100 - chest.hp;
          },
          200},
         {"Chase", Plus,
          [this] {
            slay(foe());
            frames(2);
            return hero->moveSpeedMod;
          },
          20},
         {"Long Reach", OnlyThatItRises,
          [this] {
            float reach = 0;
            for (float at = 0.8f; at < 2.5f; at += 0.04f) {
              Mob& enemy = foe({at, 0});
              if (strike(enemy) > 0) reach = at;
              engine::destroy(others.back());
              frames();
            }
            return reach;
          }},
         {"Sharpness", Plus, own},
         {"Parry", Plus, [this] { return armourOf(*hero).GetPhys(); }},
         {"Blood Price", PercentMore, [this] { return strike(foe()); }},
         {"Powder Keg", OnlyThatItRises,
          [this] {
            const auto rat = [this](engine::Vec2 at) {
              others.push_back(
                  engine::spawn(find<engine::SceneObject>("Mobs/Rat"), engine::Place{at}));
              return others.back()->get<Mob>();
            };
            const Ref<Mob> first = rat({0.9f, 0}), beside = rat({1.6f, 0.4f});
            frames(3);
            beside->HP = beside->hpMax = 10000;
            slay(*first);
            frames(60);
            return 10000 - beside->HP;
          }},
         {"Paralysis", Plus,
          [this] {
            Mob& enemy = foe();
            return percentOf(80, [&] {
              strike(enemy, 1);
              const bool stunned = enemy.BuffsContainsType(DebuffTypes::Stun);
              enemy.RemoveEffect(DebuffTypes::Stun);
              enemy.HP = enemy.HP_max();
              return stunned;
            });
          },
          40, 14, "CharacterHunter"},
         {"Wild Elements", PercentMore,
          [this] {
            return strike(foe({2, 0}), {c::DamageTypes::Fire, 100});
          },
          0, 0, "CharacterWizard"},
         {"Arcana", PercentMore,
          [this] {
            return strike(foe({2, 0}), {c::DamageTypes::Magic, 100});
          },
          0, 0, "CharacterNecromancer"},
         {"Swift Flight", PercentMore,
          [this] {
            player->characterSkillHolder_Spd.Activate(1, player, true);
            const auto arrow = engine::findFirst<ArrowController>();
            const engine::Vec2 from = arrow->object().position();
            frames(5);
            return (engine::Vec2(arrow->object().position()) - from).length();
          },
          0, 3, "CharacterArcher"}});
}

TEST_F(GearPowers, ofArmour) {
  using enum Says;
  const auto meter = [this](float (Creature::*value)() const) {
    return [=, this] {
      Mob& enemy = foe({0.9f, 0}, Kind::animal);
      strike(enemy);
      return (enemy.*value)();
    };
  };
  const auto shot = [this] {
    others.push_back(
        engine::spawn(find<engine::SceneObject>("Projectiles/Arrow"), engine::Place{{3, 3}}));
    return others.back()->get<ArrowController>();
  };
  const auto weakens = [this](DebuffTypes debuff) {
    return [=, this] {
      Mob& enemy = foe({1, 0}, Kind::humanoid);
      run.mobsAI = {enemy.get<AIController>()};
      frames(110);  // it is judged every two seconds
      return float(enemy.BuffsContainsType(debuff));
    };
  };
  const auto companion = [this]() -> MobPet& {
    const auto object = engine::createObject("companion");
    object->setActive(false);
    MobPet& pet = object->add<MobPet>();
    pet.ctrl = &object->add<AIController>();
    pet.HP = pet.hpMax = 100;
    pet.attackDamage = 10;
    player->Pets.push_back(object);
    others.push_back(object);
    hero->ApplyCompanionEquipmentBonuses(&pet);
    for (const auto& effect : hero->effectsForAllPets) pet.AddEffect(effect);
    return pet;
  };
  check("Armor Effect",
        {{"Grit", PercentLess, [this] { return taken(100, 200); }},
         {"Barbs", Plus, meter(&Creature::BleedCur), 2},
         {"Adder", OnlyThatItRises, meter(&Creature::PoisonCur)},
         {"Gorgon", Plus, meter(&Creature::PertificationCur)},
         {"Pack Leader", PercentMore, [=] { return float(companion().Damage()); }},
         {"Shepherd", Plus, [=] { return float(companion().armorMod_phys); }},
         {"Arrow Ward", PercentLess,
          [=, this] {
            return hit(*hero, 100,
                       {.critical = -100, .source = foe({4, 0}).ctrl, .arrowSource = shot()});
          }},
         {"Ghost Ward", PercentLess,
          [this] {
            Mob& ghost = foe();
            ghost.object().layer = engine::layers::number("MonNoBody");
            return taken();
          }},
         {"Battle Haste", PercentMore, [this] { return paceOf(true); }, 0, 1},
         {"Light Step", PercentMore, [this] { return paceOf(false); }, 0, 1},
         {"Bulwark", PercentLess, [this] { return taken(); }},
         {"Wrath", PercentMore, [this] { return float(hero->DamageFull()); }},
         {"Resilience", PercentLess,
          [this] {
            hero->AddEffect(find<Debuff>("eff_d_onAttack_slowdown"), {.pop = false});
            return hero->BuffsGet(DebuffTypes::Slowly)->time();
          }},
         {"Gourmet", PercentMore,
          [this] {
            hero->HP = 100;
            hero->AddEffect(find<SO_ItemUsable>("bread")->effect);
            return hero->HP - 100;
          }},
         {"Haggler", PercentMore, [] { return float(find<SO_Item>("winSword")->PriceSell()); }},
         {"Stench", OnlyThatItRises, weakens(DebuffTypes::ZombieStenchDebuff)},
         {"Dread", OnlyThatItRises, weakens(DebuffTypes::TerrorDebuff)},
         {"Serenity", OnlyThatItRises,
          [this] {
            hero->_attEndurance = 20;
            hero->HP = hero->HP_max();
            hero->ST = 500;
            frames(100);
            return hero->ST;
          }},
         {"Last Breath", PercentLess,
          [this] {
            hero->HP = 100;
            return priceOf("skill_strAtck");
          },
          50},
         {"Thrift", PercentLess, [this] { return priceOf("skill_strAtck"); }},
         {"Warm Blood", Plus, [this] { return hero->PertificationMaxFull(); }},
         {"Bloodsucker", OnlyThatItRises,
          [this] {
            if (!BloodManager::Instance) {
              BloodManager& blood = services->add<BloodManager>();
              blood.bloodTemplate = find<engine::SceneObject>("Objects/Puddle");
              blood.CreateBloodPool(5);
              frames(2);
            }
            BloodManager::Instance->SpawnBlood(BloodType::normal, place(player), 0);
            hero->HP = 100;
            frames(50);
            return hero->HP;
          }},
         {"Rebound", OnlyThatItRises,
          [=, this] {
            player->_creature->ctrl->Block(true);
            Mob& archer = foe();
            hit(*hero, 20, {.critical = -100, .source = archer.ctrl, .arrowSource = shot()});
            return float(engine::findAll<ArrowController>().size());
          }},
         {"Swordsman", PercentMore, [this] {
            hero->Weapon = engine::clone(find<SO_ItemWeapon>("gladius"));
            return float(hero->WeaponDamage());
          }}});
}

TEST_F(GearPowers, ofQuiversAndBooks) {
  using enum Says;
  const auto arrows = [this] {
    return percentOf(150,
                     [this] {
                       hero->ST = 1000;
                       player->characterSkillHolder_Spd.Activate(1, player, true);
                       return true;
                     }) *
               0 +
           float(engine::findAll<ArrowController>().size()) / 1.5f;
  };
  const auto weaponDamage = [this](const char* weapon) {
    return [=, this] {
      hero->Weapon = engine::clone(find<SO_ItemWeapon>(weapon));
      return float(hero->WeaponDamage());
    };
  };
  check("Armor Effect",
        {{"Twins", Plus, arrows, 0, 9, "CharacterArcher"},
         {"Ricochet", OnlyThatItRises,
          [this] {
            Mob& beside = foe({2.5f, 1.2f});
            Mob& first = foe({2.5f, 0});
            for (int i = 0; i < 40; ++i) strike(first, 1);
            frames(30);
            return beside.HP_max() - beside.HP;
          },
          0, 0, "CharacterArcher"},
         {"Skewer", OnlyThatItRises,
          [this] {
            Mob& behind = foe({4.2f, 0});
            Mob& first = foe({2.5f, 0});
            for (int i = 0; i < 40; ++i) strike(first, 1);
            frames(30);
            return behind.HP_max() - behind.HP;
          },
          0, 0, "CharacterArcher"},
         {"Hawk", OnlyThatItRises,
          [this] {
            player->playerTarget = &foe({5, 2});
            player->characterSkillHolder_Spd.Activate(1, player, true);
            frames(20);
            return engine::findFirst<ArrowController>()->object().position().y;
          },
          0, 0, "CharacterArcher"},
         {"Fire Shots", PercentMore, [this] { return float(hero->DamageFull()); }, 0, 0,
          "CharacterArcher"},
         {"Bowman", PercentMore, weaponDamage("longBow"), 0, 0, "CharacterArcher"},
         {"Cutthroat", PercentMore, weaponDamage("stiletto"), 0, 0, "CharacterHunter"},
         {"Staff Master", PercentMore, weaponDamage("crescentStaff"), 0, 0, "CharacterWizard"},
         {"Wand Master", PercentMore, weaponDamage("sickle"), 0, 0, "CharacterNecromancer"},
         {"Kinship", PercentLess, [this] { return priceOf("skill_wizFireball"); }, 0, 0,
          "CharacterWizard"},
         {"Formula", PercentLess, [this] { return priceOf("skill_wizLightblade"); }, 0, 0,
          "CharacterWizard"}});
}

TEST_F(GearPowers, ofRings) {
  using enum Says;
  const auto damage = [this] { return float(hero->DamageFull()); };
  const auto health = [this] { return hero->HP_max(); };
  const auto mana = [this] { return hero->ST_max(); };
  const auto skilled = [this](auto measure) {
    return [=, this] {
      hero->_attStrength = hero->_attEndurance = hero->_attIntelegence = hero->_attAgility = 20;
      hero->hpMax = hero->stMax = 0;
      hero->attackDamage = 0;
      return measure();
    };
  };
  const auto armoured = [this] {
    hero->Body = engine::clone(find<SO_ItemBody>("breastplate"));
    return hero->ArmorDefence().GetPhys();
  };
  const auto armed = [this](bool dice) {
    hero->Weapon = engine::clone(find<SO_ItemWeapon>("warHammer"));
    if (dice) hero->ringEff_disableMinMaxWeapDamage = false;
  };
  const auto best = [=, this] {
    armed(true);
    float most = 0;
    for (int i = 0; i < 3000; ++i) most = std::max(most, float(hero->WeaponDamage()));
    return most;
  };
  check("Ring Effect", {{"Might", PercentMore, skilled(damage)},
                        {"Hardiness", PercentMore, skilled(health)},
                        {"Insight", PercentMore, skilled(mana)},
                        {"Giant", PercentMore, health},
                        {"Spring", PercentMore, mana},
                        {"Ferocity", PercentMore, damage},
                        {"Harmony", PercentMore, health},
                        {"Harmony", PercentMore, mana},
                        {"Recklessness", PercentMore, damage},
                        {"Recklessness", PercentLess, armoured},
                        {"Caution", PercentMore, armoured},
                        {"Caution", PercentLess, damage, 9},
                        {"Ballast", PercentMore, armoured},
                        {"Ballast", PercentLess,
                         [=, this] {
                           armoured();
                           return paceOf(false);
                         },
                         3, 0.5f},
                        {"Purity", OnlyThatItRises, skilled([this] {
                           return hero->PoisonMaxFull() + hero->PertificationMaxFull();
                         })},
                        {"Ram", OnlyThatItRises,
                         [this] {
                           Mob& enemy = foe({0.7f, 0});
                           enemy.get<engine::Body>()->kind(engine::Body::Kind::Dynamic);
                           player->_direction = {-1, 0};
                           player->Roll();
                           frames(15);
                           return enemy.object().position().x;
                         }},
                        {"Gamble", PercentMore, best, 0, 3},
                        {"Precision", OnlyThatItRises,
                         [=, this] {
                           armed(true);
                           float sum = 0;
                           for (int i = 0; i < 300; ++i) sum += float(hero->WeaponDamage());
                           return sum;
                         }},
                        {"Evenness", PercentLess,
                         [=, this] {
                           armed(hero->Ring1->RingResultEffects.empty());
                           float least = 1000, most = 0;
                           for (int i = 0; i < 100; ++i) {
                             const float damage = float(hero->WeaponDamage());
                             least = std::min(least, damage);
                             most = std::max(most, damage);
                           }
                           return most - least;
                         },
                         100},
                        {"Veteran", OnlyThatItRises,
                         [=, this] {
                           hero->realLvl = 20;
                           run.curDungLvl = 5;
                           return float(hero->DamageMiddle());
                         }},
                        {"Old Guard", Plus,
                         [this] {
                           hero->realLvl = 20;
                           run.curDungLvl = 5;
                           return hero->ArmorDefence().GetPhys();
                         },
                         8}});
}

TEST_F(GearPowers, ofArtifacts) {
  using enum Says;
  const auto attribute = [this](int (Character::*value)() const) {
    return [=, this] { return float((*hero.*value)()); };
  };
  const auto blow = [this] { return hit(*hero, 100, {.critical = -100, .source = foe().ctrl}); };
  check("Artifact Effect",
        {{"Strength", Plus, attribute(&Character::Att_Strength)},
         {"Agility", Plus, attribute(&Character::Att_Agility)},
         {"Endurance", Plus, attribute(&Character::Att_Endurance)},
         {"Intelligence", Plus, attribute(&Character::Att_Intelegence)},
         {"Mending", Plus,
          [this] {
            hero->HP = 500;
            frames(500);
            return hero->HP - 500;
          },
          8, 0.2f},
         {"Tide", Plus,
          [this] {
            hero->ST = 500;
            frames(400);
            return hero->ST - 500;
          },
          10, 0.2f},
         {"Oil", OnlyThatItRises,
          [this] {
            hero->Body = engine::clone(find<SO_ItemBody>("spikedArmor"));
            return paceOf(false);
          }},
         {"Thorns", Plus,
          [this] {
            Mob& enemy = foe();
            hit(*hero, 100, {.critical = -100, .source = enemy.ctrl});
            return enemy.HP_max() - enemy.HP;
          },
          0, 4},
         {"Pack", Plus,
          [this] {
            const auto object = engine::createObject("companion");
            object->setActive(false);
            MobPet& pet = object->add<MobPet>();
            pet.ctrl = &object->add<AIController>();
            pet.hpMax = 100;
            others.push_back(object);
            for (const auto& effect : hero->effectsForAllPets) pet.AddEffect(effect);
            return pet.HP_max();
          }},
         {"Clear View", OnlyThatItRises,
          [this] {
            hero->Head = engine::clone(find<SO_ItemHead>("visoredHelm"));
            return hero->FOV_normal();
          }},
         {"Taxes", Plus,
          [this] {
            const int before = run.coinsCounter;
            others.push_back(
                engine::spawn(find<engine::SceneObject>("Drop_Coins"), engine::Place{{0.3f, 0}}));
            others.back()->get<ItemDrop>()->Value = 10;
            frames(150);
            return float(run.coinsCounter - before);
          }},
         {"Two Faces", PercentMore, blow},
         {"Two Faces", PercentMore, [this] { return float(hero->DamageFull()); }},
         {"Contrary", Plus,
          [this] {
            hero->HP = 500;
            const auto enemy = foe().ctrl;
            return percentOf(
                600, [&] { return hit(*hero, 100, {.critical = -100, .source = enemy}) < 0; });
          },
          0, 4},
         {"Traps", PercentLess,
          [this] {
            const auto trap = engine::createObject("trap");
            others.push_back(trap);
            return hit(*hero, 100, {.critical = -100, .source = &trap->add<TrapObject>()});
          }},
         {"Embers", OnlyThatItRises,
          [this] {
            hero->_attEndurance = 20;
            hero->hasTorchWeapon = true;
            hero->HP = 500;
            frames(100);
            return hero->HP;
          }},
         {"Empty Bowl", OnlyThatItRises,
          [this] {
            Mob& enemy = foe();
            for (int i = 0; i < 6; ++i) hit(*hero, 10, {.critical = -100, .source = enemy.ctrl});
            frames(30);
            return enemy.HP_max() - enemy.HP;
          }},
         {"Impatience", OnlyThatItRises,
          [this] {
            Mob& enemy = foe();
            player->characterSkillHolder_Str = {find<CharacterSkill>("skill_strAtck"), 1,
                                                CharacterStats::_null};
            fake::mouseButton(1, true);
            frames(200);
            const float lost = enemy.HP_max() - enemy.HP;
            fake::mouseButton(1, false);
            frames(20);
            return lost;
          }},
         {"Tempo", OnlyThatItRises,
          [this] {
            player->characterSkillHolder_Str = {find<CharacterSkill>("skill_strAtck"), 1,
                                                CharacterStats::_null};
            fake::mouseButton(1, true);
            int charging = 0;
            while (player->characterSkillHolder_Str.chargeCounter != -1 && charging < 400)
              frames(), ++charging;
            fake::mouseButton(1, false);
            frames(20);
            return -float(charging);
          }},
         {"Reach", OnlyThatItRises, [this] {
            float reach = 0;
            for (float at = 0.8f; at < 2.5f; at += 0.04f) {
              if (strike(foe({at, 0})) > 0) reach = at;
              engine::destroy(others.back());
              frames();
            }
            return reach;
          }}});
}

TEST_F(GearPowers, ofNecromancersBooks) {
  const auto summon = [this](int times) {
    player->characterSkillHolder_Spec = {find<CharacterSkill>("skill_necrSpec_Skeletons"), 5,
                                         CharacterStats::_null};
    for (int i = 0; i < times; ++i) {
      hero->ST = 1000;
      player->characterSkillHolder_Spec.Activate(1, player, true);
      frames(30);
    }
    std::erase(player->SpawnedMobs, nullptr);
    others.insert(others.end(), player->SpawnedMobs.begin(), player->SpawnedMobs.end());
    return player->SpawnedMobs.size();
  };
  newHero("CharacterNecromancer");
  const std::size_t usual = summon(8);
  newHero("CharacterNecromancer");
  putOn(Character::ItemCopy(find<SO_Item>("servantBook")));
  EXPECT_EQ(summon(8), usual + 1);
}

TEST_F(GearPowers, aLanternAddsItsLightToATorch) {
  newHero("CharacterWarrior");
  const auto brightness = [this] {
    float sum = 0;
    for (const auto& light : hero->object().getAllInChildren<engine::Light>())
      sum += light->intensity;
    return sum;
  };
  float before = brightness();
  for (const char* item : {"torch", "lantern"}) {
    hero->AddEffect(find<SO_ItemUsable>(item)->effect);
    EXPECT_GT(brightness(), before) << item;
    before = brightness();
  }
}

TEST_F(GearPowers, ofCurses) {
  const struct {
    const char* name;
    std::function<float()> harm;
    float scatter = 0.1f;
  } curses[] = {
      {"Weakness", [this] { return -float(hero->Att_Strength()); }},
      {"Clumsiness", [this] { return -float(hero->Att_Agility()); }},
      {"Frailty", [this] { return -float(hero->Att_Endurance()); }},
      {"Confusion", [this] { return -float(hero->Att_Intelegence()); }},
      {"Blindness",
       [this] {
         const Ref<Creature> enemy = &foe();
         return percentOf(3000, [&] { return player->CheckAttackMiss(enemy); });
       },
       1.5f},
      {"Daze",
       [this] {
         return percentOf(3000, [&] {
           taken();
           const bool isStunned = hero->BuffsContainsType(DebuffTypes::Stun);
           hero->RemoveEffect(DebuffTypes::Stun);
           return isStunned;
         });
       },
       1.5f},
      {"Exposure", [this] { return percentOf(3000, [&] { return taken(100, 0) > 120; }); }, 2.5f},
  };
  assets.eff_d_stun = find<Debuff>("eff_d_stun");
  for (const auto& [name, harm, scatter] : curses) {
    newHero("CharacterWarrior");
    const auto curse = find<ItemEffectCurse>(std::string("Curse - ") + name);
    const float before = harm();
    hero->AddCurses({curse});
    EXPECT_NEAR(harm() - before, curse->value, scatter) << name;
  }

  newHero("CharacterWarrior");
  hero->AddCurses({find<ItemEffectCurse>("Curse - Open Wounds")});
  taken();
  EXPECT_GT(hero->BleedCur(), 1);
  EXPECT_LT(hero->BleedCur(), hero->BleedMaxFull()) << "one wound alone is not enough";
}

// The second weapon lies in the hand as a shield, and both know its powers.
TEST_F(GearPowers, aSecondWeaponGivesThemOnce) {
  newHero("CharacterBerserker");
  const auto axe = [](const char* effect) {
    const auto made = as<SO_ItemWeapon>(Character::ItemCopy(find<SO_Item>("warAxe2")));
    const auto power = find<ItemEffectWeapon>(effect);
    made->effects = {power};
    made->effectsLvl[power] = 2;
    return made;
  };
  const float before = hero->damageMod_Value;
  putOn(axe("Weapon Effect - Torture"));
  putOn(axe("Weapon Effect - Sharpness"));
  ASSERT_TRUE(hero->ShieldWeapon);
  EXPECT_EQ(hero->damageMod_Value, before + 3);
  bag.UnequipItem(EquipmentSlots::Shield);
  EXPECT_FALSE(hero->ShieldWeapon);
  EXPECT_EQ(hero->damageMod_Value, before);
}

// Each thing that he wears may have the same power.
TEST_F(GearPowers, theSameOnAllThingsMakesNobodyInvincible) {
  for (const auto& [power, things] :
       {std::pair{"Arrow Ward", 3}, std::pair{"Ghost Ward", 2}, std::pair{"Resilience", 3}}) {
    const auto effect = find<ItemEffect>(std::string("Armor Effect - ") + power);
    EXPECT_LT(things * effect->customLvlValues.back(), 100) << power;
  }
  EXPECT_LT(3 * find<ItemEffectArtifact>("Artifact Effect - Traps")->value, 100);
}

TEST_F(GearPowers, noHagglerEarnsByBuyingBack) {
  newHero("CharacterWarrior");
  bag.SetCharacter(hero);
  hero->buff_itemsPriceMod =
      float(find<ItemEffect>("Armor Effect - Haggler")->customLvlValues.back());
  for (const auto& item : engine::resources::all<SO_Item>()) {
    bag.CurrentState = InventoryManager::InventoryStates::trade;
    const int gain = gainInBulk(bag, item);
    bag.CurrentState = InventoryManager::InventoryStates::buyback;
    EXPECT_LE(gain, item->PriceTradeBuyback()) << item->Name;
  }
}

TEST_F(GearPowers, aSecondGhostWardStillHides) {
  newHero("CharacterWarrior");
  const auto ward = find<Buff>("Effects/Gear/GhostWard");
  hero->AddEffect(ward, {.customValue = 15});
  hero->AddEffect(ward, {.customValue = 22});
  hero->RemoveEffect(ward, 15);
  EXPECT_TRUE(hero->ghostIgnore);
  hero->RemoveEffect(ward, 22);
  EXPECT_FALSE(hero->ghostIgnore);
}

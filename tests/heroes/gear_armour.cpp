// GearPowers: the powers of armour.
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/floor/blood.h"
#include "game/monsters/companion.h"
#include "gear_powers.h"
#include "measures.h"

using engine::resources::find;
using Kind = MobClassess;

std::vector<GearPowers::Power> GearPowers::ofArmour() {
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
      frames(110);  // auras check every two seconds
      return measures::percentOf([&] { return frames(), enemy.BuffsContainsType(debuff); });
    };
  };
  return {{"Grit", PercentLess, [this] { return taken(100, 200); }},
          {"Barbs", Plus, meter(&Creature::BleedCur), 2, 0.2f},
          {"Adder", OnlyThatItRises, meter(&Creature::PoisonCur)},
          {"Gorgon", Plus, meter(&Creature::PertificationCur), 0, 0.2f},
          {"Pack Leader", PercentMore, [this] { return float(companion().Damage()); }},
          {"Shepherd", Plus, [this] { return float(companion().armorMod_phys); }},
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
          {"Battle Haste", PercentMore,
           [this] {
             run.mobsAI = {foe({0, 9}).get<AIController>()};
             return pace();
           },
           0, 1},
          {"Light Step", PercentMore, [this] { return pace(); }, 0, 1},
          {"Bulwark", PercentLess, [this] { return taken(); }},
          {"Wrath", PercentMore, [this] { return strike(foe()); }},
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
          {"Stench", Plus, weakens(DebuffTypes::ZombieStenchDebuff), 100},
          {"Dread", Plus, weakens(DebuffTypes::TerrorDebuff), 100},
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
           }}};
}

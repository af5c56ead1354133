// GearPowers: simple values that many items can have, and effects that harm or help directly.
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/traps/trap.h"
#include "gear_powers.h"
#include "measures.h"

using engine::as;
using engine::resources::find;
using enum MobClassess;

static float rareOnes() {
  const auto sword = as<SO_ItemEquip>(Character::ItemCopy(find<SO_Item>("gladius")));
  return 100 - measures::percentOf([&] {
           sword->PriceNormal = 100;
           sword->ResetInitialization();
           sword->RandomQuality();
           return sword->Quality == Qualities::COMMON1;
         });
}

// The damage of a blow, in points of the hero's own damage.
float GearPowers::points() {
  Mob& enemy = measures::unarmoured(foe());
  const float blow = strike(enemy);
  ++hero->attackDamage;
  return blow / (strike(enemy) - blow);
}

// For values that must not grow on their own.
float GearPowers::gainsFrom(const char* sphere, float Character::*what) {
  hero->HP = hero->ST = 500;
  hero->hpRegModSkills = hero->stRegModSkills = 0;
  return picksUp(sphere, 0, what);
}

std::vector<GearPowers::Power> GearPowers::commonOfWeapons() {
  using enum Says;
  const auto against = [this](MobClassess kind) { return [=, this] { return strike(foe(kind)); }; };
  const auto meter = [this](float (Creature::*value)() const) {
    return [=, this] {
      Mob& enemy = foe(animal);
      enemy.BleedMax = enemy.PoisonMax = 100;
      strike(enemy);
      return (enemy.*value)();
    };
  };
  const auto blow = [this] { return strike(foe()); };
  const auto inPoints = [this] { return points(); };
  return {{"Animals", PercentMore, against(animal)},
          {"Humanoids", PercentMore, against(humanoid)},
          {"Undead", PercentMore, against(undead)},
          {"Bleeding", Plus, meter(&Creature::BleedCur), 0, 0.5f},
          {"Poison", Plus, meter(&Creature::PoisonCur), 0, 0.5f},
          {"Damage Fire", Plus, inPoints},
          {"Frost", Plus, inPoints},
          {"Lightning", Plus, inPoints},
          {"First Blow", PercentMore, blow},
          {"Full Health", PercentMore,
           [=, this] {
             hero->HP = hero->HP_max();
             return blow();
           }},
          {"Giants", PercentMore,
           [this] {
             Mob& enemy = foe();
             enemy.lvl = 100;
             return strike(enemy);
           }},
          {"Broad Blow", PercentMore,
           [this] {
             foe({0.8f, 0.4f});
             return strike(foe({0.8f, -0.2f}));
           },
           15},
          {"Life Thief", Plus,
           [this] {
             hero->HP = 500;
             slay(foe());
             return hero->HP;
           }},
          {"Piercing", PercentLess,
           [this] {
             const float whole = strike(measures::unarmoured(foe()));
             sendAway();
             return whole - strike(foe());
           }},
          {"Torture", Plus,
           [this] {
             Mob& enemy = foe();
             const float usual = strike(enemy);
             hero->criticalChance = 300;
             return 100 * strike(enemy) / usual;
           }},
          {"Stun", Plus,
           [this] {
             Mob& enemy = foe();
             return measures::percentOf([&] {
               hit(enemy, 1,
                   {.critical = -100, .source = player, .effects = hero->Weapon->effects});
               const bool stunned = enemy.BuffsContainsType(DebuffTypes::Stun);
               enemy.RemoveEffect(DebuffTypes::Stun);
               return stunned;
             });
           }},
          {"Raise Dead", OnlyThatItRises,
           [this] {
             const engine::LoadedDice lucky;
             slay(foe());
             return float(player->RessurectedSkeletons.size());
           },
           0, 0, "CharacterNecromancer"}};
}

std::vector<GearPowers::Power> GearPowers::commonOfArmour() {
  using enum Says;
  const auto from = [this](MobClassess kind) {
    return [=, this] { return hit(*hero, 100, {.critical = -100, .source = foe(kind).ctrl}); };
  };
  return {
      {"Animals", PercentLess, from(animal)},
      {"Demons", PercentLess, from(demon)},
      {"Humanoids", PercentLess, from(humanoid)},
      {"Undead", PercentLess, from(undead)},
      {"Traps", PercentLess,
       [this] { return hit(*hero, 100, {.critical = -100, .source = &trap()}); }},
      {"Asceticism", Plus,
       [this] {
         hero->ST = 500;
         taken();
         return hero->ST;
       }},
      {"Mirror", Plus,
       [this] {
         Mob& enemy = measures::unarmoured(foe());
         hit(*hero, 100, {.critical = -100, .source = enemy.ctrl});
         return enemy.HP_max() - enemy.HP;
       }},
      {"Stone Force", Plus,
       [this] {
         Mob& enemy = foe();
         return measures::percentOf([&] {
           taken(1);
           const bool stunned = enemy.BuffsContainsType(DebuffTypes::Stun);
           enemy.RemoveEffect(DebuffTypes::Stun);
           return stunned;
         });
       }},
      {"Dodge", Plus, [this] { return measures::percentOf([this] { return taken(100) == 0; }); }},
      {"Health", Plus, [this] { return hero->HP_max(); }},
      {"Mana", Plus, [this] { return hero->ST_max(); }},
      {"Poison Resistance", Plus, [this] { return hero->PoisonMaxFull(); }},
      {"Experience", PercentMore, [this] { return learns(); }},
      {"Gold", PercentMore, [this] { return picksUp("Drop_Coins", 100); }},
      {"Reinforcement", PercentMore,
       [this] {
         hero->Head = {};
         hero->Shield = {};
         return measures::armourOf(*hero).GetPhys();
       },
       0, 3},
      {"Shadow Step", OnlyThatItRises,
       [this] {
         player->_direction = {1, 0};
         player->Roll();
         frames(40);
         return place(player).x;
       }},
      {"Dark Tutor", PercentMore,
       [this] {
         learn(SkillType::SpecialSkill, "skill_necrSpec_Skeletons", 20);
         press(SkillType::SpecialSkill);
         return float(player->SpawnedMobs.back()->get<Mob>()->lvl);
       },
       0, 3, "CharacterNecromancer"}};
}

std::vector<GearPowers::Power> GearPowers::commonOfRings() {
  using enum Says;
  const auto recovers = [this](float Creature::*what) {
    return [=, this] {
      hero->hp_reg = hero->st_reg = 10;
      hero->HP = hero->ST = 500;
      frames(50);
      return (*hero).*what - 500;
    };
  };
  // Damage to a neighbour in ten seconds.
  const auto burnt = [this](MobClassess kind) {
    return [=, this] {
      Mob& enemy = measures::unarmoured(foe(kind));
      run.mobsAI = {enemy.get<AIController>()};
      frames(500);
      return enemy.HP_max() - enemy.HP;
    };
  };
  return {
      {"Damage", Plus, [this] { return points(); }},
      {"Defence", Plus, [this] { return measures::armourOf(*hero).GetPhys(); }},
      {"Elemental Defence", Plus, [this] { return measures::armourOf(*hero).armor_elemental; }},
      {"Magic Defence", Plus, [this] { return measures::armourOf(*hero).armor_magic; }},
      {"Health", Plus, [this] { return hero->HP_max(); }},
      {"Mana", Plus, [this] { return hero->ST_max(); }},
      {"Experience", PercentMore, [this] { return learns(); }},
      {"Fight Speed", PercentMore, [this] { return hero->AttackSpeed(1, true); }},
      {"Speed", PercentMore, [this] { return pace(); }, 0, 1},
      {"Healing", PercentMore, recovers(&Creature::HP), 0, 1},
      {"Meditation", PercentMore, recovers(&Creature::ST), 0, 1},
      {"Gold", Plus, [this] { return picksUp("Drop_Coins", 10); }},
      {"Spheres", Plus, [this] { return gainsFrom("Drop_EatST", &Character::ST); }},
      {"Snake", Plus, [this] { return measures::percentOf([this] { return taken(100) == 0; }); }},
      {"Steel", OnlyThatItRises,
       [this] {
         frames(50 * 20);
         return -taken(10);
       }},
      {"Flames", Plus,
       [this] {
         Mob& enemy = measures::unarmoured(foe());
         const float wound = hit(*hero, 100, {.critical = -100, .source = enemy.ctrl});
         return 100 * (enemy.HP_max() - enemy.HP) / wound;
       }},
      {"Cold", PercentLess,
       [this] {
         const auto enemy = foe().get<AIController>();
         run.mobsAI = {enemy};
         frames(110);
         float way = 0;
         for (int i = 0; i < 400; ++i) {
           frames();
           way += enemy->speed_modSlowly;
         }
         return way;
       }},
      {"Fortune", PercentMore,
       [this] { return isAmongFriends ? friends_game::measure(rareOnes) : rareOnes(); }, 0, 6},
      {"Mastery", Plus,
       [this] {
         return float(player->characterSkillHolder_Spd.GetLvlFull(hero, SkillType::SpeedAttack));
       }},
      {"Skill", Plus,
       [this] {
         return float(player->characterSkillHolder_Spd.GetLvlFull(hero, SkillType::SpeedAttack));
       }},
      {"Dawn", OnlyThatItRises, burnt(undead)},
      {"Judgement", OnlyThatItRises, burnt(humanoid)},
      {"Smoke", OnlyThatItRises, burnt(humanoid)},
      {"Bones", OnlyThatItRises, [this] {
         const engine::LoadedDice lucky;
         slay(foe());
         frames(3);
         return float(player->Pets.size());
       }}};
}

std::vector<GearPowers::Power> GearPowers::commonOfArtifacts() {
  using enum Says;
  return {{"Damage", Plus, [this] { return points(); }},
          {"Health", Plus, [this] { return hero->HP_max(); }},
          {"Mana", Plus, [this] { return hero->ST_max(); }},
          {"Speed", PercentMore, [this] { return pace(); }, 0, 1},
          {"Sight", OnlyThatItRises, [this] { return hero->FOV_normal(); }}};
}

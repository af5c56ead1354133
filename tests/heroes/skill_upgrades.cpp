#include "skill_upgrades.h"

#include "engine/core/loaded_dice.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/skills/character_skill.h"

void SkillUpgrades::check(const Row& row) {
  SCOPED_TRACE(row.skill + (" at level " + std::to_string(row.lvl)));
  float measured[2];
  for (const bool isGrown : {false, true}) {
    newHero(row.hero);
    const auto skill = engine::resources::find<CharacterSkill>(row.skill);
    learn(skill->mainSkillSlot, row.skill, isGrown ? row.lvl : row.lvl - 1);
    measured[isGrown] = row.measure();
  }
  expect(row.says, measured[0], measured[1], row.promised, row.scatter);
}

std::vector<SkillUpgrades::Row> SkillUpgrades::rows() {
  using enum Says;
  // Compares with a blow without the upgrade, because each level makes that stronger, too.
  const auto beside = [this](auto usual, auto special) {
    return [=, this] {
      const float before = usual();
      while (!others.empty()) sendAway();
      return 100 * special() / before;
    };
  };
  const auto by = [this](SkillType slot) { return [=, this] { return strike(foe(), slot); }; };
  const auto spd = by(SkillType::SpeedAttack);
  const auto grown = [this](int ResistStruct::*other, bool dies) {
    return [=, this] {
      Mob& victim = deafTo({other});
      const float first = strike(victim);
      if (dies) {
        frames(400);  // until the bonus has ended
        victim.HP = 1;
        press();
      }
      return 100 * strike(dies ? deafTo({other}) : victim) / first;
    };
  };
  const auto price = [this] {
    Mob& victim = foe();
    hero->stRegModSkills = 0;
    const auto cost = [&] {
      hero->ST = 500;
      strike(victim);
      return 500 - hero->ST;
    };
    const float first = cost();
    return 100 * cost() / first;
  };
  const auto projectiles = [this] {
    foe({6, 0});
    std::size_t most = 0;
    fake::mouseButton(0, true);
    for (int i = 0; i < 30; ++i) {
      frames();
      most = std::max(most, engine::findAll<ArrowController>().size());
      fake::mouseButton(0, false);
    }
    return float(most);
  };
  const auto summons = [this] {
    for (int i = 0; i < 12; ++i) {
      hero->ST = hero->ST_max();
      press(SkillType::SpecialSkill);
    }
    std::erase_if(player->SpawnedMobs, [](const auto& one) { return !one || !one->isActive(); });
    return float(player->SpawnedMobs.size());
  };
  // Whether the skill can cause any of these effects.
  const auto ailing = [this](SkillType slot, std::vector<const char*> debuffs) {
    return [=, this] {
      Mob& victim = foe();
      const engine::LoadedDice lucky;
      press(slot);
      return float(std::ranges::any_of(debuffs, [&](const char* debuff) {
        return victim.BuffsContainsType(engine::resources::find<Debuff>(debuff)->debuffType);
      }));
    };
  };
  const auto healed = [this] {
    hero->hp_reg = 1;
    hero->HP = 500;
    frames(60);
    return hero->HP - 500;
  };
  const auto slowed = [this] {
    Mob& victim = foe();
    victim.BleedMax = 1;  // some upgrades only work on open wounds
    strike(victim);
    return victim.ctrl->speed_modSlowly;
  };
  return {
      {"CharacterWarrior", "skill_spdAtckDmg", 10, PercentLess, slowed, 30},
      {"CharacterArcher", "skill_spcArchHide", 6, OnlyThatItRises,
       [=, this] {
         press(SkillType::SpecialSkill);
         return healed();
       }},
      {"CharacterBerserker", "skill_bersStrRotate", 12, OnlyThatItRises,
       [=, this] {
         fake::mouseButton(int(SkillType::StrengthSkill), true);
         frames(30);
         const float gain = healed();
         fake::mouseButton(int(SkillType::StrengthSkill), false);
         return gain;
       }},
      {"CharacterArcher", "skill_spcArchHide", 8, PercentMore,
       [this] {
         foe();
         press(SkillType::SpecialSkill);
         press();  // ends hiding
         return hero->AttackSpeed(1, true);
       },
       15},
      {"CharacterArcher", "skill_spcArchHide", 12, OnlyThatItRises,
       [this] {
         Mob& victim = foe({4, 0});
         press(SkillType::SpecialSkill);
         fake::mouseButton(0, true);
         while (!engine::findFirst<ArrowController>()) frames();
         fake::mouseButton(0, false);
         victim.object().position(start + engine::Vec2(4, 0.9f));  // the victim steps aside
         frames(10);
         return engine::findFirst<ArrowController>()->object().position().y;
       }},
      {"CharacterArcher", "skill_strArchThrough", 8, Plus,
       [this] {
         Mob &first = foe({2.5f, 0}), &second = foe({4, 0});
         const float before = second.HP;
         const float one = strike(first, SkillType::StrengthSkill);
         return 100 * (before - second.HP) / one;
       },
       10, 3},
      {"CharacterHunter", "skill_huntAtckBlood", 6, PercentLess, slowed, 20},
      {"CharacterHunter", "skill_huntAtckBlood", 12, Plus,
       [this] {
         Mob& victim = foe();
         hero->HP = 500;
         press();
         victim.HP = 1;
         press();
         return hero->HP;
       },
       2},
      {"CharacterHunter", "skill_huntSpecStep", 20, PercentMore,
       [this] {
         Mob& victim = foe({4.5f, 0});
         aim({4.5f, 0});
         return strike(victim, SkillType::SpecialSkill);
       },
       130, 30},  // at least doubled beyond four cells
      {"CharacterHunter", "skill_huntSpecSign", 12, OnlyThatItRises,
       ailing(SkillType::SpecialSkill, {"boundPrey"})},
      {"CharacterNecromancer", "skill_necrSpd_Soul", 6, OnlyThatItRises,
       ailing(SkillType::SpeedAttack, {"madness"})},
      {"CharacterNecromancer", "skill_necrSpd_DarkSphere", 12, OnlyThatItRises,
       ailing(SkillType::SpeedAttack, {"skillSlow", "skillStun", "madness"})},
      {"CharacterHunter", "skill_huntAtckRange", 8, OnlyThatItRises,
       beside(
           [this] {
             Mob& victim = foe();
             victim.Armor = 0;
             return strike(victim);
           },
           spd)},
      {"CharacterHunter", "skill_huntAtckRange", 10, OnlyThatItRises,
       beside(spd, [this] { return strike(foe(MobClassess::animal)); })},
      {"CharacterHunter", "skill_huntAtckRange", 12, OnlyThatItRises,
       [this] {
         Mob& victim = foe(MobClassess::animal);
         hero->stRegModSkills = 0;
         hero->ST = 500;
         victim.HP = 1;
         press();
         return hero->ST;
       }},
      {"CharacterHunter", "skill_huntAtckSpd", 10, OnlyThatItRises,
       beside(spd,
              [this] {
                Mob& victim = foe();
                victim.HP = 0.3f * victim.HP_max();
                return strike(victim);
              })},
      {"CharacterBerserker", "skill_bersAtckBloodMP", 8, OnlyThatItRises,
       [this] {
         Mob& victim = foe();
         hero->HP = 500;
         victim.HP = 1;
         press();
         return hero->HP;
       }},
      {"CharacterBerserker", "skill_bersAtckBloodMP", 8,
       Itself,  // a kill must give no more than a wound
       [this] {
         Mob& victim = foe();
         hero->stRegModSkills = 0;
         const auto paid = [this] { return hero->ST = 500, press(), hero->ST; };
         const float wound = paid();
         victim.HP = 1;
         return paid() - wound;
       }},
      {"CharacterBerserker", "skill_bersAtckDefence", 8, OnlyThatItRises,
       beside(
           [this] {
             Mob& victim = foe();
             victim.ArmorType = c::ArmorTypes::Magic;
             return strike(victim);
           },
           spd)},
      {"CharacterBerserker", "skill_bersAtckStun", 10, OnlyThatItRises,
       beside(spd,
              [this] {
                hero->HP = 100;
                return strike(foe());
              })},
      {"CharacterBerserker", "skill_bersStrRangeOnce", 15, Plus,
       [this] {
         Mob& victim = foe();
         victim.HP = 0.1f * victim.HP_max();
         const engine::Ref<Mob> survivor = &victim;
         strike(victim, SkillType::StrengthSkill);
         return float(!survivor || !survivor->alive);
       },
       1},
      {"CharacterWizard", "skill_wizFireball", 6, Plus, grown(&ResistStruct::magic, false), 8, 1},
      {"CharacterWizard", "skill_wizFireball", 6, Plus, grown(&ResistStruct::magic, true), 8, 1},
      {"CharacterWizard", "skill_wizFireball", 12, Plus, price, -10, 1},
      {"CharacterWizard", "skill_wizLightball", 6, Plus, grown(&ResistStruct::magic, false), 8, 1},
      {"CharacterWizard", "skill_wizLightball", 12, Plus, price, -10, 1},
      {"CharacterWizard", "skill_wizLightblade", 6, Plus, grown(&ResistStruct::fire, false), 8, 1},
      {"CharacterWizard", "skill_wizLightblade", 12, Plus, price, -10, 1},
      {"CharacterNecromancer", "skill_necrSpd_Soul", 12, Plus, projectiles, 1},
      {"CharacterNecromancer", "skill_necrSpd_Soul", 25, Plus, projectiles, 1},
      {"CharacterNecromancer", "skill_necrSpec_Skeletons", 6, Plus, summons, 1},
      {"CharacterNecromancer", "skill_necrSpec_Skeletons", 15, Plus, summons, 1},
      {"CharacterNecromancer", "skill_necrSpec_Skeletons", 25, Plus, summons, 1},
      {"CharacterNecromancer", "skill_necrSpec_Zombies", 12, Plus, summons, 1},
      {"CharacterNecromancer", "skill_necrSpec_Zombies", 20, Plus, summons, 1},
      {"CharacterNecromancer", "skill_necrSpec_Archers", 8, Plus, summons, 1},
      {"CharacterNecromancer", "skill_necrSpec_Archers", 16, Plus, summons, 2},
  };
}

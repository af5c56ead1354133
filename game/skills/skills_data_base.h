#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/dictionary.h"
#include "game/skills/effects/injector.h"
#include "game/skills/holder.h"
#include "game/skills/kinds.h"

// All skills, and the icons for the lines of their descriptions.
class SkillsDataBase : public engine::Component {
 public:
  using SkillStatsIcons =
      SerializedDictionary<SkillDamageInjectContainer::InjectTypes, engine::Ref<engine::Picture>>;
  using AmmoStatsIcons = SerializedDictionary<SkillDamageInjectContainer::InjectAmmoTypes,
                                              engine::Ref<engine::Picture>>;
  using SummonStatsIcons = SerializedDictionary<SkillDamageInjectContainer::InjectSummonTypes,
                                                engine::Ref<engine::Picture>>;
  using DamageTypeStatsIcons = SerializedDictionary<c::DamageTypes, engine::Ref<engine::Picture>>;
  using ArmorTypeStatsIcons = SerializedDictionary<c::ArmorTypes, engine::Ref<engine::Picture>>;
  using StatusIcons =
      SerializedDictionary<SkillDamageInjectContainer::StatEffects, engine::Ref<engine::Picture>>;

  // The skills of one class, by slot. Saves store indices, so the order must not change.
  struct CharacterSkillsData {
    std::vector<SkillHolder> skills_Speed = std::vector<SkillHolder>(3);
    std::vector<SkillHolder> skills_Power = std::vector<SkillHolder>(3);
    std::vector<SkillHolder> skills_Special = std::vector<SkillHolder>(3);

    void Load();
  };

  CharacterSkillsData skills_warrior;
  CharacterSkillsData skills_archer;
  CharacterSkillsData skills_wizard;
  CharacterSkillsData skills_hunter;
  CharacterSkillsData skills_berserk;
  CharacterSkillsData skills_necrom;
  std::vector<SkillHolder> otherSkills;  // from items, perks and the like
  std::map<std::string, engine::Ref<CharacterSkill>> cachedSkills;

  std::vector<engine::Ref<SO_Skill>> WarriorSkills;      // not read
  std::vector<engine::Ref<SO_Skill>> ArcherSkills;       // not read
  std::vector<engine::Ref<SO_Skill>> WizardSkills;       // not read
  std::vector<engine::Ref<SO_Skill>> HunterSkills;       // not read
  std::vector<engine::Ref<SO_Skill>> BerserkerSkills;    // not read
  std::vector<engine::Ref<SO_Skill>> NecromancerSkills;  // not read

  SkillStatsIcons skillStatsIcons;
  AmmoStatsIcons ammoStatsIcons;
  SummonStatsIcons summonStatsIcon;
  DamageTypeStatsIcons dmgTypeIcons;
  ArmorTypeStatsIcons armorTypeIcons;
  StatusIcons statusIcons;

  void Load();
  std::vector<engine::Ref<CharacterSkill>> GetAllSkills() const;
  // `ID` is the asset's name, as peers send it.
  engine::Ref<CharacterSkill> GetSkill(const std::string& ID);
  engine::Ref<CharacterSkill> GetRandomSkill(CharacterClasses charClass, SkillType skillType) const;
};

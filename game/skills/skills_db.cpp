#include "game/skills/skills_data_base.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(SkillsDataBase::CharacterSkillsData, skills_Speed, skills_Power, skills_Special)

COMPONENT(SkillsDataBase, skills_warrior, skills_archer, skills_wizard, skills_hunter,
          skills_berserk, skills_necrom, otherSkills, WarriorSkills, ArcherSkills, WizardSkills,
          HunterSkills, BerserkerSkills, NecromancerSkills, skillStatsIcons, ammoStatsIcons,
          summonStatsIcon, dmgTypeIcons, armorTypeIcons, statusIcons)

void SkillsDataBase::CharacterSkillsData::Load() { UNBUILT(); }

void SkillsDataBase::Load() { UNBUILT(); }

std::vector<engine::Ref<CharacterSkill>> SkillsDataBase::GetAllSkills() const { return UNBUILT(); }

engine::Ref<CharacterSkill> SkillsDataBase::GetSkill(const std::string& ID) { return UNBUILT(); }

engine::Ref<CharacterSkill> SkillsDataBase::GetRandomSkill(CharacterClasses charClass,
                                                           SkillType skillType) const {
  return UNBUILT();
}

#include "game/skills/skills_data_base.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "game/skills/character_skill.h"

RECORD(SkillsDataBase::CharacterSkillsData, skills_Speed, skills_Power, skills_Special)

COMPONENT(SkillsDataBase, skills_warrior, skills_archer, skills_wizard, skills_hunter,
          skills_berserk, skills_necrom, otherSkills, WarriorSkills, ArcherSkills, WizardSkills,
          HunterSkills, BerserkerSkills, NecromancerSkills, skillStatsIcons, ammoStatsIcons,
          summonStatsIcon, dmgTypeIcons, armorTypeIcons, statusIcons)

using engine::Ref;

namespace {

using ClassSkills = SkillsDataBase::CharacterSkillsData;

// In the order of CharacterClasses and SkillType
constexpr ClassSkills SkillsDataBase::*classes[] = {
    &SkillsDataBase::skills_warrior, &SkillsDataBase::skills_archer,
    &SkillsDataBase::skills_wizard,  &SkillsDataBase::skills_hunter,
    &SkillsDataBase::skills_berserk, &SkillsDataBase::skills_necrom};
constexpr std::vector<SkillHolder> ClassSkills::*slots[] = {
    &ClassSkills::skills_Speed, &ClassSkills::skills_Power, &ClassSkills::skills_Special};

}  // namespace

void SkillsDataBase::CharacterSkillsData::Load() {
  for (const auto slot : slots)
    for (SkillHolder& holder : this->*slot) holder.LoadSkill();
}

void SkillsDataBase::Load() {
  for (const auto skills : classes) (this->*skills).Load();
}

std::vector<Ref<CharacterSkill>> SkillsDataBase::GetAllSkills() const {
  std::vector<Ref<CharacterSkill>> all;
  for (const auto skills : classes)
    for (const auto slot : slots)
      for (const SkillHolder& holder : this->*skills.*slot) all.push_back(holder.skill);
  return all;
}

Ref<CharacterSkill> SkillsDataBase::GetSkill(const std::string& ID) {
  if (const auto known = cachedSkills.find(ID); known != cachedSkills.end()) return known->second;
  std::vector<Ref<CharacterSkill>> all = GetAllSkills();
  for (const SkillHolder& holder : otherSkills) all.push_back(holder.skill);
  for (const Ref<CharacterSkill>& skill : all)
    if (skill && skill->name == ID) return cachedSkills[ID] = skill;
  return {};
}

Ref<CharacterSkill> SkillsDataBase::GetRandomSkill(CharacterClasses charClass,
                                                   SkillType skillType) const {
  const auto hero = static_cast<std::size_t>(charClass), slot = static_cast<std::size_t>(skillType);
  if (hero >= std::size(classes) || slot >= std::size(slots)) return {};
  const std::vector<SkillHolder>& skills = this->*classes[hero].*slots[slot];
  return skills.empty() ? nullptr : engine::random().pick(skills).skill;
}

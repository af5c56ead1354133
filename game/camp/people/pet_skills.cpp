#include "game/camp/people/pet_skills.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(PetSkillEffect, index, effectType, newBehaviors, newBehaviors2, addEffectPassive,
       passiveType, passiveValue, customType, customValue, debuff)
RECORD(PetSkillLvl, index, price_skillPoints, price_gems, effects)
ASSET(PetSkill, identifier, _uniqueID, _skillTitle, _skillDescription, skillIcon, effectLvls,
      defaultAvailable, enabledInGameSkill, conditions, incompatibleSkills)
ASSET(PetSkillsDB, allSkills)

engine::Ref<PetSkillsDB> PetSkillsDB::_instance;

int PetSkillEffect::GetValue() const {
  return effectType == EffectType::CustomType          ? customValue
         : effectType == EffectType::PassiveSkillsType ? passiveValue
                                                       : 0;
}

void PetSkillEffect::ChangeValue(int increment) {
  if (effectType == EffectType::CustomType) customValue += increment;
  if (effectType == EffectType::PassiveSkillsType) passiveValue += increment;
}

bool PetSkill::CheckConditions() const { return UNBUILT(); }

bool PetSkill::IsAvailable() const { return UNBUILT(); }

void PetSkill::Activate() { UNBUILT(); }

int PetSkill::GetPricePoints(int lvl) const { return UNBUILT(); }

int PetSkill::GetPriceGems(int lvl) const { return UNBUILT(); }

bool PetSkill::CanUpgrade(int lvl, int classIndex) const { return UNBUILT(); }

void PetSkill::ActivateEffects(engine::Ref<MobPet> pet, int lvl) const { UNBUILT(); }

void PetSkill::RemoveEffects(engine::Ref<MobPet> pet, int lvl) const { UNBUILT(); }

std::string PetSkill::GetTitle(int lvl) const { return UNBUILT(); }

std::string PetSkill::GetDescription(int lvl) const { return UNBUILT(); }

engine::Ref<PetSkillsDB> PetSkillsDB::Instance() { return UNBUILT(); }

void PetSkillsDB::Load() { UNBUILT(); }

std::vector<engine::Ref<PetSkill>> PetSkillsDB::GetAllSkills(bool onlyAvailables) const {
  return UNBUILT();
}

std::vector<engine::Ref<PetSkill>> PetSkillsDB::GetAvailableSkills() const { return UNBUILT(); }

engine::Ref<PetSkill> PetSkillsDB::GetByIndex(int index) const { return UNBUILT(); }

engine::Ref<PetSkill> PetSkillsDB::GetByIdentifier(const std::string& id) const {
  return UNBUILT();
}

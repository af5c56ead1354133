#include "game/monsters/companion.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(MobPet, petType, petMaster, petSkillDefault, allSkillsLvls, ressurectionCounter,
          companionType, petBehaviour, defaultSpeedMove, defaultRangeZone, _immortalReleasedControl,
          _goldCollectSpeedActive)

void PetPassiveSkills::SetSkill(engine::Ref<MobPet> pet, engine::Ref<PetSkill> skill, int level,
                                int slot) {
  UNBUILT();
}

int PetPassiveSkills::GetValue(PerkEffectTypes type) const { return UNBUILT(); }

int PetPassiveSkills::GetValue(PetBonusTypes type) const { return UNBUILT(); }

void PetPassiveSkills::AddParams(PerkEffectTypes type, int value) { UNBUILT(); }

void PetPassiveSkills::AddParams(PetBonusTypes type, int value) { UNBUILT(); }

int PetPassiveSkills::GetSkillLvl(engine::Ref<PetSkill> skill) const { return UNBUILT(-1); }

bool PetPassiveSkills::Contains(engine::Ref<PetSkill> skill) const { return UNBUILT(); }

bool PetPassiveSkills::Contains(PetBonusTypes type) const { return UNBUILT(); }

engine::Ref<Debuff> PetPassiveSkills::GetDebuff(int index) const { return UNBUILT(); }

void PetPassiveSkills::RemoveSkillParams(engine::Ref<MobPet> pet, engine::Ref<PetSkill> skill,
                                         int level) {
  UNBUILT();
}

std::vector<engine::Ref<PetSkill>> MobPet::GetPetSkills() const {
  return petSkillsSystem ? petSkillsSystem->GetSkills() : std::vector<engine::Ref<PetSkill>>();
}

std::vector<int> MobPet::GetPetSkillsLvls() const {
  return petSkillsSystem ? petSkillsSystem->GetLvls() : std::vector<int>();
}

void MobPet::ChangeBegaviour(PetBehaviours mode, bool silent) { UNBUILT(); }

std::string MobPet::GetPetBehNotification(PetBehaviours mode) { return UNBUILT(); }

std::string MobPet::GetPetSkillsID(bool all) const { return UNBUILT(); }

void MobPet::ClearPetSkillsData() { UNBUILT(); }

void MobPet::LoadPetSkills() { UNBUILT(); }

void MobPet::SetPetSkill(int slot, engine::Ref<PetSkill> skill, int level) { UNBUILT(); }

void MobPet::DisableAllSkills() { UNBUILT(); }

void MobPet::SavePetSkills() { UNBUILT(); }

bool MobPet::TryRessurect() { return UNBUILT(); }

void MobPet::StopPetsImmortal() { UNBUILT(); }

void MobPet::ChangeRessurectionCounter(int count) { UNBUILT(); }

void MobPet::UpdatePetPreview() { UNBUILT(); }

void MobPet::ActivateGoldCollectSpeed(bool active) { UNBUILT(); }

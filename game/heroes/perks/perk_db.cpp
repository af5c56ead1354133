#include "game/heroes/perks/perk_db.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(PassiveSkillWrapper, skill, enabled)

RECORD(OneTimeBonusWrapper, bonus, enabled)

ASSET(PassiveSkillsDatabase, skillsDB, savingBonusesDB, skillsDBWrapped, savingBonusesDBWrapped,
      migrationCompleted)

engine::Ref<PassiveSkillsDatabase> PassiveSkillsDatabase::Instance() { return UNBUILT(); }

std::vector<engine::Ref<PassiveSkill>> PassiveSkillsDatabase::GetSkillsArray() { return UNBUILT(); }

std::vector<engine::Ref<OneTimeBonus>> PassiveSkillsDatabase::GetBonusesArray() {
  return UNBUILT();
}

std::vector<engine::Ref<PassiveSkill>> PassiveSkillsDatabase::GetEnabledSkillsArray() {
  return UNBUILT();
}

std::vector<engine::Ref<OneTimeBonus>> PassiveSkillsDatabase::GetEnabledBonusesArray() {
  return UNBUILT();
}

std::vector<PassiveSkillWrapper> PassiveSkillsDatabase::GetAllSkillWrappers() { return UNBUILT(); }

std::vector<OneTimeBonusWrapper> PassiveSkillsDatabase::GetAllBonusWrappers() { return UNBUILT(); }

std::vector<engine::Ref<PassiveSkill>> PassiveSkillsDatabase::GetAvailablePerksList(
    const Character& character) {
  return UNBUILT();
}

engine::Ref<PassiveSkill> PassiveSkillsDatabase::GetPassiveSkill(int id) { return UNBUILT(); }

engine::Ref<OneTimeBonus> PassiveSkillsDatabase::GetOneTimeBonus(int id) { return UNBUILT(); }

std::optional<PassiveSkillWrapper> PassiveSkillsDatabase::GetSkillWrapper(int id) {
  return UNBUILT();
}

std::optional<OneTimeBonusWrapper> PassiveSkillsDatabase::GetBonusWrapper(int id) {
  return UNBUILT();
}

int PassiveSkillsDatabase::GetSkillID(const PassiveSkill& skill) { return UNBUILT(-1); }

int PassiveSkillsDatabase::GetOneTimeBonusID(const OneTimeBonus& bonus) { return UNBUILT(-1); }

void PassiveSkillsDatabase::SetSkillEnabled(int id, bool enabled) { UNBUILT(); }

void PassiveSkillsDatabase::SetBonusEnabled(int id, bool enabled) { UNBUILT(); }

bool PassiveSkillsDatabase::IsSkillEnabled(int id) { return UNBUILT(true); }

bool PassiveSkillsDatabase::IsBonusEnabled(int id) { return UNBUILT(true); }

void PassiveSkillsDatabase::MigrateToWrappedArrays() { UNBUILT(); }

void PassiveSkillsDatabase::CheckMigrationStatus() const { UNBUILT(); }

void PassiveSkillsDatabase::ResetMigration() { UNBUILT(); }

#pragma once

#include <optional>
#include <vector>

#include "engine/core/asset.h"
#include "game/heroes/forward.h"

struct PassiveSkillWrapper {
  engine::Ref<PassiveSkill> skill;
  bool enabled = true;
};

struct OneTimeBonusWrapper {
  engine::Ref<OneTimeBonus> bonus;
  bool enabled = true;
};

// All perks and bonuses. Saves store their indices, so new ones must be added at the end.
class PassiveSkillsDatabase : public engine::Asset {
 public:
  static engine::Ref<PassiveSkillsDatabase> Instance();  // loaded when first needed

  // Before migrationCompleted, the plain lists are used, and then the wrapped ones.
  std::vector<engine::Ref<PassiveSkill>> skillsDB;
  std::vector<engine::Ref<OneTimeBonus>> savingBonusesDB;
  std::vector<PassiveSkillWrapper> skillsDBWrapped;
  std::vector<OneTimeBonusWrapper> savingBonusesDBWrapped;
  bool migrationCompleted = false;

  // Lists, sorted by id
  static std::vector<engine::Ref<PassiveSkill>> GetSkillsArray();
  static std::vector<engine::Ref<OneTimeBonus>> GetBonusesArray();
  static std::vector<engine::Ref<PassiveSkill>> GetEnabledSkillsArray();
  static std::vector<engine::Ref<OneTimeBonus>> GetEnabledBonusesArray();
  static std::vector<PassiveSkillWrapper> GetAllSkillWrappers();
  static std::vector<OneTimeBonusWrapper> GetAllBonusWrappers();
  static std::vector<engine::Ref<PassiveSkill>> GetAvailablePerksList(const Character& character);

  // By id; empty if it does not exist
  static engine::Ref<PassiveSkill> GetPassiveSkill(int id);
  static engine::Ref<OneTimeBonus> GetOneTimeBonus(int id);
  static std::optional<PassiveSkillWrapper> GetSkillWrapper(int id);
  static std::optional<OneTimeBonusWrapper> GetBonusWrapper(int id);
  static int GetSkillID(const PassiveSkill& skill);
  static int GetOneTimeBonusID(const OneTimeBonus& bonus);

  // Enabling and disabling
  static void SetSkillEnabled(int id, bool enabled);
  static void SetBonusEnabled(int id, bool enabled);
  static bool IsSkillEnabled(int id);
  static bool IsBonusEnabled(int id);

  // For developers
  void MigrateToWrappedArrays();
  void CheckMigrationStatus() const;
  void ResetMigration();
};

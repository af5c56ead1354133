#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/camp/forward.h"
#include "game/camp/kinds.h"
#include "game/camp/people/pet_skills.h"
#include "game/combat/forward.h"
#include "game/heroes/forward.h"
#include "game/monsters/forward.h"
#include "game/monsters/mob.h"
#include "game/ui/result/unlock_data.h"

enum class PetBehaviours : int;

// The skills of a companion, and the totals of their bonuses.
class PetPassiveSkills {
 public:
  static constexpr int PET_SKILLS_MAX = 5;

  std::vector<engine::Ref<PetSkill>> activeSkills =
      std::vector<engine::Ref<PetSkill>>(PET_SKILLS_MAX);
  std::vector<int> skillLvls = std::vector<int>(PET_SKILLS_MAX, -1);  // -1: empty slot
  std::vector<PetSkillEffect> skillsEffects;                          // one per kind of bonus

  const std::vector<engine::Ref<PetSkill>>& GetSkills() const { return activeSkills; }
  const std::vector<int>& GetLvls() const { return skillLvls; }
  void SetSkill(engine::Ref<MobPet> pet, engine::Ref<PetSkill> skill, int level, int slot);
  int GetValue(PerkEffectTypes type) const;
  int GetValue(PetBonusTypes type) const;
  void AddParams(PerkEffectTypes type, int value);
  void AddParams(PetBonusTypes type, int value);
  int GetSkillLvl(engine::Ref<PetSkill> skill) const;  // -1: not in any slot
  bool Contains(engine::Ref<PetSkill> skill) const;
  bool Contains(PetBonusTypes type) const;
  engine::Ref<Debuff> GetDebuff(int index) const;
  void RemoveSkillParams(engine::Ref<MobPet> pet, engine::Ref<PetSkill> skill, int level);

  // Behaviours that the companion also has by nature, or from another skill, are not taken away.
  void give(MobPet& pet, BEHAVIORS behaviour);
  void give(MobPet& pet, ADDITIONAL_BEHAVIORS behaviour);
  void takeBack(MobPet& pet, BEHAVIORS behaviour);
  void takeBack(MobPet& pet, ADDITIONAL_BEHAVIORS behaviour);

 private:
  std::map<BEHAVIORS, int> given_;  // number of skills that gave it; not listed if it is natural
  std::map<ADDITIONAL_BEHAVIORS, int> givenToo_;
};

// A creature on the heroes' side: a pet, summon or mercenary.
class MobPet : public Mob, public IUnlockData {
 public:
  using PetBehaviours = ::PetBehaviours;
  NESTED_ENUM(companionTypes, unknown = 0, temp = 1, summon = 2, constantPet = 3, mercenary = 4)

  Pets petType = Pets::dog;
  engine::Ref<Character> petMaster;
  std::shared_ptr<PetPassiveSkills> petSkillsSystem;  // null until skills are loaded
  engine::Ref<PetSkill> petSkillDefault;              // always in slot 0
  std::vector<int> allSkillsLvls;                     // by skill id; -9: locked, -1: not learnt
  int ressurectionCounter = 0;                        // revivals on this floor; -1: not counted
  companionTypes companionType = companionTypes::unknown;
  PetBehaviours petBehaviour = PetBehaviours::Normal;
  float defaultSpeedMove = 0;  // 0: not set yet
  float defaultRangeZone = 0;
  engine::RoutineHandle tempImPet;
  bool _immortalReleasedControl = false;
  bool _goldCollectSpeedActive = false;

  Pets GetPetType() const { return petType; }
  std::shared_ptr<PetPassiveSkills> PetSkills() const { return petSkillsSystem; }
  engine::Ref<PetSkill> GetPetSkillDefault() const { return petSkillDefault; }
  std::vector<engine::Ref<PetSkill>> GetPetSkills() const;
  std::vector<int> GetPetSkillsLvls() const;
  std::vector<int> GetAllPetSkillsLvls() const { return allSkillsLvls; }
  companionTypes GetCompanionType() const { return companionType; }
  int GetRessurectionCounter() const { return ressurectionCounter; }
  void SetCompanionType(companionTypes type) { companionType = type; }
  void started() override;
  void setMoveSpeed(float speed);  // without the factor of its behaviour
  void ChangeBegaviour(PetBehaviours mode, bool silent);
  static std::string GetPetBehNotification(PetBehaviours mode);
  std::string GetPetSkillsID(bool all) const;  // storage key: of all levels, or of the slots
  void ClearPetSkillsData();
  void LoadPetSkills();
  void SetPetSkill(int slot, engine::Ref<PetSkill> skill, int level);
  void DisableAllSkills();
  void SavePetSkills();
  bool TryRessurect();
  void StopPetsImmortal();
  void ChangeRessurectionCounter(int count);
  void UpdatePetPreview();
  void ActivateGoldCollectSpeed(bool active);

 private:
  void takeDefaults();
  void applyBehaviour();
  void fallDown();
  void recover();
  engine::Routine lieDown();
};

#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/camp/forward.h"
#include "game/camp/kinds.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/heroes/kinds.h"
#include "game/monsters/forward.h"
#include "game/ui/result/unlock_data.h"

// One effect of a companion's skill.
struct PetSkillEffect {
  NESTED_ENUM(EffectType, None = 0, AddBehavior = 1, AddAdditionalBehavior = 2, AddPassiveBuff = 3,
              PassiveSkillsType = 4, CustomType = 5, DebuffType = 6)
  using BonusTypes = PetBonusTypes;

  int index = 0;
  EffectType effectType = EffectType::None;
  BEHAVIORS newBehaviors = BEHAVIORS::WALKABLE;
  ADDITIONAL_BEHAVIORS newBehaviors2 = ADDITIONAL_BEHAVIORS::CAN_DESTROY_WALLS;
  engine::Ref<Buff> addEffectPassive;
  PerkEffectTypes passiveType{};
  int passiveValue = 0;
  PetBonusTypes customType{};
  int customValue = 0;
  engine::Ref<Debuff> debuff;

  PetSkillEffect() = default;
  PetSkillEffect(PerkEffectTypes type, int value)
      : effectType(EffectType::PassiveSkillsType), passiveType(type), passiveValue(value) {}
  PetSkillEffect(PetBonusTypes type, int value)
      : effectType(EffectType::CustomType), customType(type), customValue(value) {}

  engine::Ref<Debuff> GetDebuff() const { return debuff; }
  int GetValue() const;
  void ChangeValue(int increment);
  void ActivateEffect(MobPet& pet) const;
  void RemoveEffects(MobPet& pet) const;
  bool CompareType(PerkEffectTypes type) const {
    return effectType == EffectType::PassiveSkillsType && passiveType == type;
  }
  bool CompareType(PetBonusTypes type) const {
    return effectType == EffectType::CustomType && customType == type;
  }
};

struct PetSkillLvl {
  int index = 0;
  int price_skillPoints = 0;
  int price_gems = 0;
  std::vector<PetSkillEffect> effects;

  int GetValue(std::size_t effect) const;  // 0: no such effect
  void ActivateEffects(MobPet& pet) const;
  void RemoveEffects(MobPet& pet) const;
};

// A skill that companions can learn, with up to three levels. Players see them counted from 1.
class PetSkill : public engine::Asset, public IUnlockData {
 public:
  std::string identifier;
  int _uniqueID = 0;  // stored in saves, so it must never change
  engine::LocalText _skillTitle;
  engine::LocalText _skillDescription;
  engine::Ref<engine::Picture> skillIcon;
  std::vector<PetSkillLvl> effectLvls;
  bool defaultAvailable = false;
  bool enabledInGameSkill = true;
  std::vector<engine::Ref<SerializedVariable>> conditions;
  std::vector<engine::Ref<PetSkill>> incompatibleSkills;

  bool IsDefaultAvailable() const { return defaultAvailable; }
  bool IsEnabled() const { return enabledInGameSkill; }
  const std::vector<engine::Ref<PetSkill>>& GetIncompatibleSkills() const {
    return incompatibleSkills;
  }
  const std::string& GetIdentifier() const { return identifier; }
  int GetID() const { return _uniqueID; }
  void SetID(int id) { _uniqueID = id; }
  engine::Ref<engine::Picture> GetIcon() const { return skillIcon; }
  int MaxLvl() const { return static_cast<int>(effectLvls.size()) - 1; }
  bool CheckConditions() const;
  bool IsAvailable() const;
  void Activate();
  int GetPricePoints(int lvl) const;
  int GetPriceGems(int lvl) const;
  bool CanUpgrade(int lvl, int classIndex) const;  // whether `lvl` can be raised by one
  void ActivateEffects(engine::Ref<MobPet> pet, int lvl) const;
  void RemoveEffects(engine::Ref<MobPet> pet, int lvl) const;
  std::string GetTitle(int lvl) const;  // -1: without the level
  std::string GetDescription(int lvl) const;
  friend bool operator==(const PetSkill& a, const PetSkill& b) {
    return a.identifier == b.identifier && a._uniqueID == b._uniqueID;
  }

 private:
  const PetSkillLvl& levelNear(int lvl) const;
};

// All companions' skills. Saves store positions in this list.
class PetSkillsDB : public engine::Asset {
 public:
  std::vector<engine::Ref<PetSkill>> allSkills;

  static engine::Ref<PetSkillsDB> Instance();
  static void Load();
  std::vector<engine::Ref<PetSkill>> GetAllSkills(bool onlyAvailables) const;
  std::vector<engine::Ref<PetSkill>> GetAvailableSkills() const;
  engine::Ref<PetSkill> GetByIndex(int index) const;
  engine::Ref<PetSkill> GetByIdentifier(const std::string& id) const;

 private:
  static engine::Ref<PetSkillsDB> _instance;
};

#pragma once

#include <map>
#include <vector>

#include "engine/core/types/values.h"
#include "game/heroes/forward.h"
#include "game/heroes/kinds.h"

// The perks of one hero, and the sums of what they give.
class CharacterPassiveSkills {
 public:
  std::vector<engine::Ref<PassiveSkill>> _skills;  // in the order chosen; each type once
  std::vector<engine::Ref<OneTimeBonus>> _otherPerksToSave;
  std::map<PerkEffectTypes, int> perkParams;  // 0 if missing
  std::map<PerkEffectTypes, engine::Ref<engine::SceneObject>>
      effectObjectsDictionary;  // inactive until needed

  // Perks
  const std::vector<engine::Ref<PassiveSkill>>& skills() const { return _skills; }
  const std::vector<engine::Ref<OneTimeBonus>>& PerksToSave() const { return _otherPerksToSave; }
  int perkSlots() const;  // in use
  bool SkillsProgressDone() const;
  bool HasPerk(PassiveSkillTypes perkType) const;
  engine::Ref<PassiveSkill> GetSkill(PassiveSkillTypes skillType) const;
  int GetSkillLvl(const PassiveSkill& characterSkill) const;
  std::map<PassiveSkillTypes, std::vector<engine::Ref<engine::SceneObject>>>
  GetVisualEffects_MercAndPets() const;

  // Parameters
  int GetValue(PerkEffectTypes type) const;
  bool HasValue(PerkEffectTypes type, int& value) const;
  void AddParams(PerkEffectTypes type, int value);

  // Changes
  void AddSkill(engine::Ref<PassiveSkill> newSkill);  // replaces one of the same type
  void RemoveSkillParams(const PassiveSkill& skill);
  void AddPerk(engine::Ref<OneTimeBonus> bonus);
  void RemovePerk(int index);
  void destroyEffectObjects();  // needed because they outlive scenes, like the hero
};

#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/camp/forward.h"
#include "game/foundation/forward.h"
#include "game/heroes/forward.h"
#include "game/heroes/perks/perk_effect.h"
#include "game/heroes/perks/perk_visuals.h"

// A card of the perk choice.
class Perk : public engine::Asset {
 public:
  engine::Ref<engine::Picture> icon;

  virtual std::string GetTitle() const = 0;
  virtual std::string GetDescription(bool showArrows) const = 0;
};

// A reward that is taken at once, or adds one point for good.
class OneTimeBonus : public Perk {
 public:
  NESTED_ENUM(Types, AddGold = 0, AddGems = 1, AddXP = 2, AddHP = 3, AddMP = 4, AddDmg = 5,
              SpawnRandomChest = 6)

  Types type = Types::AddGold;
  int _count = 1;  // how often the hero took it; only his own copy counts

  int count() const { return _count; }
  void SetCount(int value) { _count = value; }
  void CountIncrement() { ++_count; }

  int GetValue(int currentFloor) const;
  int GetValue() const;  // on the floor where the run stands now

  std::string GetTitle() const override;
  std::string GetDescription(bool showArrows) const override;
  std::string GetDescription(bool showArrows, bool addSpaces) const;
};

struct PassiveSkillLvl {
  std::vector<PassiveSkillEffect> effects;  // full values, not what the level adds
};

// What a perk takes away at every level.
struct PassiveSkillPenalty {
  std::vector<PerkEffectTypes> effects;  // the first one names the text
  int value = 0;                         // taken off each of them
  engine::LocalText customDescription;   // empty: the standard text

  std::string GetDescription(bool showArrows) const;
};

// When a perk may be offered.
struct PerkRequirements {
  bool universalClass = true;                      // characterClasses does not count
  std::vector<CharacterClasses> characterClasses;  // empty: all
  std::vector<engine::Ref<PassiveSkill>> requiredSkills;
  int requiredSkillLvl = 5;  // as players count: 1 is the first
  std::vector<engine::Ref<SerializedVariable>> varialbeConditions;

  bool IsValid(const Character& character) const;
};

// Pictures that replace the hero's own; those that are none change nothing.
struct BodyPartsReplacer {
  engine::Ref<engine::Picture> customSprite_head;
  engine::Ref<engine::Picture> customSprite_body;
  engine::Ref<engine::Picture> customSprite_upperArm_L;
  engine::Ref<engine::Picture> customSprite_upperArm_R;
  engine::Ref<engine::Picture> customSprite_foreArm_L;
  engine::Ref<engine::Picture> customSprite_foreArm_R;
  engine::Ref<engine::Picture> customSprite_hand_L;
  engine::Ref<engine::Picture> customSprite_hand_R;
};

// A perk with levels. Heroes hold the shared asset or a copy of it, so compare by type.
class PassiveSkill : public Perk {
 public:
  using Types = PassiveSkillTypes;
  NESTED_ENUM(PerkTypes, Default = 0, Class = 1, Synergy = 2, SkillModifier = 3)

  Types type = Types::_Null;
  std::vector<PassiveSkillLvl> skillLvls = std::vector<PassiveSkillLvl>(5);
  std::vector<PassiveVisualEffect> visualEffects;
  ::BodyPartsReplacer bodyPartsReplacer;
  PassiveSkillPenalty penaltyValue;
  std::vector<engine::Ref<PassiveSkill>> incompatibleSkills;
  PerkRequirements perkRequirements;
  int _lvl = 0;  // index into skillLvls; players see one more
  PerkTypes perkType = PerkTypes::Default;

  // Levels
  int lvl() const { return _lvl; }
  int maxLvl() const { return int(skillLvls.size()) - 1; }
  void IncrementLvl() { ++_lvl; }
  void IncrementLvl(Character& character);
  void SetLvl(int value);
  void SetLvl(int value, Character& character);

  bool IsPassiveSkill() const {
    return perkType == PerkTypes::Default || perkType == PerkTypes::Class;
  }
  bool AlreadyInList(const std::vector<engine::Ref<Perk>>& skillsList) const;

  // Visuals
  void ApplyVisualEffects(Character& character);
  void TriggerVisualEffect(VisualEffectTrigger trigger, Character& character);
  std::vector<engine::Ref<engine::SceneObject>> GetVisualEffects_MercAndPets() const;

  // Texts. ignoreNewTag: the level is browsed, not offered.
  std::string GetTitle() const override;
  std::string GetDescription(bool showArrows) const override;
  std::string GetDescription(bool showArrows, bool ignoreNewTag) const;
  std::string GetDescription(int lvl, bool showArrows, bool ignoreNewTag) const;
  std::string GetPenaltyDescription() const;
};

// Not used: no perk leads to another one.
struct PassiveSkillSynergy {
  std::vector<engine::Ref<PassiveSkill>> requiredPerks;
  int requiredLvl = 5;  // index: 0 is the first level
  engine::Ref<PassiveSkill> resultPerks;

  engine::Ref<PassiveSkill> GetSynergyResult(
      const std::vector<engine::Ref<PassiveSkill>>& existSkills) const;
};

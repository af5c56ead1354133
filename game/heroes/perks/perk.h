#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/camp/forward.h"
#include "game/foundation/forward.h"
#include "game/heroes/forward.h"
#include "game/heroes/perks/perk_effect.h"
#include "game/heroes/perks/perk_visuals.h"

// A card in the choice of perks.
class Perk : public engine::Asset {
 public:
  engine::Ref<engine::Picture> icon;

  virtual std::string GetTitle() const = 0;
  virtual std::string GetDescription(bool showArrows) const = 0;
};

// A reward that takes effect immediately, or permanently adds a point.
class OneTimeBonus : public Perk {
 public:
  NESTED_ENUM(Types, AddGold = 0, AddGems = 1, AddXP = 2, AddHP = 3, AddMP = 4, AddDmg = 5,
              SpawnRandomChest = 6)

  Types type = Types::AddGold;
  int _count = 1;  // how often the hero took it; only set in the hero's own copy

  int count() const { return _count; }
  void SetCount(int value) { _count = value; }
  void CountIncrement() { ++_count; }

  int GetValue(int currentFloor) const;
  int GetValue() const;  // on the current floor

  std::string GetTitle() const override;
  std::string GetDescription(bool showArrows) const override;
  std::string GetDescription(bool showArrows, bool addSpaces) const;
};

struct PassiveSkillLvl {
  std::vector<PassiveSkillEffect> effects;  // total values, not the increase
};

// The disadvantage of a perk at all levels.
struct PassiveSkillPenalty {
  std::vector<PerkEffectTypes> effects;  // the first one determines the text
  int value = 0;                         // subtracted from each
  engine::LocalText customDescription;   // empty: the default text

  std::string GetDescription(bool showArrows) const;
};

// Conditions for offering a perk.
struct PerkRequirements {
  bool universalClass = true;                      // ignores characterClasses
  std::vector<CharacterClasses> characterClasses;  // empty: all
  std::vector<engine::Ref<PassiveSkill>> requiredSkills;
  int requiredSkillLvl = 5;  // counted from 1
  std::vector<engine::Ref<SerializedVariable>> varialbeConditions;

  bool IsValid(const Character& character) const;
};

// Pictures that replace those of the hero. Empty ones change nothing.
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

// A perk with levels. Heroes have either the shared asset or a copy, so compare perks by type.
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
  int _lvl = 0;  // index in skillLvls; players see one more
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

  // Texts. ignoreNewTag: the level is only being viewed, not offered.
  std::string GetTitle() const override;
  std::string GetDescription(bool showArrows) const override;
  std::string GetDescription(bool showArrows, bool ignoreNewTag) const;
  std::string GetDescription(int lvl, bool showArrows, bool ignoreNewTag) const;
  std::string GetPenaltyDescription() const;
};

// Not used: perks do not lead to others.
struct PassiveSkillSynergy {
  std::vector<engine::Ref<PassiveSkill>> requiredPerks;
  int requiredLvl = 5;  // an index: 0 is the first level
  engine::Ref<PassiveSkill> resultPerks;

  engine::Ref<PassiveSkill> GetSynergyResult(
      const std::vector<engine::Ref<PassiveSkill>>& existSkills) const;
};

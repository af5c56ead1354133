#include "game/heroes/perks/perk.h"

#include <algorithm>

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/foundation/constants.h"
#include "game/heroes/perks/perk_effect.h"

ASSET(Perk, icon)

ASSET(OneTimeBonus, type, _count)

RECORD(PassiveSkillLvl, effects)

RECORD(PassiveSkillPenalty, effects, value, customDescription)

RECORD(PerkRequirements, universalClass, characterClasses, requiredSkills, requiredSkillLvl,
       varialbeConditions)

RECORD(BodyPartsReplacer, customSprite_head, customSprite_body, customSprite_upperArm_L,
       customSprite_upperArm_R, customSprite_foreArm_L, customSprite_foreArm_R, customSprite_hand_L,
       customSprite_hand_R)

ASSET(PassiveSkill, type, skillLvls, visualEffects, bodyPartsReplacer, penaltyValue,
      incompatibleSkills, perkRequirements, _lvl, perkType)

RECORD(PassiveSkillSynergy, requiredPerks, requiredLvl, resultPerks)

RECORD(AuraSettings, radius, auraBuff, auraDebuff, filterByType, targetTypes, activationCondition,
       excludeSource)

RECORD(PassiveSkillEffect, type, value, customGO, customTerm, hideEffect, tenths, auraSettings)

int OneTimeBonus::GetValue(int currentFloor) const { return UNBUILT(); }

int OneTimeBonus::GetValue() const { return UNBUILT(); }

bool PerkRequirements::IsValid(const Character& character) const { return UNBUILT(true); }

void PassiveSkill::IncrementLvl(Character& character) { UNBUILT(); }

void PassiveSkill::SetLvl(int value) { _lvl = std::clamp(value, 0, std::max(maxLvl(), 0)); }

void PassiveSkill::SetLvl(int value, Character& character) { UNBUILT(); }

bool PassiveSkill::AlreadyInList(const std::vector<engine::Ref<Perk>>& skillsList) const {
  return UNBUILT();
}

void PassiveSkill::ApplyVisualEffects(Character& character) { UNBUILT(); }

void PassiveSkill::TriggerVisualEffect(VisualEffectTrigger trigger, Character& character) {
  UNBUILT();
}

std::vector<engine::Ref<engine::SceneObject>> PassiveSkill::GetVisualEffects_MercAndPets() const {
  return UNBUILT();
}

engine::Ref<PassiveSkill> PassiveSkillSynergy::GetSynergyResult(
    const std::vector<engine::Ref<PassiveSkill>>& existSkills) const {
  return UNBUILT();
}

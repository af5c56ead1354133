/*
 * Gives the methods of CharacterPassiveSkills, which look up, add and remove perks and their
 * values, bodies that consist of UNBUILT alone. These bodies neither read nor change a hero's
 * perks, so a caller gets only what UNBUILT yields.
 */
#include "game/heroes/perk_set.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(PerkParam, type, value)

int CharacterPassiveSkills::perkSlots() const { return UNBUILT(); }

bool CharacterPassiveSkills::SkillsProgressDone() const { return UNBUILT(); }

bool CharacterPassiveSkills::HasPerk(PassiveSkillTypes perkType) const { return UNBUILT(); }

engine::Ref<PassiveSkill> CharacterPassiveSkills::GetSkill(PassiveSkillTypes skillType) const {
  return UNBUILT();
}

int CharacterPassiveSkills::GetSkillLvl(const PassiveSkill& characterSkill) const {
  // Level indices start at 0, so -1 cannot be mistaken for the first level.
  return UNBUILT(-1);
}

std::map<PassiveSkillTypes, std::vector<engine::Ref<engine::SceneObject>>>
CharacterPassiveSkills::GetVisualEffects_MercAndPets() const {
  return UNBUILT();
}

int CharacterPassiveSkills::GetValue(PerkEffectTypes type) const { return UNBUILT(); }

// This body does not assign value, so callers should give it a start value.
bool CharacterPassiveSkills::HasValue(PerkEffectTypes type, int& value) const { return UNBUILT(); }

void CharacterPassiveSkills::AddParams(PerkEffectTypes type, int value) { UNBUILT(); }

void CharacterPassiveSkills::AddSkill(engine::Ref<PassiveSkill> newSkill) { UNBUILT(); }

void CharacterPassiveSkills::RemoveSkillParams(const PassiveSkill& skill) { UNBUILT(); }

void CharacterPassiveSkills::AddPerk(engine::Ref<OneTimeBonus> bonus) { UNBUILT(); }

void CharacterPassiveSkills::RemovePerk(int index) { UNBUILT(); }

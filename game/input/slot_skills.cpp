/*
 * Defines the PlayerController methods that take or return skills, slots and skill levels. Each
 * body is the UNBUILT marker alone, so no argument is read and the list behind items stays as the
 * caller passed it. The four const queries return the marker's result, which therefore has to
 * convert to a vector, a bool, a reference and an int alike.
 */
#include "game/input/player_controller.h"

#include "engine/core/unbuilt.h"

void PlayerController::LoadDefault(bool initLoad) { UNBUILT(); }

void PlayerController::LoadDefaultRPC(CharacterClasses characterClass, int spd, int str, int spec) {
  UNBUILT();
}

void PlayerController::LoadRandomSkills(CharacterClasses characterClass) { UNBUILT(); }

void PlayerController::LoadSkills_DrinkMaster() { UNBUILT(); }

void PlayerController::LoadSkillsFromEquip() { UNBUILT(); }

void PlayerController::SetSkill(SkillType slot, engine::Ref<CharacterSkill> skill, int customLvl,
                                CharacterStats customStat) {
  UNBUILT();
}

void PlayerController::AddCustomSkill(SkillType slot, engine::Ref<CharacterSkill> skill,
                                      int customLvl, CharacterStats customStat) {
  UNBUILT();
}

std::vector<SkillHolder> PlayerController::GetReplaceSkills(
    SkillType slot, std::vector<engine::Ref<SO_Item>>* items) const {
  return UNBUILT();
}

bool PlayerController::HasReplaceSkills(SkillType slot) const { return UNBUILT(); }

engine::Ref<CharacterSkill> PlayerController::GetSkillDefault(SkillType slot) const {
  return UNBUILT();
}

int PlayerController::GetSkillLvlFromStat(CharacterStats stat) const { return UNBUILT(); }

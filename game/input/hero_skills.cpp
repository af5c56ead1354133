/*
 * Defines the skill methods of PlayerController: starting, finding, switching and stopping skills,
 * and matching them to animation events. Many come in pairs, one taking a SkillType slot and one
 * taking a holder or a skill. Each body is just UNBUILT(), so none of them calls another here.
 */
#include "game/input/player_controller.h"

#include "engine/core/unbuilt.h"

void PlayerController::UseSkill(SkillType slot, bool pressed, bool fromNetwork) { UNBUILT(); }

// Reports a bool, unlike the overload for a slot, so a caller that needs a result must have the
// holder.
bool PlayerController::UseSkill(CharacterSkillHolder& holder, bool pressed, bool fromNetwork) {
  return UNBUILT();
}

// Returns a plain pointer, so the caller does not receive ownership through it.
CharacterSkillHolder* PlayerController::GetSkill(SkillType slot) { return UNBUILT(); }

CharacterSkillHolder* PlayerController::GetSkill(engine::Ref<CharacterSkill> skill) {
  return UNBUILT();
}

bool PlayerController::IsSkillActive(const CharacterSkillHolder* holder) const { return UNBUILT(); }

bool PlayerController::IsSkillActive(SkillType slot) const { return UNBUILT(); }

CharacterSkillHolder* PlayerController::GetLastActiveSkill() const { return UNBUILT(); }

bool PlayerController::IsSkillContainsNotSwitch() const { return UNBUILT(); }

void PlayerController::ActivateSkill(CharacterSkillHolder* holder) { UNBUILT(); }

void PlayerController::ActivateSkill(SkillType slot) { UNBUILT(); }

void PlayerController::DisableSkill(CharacterSkillHolder* holder) { UNBUILT(); }

void PlayerController::DisableSkill(SkillType slot) { UNBUILT(); }

void PlayerController::OnAcitvateSkill(engine::Ref<CharacterSkill> skill) { UNBUILT(); }

void PlayerController::InvokeTarget(engine::Ref<engine::SceneObject> target) { UNBUILT(); }

void PlayerController::LastSkillCustomLongPress() { UNBUILT(); }

// Takes the holder as const, as do HasBlockingPendingAnim and ConsumePendingAnimSkill, while
// RegisterPendingAnimSkill takes one that can be changed.
bool PlayerController::IsPendingAnimSkill(const CharacterSkillHolder* holder) { return UNBUILT(); }

bool PlayerController::HasBlockingPendingAnim(const CharacterSkillHolder* holder) {
  return UNBUILT();
}

void PlayerController::RegisterPendingAnimSkill(CharacterSkillHolder* holder) { UNBUILT(); }

// The candidates are passed by const reference, so the caller's list is neither copied nor
// changed.
CharacterSkillHolder* PlayerController::FindPendingAnimSkill(
    const std::vector<CharacterSkill::AnimationTriggers>& candidates) {
  return UNBUILT();
}

void PlayerController::ConsumePendingAnimSkill(const CharacterSkillHolder* holder) { UNBUILT(); }

void PlayerController::ExpireStalePendingAnimSkills() { UNBUILT(); }

void PlayerController::LastSkillAnimationEvent(
    const std::vector<CharacterSkill::AnimationTriggers>& candidates) {
  UNBUILT();
}

void PlayerController::ThrowShield() { UNBUILT(); }

void PlayerController::Evnt_BerserkerAura() { UNBUILT(); }

void PlayerController::StopSkills() { UNBUILT(); }

void PlayerController::SkillStop(engine::Ref<CharacterSkill> skill) { UNBUILT(); }

void PlayerController::SkillStop(SkillType slot, bool useAnimation, bool activateSkill) {
  UNBUILT();
}

// Unlike StopSkills, it takes two flags and returns a bool.
bool PlayerController::StopAllSkills(bool includeSwitchSkills, bool forceIgnoreActivation) {
  return UNBUILT();
}

void PlayerController::LastSkillStop(bool lockBeforeRelease) { UNBUILT(); }

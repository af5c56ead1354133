#include "game/heroes/perks/perk_visuals.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(PassiveVisualEffect, effectPrefab, target, trigger, scope, looped, duration, requiredLevel,
       offset, isLocalOffset, inheritRotation, additionalRotation, camShakePower, camShakeDuration,
       sfx_onActivate)

PassiveVisualEffectManager::PassiveVisualEffectManager(engine::Ref<Character> character) {
  this->character = character;
}

void PassiveVisualEffectManager::TriggerEffect(PassiveSkillTypes skillType,
                                               const PassiveVisualEffect* effect) {
  UNBUILT();
}

void PassiveVisualEffectManager::OnPerkReady(PassiveSkillTypes skillType) { UNBUILT(); }

void PassiveVisualEffectManager::OnPerkUsed(PassiveSkillTypes skillType) { UNBUILT(); }

void PassiveVisualEffectManager::OnGetHit(PassiveSkillTypes skillType) { UNBUILT(); }

void PassiveVisualEffectManager::SetHitPoint(engine::Vec2 hitPoint) { UNBUILT(); }

void PassiveVisualEffectManager::ToggleEffect(PassiveSkillTypes skillType, bool enable) {
  UNBUILT();
}

void PassiveVisualEffectManager::ToggleEffect(const PassiveVisualEffect& effect, bool enable) {
  UNBUILT();
}

bool PassiveVisualEffectManager::IsEffectActive(const PassiveVisualEffect& effect) const {
  return UNBUILT();
}

void PassiveVisualEffectManager::RemoveAllEffectsForSkill(PassiveSkillTypes skillType) {
  UNBUILT();
}

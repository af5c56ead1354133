/*
 * Defines the part of Creature that deals with its looks: arrows stuck in the body, shaking,
 * footsteps, light and the visuals of equipment and perks. The arrow count is read straight from
 * arrowsStuck, while the other bodies go through the UNBUILT macro.
 */
#include "game/combat/creature.h"

#include "engine/core/unbuilt.h"

void Creature::AddArrowStuck(engine::Ref<engine::SceneObject> arrow, float time,
                             engine::Ref<Controller> sourceController) {
  UNBUILT();
}

// Counts the entries of arrowsStuck as they stand, empty Refs included. The cast turns the
// unsigned size into the int that callers get.
int Creature::GetArrowsStuckCount() const { return static_cast<int>(arrowsStuck.size()); }

void Creature::DestroyArrows() { UNBUILT(); }

void Creature::DestroyArrowsWithVisualEffect() { UNBUILT(); }

engine::Routine Creature::ImmortalCoroutine() {
  UNBUILT();
  // A co_return makes the function a coroutine, which lets it return an engine::Routine without
  // building one by hand.
  co_return;
}

engine::Routine Creature::ShakeCoroutine(float duration, float magnitude) {
  UNBUILT();
  co_return;
}

engine::Routine Creature::AnimatorReset() {
  UNBUILT();
  co_return;
}

void Creature::TempChangeFootsteps(std::vector<engine::Ref<engine::SceneObject>> newFootsteps,
                                   float time) {
  UNBUILT();
}

void Creature::TempChangeFootstepsStop() { UNBUILT(); }

void Creature::RefreshLightEffects() { UNBUILT(); }

float Creature::GetDefaultLightIntensity() { return UNBUILT(0.9f); }

bool Creature::CanReceiveTorchSuppress(engine::Ref<Creature> target) { return UNBUILT(); }

void Creature::EnsurePlayerEquipmentVisual(ArmorEffect effectType,
                                           engine::Ref<engine::SceneObject> effectTemplate) {
  UNBUILT();
}

void Creature::RemovePlayerEquipmentVisual(ArmorEffect effectType) { UNBUILT(); }

void Creature::ClearPlayerEquipmentVisuals() { UNBUILT(); }

void Creature::EnsureCompanionEquipmentVisual(ArmorEffect effectType,
                                              engine::Ref<engine::SceneObject> effectTemplate) {
  UNBUILT();
}

void Creature::RemoveCompanionEquipmentVisual(ArmorEffect effectType) { UNBUILT(); }

void Creature::ClearCompanionEquipmentVisuals() { UNBUILT(); }

void Creature::AddPerkVisualEffect(PassiveSkillTypes perkType, int skillLvl,
                                   const std::vector<PassiveVisualEffect>& visualEffects) {
  UNBUILT();
}

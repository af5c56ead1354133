#include "game/combat/controller/controller.h"

#include "engine/core/unbuilt.h"

void Controller::Necr_SpawnPet() { UNBUILT(); }

void Controller::Necr_CreateRune() { UNBUILT(); }

const std::vector<engine::Ref<engine::SceneObject>>& Controller::GetSpawnedMobs() const {
  return SpawnedMobs;
}

const std::vector<engine::Ref<engine::SceneObject>>& Controller::GetPets() const { return Pets; }

std::vector<engine::Ref<Creature>> Controller::GetRealPets() const { return UNBUILT(); }

bool Controller::CheckSpawnedPet(engine::Ref<engine::SceneObject> object) const {
  return UNBUILT();
}

bool Controller::ListContainsMob(const std::vector<engine::Ref<engine::SceneObject>>& list,
                                 const Mob& mob) {
  return UNBUILT();
}

void Controller::UpdateSpawnedMobsList() { UNBUILT(); }

void Controller::CheckSpawnedWithSkillMobsCount(int maxMobs) { UNBUILT(); }

void Controller::OnSpawnedCreatureDied(engine::Ref<Creature> _cr) { UNBUILT(); }

engine::Vec2 Controller::GetPointNearby(bool maxDistance, float forwardOffset) { return UNBUILT(); }

void Controller::SetSpawnedMobsPositions(bool addToUI, bool ignoreHoldingPosition) { UNBUILT(); }

void Controller::Pets_ResetTargets() { UNBUILT(); }

void Controller::Pets_OverlapTargets() { UNBUILT(); }

void Controller::HealPets() { UNBUILT(); }

void Controller::HealPets(float value, bool percentValue) { UNBUILT(); }

void Controller::AddEffect_Pets(engine::Ref<IEffect> effect, float customValue) { UNBUILT(); }

void Controller::RemoveEffect_Pets(engine::Ref<IEffect> effect, float customValue) { UNBUILT(); }

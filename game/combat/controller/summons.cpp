// Controller: summoned creatures and pets.
#include "game/combat/controller/controller.h"

#include "engine/core/unbuilt.h"
#include "engine/scene/scene_object.h"
#include "game/monsters/companion.h"

void Controller::Necr_SpawnPet() { UNBUILT(); }

void Controller::Necr_CreateRune() { UNBUILT(); }

const std::vector<engine::Ref<engine::SceneObject>>& Controller::GetSpawnedMobs() const {
  return SpawnedMobs;
}

const std::vector<engine::Ref<engine::SceneObject>>& Controller::GetPets() const { return Pets; }

std::vector<engine::Ref<Creature>> Controller::GetRealPets() const {
  using enum MobPet::companionTypes;
  std::vector<engine::Ref<Creature>> pets;
  for (const engine::Ref<engine::SceneObject>& object : Pets)
    if (const engine::Ref<MobPet> pet = object ? object->get<MobPet>() : nullptr;
        pet && (pet->companionType == constantPet || pet->companionType == mercenary))
      pets.push_back(pet);
  return pets;
}

bool Controller::CheckSpawnedPet(engine::Ref<engine::SceneObject> object) const {
  const engine::Ref<Creature> wanted = object ? object->get<Creature>() : nullptr;
  return wanted && std::ranges::any_of(SpawnedMobs, [&](const auto& summoned) {
           const engine::Ref<Creature> one =
               summoned ? summoned->template get<Creature>() : nullptr;
           return one && one->creatureID == wanted->creatureID;
         });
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

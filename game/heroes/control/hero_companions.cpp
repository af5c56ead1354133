// PlayerController: those who follow the hero.
#include "game/heroes/control/player_controller.h"

#include "engine/core/unbuilt.h"

void PlayerController::LoadPets() { UNBUILT(); }

void PlayerController::AddPet(engine::Ref<engine::SceneObject> pet, bool temporary,
                              bool placeNearHero) {
  UNBUILT();
}

void PlayerController::RemovePet(::Pets kind) { UNBUILT(); }

void PlayerController::SetPetAsEnemy(engine::Ref<Creature> pet) { UNBUILT(); }

void PlayerController::AddPetResSkeleton(engine::Ref<engine::SceneObject> skeletonTemplate,
                                         engine::Ref<Mob> slain) {
  UNBUILT();
}

void PlayerController::KillAll_RessurectedSkeletons() { UNBUILT(); }

bool PlayerController::GetPetSaveCharacter(engine::Ref<MobPet>& pet) const { return UNBUILT(); }

bool PlayerController::HasOwnPet() const { return UNBUILT(); }

int PlayerController::GetPetResCount() const { return UNBUILT(); }

bool PlayerController::HasPets() const { return UNBUILT(); }

bool PlayerController::HasPet(const std::string& creatureID) const { return UNBUILT(); }

void PlayerController::ChangePetsFaction(c::Factions faction) { UNBUILT(); }

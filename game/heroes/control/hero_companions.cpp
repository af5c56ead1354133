// PlayerController: those who follow the hero.
#include "game/heroes/control/player_controller.h"

#include "engine/core/unbuilt.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/summons.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"

void PlayerController::LoadPets() { UNBUILT(); }

void PlayerController::AddPet(engine::Ref<engine::SceneObject> pet, bool temporary,
                              bool placeNearHero) {
  const auto mob = pet->get<Mob>();
  Pets.push_back(pet);
  summons::follow(*this, *mob);
  if (temporary) return;
  summons::showInHud(mob, mob->icon);
  pet->setParent({});
  engine::scenes::keep(pet);
  if (placeNearHero) pet->position(GetPointNearby(true, 0.5f));
  if (Hero()) Hero()->AddCompanionPassiveSkillBonuses(mob);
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

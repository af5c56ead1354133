#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/camp/kinds.h"

// A type of companion that heroes can own.
struct PetObject {
  engine::Ref<engine::SceneObject> petGo;     // template
  engine::Ref<SerializedVariable> condition;  // condition for the shop to offer it; empty: always
};

// All types of companions, and the existing companions: one of each type for each hero class.
class PetsDB : public engine::Component {
 public:
  using Pets = ::Pets;
  static constexpr int maxLevel = 50;

  std::vector<PetObject> AllPets;  // by Pets

  // Returns the scene's registry. If there is none, it is created from the template "PetsDB".
  static engine::Ref<PetsDB> Instance();
  static std::string GetPetName(Pets pet);

  void created() override;
  engine::Ref<engine::SceneObject> GetPet(Pets pet) const;  // the template
  // Returns the current hero class's companion, which is created if necessary. LoadPet also applies
  // the level, skills and values that the player has bought.
  engine::Ref<engine::SceneObject> InstantiatePet(Pets pet);
  engine::Ref<engine::SceneObject> LoadPet(Pets pet);

 private:
  static engine::Ref<PetsDB> _instance;
  std::vector<std::vector<engine::Ref<engine::SceneObject>>> pets;  // by hero class and Pets
};

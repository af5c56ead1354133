#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/camp/kinds.h"

// A kind of companion that a hero can own.
struct PetObject {
  engine::Ref<engine::SceneObject> petGo;     // its template
  engine::Ref<SerializedVariable> condition;  // the shop offers it only then; none: always
};

// The kinds of companions, and the one living companion of each kind that a hero class has.
class PetsDB : public engine::Component {
 public:
  using Pets = ::Pets;
  static constexpr int maxLevel = 50;

  std::vector<PetObject> AllPets;  // by kind

  // The scene's registry, made from the template "PetsDB" when the scene has none.
  static engine::Ref<PetsDB> Instance();
  static std::string GetPetName(Pets pet);

  void created() override;
  engine::Ref<engine::SceneObject> GetPet(Pets pet) const;  // the template
  // The living one of the current hero class, made when first asked for. LoadPet also gives it the
  // level, skills and values that the player has paid for.
  engine::Ref<engine::SceneObject> InstantiatePet(Pets pet);
  engine::Ref<engine::SceneObject> LoadPet(Pets pet);

 private:
  static engine::Ref<PetsDB> _instance;
  std::vector<std::vector<engine::Ref<engine::SceneObject>>> pets;  // by hero class and kind
};

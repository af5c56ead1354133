#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/combat/forward.h"

// The companions in the HUD; in a shared game the other heroes too.
class PetUI_container : public engine::Component {
 public:
  void AddCompanion(engine::Ref<Creature> creature, engine::Ref<engine::Picture> icon) {
    UNBUILT();
  }
  void CheckComp() { UNBUILT(); }                            // drops the rows of those who are gone
  void OnDie(engine::Ref<Creature> creature) { UNBUILT(); }  // its row goes
  void UpdateCreatureRessurections(engine::Ref<Creature> creature) { UNBUILT(); }
  void ShowPetBehaviourSettings(engine::Ref<Creature> pet) { UNBUILT(); }  // none: the selected one

  // With a gamepad
  void GamepadBeginPressPet() { UNBUILT(); }
  void GamepadEndPressPet() { UNBUILT(); }
  void GamepadDeselectPet() { UNBUILT(); }
  void GamepadSelectPet(int step) { UNBUILT(); }
};

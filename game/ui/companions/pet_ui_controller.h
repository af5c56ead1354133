#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The screen on which a companion is improved.
class PetUI_controller : public engine::Component {
 public:
  static inline engine::Ref<PetUI_controller> Instance;

  void CheckMyPet() { UNBUILT(); }       // shows the companion of the hero who is being prepared
  void CheckUPD() { UNBUILT(); }         // what his points can buy
  void ResetCurrentPet() { UNBUILT(); }  // gives back what was spent on him
  void UpdatePetSkills_CanUpgradeStatus() { UNBUILT(); }
  static void ReduceStatLvl(int index, int curPet, int classIndex, bool showPopup, int value) {
    UNBUILT();
  }
};

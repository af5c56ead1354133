#pragma once

#include "engine/core/unbuilt.h"
#include "game/heroes/forward.h"
#include "game/ui/kit/window.h"

class LocationManager_Camp;

// The trapper's window in the camp.
class PetUpgradeInCamp : public TempUiLayer {
 public:
  void Initialize(engine::Ref<Character> hero, engine::Ref<LocationManager_Camp> camp) {
    UNBUILT();
  }
  void Btn_Close() override { UNBUILT(); }
};

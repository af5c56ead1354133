#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/heroes/forward.h"

class UO_SacrificeCompanion;

// Where a hero chooses the companion whom he gives to a statue.
class SacrificeCompanionUI : public engine::Component {
 public:
  void Initialize(engine::Ref<Character> hero, engine::Ref<UO_SacrificeCompanion> statue) {
    UNBUILT();
  }
};

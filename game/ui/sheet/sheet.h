#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/heroes/forward.h"

// The character sheet, a page beside the bag.
class CharacterStatsManager : public engine::Component {
 public:
  bool canReset = false;  // points are given out and not confirmed

  void SetCharacter(engine::Ref<Character> /*hero*/) { UNBUILT(); }
  void ResetUpgrades() { UNBUILT(); }
};

#pragma once

#include "engine/core/component.h"

// Leads new players through their first dungeon.
class LocationManager_TutorialLight : public engine::Component {
 public:
  // Attacks that the player has learned.
  static inline bool CanUse_AttackSpd = false;
  static inline bool CanUse_AttackStr = false;
  static inline bool CanUse_AttackSpec = false;
};

#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Circles its prey, leaps at it, and calls the rats of its lair.
class BossAI_H_GiantRat : public BossAI {
 public:
  void started() override;
  void ActivatePendingRatLairContentIfNeeded();  // the lair wakes also when it dies before its call
};

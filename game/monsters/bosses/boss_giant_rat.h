#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Circles its prey, leaps at it, and calls the rats of its lair.
class BossAI_H_GiantRat : public BossAI {
 public:
  void started() override;
};

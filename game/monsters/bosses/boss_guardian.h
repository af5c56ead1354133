#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Throws his spear and fetches it again.
class BossAI_H_ZombieGuardian : public BossAI {
 public:
  void ThrowSpear();
  void ResetThrowSpear();
};

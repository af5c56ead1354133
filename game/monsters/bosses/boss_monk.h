#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Throws fire, and heals himself unless he is staggered.
class BossAI_M_SunMonk : public BossAI {
 public:
  bool interruptHeal();  // whether he was healing
};

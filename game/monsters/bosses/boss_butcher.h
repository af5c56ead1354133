#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Fights with a blade and an axe on chains.
class BossAI_M_Butcher : public BossAI {
 public:
  void InitFinish();  // his entrance is over
};

#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Eats the dead: whom it kills leaves no corpse.
class BossAI_H_DeadEater : public BossAI {
 public:
  BossAI_H_DeadEater();
  ~BossAI_H_DeadEater() override;
};

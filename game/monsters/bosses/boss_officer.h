#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Fights with sword and shield, which he raises and lowers.
class BossAI_H_GoblinOfficer : public BossAI {
 public:
  BossAI_H_GoblinOfficer();
  ~BossAI_H_GoblinOfficer() override;

  void SetBlockState(int value);  // 0: the guard is down
};

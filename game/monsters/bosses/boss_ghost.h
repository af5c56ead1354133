#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Haunts the prison within a ring of orbs.
class BossAI_Ghost : public BossAI {
 public:
  void hideOrbs();

 protected:
  void defeated() override;
};

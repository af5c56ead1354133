#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Waits in his hall until a hero enters. The only boss that blocks.
class BossAI_Paladin : public BossAI {
 public:
  BossAI_Paladin();
  ~BossAI_Paladin() override;

 protected:
  void defeated() override;

 private:
  void hideHammer();
};

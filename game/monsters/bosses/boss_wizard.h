#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Casts from behind a shield that breaks after some blows.
class BossAI_M_DarkWizard : public BossAI {
 public:
  BossAI_M_DarkWizard();
  ~BossAI_M_DarkWizard() override;

  void SetDamageShield(int dmg);  // takes points off the shield
};

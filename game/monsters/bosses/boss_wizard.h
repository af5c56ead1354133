#pragma once

#include "game/monsters/bosses/boss_ai.h"

class BeamController;

// Casts from behind a shield that breaks after some blows.
class BossAI_M_DarkWizard : public BossAI {
 public:
  engine::Ref<BeamController> beamGiant;

  BossAI_M_DarkWizard();
  ~BossAI_M_DarkWizard() override;

  void SetDamageShield(int dmg);      // takes points off the shield
  void BeamSetActive(bool activate);  // those of his hands
};

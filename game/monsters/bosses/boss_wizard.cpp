#include "game/monsters/bosses/boss_wizard.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BossAI_M_DarkWizard, beamGiant)

BossAI_M_DarkWizard::BossAI_M_DarkWizard() = default;

BossAI_M_DarkWizard::~BossAI_M_DarkWizard() = default;

void BossAI_M_DarkWizard::SetDamageShield(int dmg) { UNBUILT(); }

void BossAI_M_DarkWizard::BeamSetActive(bool activate) { UNBUILT(); }

#include "game/monsters/bosses/boss_guardian.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BossAI_H_ZombieGuardian)

void BossAI_H_ZombieGuardian::ThrowSpear() { UNBUILT(); }

void BossAI_H_ZombieGuardian::ResetThrowSpear() { UNBUILT(); }

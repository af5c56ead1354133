#include "game/monsters/bosses/boss_monk.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BossAI_M_SunMonk)

bool BossAI_M_SunMonk::interruptHeal() { return UNBUILT(); }

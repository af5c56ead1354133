#include "game/monsters/bosses/boss_butcher.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BossAI_M_Butcher)

void BossAI_M_Butcher::InitFinish() { UNBUILT(); }

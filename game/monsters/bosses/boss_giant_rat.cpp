#include "game/monsters/bosses/boss_giant_rat.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BossAI_H_GiantRat)

void BossAI_H_GiantRat::started() { UNBUILT(); }

void BossAI_H_GiantRat::ActivatePendingRatLairContentIfNeeded() { UNBUILT(); }

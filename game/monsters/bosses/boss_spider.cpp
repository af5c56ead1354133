#include "game/monsters/bosses/boss_spider.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BossAI_M_GiantSpider)

void BossAI_M_GiantSpider::Attack360() { UNBUILT(); }

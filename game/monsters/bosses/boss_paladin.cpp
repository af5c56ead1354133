#include "game/monsters/bosses/boss_paladin.h"

#include "engine/core/type.h"

COMPONENT(BossAI_Paladin)

BossAI_Paladin::BossAI_Paladin() = default;

BossAI_Paladin::~BossAI_Paladin() = default;

#include "game/monsters/bosses/boss_dead_eater.h"

#include "engine/core/type.h"

COMPONENT(BossAI_H_DeadEater)

BossAI_H_DeadEater::BossAI_H_DeadEater() = default;

BossAI_H_DeadEater::~BossAI_H_DeadEater() = default;

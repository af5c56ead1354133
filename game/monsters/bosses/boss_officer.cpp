#include "game/monsters/bosses/boss_officer.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BossAI_H_GoblinOfficer)

BossAI_H_GoblinOfficer::BossAI_H_GoblinOfficer() = default;

BossAI_H_GoblinOfficer::~BossAI_H_GoblinOfficer() = default;

void BossAI_H_GoblinOfficer::SetBlockState(int value) { UNBUILT(); }

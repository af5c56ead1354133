#include "game/dungeon/traps/surfaces.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(TilemapTrigger_CustomMoveSpeed, customStepSounds, surfaceType, customSpeed,
          useCustomSpeed, ignoreFaction)
COMPONENT(TilemapTrigger_CustomAppearance, showHeadOnly, customStepsParticles, stepsAfterExitTime,
          customStepsParticles_AfterExit)

void TilemapTrigger_CustomMoveSpeed::triggerEntered(engine::Collider&) { UNBUILT(); }

void TilemapTrigger_CustomMoveSpeed::triggerLeft(engine::Collider&) { UNBUILT(); }

void TilemapTrigger_CustomMoveSpeed::destroyed() { UNBUILT(); }

void TilemapTrigger_CustomAppearance::triggerEntered(engine::Collider&) { UNBUILT(); }

void TilemapTrigger_CustomAppearance::triggerLeft(engine::Collider&) { UNBUILT(); }

#include "game/dungeon/traps/surfaces.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(TilemapTrigger_CustomMoveSpeed, customStepSounds, surfaceType, customSpeed,
          useCustomSpeed, ignoreFaction)

void TilemapTrigger_CustomMoveSpeed::triggerEntered(engine::Collider&) { UNBUILT(); }

void TilemapTrigger_CustomMoveSpeed::triggerLeft(engine::Collider&) { UNBUILT(); }

void TilemapTrigger_CustomMoveSpeed::destroyed() { UNBUILT(); }

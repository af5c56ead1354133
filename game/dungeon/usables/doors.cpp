#include "game/dungeon/usables/doors.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(UO_Door, opened, needKey)

void UO_Door::OnUse() { UNBUILT(); }

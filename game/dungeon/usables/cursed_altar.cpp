#include "game/dungeon/usables/cursed_altar.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(UO_Component_CursedAltar)

void UO_Component_CursedAltar::DisableCurse() { UNBUILT(); }

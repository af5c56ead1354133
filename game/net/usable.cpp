#include "game/net/usable.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/dungeon/usables/usable_object.h"

COMPONENT(UsableObjectNetController, customUO, whoCanUse)

bool UsableObjectNetController::CustomBool() const { return UNBUILT(); }

void UsableObjectNetController::CustomBool(bool value) { UNBUILT(); }

void UsableObjectNetController::SendEvent_UO() { UNBUILT(); }

/*
 * Registers TrapObject as a component with two listed fields.
 */
#include "engine/core/type.h"
#include "game/dungeon/trap.h"

COMPONENT(TrapObject, TrapID, TrapIcon)

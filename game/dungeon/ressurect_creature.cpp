/*
 * Registers UO_RessurectCreature with parentCreature, the one field it adds to IUOPress.
 */
#include "game/dungeon/ressurect_creature.h"

#include "engine/core/type.h"

COMPONENT(UO_RessurectCreature, parentCreature)

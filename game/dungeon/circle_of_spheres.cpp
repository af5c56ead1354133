#include "game/dungeon/circle_of_spheres.h"

#include "engine/core/type.h"

COMPONENT(CircleOfSpheresController, parentCharacter, sphereDamagePercent)

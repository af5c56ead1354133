#include "game/dungeon/objects/circle_of_spheres.h"

#include "engine/core/type.h"

COMPONENT(CircleOfSpheresController, parentCharacter, sphereDamagePercent)

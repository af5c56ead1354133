#include "game/ui/inventory/chest.h"

#include "engine/core/type.h"

COMPONENT(ChestContainer, defaultSelected, sfx_open)

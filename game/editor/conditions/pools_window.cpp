#include "game/editor/conditions/pools_window.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_CreatureSpawnPoolsWindow)

#include "game/editor/properties/creature_window.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_CreatureProperties)

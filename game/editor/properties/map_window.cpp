#include "game/editor/properties/map_window.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_MapPropertiesWindow)

#include "game/editor/properties/object_window.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_ObjectProperties)

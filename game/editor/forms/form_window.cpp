#include "game/editor/forms/form_window.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_DynamicEditorFormWindow)

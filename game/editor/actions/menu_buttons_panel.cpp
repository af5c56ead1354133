#include "game/editor/actions/menu_buttons_panel.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_CustomMenuButtonsPanel)

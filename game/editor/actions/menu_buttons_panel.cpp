/*
 * Applies COMPONENT to the buttons panel, which adds nothing to EditorListPanel.
 */
#include "game/editor/actions/menu_buttons_panel.h"

#include "engine/core/types/type.h"

COMPONENT(InEditor_UI_CustomMenuButtonsPanel)

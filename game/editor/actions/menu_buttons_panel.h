#pragma once

#include "game/editor/forms/list_panel.h"

// The list of a menu's buttons in the action editor.
class InEditor_UI_CustomMenuButtonsPanel : public EditorListPanel {};

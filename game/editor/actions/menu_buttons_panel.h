#pragma once

#include "game/editor/forms/list_panel.h"

// Where the action editor lists the buttons of a menu that an author makes.
class InEditor_UI_CustomMenuButtonsPanel : public EditorListPanel {};

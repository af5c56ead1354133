#pragma once

#include "game/editor/forms/form_window.h"

// The window in which an author sets up one action.
class InEditor_UI_ScenarioActionWindow : public InEditor_UI_DynamicEditorFormWindow {};

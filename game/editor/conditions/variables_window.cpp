#include "game/editor/conditions/variables_window.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_ScenarioVariablesWindow)

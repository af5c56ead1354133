#include "game/editor/actions/action_window.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_ScenarioActionWindow)

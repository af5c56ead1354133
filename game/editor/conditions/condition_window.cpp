#include "game/editor/conditions/condition_window.h"

#include "engine/core/type.h"

COMPONENT(InEditor_UI_ScenarioConditionWindow, Btn_TryDeleteCondition)

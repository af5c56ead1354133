/*
 * Passes UI_RightTopBar to COMPONENT without field names and defines its one method.
 */
#include "game/ui/top_bar.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(UI_RightTopBar)

void UI_RightTopBar::UpdMinimapLvl() { UNBUILT(); }

#include "game/ui/hud/top_bar.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(UI_RightTopBar, cur_state, MapFullscreen, resizeMinimapComponent)

void UI_RightTopBar::UpdMinimapLvl() { UNBUILT(); }

void UI_RightTopBar::UpdateTabs() { UNBUILT(); }

void UI_RightTopBar::HasPets(bool has) { UNBUILT(); }

void UI_RightTopBar::ChangeTab(int index) { UNBUILT(); }

void UI_RightTopBar::ShowMapScreen(bool show) { UNBUILT(); }

void UI_RightTopBar::MinimapZoom(bool in) { UNBUILT(); }

void UI_RightTopBar::UpdateRT(bool pressed) { UNBUILT(); }

void UI_RightTopBar::ShowFullMap() { UNBUILT(); }

void UI_RightTopBar::ClearMapFog() { UNBUILT(); }

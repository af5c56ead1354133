#pragma once

#include "engine/core/component.h"
#include "game/ui/forward.h"

class ResizeUI;

// The bar at the top right: minimap, companions, quests.
class UI_RightTopBar : public engine::Component {
 public:
  NESTED_ENUM(States, disabled = 0, minimap = 1, quests = 2, pets = 3)

  States cur_state = States::minimap;
  engine::Ref<engine::SceneObject> MapFullscreen;
  engine::Ref<ResizeUI> resizeMinimapComponent;

  void UpdMinimapLvl();  // how much of the minimap may be shown
  void UpdateTabs();
  void HasPets(bool has);
  void ChangeTab(int index);
  void ShowMapScreen(bool show);
  void ShowFullMap();
  void ClearMapFog();
  void MinimapZoom(bool in);
  void UpdateRT(bool pressed);  // its key on a gamepad is held
};

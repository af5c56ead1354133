#pragma once

#include "engine/core/component.h"

// The bar at the top right: minimap, companions, quests.
class UI_RightTopBar : public engine::Component {
 public:
  void UpdMinimapLvl();  // how much of the minimap may be shown
};

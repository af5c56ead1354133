#pragma once

#include "engine/core/component.h"

// Draws lightning. Part of the camera rig's object.
class LightningCombatController : public engine::Component {
 public:
  void CreateBolt(engine::Vec2 start, engine::Vec2 end, float scaleMod = 1);  // 3 light blue bolts
  void CreateBolt(int count, engine::Vec2 start, engine::Vec2 end, float scaleMod,
                  engine::Colour color);
};

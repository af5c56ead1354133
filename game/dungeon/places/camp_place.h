#pragma once

#include "game/dungeon/places/location_script.h"

// The camp between two floors. What stands in it depends on the buildings of the fortress.
class LocationManager_Camp : public ScriptManager {
 public:
  std::vector<engine::Ref<engine::SceneObject>> TraderObjs;
  engine::Ref<engine::SceneObject> Trader_ifDisabled;  // stands there in his place

  void created() override;
  void CheckTrader(bool enable);
  void ReturnToTheFortress();
};

#pragma once

#include <vector>

#include "engine/core/component.h"

// Updates the path grid when its colliders are switched on or off.
class PathFindingObstacle : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Collider>> cachedColliders;
  bool wasEnabled = false;

  void created() override;
  void enabled() override { setPresent(true); }
  void disabled() override { setPresent(false); }
  void destroyed() override;
  void UpdatePathfinding();

 private:
  void setPresent(bool isThere);
};

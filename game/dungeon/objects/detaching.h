#pragma once

#include <vector>

#include "engine/core/component.h"

// Keeps some children when its object is destroyed.
class DetachBeforeDestroy : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> objects;

  void destroyed() override;
};

// Detaches its object from the parent.
class DetachOnSpawn : public engine::Component {
 public:
  void started() override;
};

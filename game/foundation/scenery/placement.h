#pragma once

#include "engine/core/component.h"

// Keeps its object at a distance in front of the root, or closer if there is an obstacle.
class RaycastObstacleOffset : public engine::Component {
 public:
  bool lightSource = false;                     // off if the options disable such lights
  engine::Ref<engine::SceneObject> rootObject;  // empty: the root of the hierarchy
  float minDistance = 0, maxDistance = 2;
  float obstacleOffset = 0.2f;
  engine::Vec2 direction{1, 0};  // relative to the root
  engine::LayerMask obstacles{256};

  void physicsStep() override;
};

// Gives its object another parent before its first frame, without moving it.
class ChangeParent : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> newParent;
  int newParentIndex = 0;

  void started() override;
};

#pragma once

#include "engine/core/component.h"

// Holds its object out before its root, and draws it in where something is in the way.
class RaycastObstacleOffset : public engine::Component {
 public:
  bool lightSource = false;                     // rests while the options allow no other lights
  engine::Ref<engine::SceneObject> rootObject;  // none: the root of the hierarchy
  float minDistance = 0, maxDistance = 2;
  float obstacleOffset = 0.2f;
  engine::Vec2 direction{1, 0};  // in the root's axes
  engine::LayerMask obstacles{256};

  void physicsStep() override;
};

// Hangs its object under another one before its first frame; it stays where it is.
class ChangeParent : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> newParent;
  int newParentIndex = 0;

  void started() override;
};

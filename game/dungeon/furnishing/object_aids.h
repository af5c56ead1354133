#pragma once

#include <vector>

#include "engine/core/component.h"

// Changes the look of a hidden thing when a compass reveals it.
class HiddenObjectAltSprite : public engine::Component {
 public:
  engine::Ref<engine::Picture> customSprite;  // shown with the compass
  engine::Colour customColor{0, 0, 0, 0};     // also shown with the compass; transparent: its own

  // Caches
  engine::Ref<engine::Picture> _defSprite;
  engine::Colour _defColor;
  bool _useDarkness = false;

  static bool isRevealed();  // whether a hero on this screen has the compass

  void started() override;
  void ChangeSpriteType(bool useCompass);

 private:
  engine::Ref<engine::Sprite> sprite_;  // empty until started
};

// Shifts the layers of a decoration as the camera moves, so that later ones seem higher.
class LimitedParallax : public engine::Component {
 public:
  float parallaxRadius = 0.5f;
  float baseParallaxStrength = 0.1f;
  float heightInfluence = 0.2f;
  engine::Curve heightEffectCurve;
  std::vector<engine::Ref<engine::SceneObject>> childSprites;

  std::vector<engine::Vec3> childInitialPositions;

  void started() override;
  void frame() override;
};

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

// The area in front of a trader where heroes can sell.
class ShopTrigger : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> ShopButton;

  void frame() override;
  void triggerStayed(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;

 private:
  bool hasCustomer_ = false;
};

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

class SetChildIndex : public engine::Component {
 public:
  bool setAsLast = false;

  void started() override;
};

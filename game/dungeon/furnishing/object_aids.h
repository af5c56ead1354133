#pragma once

#include <vector>

#include "engine/core/component.h"

// The look of a hidden thing, which a compass gives away.
class HiddenObjectAltSprite : public engine::Component {
 public:
  engine::Ref<engine::Picture> customSprite;  // with the compass
  engine::Colour customColor{0, 0, 0, 0};     // likewise; clear: its own

  // Caches
  engine::Ref<engine::Picture> _defSprite;
  engine::Colour _defColor;
  bool _useDarkness = false;

  static bool isGivenAway();  // by the compass of a hero at this screen

  void started() override;
  void ChangeSpriteType(bool useCompass);

 private:
  engine::Ref<engine::Sprite> sprite_;  // none until it has started
};

// Shifts the layers of a decoration against the camera; later ones seem to stand higher.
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

// Tells the path grid when its colliders come and go.
class PathFindingObstacle : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Collider>> cachedColliders;
  bool wasEnabled = false;

  void created() override;
  void enabled() override { note(true); }
  void disabled() override { note(false); }
  void destroyed() override;
  void UpdatePathfinding();

 private:
  void note(bool isThere);
};

// The ground before a trader, from which heroes can sell.
class ShopTrigger : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> ShopButton;

  void frame() override;
  void triggerStayed(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;

 private:
  bool hasCustomer_ = false;
};

// These objects outlive their parent.
class DetachBeforeDestroy : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> objects;

  void destroyed() override;
};

// Leaves its parent at once.
class DetachOnSpawn : public engine::Component {
 public:
  void started() override;
};

class SetChildIndex : public engine::Component {
 public:
  bool setAsLast = false;

  void started() override;
};

#pragma once

#include <optional>
#include <vector>

#include "engine/core/component.h"

// Moves its object slightly with the camera, so that it seems farther away or, with negative
// factors, closer. If other code moves the object, that becomes its new position of rest.
class ParallaxEffect : public engine::Component {
 public:
  // The calculations of the last frame.
  struct ParallaxDebugSnapshot {
    bool valid = false, usesParentAnchor = false, isChildOfAnchor = false;
    bool clampAtXMin = false, clampAtXMax = false, clampAtYMin = false, clampAtYMax = false;
    engine::Vec2 cameraCurrent, cameraRelativeToAnchor, offsetRaw, offsetApplied;
    engine::Vec3 externalDelta, restWorldPosition, anchorWorldPosition, targetWorldPosition,
        currentWorldPosition, parentWorldPosition, offsetLocal, startLocalPosition, lagFromTarget;
  };

  engine::Ref<engine::SceneObject> _parentTransform;  // its anchor; empty: none
  float _parallaxX = 0.05f, _parallaxY = 0.05f;       // share of the camera's distance
  bool _clampOffset = true;
  float _maxOffsetX = 0.15f, _maxOffsetY = 0.15f;
  float _smoothSpeed = 8;  // 0: immediately
  bool _debugDraw = true;  // stores the snapshot
  bool _debugLog = false;
  float _debugLogInterval = 0.5f;  // real seconds
  bool _debugLabels = true;        // not read

  ParallaxDebugSnapshot _debug;

  bool UsesParentAnchor() const { return bool(_parentTransform); }
  void InitializeFromCurrentTransform();
  void ReinitializeAnchors();
  engine::Vec3 GetRestWorldPosition() const;
  engine::Vec2 GetAnchorPosition2D() const { return GetRestWorldPosition(); }
  engine::Vec2 ApplyClamp(engine::Vec2 offset) const;
  engine::Vec3 SmoothTowards(engine::Vec3 current, engine::Vec3 target) const;
  static std::optional<engine::Vec2> TryGetCameraPosition();
  void LogDebugSnapshot() const;

  void enabled() override;
  void lateFrame() override;

 private:
  void moveInWorld(ParallaxDebugSnapshot& frame);
  void moveAsChild(ParallaxDebugSnapshot& frame);
  void moveBesideAnchor(ParallaxDebugSnapshot& frame);
  void moveTowards(engine::Vec3 target);
  void UpdateDebugSnapshot(const ParallaxDebugSnapshot& frame);

  engine::Vec3 _startWorldPosition, _startLocalPosition;
  engine::Vec3 _lastAppliedPosition, _lastAppliedLocalPosition;
  float _zPosition = 0;
  bool _isChildOfAnchor = false;
  double _nextDebugLogTime = 0;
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

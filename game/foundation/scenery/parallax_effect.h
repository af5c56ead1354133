#pragma once

#include <optional>

#include "engine/core/component.h"

// Shifts its object a little with the camera of a run, so that it seems to lie deeper; with
// factors below 0, nearer. Where somebody else puts the object, it rests from then on.
class ParallaxEffect : public engine::Component {
 public:
  // What the last frame worked out.
  struct ParallaxDebugSnapshot {
    bool valid = false, usesParentAnchor = false, isChildOfAnchor = false;
    bool clampAtXMin = false, clampAtXMax = false, clampAtYMin = false, clampAtYMax = false;
    engine::Vec2 cameraCurrent, cameraRelativeToAnchor, offsetRaw, offsetApplied;
    engine::Vec3 externalDelta, restWorldPosition, anchorWorldPosition, targetWorldPosition,
        currentWorldPosition, parentWorldPosition, offsetLocal, startLocalPosition, lagFromTarget;
  };

  engine::Ref<engine::SceneObject> _parentTransform;  // its anchor; none: it rests in the world
  float _parallaxX = 0.05f, _parallaxY = 0.05f;       // of the way to the camera
  bool _clampOffset = true;
  float _maxOffsetX = 0.15f, _maxOffsetY = 0.15f;
  float _smoothSpeed = 8;  // 0: at once
  bool _debugDraw = true;  // keeps the snapshot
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

#pragma once

#include "engine/core/component.h"

// Keeps its object before a camera.
class MainCameraAutoParent : public engine::Component {
 public:
  engine::Vec3 offset{0, 0, 1};
  engine::Ref<engine::CameraView> targetCamera;  // none: the main one

  void started() override;
  void lateFrame() override;
  void Bind(engine::Ref<engine::CameraView> camera);
  void ApplyConstraint();
};

// Scales a plane of one cell so that it fills a camera's view.
class ScreenSpacePlaneAutoScale_FOV : public engine::Component {
 public:
  engine::Ref<engine::CameraView> targetCamera;  // none: one above it, or the main one
  float overScaling = 1;

  void enabled() override;
  void lateFrame() override;
  void ForceApply();
  void ResolveCamera();
  float GetStableAspect() const;
};

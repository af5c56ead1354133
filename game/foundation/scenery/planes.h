#pragma once

#include "engine/core/component.h"

// Keeps its object in front of a camera.
class MainCameraAutoParent : public engine::Component {
 public:
  engine::Vec3 offset{0, 0, 1};
  engine::Ref<engine::CameraView> targetCamera;  // empty: the main one

  void started() override;
  void lateFrame() override;
  void Bind(engine::Ref<engine::CameraView> camera);
  void ApplyConstraint();
};

// Scales a plane of one cell to fill the view of a camera.
class ScreenSpacePlaneAutoScale_FOV : public engine::Component {
 public:
  engine::Ref<engine::CameraView> targetCamera;  // empty: one above it, or the main one
  float overScaling = 1;

  void enabled() override;
  void lateFrame() override;
  void ForceApply();
  void ResolveCamera();
  float GetStableAspect() const;
};

// Turns the mesh on its object into a rectangle.
class CreatePlaneScript : public engine::Component {
 public:
  NESTED_ENUM(Orientation, Horizontal, Vertical)  // in x and z, or in x and y, where cameras see it
  NESTED_ENUM(AnchorPoint, TopLeft, TopHalf, TopRight, RightHalf, BottomRight, BottomHalf,
              BottomLeft, LeftHalf, Center)

  int widthSegments = 1, lengthSegments = 1;  // 1 to 254
  float width = 1, length = 1;
  Orientation orientation = Orientation::Horizontal;
  AnchorPoint anchor = AnchorPoint::Center;  // the point at the object's position
  bool createAtOrigin = true;                // not read
  std::string optionalName;                  // not read

  void started() override;
  void BuildPlane();
};

// Keeps its object upright, however its parents rotate.
class BillBoard : public engine::Component {
 public:
  void frame() override;
};

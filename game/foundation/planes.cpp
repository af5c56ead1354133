/*
 * Keeps an object at an offset from a camera, and a plane as large as a camera's view. Both adjust
 * their object in lateFrame and can fall back to the main camera. The first looks for it only in
 * ApplyConstraint, the second on each frame until it finds one.
 */
#include "game/foundation/planes.h"

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"

COMPONENT(MainCameraAutoParent, offset, targetCamera)
COMPONENT(ScreenSpacePlaneAutoScale_FOV, targetCamera, overScaling)

using engine::CameraView;

void MainCameraAutoParent::started() { ApplyConstraint(); }

void MainCameraAutoParent::lateFrame() {
  if (targetCamera) object().position(targetCamera->object().position() + offset);
}

void MainCameraAutoParent::Bind(engine::Ref<CameraView> camera) {
  targetCamera = camera;
  if (isActiveAndEnabled()) ApplyConstraint();
}

void MainCameraAutoParent::ApplyConstraint() {
  // Angle and scale are reset only here, as lateFrame just moves the object.
  object().position({});
  object().angle(0);
  object().localScale(1);
  if (!targetCamera) targetCamera = CameraView::main();
  if (!targetCamera) return engine::log::error("MainCameraAutoParent: no camera to bind.");
  lateFrame();
}

void ScreenSpacePlaneAutoScale_FOV::enabled() { ForceApply(); }

void ScreenSpacePlaneAutoScale_FOV::lateFrame() { ForceApply(); }

void ScreenSpacePlaneAutoScale_FOV::ForceApply() {
  ResolveCamera();
  if (!targetCamera) return;
  // Here size is half the view's height: with size 5, overScaling 1 and an aspect of 1.5, the
  // plane becomes 15 by 10.
  const float height = 2 * targetCamera->size * overScaling;
  object().localScale({GetStableAspect() * height, height});
}

void ScreenSpacePlaneAutoScale_FOV::ResolveCamera() {
  if (!targetCamera) targetCamera = object().getInParents<CameraView>();
  if (!targetCamera) targetCamera = CameraView::main();
}

// A view that is sliding shut has any shape.
float ScreenSpacePlaneAutoScale_FOV::GetStableAspect() const {
  if (!targetCamera) return 1;
  if (const float aspect = targetCamera->aspect(); aspect >= 0.2f && aspect <= 8) return aspect;
  const engine::Vec2 screen = engine::window::size();
  // Avoids a division by zero while the window has no height.
  return screen.y < 1 ? 16 / 9.f : screen.x / screen.y;
}

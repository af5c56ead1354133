#include "game/foundation/scenery/planes.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "engine/scene/scene_object.h"

COMPONENT(MainCameraAutoParent, offset, targetCamera)
COMPONENT(ScreenSpacePlaneAutoScale_FOV, targetCamera, overScaling)
COMPONENT(CreatePlaneScript, widthSegments, lengthSegments, width, length, orientation, anchor,
          createAtOrigin, optionalName)
COMPONENT(BillBoard)

using engine::CameraView;

void MainCameraAutoParent::started() { ApplyConstraint(); }

void MainCameraAutoParent::lateFrame() {
  if (!targetCamera) return;
  const engine::SceneObject& camera = targetCamera->object();
  const engine::Vec2 aside = engine::Vec2(offset).turned(camera.angle());
  object().position(camera.position() + engine::Vec3{aside.x, aside.y, offset.z});
  object().angle(camera.angle());
}

void MainCameraAutoParent::Bind(engine::Ref<CameraView> camera) {
  targetCamera = camera;
  if (isActiveAndEnabled()) ApplyConstraint();
}

void MainCameraAutoParent::ApplyConstraint() {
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
  const float height = 2 * targetCamera->size * overScaling;
  object().localScale({GetStableAspect() * height, height});
}

void ScreenSpacePlaneAutoScale_FOV::ResolveCamera() {
  if (!targetCamera) targetCamera = object().getInParents<CameraView>();
  if (!targetCamera) targetCamera = CameraView::main();
}

// While a view is being closed, its aspect ratio can be extreme. The screen's is used instead.
float ScreenSpacePlaneAutoScale_FOV::GetStableAspect() const {
  if (!targetCamera) return 1;
  if (const float aspect = targetCamera->aspect(); aspect >= 0.2f && aspect <= 8) return aspect;
  const engine::Vec2 screen = engine::window::size();
  return screen.y < 1 ? 16 / 9.f : screen.x / screen.y;
}

// Returns the vector from the centre of a plane of one cell to its anchor.
static engine::Vec2 offsetOf(CreatePlaneScript::AnchorPoint anchor) {
  constexpr engine::Vec2 offsets[] = {{-1, 1}, {0, 1},  {1, 1},   {1, 0},
                                      {1, -1}, {0, -1}, {-1, -1}, {-1, 0}};
  const auto index = std::size_t(anchor);
  return index < std::size(offsets) ? offsets[index] / 2 : engine::Vec2{};
}

void CreatePlaneScript::started() { BuildPlane(); }

void CreatePlaneScript::BuildPlane() {
  widthSegments = std::clamp(widthSegments, 1, 254);
  lengthSegments = std::clamp(lengthSegments, 1, 254);
  const auto own = get<engine::Mesh>();
  engine::Mesh& mesh = own ? *own : object().add<engine::Mesh>();
  mesh.vertices.clear();
  mesh.uv.clear();
  mesh.triangles.clear();

  const engine::Vec2 origin = engine::Vec2{0.5f, 0.5f} + offsetOf(anchor);
  for (int y = 0; y <= lengthSegments; ++y)
    for (int x = 0; x <= widthSegments; ++x) {
      const engine::Vec2 share{float(x) / float(widthSegments), float(y) / float(lengthSegments)};
      const engine::Vec2 at = (share - origin) * engine::Vec2{width, length};
      mesh.vertices.push_back(orientation == Orientation::Vertical ? engine::Vec3(at)
                                                                   : engine::Vec3{at.x, 0, at.y});
      mesh.uv.push_back(share);
    }
  const int columns = widthSegments + 1;
  for (int row = 0; row < lengthSegments; ++row)
    for (int column = 0; column < widthSegments; ++column) {
      const int low = row * columns + column, high = low + columns;
      mesh.triangles.insert(mesh.triangles.end(), {low, high, low + 1, high, high + 1, low + 1});
    }
}

void BillBoard::frame() {
  if (const auto camera = CameraView::main()) object().angle(camera->object().angle());
}

/*
 * Registers InEditor_CameraController as a component and defines its Instance and its methods,
 * whose bodies consist of UNBUILT() alone, so no position, zoom or bounds are stored or changed
 * here.
 */
#include "game/editor/core/editor_camera.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(InEditor_CameraController)

engine::Ref<InEditor_CameraController> InEditor_CameraController::Instance;

void InEditor_CameraController::created() { UNBUILT(); }
void InEditor_CameraController::frame() { UNBUILT(); }
void InEditor_CameraController::focusChanged(bool hasFocus) { UNBUILT(); }
void InEditor_CameraController::SetViewInstant(engine::Vec2 worldPosition, float orthographicSize) {
  UNBUILT();
}
void InEditor_CameraController::FocusEditorCameraOnMap(int sizeX, int sizeY) { UNBUILT(); }
void InEditor_CameraController::SetEditorMapWorldBounds(float minX, float maxX, float minY,
                                                        float maxY) {
  UNBUILT();
}
void InEditor_CameraController::SetZoomMax(int newValue) { UNBUILT(); }
void InEditor_CameraController::ClampTargetPosition() { UNBUILT(); }
void InEditor_CameraController::UpdateLightingAmbient(engine::Colour color) { UNBUILT(); }
// UNBUILT() serves as a returned value here and as a plain statement in the other methods, so its
// result has to convert to engine::Vec2.
engine::Vec2 InEditor_CameraController::ScreenToWorldOnCameraPlane(
    engine::Vec2 screenPosition) const {
  return UNBUILT();
}
void InEditor_CameraController::Drag() { UNBUILT(); }

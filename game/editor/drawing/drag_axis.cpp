#include "game/editor/drawing/drag_axis.h"

#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"

COMPONENT(InEditor_DragAxis, sr_AxisX, sr_AxisY, sr_AxisXY, colEnabled, colDisabled, sensitivity)
COMPONENT(InEditor_DragAxisHandler, Axis, AxisX, AxisY)

void InEditor_DragAxis::AxisColor(bool x, bool y) {
  sr_AxisX->colour = x ? colEnabled : colDisabled;
  sr_AxisY->colour = y ? colEnabled : colDisabled;
  sr_AxisXY->colour = x && y ? colEnabled : colDisabled;
  InEditor_Manager::Instance->AxisDrag = AxisX || AxisY;
}

void InEditor_DragAxis::SelectAxis(bool x, bool y) {
  AxisX = x;
  AxisY = y;
  AxisColor(x, y);
}

void InEditor_DragAxis::DragObjects(engine::Vec2 way) const {
  InEditor_Manager::Instance->DragSelectedObjects(way.x * sensitivity, way.y * sensitivity);
}

engine::Vec2 InEditor_DragAxisHandler::toPointer() const {
  return engine::CameraView::main()->toWorld(engine::input::mouse()) -
         engine::Vec2(object().position());
}

void InEditor_DragAxisHandler::mousePressed() {
  defDelta = toPointer();
  Axis->SelectAxis(AxisX, AxisY);
  InEditor_Manager::Instance->DragStart();
}

void InEditor_DragAxisHandler::mouseHeld() {
  const engine::Vec2 way = toPointer() - defDelta;
  Axis->DragObjects({AxisX ? way.x : 0, AxisY ? way.y : 0});
}

void InEditor_DragAxisHandler::mouseReleased() {
  Axis->SelectAxis(false, false);
  InEditor_Manager::Instance->DragFinish();
}

/*
 * Turns mouse input on the handles into changes of the selection. InEditor_HandlePart tells clicks
 * from drags; its subclasses compute a way or an angle and pass it to their handle or straight to
 * the manager, which changes the things. While a part is held, a flag in the manager says which
 * kind of handle is in use.
 */
#include "game/editor/drawing/drag_axis.h"

#include <cmath>
#include <utility>

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"

COMPONENT(InEditor_DragAxis, sr_AxisX, sr_AxisY, sr_AxisXY, colEnabled, colDisabled, sensitivity)
COMPONENT(InEditor_DragAxisHandler, Axis, AxisX, AxisY)
COMPONENT(InEditor_DragAxisScale)
COMPONENT(InEditor_DragAxisRot, sr_Axis, colEnabled, colDisabled)
COMPONENT(InEditor_DragAxisRotHandler, Axis)

// --- Dragging ---

void InEditor_HandlePart::mousePressed() {
  pressedAt = engine::input::mouse();
  pressedTime = engine::time::nowSeconds();
  isPulled = false;
  hold(true);
}

void InEditor_HandlePart::mouseHeld() {
  const float way = (engine::input::mouse() - pressedAt).length();
  // Small movements still count as a click. Once a drag has begun, isPulled keeps it going even if
  // the pointer returns to where it started.
  if (!isPulled && way < InEditor_Manager::leastDrag) return;
  // The exchange sets the flag and returns its former value, so DragStart is called once per press
  // and before the first pull.
  if (!std::exchange(isPulled, true)) InEditor_Manager::Instance->DragStart();
  pull();
}

void InEditor_HandlePart::mouseReleased() {
  // The handle is let go before the drag is finished or the click passed on. The click uses the
  // place and time of the press, not of the release.
  hold(false);
  const auto editor = InEditor_Manager::Instance;
  if (isPulled) return editor->DragFinish();
  editor->ClickSelectedThing(engine::CameraView::main()->toWorld(pressedAt), pressedTime);
}

// --- Moving ---

void InEditor_DragAxis::AxisColor(bool x, bool y) {
  sr_AxisX->colour = x ? colEnabled : colDisabled;
  sr_AxisY->colour = y ? colEnabled : colDisabled;
  sr_AxisXY->colour = x && y ? colEnabled : colDisabled;
  // Uses the members, not the parameters: pointing at a part only colours it, while the manager is
  // told about the axis really being dragged. SelectAxis therefore sets the members first.
  hold(AxisX || AxisY);
}

void InEditor_DragAxis::hold(bool held) { InEditor_Manager::Instance->AxisDrag = held; }

void InEditor_DragAxis::SelectAxis(bool x, bool y) {
  AxisX = x;
  AxisY = y;
  AxisColor(x, y);
}

void InEditor_DragAxis::DragObjects(engine::Vec2 offset) const {
  InEditor_Manager::Instance->DragSelectedObjects(offset.x * sensitivity, offset.y * sensitivity);
}

engine::Vec2 InEditor_DragAxisHandler::toPointer() const {
  return engine::CameraView::main()->toWorld(engine::input::mouse()) -
         engine::Vec2(object().position());
}

void InEditor_DragAxisHandler::hold(bool held) {
  // Remembers where the part was gripped. Without this, it would jump to centre itself on the
  // pointer at the first pull.
  defDelta = toPointer();
  Axis->SelectAxis(held && AxisX, held && AxisY);
}

void InEditor_DragAxisHandler::pull() {
  // If the part was gripped 0.2 to its right and the pointer is now 1.2 to its right, the way is
  // 1. It is measured from the part's present position, so a part that has moved along leaves only
  // the rest.
  const engine::Vec2 way = toPointer() - defDelta;
  Axis->DragObjects({AxisX ? way.x : 0, AxisY ? way.y : 0});
}

// --- Scaling ---

void InEditor_DragAxisScale::hold(bool held) { InEditor_Manager::Instance->AxisScale = held; }

void InEditor_DragAxisScale::DragObjects(engine::Vec2 offset) const {
  // Both axes get the mean, so that they scale alike: (2, 1) becomes (1.5, 1.5).
  if (AxisX && AxisY) offset.x = offset.y = (offset.x + offset.y) / 2;
  constexpr float usualFrames = 60;  // per second
  // Makes the speed independent of the frame rate: the factor is 1 at 60 frames per second and 2
  // at 30. Unscaled time keeps it working when game time is slowed or stopped.
  const float share = sensitivity * usualFrames * engine::time::unscaledDelta();
  InEditor_Manager::Instance->ScaleSelectedObjects(offset.x * share, offset.y * share);
}

// --- Turning ---

void InEditor_DragAxisRot::AxisColor(bool active) const {
  sr_Axis->colour = active ? colEnabled : colDisabled;
}

void InEditor_DragAxisRot::SelectAxis(bool active) {
  // Sets both the manager's flag and the ring's own, from which enabled() restores the colour.
  rotAxis = InEditor_Manager::Instance->AxisRot = active;
  AxisColor(active);
}

void InEditor_DragAxisRotHandler::hold(bool held) {
  Axis->SelectAxis(held);
  // Done on pressing and on releasing, so no remainder of one turn is carried into the next.
  InEditor_Manager::Instance->ResetAccumulatedRotation();
}

void InEditor_DragAxisRotHandler::pull() {
  const engine::Vec2 toPointer = engine::CameraView::main()->toWorld(engine::input::mouse()) -
                                 engine::Vec2(object().position());
  // At the centre of the ring, the pointer gives no direction.
  if (toPointer.length() < 1e-6f) return;
  // Chooses the shorter way round: from -170 to 170 degrees the difference is 340, which becomes
  // -20.
  const float angle = std::remainder(toPointer.angle() - object().angle(), 360.f);
  // Tiny differences are ignored, so that the selection rests once it faces the pointer.
  if (std::abs(angle) > 0.1f) InEditor_Manager::Instance->RotateSelectedObjects(angle);
}

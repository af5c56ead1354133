// InEditor_Manager: changes selected cells or things with the handles.
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/maths.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/drawing/object_commands.h"
#include "game/editor/drawing/selection_box.h"
#include "game/editor/drawing/tile_commands.h"
#include "game/foundation/cell_at.h"

using engine::toIntNearest;
using engine::Vec2;
using Operation = Command_UpdateTransform::OperationTypes;

namespace {

bool snaps() {
  return InEditor_System::Instance->snapToGrid != engine::input::keyHeld("Left Ctrl");
}

Vec2 wholeCells(Vec2 place) { return cellAt(place); }

// Stores the result in the open step.
void noteTransforms(InEditor_Manager& editor, Operation operation) {
  editor.UpdateSelectedObjects();
  editor.UpdateAxisPosition();
  if (const auto update = dynamic_cast<Command_UpdateTransform*>(editor.Command_Current()))
    update->SetTransformsData(operation);
}

void moveThings(InEditor_Manager& editor, Vec2 offset) {
  for (const auto& [thing, marker] : editor.SelectedObjects) {
    const engine::Vec3 from = thing->position();
    const Vec2 to = Vec2(from) + offset;
    const Vec2 place = snaps() ? wholeCells(to) : to;
    thing->position({place.x, place.y, from.z});
  }
  noteTransforms(editor, Operation::Move);
}

}  // namespace

// --- Cells and things ---

void InEditor_Manager::DragStart() {
  FinishKeyboardArrowObjectNudgeIfActive();
  if (!selectedTiles.empty()) {
    Command_Open(std::make_unique<Command_MoveTileset>(selectedTiles));
    BeginTileMovePreview();
    return UpdateTileMovePreview({});
  }
  openTransformCommand();
}

void InEditor_Manager::DragSelectedObjects(float dx, float dy) {
  if (const auto move = dynamic_cast<Command_MoveTileset*>(Command_Current())) {
    const engine::Int2 shift{toIntNearest(dx), toIntNearest(dy)};
    if (shift == move->shift()) return;
    move->SetShift(shift);
    selectionBox->AddShift(shift);
    return UpdateTileMovePreview(shift);
  }
  moveThings(*this, {dx, dy});
}

void InEditor_Manager::DragFinish() {
  EndTileMovePreview();
  Command_ExecuteLast();
  Command_ListLast();
}

// --- Things ---

void InEditor_Manager::openTransformCommand() {
  Things selected;
  for (const auto& [thing, marker] : SelectedObjects) selected.push_back(thing);
  Command_Open(std::make_unique<Command_UpdateTransform>(std::move(selected)));
}

void InEditor_Manager::ApplyKeyboardArrowNudgeToSelectedObjects(Vec2 offset) {
  if (SelectedObjects.empty() || offset.squaredLength() < 1e-12f) return;
  if (engine::input::mouseHeld(0)) return;  // dragging a frame changes the selection
  if (!_keyboardArrowObjectNudgeActive) {
    openTransformCommand();
    _keyboardArrowObjectNudgeActive = true;
    nudgeRest = {};
  }
  if (!snaps()) return moveThings(*this, offset);
  // The movement of a single frame would always be rounded to zero.
  nudgeRest += offset;
  const Vec2 whole = wholeCells(nudgeRest);
  if (whole == Vec2()) return;
  nudgeRest -= whole;
  moveThings(*this, whole);
}

void InEditor_Manager::FinishKeyboardArrowObjectNudgeIfActive() {
  if (std::exchange(_keyboardArrowObjectNudgeActive, false)) DragFinish();
}

void InEditor_Manager::RotateSelectedObjects(float angle) {
  if (engine::input::keyHeld("Left Ctrl")) {
    _accumulatedRotationAngle += angle;
    if (std::abs(_accumulatedRotationAngle) < RotationThreshold) return;
    angle = _accumulatedRotationAngle > 0 ? angleByCtrl : -angleByCtrl;
    ResetAccumulatedRotation();
  } else if (InEditor_System::Instance->snapToGrid) {
    angle = float(toIntNearest(angle));
  }
  for (const auto& [thing, marker] : SelectedObjects) thing->angle(angle);
  noteTransforms(*this, Operation::Rotate);
}

void InEditor_Manager::ScaleSelectedObjects(float dx, float dy) {
  constexpr float least = 0.2f, most = 8;
  for (const auto& [thing, marker] : SelectedObjects) {
    const Vec2 scale = thing->localScale();
    thing->localScale(
        {std::clamp(scale.x + dx, least, most), std::clamp(scale.y + dy, least, most)});
  }
  noteTransforms(*this, Operation::Scale);
}

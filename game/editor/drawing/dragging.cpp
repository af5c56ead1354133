// InEditor_Manager: what the handles do to the selection, be it cells or things.
#include "engine/core/maths.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/drawing/object_commands.h"
#include "game/editor/drawing/selection_box.h"
#include "game/editor/drawing/tile_commands.h"

using engine::toIntNearest;

void InEditor_Manager::DragStart() {
  if (!selectedTiles.empty()) {
    Command_Open(std::make_unique<Command_MoveTileset>(selectedTiles));
    BeginTileMovePreview();
    return UpdateTileMovePreview({});
  }
  Things selected;
  for (const auto& [object, marker] : SelectedObjects) selected.push_back(object);
  Command_Open(std::make_unique<Command_UpdateTransform>(std::move(selected)));
}

void InEditor_Manager::DragSelectedObjects(float dx, float dy) {
  if (const auto move = dynamic_cast<Command_MoveTileset*>(Command_Current())) {
    const engine::Int2 shift{toIntNearest(dx), toIntNearest(dy)};
    if (shift == move->shift()) return;
    move->SetShift(shift);
    selectionBox->AddShift(shift);
    return UpdateTileMovePreview(shift);
  }
  const bool snaps = InEditor_System::Instance->snapToGrid != engine::input::keyHeld("Left Ctrl");
  for (const auto& [object, marker] : SelectedObjects) {
    engine::Vec3 to = object->position();
    to.x += dx;
    to.y += dy;
    if (snaps) to = {float(toIntNearest(to.x)), float(toIntNearest(to.y)), to.z};
    object->position(to);
  }
  UpdateSelectedObjects();
  UpdateAxisPosition();
  if (const auto update = dynamic_cast<Command_UpdateTransform*>(Command_Current()))
    update->SetTransformsData(Command_UpdateTransform::OperationTypes::Move);
}

void InEditor_Manager::DragFinish() {
  EndTileMovePreview(true);
  Command_ExecuteLast();
  Command_ListLast();
}

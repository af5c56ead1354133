// InEditor_Manager: selecting things.
#include <algorithm>

#include "engine/input/devices.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/object_setup.h"
#include "game/editor/drawing/markers.h"
#include "game/editor/drawing/object_commands.h"
#include "game/editor/placing/clipboard.h"
#include "game/editor/placing/connections.h"
#include "game/editor/placing/gizmos.h"
#include "game/editor/placing/held_keys.h"
#include "game/editor/placing/object_selector.h"
#include "game/editor/placing/selector_zone.h"
#include "game/foundation/cell_at.h"
#include "game/maps/model/map_model.h"

namespace input = engine::input;
using engine::Ref;
using engine::Vec2;

namespace {

using Entry = std::pair<InEditor_Manager::Thing, Ref<InEditor_ObjSelector>>;

// Some parts select the thing to which they belong.
InEditor_Manager::Thing rootOf(const InEditor_Manager::Thing& picked) {
  const auto part = picked->get<InEditor_SelectableObject>();
  return part && part->rootObject ? part->rootObject : picked;
}

bool isIn(const std::vector<Entry>& selected, const InEditor_Manager::Thing& thing) {
  return std::ranges::any_of(selected, [&](const Entry& entry) { return entry.first == thing; });
}

bool isPickable(const Ref<engine::Collider>& collider) {
  return !engine::as<engine::CompositeCollider>(collider);
}

}  // namespace

// --- Mouse and keys ---

void InEditor_Manager::selectThings(Vec2 mouse) {
  if (input::mousePressed(0)) selZone_startPoint = input::mouse();
  const bool moved = (input::mouse() - selZone_startPoint).length() >= leastDrag;
  const bool overInterface = engine::pointer::isOverInterface();
  if (isPressed && input::mouseHeld(0) && moved && !overInterface)
    selectInFrame(engine::CameraView::main()->toWorld(selZone_startPoint), mouse);
  if (input::mouseReleased(0)) {
    if (isPressed && !moved && !overInterface && !InEditor_SelectorZone::HasMesh())
      clickThing(mouse);
    InEditor_SelectorZone::DestroyMesh();
    isPressed = false;
  }
  const bool deletes = input::keyReleased("Delete") || input::keyReleased("Backspace");
  if (deletes && !SelectedObjects.empty() && selectedTiles.empty()) DestroyAllSelectedObjects();
  auto turned = dynamic_cast<Command_UpdateTransform*>(Command_Current());
  if (turned && (!editorWheelTurns() || input::mousePressed(0))) turned->isTurning = false;
  const float turn = editorWheelTurn();
  if (turn == 0 || SelectedObjects.empty()) return;
  const bool isLastStep = _commandIndex == std::ssize(_commandsList) - 1;  // no step was undone
  const bool continues = turned && turned->isTurning && isLastStep;
  if (!continues) {
    FinishKeyboardArrowObjectNudgeIfActive();
    openTransformCommand();
    turned = dynamic_cast<Command_UpdateTransform*>(Command_Current());
  }
  for (const auto& [thing, marker] : SelectedObjects) thing->localAngle(thing->localAngle() + turn);
  turned->SetTransformsData(Command_UpdateTransform::OperationTypes::Rotate);
  turned->isTurning = true;
  if (!continues) DragFinish();
  UpdateSelectedObjects();
}

void InEditor_Manager::selectInFrame(Vec2 from, Vec2 to) {
  const auto frame = engine::Rect::between(from, to);
  InEditor_SelectorZone::CreateMesh(frame.min(), frame.max(), SelectionZoneMaterial);
  auto found = engine::physics::inBox(frame.centre(), frame.size(), 0, selectableObjects);
  // If the frame was drawn within a zone, it selects the things inside, not the zone.
  const auto isRoundIt = [&](const auto& collider) {
    const engine::Rect bounds = collider->bounds();
    return InEditor_MapObjectEditorSetup::IsZone(collider->object()) &&
           !(frame.contains(bounds.min()) && frame.contains(bounds.max()));
  };
  if (!std::ranges::all_of(found, isRoundIt)) std::erase_if(found, isRoundIt);
  found.empty() ? Cursor_SelectObject({}) : Cursor_SelectObjects(found);
}

// If there are several things at this point, each click selects the next one.
void InEditor_Manager::clickThing(Vec2 at) {
  const auto found = InEditor_MapObjectEditorSetup::PickableAt(at);
  if (found.empty()) return Cursor_SelectObject({});
  const bool adds = input::keyHeld("Left Shift");
  for (const auto& collider : found) {
    const Thing thing = &collider->object();
    const bool isSelected = isIn(SelectedObjects, rootOf(thing));
    if (isPickable(collider) && (adds || !isSelected)) return Cursor_SelectObject(thing);
  }
}

// --- Selected things ---

void InEditor_Manager::Cursor_SelectObject(const Thing& object) {
  FinishKeyboardArrowObjectNudgeIfActive();  // its step only applies to the previous selection
  const bool adds = input::keyHeld("Left Shift");
  if (!adds) clearSelection();
  if (object) {
    const Thing thing = rootOf(object);
    const auto lines = InEditor_System::Instance->ConnectionsLineRenderer;
    const auto known = std::ranges::find(SelectedObjects, thing, &Entry::first);
    if (known == SelectedObjects.end()) {
      addToSelection(thing);
      lines->TryAdd(object);
    } else {
      known->second->SelectObject({});
      SelectedObjects.erase(known);
      lines->TryRemove(thing);
    }
  }
  showSelection();
}

void InEditor_Manager::Cursor_SelectObjects(const std::vector<Ref<engine::Collider>>& colliders) {
  FinishKeyboardArrowObjectNudgeIfActive();
  if (!input::keyHeld("Left Shift")) clearSelection();
  for (const auto& collider : colliders)
    if (collider) addToSelection(rootOf(&collider->object()));
  showSelection();
}

void InEditor_Manager::SelectOnly(const Things& things) {
  clearSelection();
  for (const auto& thing : things) addToSelection(thing);
  showSelection();
}

// A click on a handle selects what is below it.
void InEditor_Manager::ClickSelectedThing(Vec2 at, float pressedTime) {
  const bool adds = input::keyHeld("Left Shift");
  if (!selectedTiles.empty()) {
    if (!adds) selectedTiles.clear();
    toggleSelected(cellAt(at));
  }
  using Setup = InEditor_MapObjectEditorSetup;
  const auto below = Setup::PickableAt(at);
  for (const auto& collider : below) {
    const Thing thing = rootOf(&collider->object());
    if (Setup::IsZone(*thing) && !Setup::IsZone(below[0]->object())) break;
    const auto clicks = thing->get<DoubleClickHandler>();
    if (!adds && clicks && isIn(SelectedObjects, thing)) return clicks->press(pressedTime);
  }
  clickThing(at);
  if (adds || SelectedObjects.size() != 1) return;
  // This may be the first half of a double click.
  if (const auto clicks = SelectedObjects[0].first->get<DoubleClickHandler>())
    clicks->press(pressedTime);
}

void InEditor_Manager::addToSelection(const Thing& thing) {
  if (isIn(SelectedObjects, thing)) return;
  const auto marker =
      engine::spawn(SelectorPrefab, {thing->position()}, axisRoot)->get<InEditor_ObjSelector>();
  SelectedObjects.emplace_back(thing, marker);
  marker->SelectObject(thing);
}

void InEditor_Manager::clearSelection() {
  for (const auto& [thing, marker] : SelectedObjects) marker->SelectObject({});
  SelectedObjects.clear();
  const auto system = InEditor_System::Instance;
  system->ConnectionsLineRenderer->DisableAll();
  system->SelectionGizmoRenderer->DisableAll();
}

void InEditor_Manager::showSelection() {
  SyncSelectionGizmoOverlays();
  UpdateAxisPosition();
  RefreshClipboardActionButtonsState();
}

void InEditor_Manager::CheckSelectedObjects() {
  const auto isGone = [](const auto& entry) {
    if (entry.first && entry.first->isActiveInHierarchy()) return false;
    entry.second->SelectObject({});
    return true;
  };
  if (std::erase_if(SelectedObjects, isGone) > 0) showSelection();
}

void InEditor_Manager::UpdateSelectedObjects() {
  for (const auto& [thing, marker] : SelectedObjects) {
    if (!thing) continue;
    InEditor_MapObjectEditorSetup::SetUpright(thing);
    marker->object().position(thing->position());
    marker->RefreshCorners();
  }
  SyncSelectionGizmoOverlays();
}

void InEditor_Manager::SyncSelectionGizmoOverlays() {
  Things selected;
  for (const auto& [thing, marker] : SelectedObjects) selected.push_back(thing);
  InEditor_System::Instance->SelectionGizmoRenderer->SyncSelection(selected);
}

void InEditor_Manager::DestroyAllSelectedObjects() {
  FinishKeyboardArrowObjectNudgeIfActive();
  Things selected;
  for (const auto& [thing, marker] : SelectedObjects) selected.push_back(thing);
  clearSelection();
  Command_Push(std::make_unique<Command_DeleteObjects>(std::move(selected)));
  showSelection();
}

// --- Showing the selection ---

void InEditor_Manager::UpdateAxisPosition() {
  if (!MoveAxis || !selectedTiles.empty()) return;  // the handle belongs to the selected cells
  Vec2 sum;
  for (const auto& [thing, marker] : SelectedObjects) sum += Vec2(thing->position());
  const bool any = !SelectedObjects.empty();
  const Vec2 middle = any ? sum / float(SelectedObjects.size()) : sum;
  const std::pair<Thing, SelectionMods> handles[] = {{MoveAxis, SelectionMods::Move},
                                                     {RotateAxis, SelectionMods::Rotate},
                                                     {ScaleAxis, SelectionMods::Scale}};
  for (const auto& [handle, mod] : handles) {
    handle->setActive(any && selectionMod == mod);
    if (any) handle->position({middle.x, middle.y, -5});
  }
  MoveAxis->localScale(1.5f);
}

void InEditor_Manager::RefreshClipboardActionButtonsState() {
  const bool isLocked = isMapLocked();
  if (btn_Copy) btn_Copy->interactable(!isLocked && !SelectedObjects.empty());
  if (btn_Cut) btn_Cut->interactable(!isLocked && !SelectedObjects.empty());
  if (btn_Paste) btn_Paste->interactable(!isLocked && !EditorClipboard::Clipboard.empty());
}

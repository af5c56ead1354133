#include "game/editor/drawing/markers.h"

#include <algorithm>
#include <utility>

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/object_setup.h"
#include "game/foundation/lists.h"

COMPONENT(InEditor_SpawnPosition, RandomSpawnPosition)
COMPONENT(DoubleClickHandler)

using engine::Ref;
using engine::SceneObject;

InEditor_SpawnPosition::Markers InEditor_SpawnPosition::InstanceS;

void InEditor_Object::started() {
  if (!InEditor_Manager::Instance) engine::destroy(Ref<SceneObject>(&object()));
}

// --- Start positions ---

// Also called when a removal is undone. A start on the brush does not count yet.
void InEditor_SpawnPosition::enabled() {
  const auto editor = InEditor_Manager::Instance;
  if (editor && object().parent() == editor->ObjectsParent) RegisterInstance(false);
}

void InEditor_SpawnPosition::RegisterInstance(bool resolveConflicts) {
  if (resolveConflicts) hideOtherStarts();
  if (const Ref<SceneObject> own = &object(); !contains(InstanceS, own)) InstanceS.push_back(own);
  // Undo restores start positions in any order, so they are sorted again.
  PurgeNullInstances();
  std::ranges::sort(InstanceS, {}, [](const auto& marker) { return marker->siblingIndex(); });
}

void InEditor_SpawnPosition::hideOtherStarts() {
  rivals_.clear();
  for (const auto& other : Markers(InstanceS)) {
    if (!other || other == &object() || !other->isActiveInHierarchy()) continue;
    const auto marker = other->get<InEditor_SpawnPosition>();
    if (marker && !(RandomSpawnPosition && marker->RandomSpawnPosition)) rivals_.push_back(other);
  }
  showOtherStarts(false);
}

void InEditor_SpawnPosition::showOtherStarts(bool on) const {
  for (const auto& rival : rivals_)
    if (rival) rival->setActive(on);
}

void InEditor_SpawnPosition::UnregisterInstance() {
  std::erase(InstanceS, Ref<SceneObject>(&object()));
  PurgeNullInstances();
}

void InEditor_SpawnPosition::PurgeNullInstances() {
  std::erase_if(InstanceS, [](const auto& marker) { return !marker; });
}

void InEditor_SpawnPosition::ClearEditorInstances() {
  for (const auto& marker : std::exchange(InstanceS, {}))
    if (marker) engine::destroy(marker);
  const auto editor = InEditor_Manager::Instance;
  if (!editor || !editor->ObjectsParent) return;
  for (const auto& marker : editor->ObjectsParent->getAllInChildren<InEditor_SpawnPosition>(
           SceneObject::Inactive::Include))
    engine::destroy(Ref<SceneObject>(&marker->object()));
  InstanceS.clear();
}

Ref<SceneObject> InEditor_SpawnPosition::GetSpawnPrefab(bool random) {
  const auto editor = InEditor_Manager::Instance;
  if (!editor || editor->ObjectsSystem.empty()) return {};
  const auto& models = editor->ObjectsSystem;
  for (const auto& model : models)
    if (model && model->name == (random ? RandomSpawnPrefabName : PlayerSpawnPrefabName))
      return model;
  return models[random && models.size() > 1 ? 1 : 0];
}

// --- Double clicks ---

// A zone can cover the thing that the author wants.
void DoubleClickHandler::mousePressed() {
  Ref<DoubleClickHandler> meant = this;
  if (InEditor_MapObjectEditorSetup::IsZone(object())) {
    const engine::Vec2 at = engine::CameraView::main()->toWorld(engine::input::mouse());
    const auto below = InEditor_MapObjectEditorSetup::PickableAt(at);
    if (const auto first = below.empty() ? meant : below[0]->get<DoubleClickHandler>())
      meant = first;
  }
  meant->press(engine::time::nowSeconds());
}

// Double clicks are ignored while the author is placing or drawing something.
void DoubleClickHandler::press(float time) {
  const auto editor = InEditor_Manager::Instance;
  if (!editor || !editor->CursorMod() || engine::pointer::isOverInterface()) return;
  if (lastClickTime >= 0 && time - lastClickTime < doubleClickThreshold)
    OnDoubleClick();
  else
    lastClickTime = time;
}

#include "game/editor/placing/gizmos.h"

#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/objects/props.h"
#include "game/foundation/lists.h"

COMPONENT(InEditor_SelectionGizmoRenderer, prefab_wireCube)

void InEditor_SelectionGizmoRenderer::SyncSelection(const std::vector<Thing>& selected) {
  std::erase_if(_entries, [&](const auto& entry) {
    if (entry.first && contains(selected, entry.first)) return false;
    engine::destroy(entry.second.container);
    return true;
  });
  for (const auto& thing : selected) {
    if (!thing) continue;
    const auto known = _entries.find(thing);
    if (known == _entries.end() || known->second.placeVersion != thing->placeVersion())
      outline(thing);
  }
}

void InEditor_SelectionGizmoRenderer::outline(const Thing& thing) {
  std::vector<engine::Rect> shapes;
  for (const auto& provider : thing->getAllInChildren<IInEditorSelectionGizmo>())
    provider->CollectSelectionGizmos(shapes);
  if (shapes.empty()) return;
  Entry& entry = _entries[thing];
  if (entry.container) engine::destroy(entry.container);
  entry = {engine::createObject("SelectionGizmo_" + thing->name, &object()), thing->placeVersion()};
  for (const auto& shape : shapes) {
    const auto line = engine::spawn(prefab_wireCube, entry.container)->get<engine::Line>();
    const engine::Vec2 low = shape.min(), high = shape.max();
    line->points = {low, {high.x, low.y}, high, {low.x, high.y}};
  }
}

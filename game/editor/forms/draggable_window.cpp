/*
 * Moves a panel with the pointer. The start of a drag stores the grabbed point in the panel's own
 * coordinates, and each later event puts that point back under the pointer, then optionally keeps
 * the panel inside its parent. Without a parent rectangle, dragging does nothing.
 */
#include "game/editor/forms/draggable_window.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"

COMPONENT(DraggableWindow, clampToParent)

void DraggableWindow::created() {
  panelRectTransform = get<engine::RectTransform>();
  if (const auto parent = object().parent())
    parentRectTransform = parent->get<engine::RectTransform>();
}

bool DraggableWindow::dragBegan(const engine::PointerEvent& event) {
  if (event.button != 0 || !panelRectTransform) return false;
  originalLocalPointerPosition = panelRectTransform->fromScreen(event.position);
  return true;
}

void DraggableWindow::dragged(const engine::PointerEvent& event) {
  if (!panelRectTransform || !parentRectTransform) return;
  const engine::Vec2 pointer = parentRectTransform->fromScreen(event.position);
  // With the pointer at (300, 200) in the parent and the panel grabbed at (40, 10), the panel goes
  // to (260, 190).
  object().localPosition(pointer - originalLocalPointerPosition);
  if (clampToParent) ClampToWindow();
}

void DraggableWindow::ClampToWindow() {
  const engine::Rect room = parentRectTransform->rect(), own = panelRectTransform->rect();
  const engine::Vec2 least = room.min() - own.min(), most = room.max() - own.max();
  // Not std::clamp, because the limits are reversed if the panel is larger than its parent.
  const auto fit = [](float place, float least, float most) {
    return place < least ? least : std::min(place, most);
  };
  const engine::Vec2 place = object().localPosition();
  object().localPosition({fit(place.x, least.x, most.x), fit(place.y, least.y, most.y)});
}

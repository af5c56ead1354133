#include "game/editor/placing/object_selector.h"

#include <cmath>

#include "engine/core/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"

COMPONENT(InEditor_ObjSelector, lt, rt, ld, rd, sizeMod)

using engine::Rect;
using engine::Vec2;

void InEditor_ObjSelector::SelectObject(const Part& target) {
  if (!target) return engine::destroy(Part(&object()));
  TARGET_OBJECT = target;
  RefreshCorners();
}

// Round whatever is solid in it.
bool InEditor_ObjSelector::TryBuildSelectionBounds(Rect& bounds) const {
  constexpr float leastPart = 0.001f, least = 0.01f;
  bool any = false;
  for (const auto& collider :
       TARGET_OBJECT->getAllInChildren<engine::Collider>(engine::SceneObject::Inactive::Include)) {
    if (!collider->isEnabled() || collider->isTrigger()) continue;
    const Rect part = collider->bounds();
    if (part.width <= leastPart && part.height <= leastPart) continue;
    if (any)
      bounds = Rect::between(
          {std::min(bounds.x, part.x), std::min(bounds.y, part.y)},
          {std::max(bounds.max().x, part.max().x), std::max(bounds.max().y, part.max().y)});
    else
      bounds = part;
    any = true;
  }
  return any && bounds.width > least && bounds.height > least;
}

void InEditor_ObjSelector::RefreshCorners() {
  if (!TARGET_OBJECT || !lt || !rt || !ld || !rd) return;
  const Vec2 pivot = TARGET_OBJECT->position();
  Rect bounds;
  if (!TryBuildSelectionBounds(bounds)) {
    const Vec2 scale = TARGET_OBJECT->worldScale();
    const Vec2 half{std::abs(scale.x) / 2, std::abs(scale.y) / 2};
    bounds = Rect::between(pivot - half, pivot + half);
  }
  const Vec2 low = (bounds.min() - pivot) * sizeMod, high = (bounds.max() - pivot) * sizeMod;
  lt->localPosition({low.x, high.y});
  rt->localPosition(high);
  ld->localPosition(low);
  rd->localPosition({high.x, low.y});
}

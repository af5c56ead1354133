#include "game/editor/placing/object_selector.h"

#include <cmath>

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/editor/placing/creature_body.h"

COMPONENT(InEditor_ObjSelector, lt, rt, ld, rd, sizeMod, logSelectionBoundsBreakdown)

using engine::Rect;
using engine::Vec2;

Rect around(const Rect& a, const Rect& b) {
  return Rect::between({std::min(a.x, b.x), std::min(a.y, b.y)},
                       {std::max(a.max().x, b.max().x), std::max(a.max().y, b.max().y)});
}

void InEditor_ObjSelector::SelectObject(const Part& target) {
  if (!target) return engine::destroy(Part(&object()));
  TARGET_OBJECT = target;
  RefreshCorners();
  if (logSelectionBoundsBreakdown) LogSelectionBoundsBreakdown();
}

// The frame contains all solid parts, and the body of a creature.
bool InEditor_ObjSelector::TryBuildSelectionBounds(Rect& bounds) const {
  constexpr float leastPart = 0.001f, least = 0.01f;
  bool any = false;
  const auto add = [&](const Rect& part) {
    if (part.width <= leastPart && part.height <= leastPart) return;
    bounds = std::exchange(any, true) ? around(bounds, part) : part;
  };
  for (const auto& collider :
       TARGET_OBJECT->getAllInChildren<engine::Collider>(engine::SceneObject::Inactive::Include))
    if (collider->isEnabled() && !collider->isTrigger()) add(collider->bounds());
  if (const auto body = TARGET_OBJECT->get<InEditor_CreatureBody>()) add(body->bounds());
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

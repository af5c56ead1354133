#include "game/editor/placing/creature_body.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/editor/placing/object_selector.h"

COMPONENT(InEditor_CreatureBody)

using engine::FigurePart;
using engine::Rect;
using engine::Vec2;

Rect InEditor_CreatureBody::bounds() const {
  Rect all;
  for (const auto& part : object().getAllInChildren<FigurePart>()) {
    using Kind = FigurePart::Kind;
    const auto sprite = part->get<engine::Sprite>();
    const bool isBody = part->kind == Kind::Whole || part->kind == Kind::Above ||
                        part->kind == Kind::Body || part->kind == Kind::Head;
    if (!isBody || !sprite || !sprite->picture) continue;
    const Rect own = sprite->bounds();
    all = all.width > 0 ? around(all, own) : own;
  }
  return all;
}

// Repeated, as a figure stays upright when its object turns, and has no pose until it is visible.
engine::Routine InEditor_CreatureBody::follow() {
  for (;;) {
    fit();
    co_await engine::realSeconds(0.1);
  }
}

void InEditor_CreatureBody::fit() {
  constexpr float breath = 0.05f;  // tolerance in cells
  const Rect body = bounds();
  if (body.width <= 0 || body.height <= 0) return;
  std::vector<Vec2> corners;
  for (const Vec2 corner :
       {body.min(), Vec2{body.max().x, body.y}, body.max(), Vec2{body.x, body.max().y}})
    corners.push_back(object().pointToLocal(corner));
  if (!area_) area_ = get<engine::PolygonCollider>();  // copied with the object
  if (!area_) {
    area_ = &object().add<engine::PolygonCollider>();
    area_->isTrigger(true);
  }
  const bool isNear = std::ranges::equal(corners, area_->points(),
                                         [](Vec2 a, Vec2 b) { return (a - b).length() < breath; });
  if (!isNear) area_->points(corners);
}

// InEditor_ObjSelector: logs how its frame was calculated, for developers.
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/creature.h"
#include "game/editor/placing/object_selector.h"

using engine::Ref;
using engine::Vec2;
using engine::texts::format;

namespace {

std::string text(float value) { return engine::texts::plainNumber(value, "F2"); }
std::string text(Vec2 value) { return "(" + text(value.x) + ", " + text(value.y) + ")"; }
std::string text(bool flag) { return flag ? "True" : "False"; }

std::string place(const engine::Rect& bounds) {
  return "size=" + text(bounds.size()) + " center=" + text(bounds.centre());
}

// Returns, for example, "Collider [0] Chest / engine::BoxCollider".
std::string head(const char* kind, int place, const engine::Component& part) {
  return "\n  " + std::string(kind) + " [" + std::to_string(place) + "] " + part.object().name +
         " / " + std::string(part.type().name);
}

std::string shapeOf(const Ref<engine::Collider>& collider) {
  if (const auto circle = engine::as<engine::CircleCollider>(collider))
    return " radius=" + text(circle->radius()) + " offset=" + text(circle->offset()) +
           " lossyScale=" + text(circle->object().worldScale());
  if (const auto box = engine::as<engine::BoxCollider>(collider))
    return " size=" + text(box->size()) + " offset=" + text(box->offset());
  return {};
}

// Lines, shadows and lights are ignored, because they are around the thing, not part of it.
bool ShouldSkipRendererForSelectionOutline(const engine::Renderer& renderer) {
  const std::string name = engine::texts::lower(renderer.object().name);
  const auto has = [&](const char* part) { return name.find(part) != name.npos; };
  return dynamic_cast<const engine::Line*>(&renderer) ||
         dynamic_cast<const engine::Trail*>(&renderer) || has("micon") || has("attacktrail") ||
         has("_lightsprite") || name == "_shadow";
}

}  // namespace

void InEditor_ObjSelector::LogSelectionBoundsBreakdown() const {
  using Inactive = engine::SceneObject::Inactive;
  engine::Rect combined;
  if (!TryBuildSelectionBounds(combined))
    return engine::log::warning(
        "[ObjSelector] TryBuildSelectionBounds вернул false — нет коллайдеров/рендеров или нулевой "
        "размер.",
        TARGET_OBJECT.get());
  std::string lines = "[ObjSelector] bounds for '" + TARGET_OBJECT->name +
                      "' pivot=" + text(Vec2(TARGET_OBJECT->position()));
  if (const auto creature = TARGET_OBJECT->get<Creature>())
    lines += " Creature=" + creature->object().name;
  lines += "\n  COMBINED world AABB " + place(combined);
  int number = 0;
  for (const auto& collider : TARGET_OBJECT->getAllInChildren<engine::Collider>(Inactive::Include))
    lines += head("Collider", number++, *collider) + " enabled=" + text(collider->isEnabled()) +
             " isTrigger=" + text(collider->isTrigger()) + shapeOf(collider) +
             "\n    -> world bounds " + place(collider->bounds());
  number = 0;
  for (const auto& renderer : TARGET_OBJECT->getAllInChildren<engine::Renderer>(Inactive::Include))
    if (renderer->isEnabled())
      lines += head("Renderer", number++, *renderer) +
               (ShouldSkipRendererForSelectionOutline(*renderer) ? " (skipped for outline)" : "") +
               "\n    -> world bounds " + place(renderer->bounds());
  engine::log::info(lines, TARGET_OBJECT.get());
}

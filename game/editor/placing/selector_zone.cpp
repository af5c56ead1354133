#include "game/editor/placing/selector_zone.h"

#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"

static engine::Ref<engine::SceneObject> zone;  // only one at a time

bool InEditor_SelectorZone::HasMesh() { return bool(zone); }

void InEditor_SelectorZone::DestroyMesh() {
  if (zone) engine::destroy(zone);
}

void InEditor_SelectorZone::CreateMesh(engine::Vec2 low, engine::Vec2 high,
                                       const engine::Ref<engine::Material>& material) {
  if (!zone) {
    zone = engine::createObject("Selection zone");
    auto& area = zone->add<engine::Mesh>();
    area.colour = {1, 0.8f, 0.4f, 0.15f};
    auto& edge = zone->add<engine::Line>();
    edge.closed = true;
    edge.colourStart = edge.colourEnd = {1, 0.8f, 0.4f, 0.9f};
    edge.widthStart = edge.widthEnd = 0.1f;
    for (engine::Renderer* part :
         {static_cast<engine::Renderer*>(&area), static_cast<engine::Renderer*>(&edge)}) {
      part->material = material;
      part->sortingLayer = engine::SortingLayer::Front;
    }
  }
  const engine::Vec2 corners[] = {{high.x, low.y}, high, {low.x, high.y}, low};
  const auto area = zone->get<engine::Mesh>();
  area->vertices.assign(std::begin(corners), std::end(corners));
  area->uv.assign(std::begin(corners), std::end(corners));
  area->triangles = {0, 1, 2, 0, 2, 3};
  zone->get<engine::Line>()->points.assign(std::begin(corners), std::end(corners));
}

#include "game/dungeon/furnishing/corner_light.h"

#include "engine/core/types/type.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/cell_at.h"

COMPONENT(CornerLight, corner)

using engine::Vec2;

namespace {

constexpr float farthestStep = 2;
constexpr float apart = 0.5f;  // from the middle of a container

bool isOpen(const Generation& floor, Vec2 place) {
  const auto [x, y] = cellAt(place);
  return floor.floor->TileEquals(x, y, c::TileTypes::floor);
}

// Whether candles can stand here: not in deep water, and no closer to walls than in a corner.
bool isGround(const Generation& floor, Vec2 place) {
  const auto& layers = floor.gridController;
  const bool isDeep = layers->HasMovementObstaclesLayer() &&
                      layers->tilemap_movementObstacles()->has(cellAt(place));
  return !isDeep && isOpen(floor, place + Vec2{-0.25f, -0.25f}) &&
         isOpen(floor, place + Vec2{0.25f, -0.25f}) && isOpen(floor, place + Vec2{-0.25f, 0.4f}) &&
         isOpen(floor, place + Vec2{0.25f, 0.4f});
}

bool isWet(const Generation& floor, Vec2 place) {
  const auto& layers = floor.gridController;
  return layers->HasWaterLayer() && layers->tilemap_waterLayer()->has(cellAt(place));
}

}  // namespace

// Not in `started`, because furniture may start before its light.
void CornerLight::created() { corner = object().position(); }

void CornerLight::started() { stepAside(); }

void CornerLight::makeRoomFor(Vec2 container) {
  for (const auto& light : engine::findAll<CornerLight>())
    if (distance(light->corner, container) < farthestStep + apart) light->stepAside();
}

std::vector<Vec2> CornerLight::places() {
  std::vector<Vec2> all;
  for (const auto& light : engine::findAll<CornerLight>())
    all.push_back(light->object().position());
  return all;
}

void CornerLight::restore(const std::vector<Vec2>& places) {
  const auto lights = engine::findAll<CornerLight>();
  if (lights.size() != places.size()) return;  // an older save
  for (std::size_t i = 0; i < lights.size(); ++i) {
    lights[i]->corner = places[i];
    lights[i]->object().position(places[i]);
  }
}

// Moves to the nearest place without containers, always starting from the corner.
void CornerLight::stepAside() {
  std::vector<Vec2> containers;
  for (const auto& container : engine::findAll<Container>())
    containers.push_back(container->object().position());
  const auto isFree = [&](Vec2 place) {
    return std::ranges::none_of(containers, [&](Vec2 one) { return distance(one, place) < apart; });
  };
  if (isFree(corner)) return object().position(corner);
  const Generation& floor = *Generation::Instance;
  std::optional<Vec2> wet;  // used if no dry place is free; a new floor is dried there
  for (float step = 0.25f; step <= farthestStep; step += 0.25f)
    for (int angle = 0; angle < 360; angle += 45) {
      const Vec2 way = Vec2::fromAngle(float(angle)) * step, place = corner + way;
      const bool isBehindWall = !isOpen(floor, corner + way * 0.5f);
      if (isBehindWall || !isFree(place) || !isGround(floor, place)) continue;
      if (!isWet(floor, place)) return object().position(place);
      if (!wet) wet = place;
    }
  if (wet) object().position(*wet);
}

/*
 * Reconciles the pools with what stands on the floor. keepThingsDry first dries the cells under
 * candles, then those under larger saved things, and finally destroys the small decorations that
 * still lie in water. The order matters, because each step changes the water layer that the next
 * one reads. Without a water layer nothing happens.
 */
#include "game/dungeon/furnishing/dry_spots.h"

#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/furnishing/corner_light.h"
#include "game/dungeon/furnishing/floor_lights.h"
#include "game/dungeon/generation/generation.h"
#include "game/foundation/cell_at.h"
#include "game/monsters/saveable.h"

using engine::Int2;
using engine::SceneObject;
using engine::Vec2;

namespace {

class Pools {
 public:
  explicit Pools(Generation& floor)
      : floor_(floor), water_(floor.gridController->tilemap_waterLayer()) {}

  // Only water from the floor's random surfaces counts. Other tiles on the water layer are not
  // pools, so dry() leaves them alone.
  bool cover(Vec2 place) const {
    const auto tile = water_->get(cellAt(place));
    return tile && std::ranges::any_of(floor_.randomTile, [&](const RandomGenTile& surface) {
             return surface.surfaceType == FloorSurfaceTypes::Water && surface.tile == tile;
           });
  }
  void dry(Vec2 place) {
    if (!cover(place)) return;
    const Int2 cell = cellAt(place);
    water_->set(cell, {});
    // Both places that paintGround may have given a minimap tile are put right: the one set aside
    // for walls, and the minimap itself if the cell is floor now.
    floor_.tilesUnderWallsCache.erase(cell);
    if (floor_.floor->TileEquals(cell.x, cell.y, c::TileTypes::floor))
      floor_.tilemap_Minimap->set(cell, floor_.floorMinimap);
  }

 private:
  Generation& floor_;
  engine::Ref<engine::Tilemap> water_;
};

void dryCandles(const Floor& floor, Pools& pools) {
  // Goes by the floor before digging, so that later changes to the walls don't alter which candles
  // are found.
  for (const FloorLight& light : lightsOf(floor.beforeDigging()))
    if (light.kind == FloorLight::Kind::Candles) pools.dry(light.cell);
  for (const auto& light : engine::findAll<CornerLight>()) pools.dry(light->object().position());
}

}  // namespace

void keepThingsDry(Generation& floor) {
  if (!floor.floor || !floor.gridController || !floor.gridController->HasWaterLayer()) return;
  Pools pools(floor);
  dryCandles(*floor.floor, pools);
  // Things are recognised by the name of their template, since those on the floor are copies.
  std::set<std::string> trifles;
  for (const auto* list : {&floor.decorations, &floor.decorOnWalls})
    for (const auto& model : *list) trifles.insert(model->templateName());
  // Includes inactive things, whose ground must be dry when they appear.
  const auto things = engine::findAll<SavingObject>(SceneObject::Inactive::Include);
  const auto isTrifle = [&](const auto& thing) {
    return trifles.contains(thing->object().templateName());
  };
  for (const auto& thing : things) {
    // Creatures may stand in water, and small things have their turn below.
    if (thing->get<Creature>() || isTrifle(thing)) continue;
    const Vec2 middle = thing->object().position();
    constexpr float foot = 0.3f;  // half the width of the ground that a thing covers
    // A thing between cells covers more than one. Its square is 0.6 wide, so the four corners find
    // every cell that it touches, at most four.
    for (const Vec2 corner : {Vec2{-foot, -foot}, {foot, -foot}, {-foot, foot}, {foot, foot}})
      pools.dry(middle + corner);
  }
  // Small things come last, because drying the ground for others may have dried theirs, too.
  for (const auto& thing : things)
    if (isTrifle(thing) && pools.cover(thing->object().position()))
      engine::destroy(&thing->object());
}

/*
 * Builds a room from rows of letters: floor, water and walls go onto tilemaps of their own, then a
 * grid for finding paths is laid over them. A letter can be part of several maps, as "%" gets both
 * floor and wall, and "=" both floor and shallow water. The grid is scanned last, because its
 * obstacles are the layers of walls and water that are painted before.
 */
#include "game/sandbox/room_map.h"

#include "engine/core/types/type.h"
#include "engine/physics/cells.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/render/light.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"

COMPONENT(RoomMap, rows, top, margin, floor, wall, water, minimapFloor, floorLayer, wallLayer,
          walls, shallows, shallowWater)

using engine::Tilemap;

void RoomMap::created() {
  if (floor && floor->land) engine::lighting::land(*floor->land);
  if (floorLayer)
    paint(".=%", *engine::spawn(floorLayer, &object())->get<Tilemap>());
  else
    paint(".=%", "Default");
  paint("~", "MoveObstacle")->add<engine::CompositeCollider>();
  if (shallows) paint("=", *engine::spawn(shallows, &object())->get<Tilemap>());
  if (minimapFloor) {
    const auto onMinimap = engine::createObject("minimap", &object());
    onMinimap->layer = engine::layers::number("Minimap");
    // Leaves out "%", so those cells have floor in the room but not on the minimap.
    paint(".=", minimapFloor, onMinimap->add<Tilemap>());
  }
  paintWalls();

  auto& paths = object().add<engine::PathGrid>();
  paths.obstacles = engine::LayerMask::of(
      {engine::layers::number("Walls"), engine::layers::number("MoveObstacle")});
  int width = 0, height = int(rows.size());
  for (const std::string& row : rows) width = std::max(width, int(row.size()));
  // The centre lies midway between the first and last cell. With 5 columns, 3 rows and top 2, the
  // rows lie at y 2, 1 and 0, so the centre is (2, 1).
  paths.resize({float(width - 1) / 2, float(top) + float(1 - height) / 2}, {width, height});
  paths.scan();
}

void RoomMap::paintWalls() {
  if (wallLayer) walls = engine::spawn(wallLayer, &object());
  if (walls) {  // it adds its decoration when it is enabled
    paint("#%", *walls->get<Tilemap>());
    paintMargin(*walls->get<Tilemap>());
    return walls->setActive(true);
  }
  walls = paint("#%", "Walls");
  paintMargin(*walls->get<Tilemap>());
  walls->tag = "Wall";
  walls->add<engine::CompositeCollider>();
  // The outlines come from the filled cells, so the margin has to be painted before.
  walls->add<engine::ShadowCaster>().shapes(engine::outlines(walls->get<Tilemap>()->filled()));
}

void RoomMap::paintMargin(Tilemap& map) const {
  // Expects rows of equal length, as the first one gives the width. A room of 5 by 3 with margin 2
  // becomes 9 by 7, which adds 48 wall cells around it.
  const int height = int(rows.size()), width = height ? int(rows[0].size()) : 0;
  for (int y = -margin; y < height + margin; ++y)
    for (int x = -margin; x < width + margin; ++x)
      if (x < 0 || y < 0 || x >= width || y >= height) map.set({x, top - y}, wall);
}

engine::Ref<engine::SceneObject> RoomMap::paint(const std::string& letters, const char* layer) {
  auto object = engine::createObject("tiles " + letters, &this->object());
  object->layer = engine::layers::number(layer);
  paint(letters, object->add<Tilemap>());
  return object;
}

void RoomMap::paint(const std::string& letters, Tilemap& map) const {
  // The first letter decides the tile.
  const char kind = letters[0];
  const auto tile = kind == '#' ? wall : kind == '.' ? floor : kind == '~' ? water : shallowWater;
  paint(letters, tile, map);
}

void RoomMap::paint(const std::string& letters, const engine::Ref<engine::Tile>& tile,
                    Tilemap& map) const {
  for (int y = 0; y < int(rows.size()); ++y)
    for (int x = 0; x < int(rows[std::size_t(y)].size()); ++x) {
      char c = rows[std::size_t(y)][std::size_t(x)];
      // Row 0 is the highest and y falls from there. Cells with other letters are left untouched.
      if (letters.find(c) != letters.npos) map.set({x, top - y}, tile);
    }
}

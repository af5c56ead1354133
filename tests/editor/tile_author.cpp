#include "tests/editor/tile_author.h"

#include "engine/input/devices.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/maps/model/map_model.h"

namespace fake = engine::input::fake;
using engine::Vec2;

void TileAuthor::makeMapWithoutWalls() {
  hands.use("newMapWindow/walls");
  hands.use("wallsList/No walls");
  makeMap();
}

void TileAuthor::take(const std::string& tile) {
  for (const auto& known : manager().GetAllQdTiles())
    if (known->tile->name == tile)
      return hands.use(tile + " [" + std::to_string(known->index) + "]");
  FAIL() << "there is no tile " << tile;
}

void TileAuthor::drag(Vec2 from, Vec2 to) {
  hands.drag(onScreen(from), onScreen(to));
  game.run(0.05);
}

void TileAuthor::clickRight(Vec2 cell) {
  fake::mouseMove(onScreen(cell));
  for (const bool down : {true, false}) {
    fake::mouseButton(1, down);
    game.frame();
  }
  game.run(0.05);
}

void TileAuthor::tapWithCtrl(const std::string& key) {
  fake::key("Left Ctrl", true);
  tap(key);
  fake::key("Left Ctrl", false);
  game.frame();
}

std::string TileAuthor::tile(engine::Int2 cell, int layer) {
  const auto found = map().GetQdTile(cell.x, cell.y, layer);
  return found ? found->tile->name : "";
}

int TileAuthor::count(const std::string& name, int layer) {
  int found = 0;
  for (int y = 0; y < map().SizeY(); ++y)
    for (int x = 0; x < map().SizeX(); ++x) found += tile({x, y}, layer) == name;
  return found;
}

void TileAuthor::expectShown() {
  for (int layer = 0; layer <= map().LayersCountCurrent(); ++layer)
    for (int y = 1; y < map().SizeY(); ++y)
      for (int x = 1; x < map().SizeX(); ++x) {
        const auto shown = manager().GetTilemapByLayerIndex(layer, false)->get({x, y});
        ASSERT_EQ(shown ? shown->name : "", tile({x, y}, layer))
            << x << ", " << y << " on layer " << layer;
      }
}

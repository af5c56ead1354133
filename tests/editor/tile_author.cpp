#include "tests/editor/tile_author.h"

#include <random>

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

void TileAuthor::tryHistory(int steps) {
  makeMapWithoutWalls();
  const std::string first = saved();
  std::mt19937 dice(7);
  const auto roll = [&](int sides) { return int(dice() % unsigned(sides)); };
  const auto anywhere = [&] { return Vec2{float(17 + roll(10)), float(20 + roll(7))}; };
  const char* tools[] = {"B", "V", "F"};
  while (manager().HistoryCommands().size() < std::size_t(steps)) {
    if (manager().CursorMod() || roll(6) == 0) {
      for (int i = roll(3); i >= 0; --i) tap("C");  // another kind of tile
      tap(std::to_string(1 + roll(4)));
    }
    tap(tools[roll(3)]);
    switch (roll(8)) {
      case 0:
        tap("Q");
        drag(anywhere(), anywhere());
        if (roll(2)) {
          tap("Delete");
        } else if (manager().MoveAxis->isActive()) {
          const Vec2 handle = manager().MoveAxis->position();
          drag(handle, anywhere());
          clickRight(anywhere());
        }
        break;
      case 1:
        clickRight(anywhere());
        break;
      case 2:
        for (int i = roll(3); i >= 0; --i) tapWithCtrl("Z");
        for (int i = roll(2); i > 0; --i) tapWithCtrl("Y");
        break;
      default:
        drag(anywhere(), anywhere());
    }
  }
  while (manager().HistoryIndex() < int(manager().HistoryCommands().size()) - 1) tapWithCtrl("Y");
  const std::string last = saved();
  ASSERT_NE(first, last);
  for (int i = 0; i < steps; ++i) tapWithCtrl("Z");
  EXPECT_EQ(manager().HistoryIndex(), -1);
  EXPECT_EQ(saved(), first);
  expectShown();
  for (int i = 0; i < steps; ++i) tapWithCtrl("Y");
  EXPECT_EQ(saved(), last);
  expectShown();
}

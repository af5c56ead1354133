/*
 * Checks that a map keeps its walls and floors in step when it is built, drawn on, reordered,
 * loaded, shown and given shadows. `MapLayers` holds the walls at index 0 and the floors after
 * them, so the floor described by `layersData[i]` has its tiles in `MapLayers[i + 1]`. The tests
 * change a map through its own methods or by writing cells directly, then count cells with
 * `filled` or read single ones.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/render/tilemap.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_tile.h"
#include "tests/maps/fixtures.h"

using engine::Ref;
using engine::Tilemap;
using Map = QuarrydeepMap;

namespace {

// A map of 17 by 17 cells, all wall with floor below.
Map solidMap(const std::vector<Map::TileRef>& palette) { return {10, 10, palette[0], palette[1]}; }

int filled(const Map& map, int layer) {
  int count = 0;
  for (int y = 0; y < map.SizeY(); ++y)
    for (int x = 0; x < map.SizeX(); ++x) count += bool(map.MapLayers[std::size_t(layer)](x, y));
  return count;
}

Ref<Tilemap> tilemap() { return &engine::createObject("tiles")->add<Tilemap>(); }

}  // namespace

TEST(MapTiles, aNewMapIsSolidRockInsideItsEmptyEdge) {
  const auto palette = smallPalette();
  const Map map = solidMap(palette);
  EXPECT_EQ(map.SizeX(), 17);
  EXPECT_EQ(map.LayersCountCurrent(), 3);
  EXPECT_EQ(map.layersData[0]->layerID, "Layer [0] - Base");
  EXPECT_EQ(map.layersData[2]->layerID, "Layer [2]");
  // Walls take 16 by 16 of the 17 by 17 cells and the floor only 15 by 15, so some walls have no
  // floor below them.
  EXPECT_EQ(filled(map, 0), 16 * 16);
  EXPECT_EQ(filled(map, 1), 15 * 15);
  EXPECT_EQ(map.GetQdTile(0, 5, 0), nullptr);
  EXPECT_EQ(map.GetQdTile(5, 5, Map::topmostLayer), palette[0]);
  // Rows run from 0 to 16, so 17 is the first one outside, and reading there gives null.
  EXPECT_EQ(map.GetQdTile(5, 17, 0), nullptr);
}

TEST(MapTiles, drawingObeysTheEditorsSwitches) {
  engine::Game game{{.headless = true}};
  const auto palette = smallPalette();
  Map map = solidMap(palette);
  const auto object = engine::createObject("editor");
  InEditor_Manager& editor = object->add<InEditor_Manager>();
  // Both switches are on for the whole test, so drawing may replace walls as well as tiles of
  // other layers.
  for (auto* toggle : {&editor.tgl_drawOverOtherLayers, &editor.tgl_drawOverWalls}) {
    *toggle = &engine::createObject("toggle", object)->add<engine::Toggle>();
    (*toggle)->value(true);
  }

  // Drawing floor removes the wall, except at the map's edge.
  for (const int x : {0, 3, 4, 13, 14, 17}) map.DrawOnMap(palette[2], x, 8, 1);
  // `DrawOnMap` counts floors from 0, so layer 1 lands in `MapLayers[2]`. Of the six cells, x = 17
  // is outside the grid and one more is refused, which leaves 4. Only two walls go: the one at x =
  // 4 does, the one at x = 3 does not.
  EXPECT_EQ(filled(map, 2), 4);
  EXPECT_EQ(filled(map, 0), 16 * 16 - 2);
  EXPECT_TRUE(map.GetQdTile(3, 8, 0));
  EXPECT_FALSE(map.GetQdTile(4, 8, 0));

  // Drawing a wall removes all floors, but the undo data still has them.
  Map::Snapshot before;
  std::vector<bool> taken;
  // This overload records the cell as it was, with one entry for the walls and one for each floor:
  // 1 + 3 = 4. Entry 0 is empty because drawing floor above had already removed the wall here.
  map.DrawOnMap(Map::ConvertToLegacyTile(palette[1]), 4, 8, 0, before, taken);
  EXPECT_EQ(taken, std::vector<bool>(4, true));
  EXPECT_FALSE(before[0]);
  EXPECT_EQ(before[1]->GetTileType(), TilesType::Floor);
  EXPECT_EQ(before[2]->GetTileType(), TilesType::Overlay);
  EXPECT_EQ(map.GetQdTile(4, 8, Map::topmostLayer)->type, QD_Tile::QD_TileType::wall);

  // The open palette decides what is erased.
  editor._tilesMod = TilesType::Walls;
  // An empty tile erases. With the wall palette open the wall goes, although the layer argument
  // names a floor, and no floor is left to show through.
  map.DrawOnMap(Map::TileRef(), 4, 8, 1);
  EXPECT_EQ(map.GetQdTile(4, 8, Map::topmostLayer), nullptr);
}

TEST(MapTiles, layersMoveWithTheirTiles) {
  const auto palette = smallPalette();
  Map map = solidMap(palette);
  const auto base = map.layersData[0];
  // The base is already first, so it cannot move towards index 0. With `false` it changes places
  // with the layer after it.
  EXPECT_FALSE(map.ModifyLayerIndex(base, true));
  EXPECT_TRUE(map.ModifyLayerIndex(base, false));
  EXPECT_EQ(map.layersData[1], base);
  EXPECT_EQ(base->layerIndex, 1);
  EXPECT_EQ(base->layerID, "Layer [0] - Base");
  // The 225 base tiles went from `MapLayers[1]` to `MapLayers[2]`. Removing the empty layer before
  // them brings them back to 1.
  EXPECT_EQ(filled(map, 1), 0);
  EXPECT_EQ(filled(map, 2), 15 * 15);
  map.RemoveLayer(map.layersData[0]);
  EXPECT_EQ(filled(map, 1), 15 * 15);
  EXPECT_EQ(base->layerIndex, 0);
}

TEST(MapTiles, aFileFullOfUnknownTilesDoesNotFillTheLog) {
  Map map;
  map.mapWrapper.resize(1);
  // Row 0 has the known index 1 and the other 99 rows the unknown 77. That makes 9900 bad cells,
  // but only 21 log entries may result.
  for (int y = 0; y < 100; ++y) map.mapWrapper[0].Add({std::vector(100, y ? 77 : 1)});
  engine::log::forget();
  map.LoadMapFromWrapper(smallPalette());
  EXPECT_EQ(filled(map, 0), 100);
  EXPECT_EQ(engine::log::recent().size(), 21u);
  EXPECT_EQ(engine::log::recent().front().text,
            "[QuarrydeepMap] Не найден тайл с index=77 в палитре, слой 0 (0,1). Ячейка оставлена "
            "пустой.");
}

// All layers that cannot be entered share one tilemap.
TEST(MapTiles, layersOfOneTilemapDoNotClearEachOther) {
  engine::Game game{{.headless = true}};
  auto palette = smallPalette();
  std::vector<Ref<engine::Tile>> tiles;
  // Each entry is copied and given an asset of its own before the map is built, so `tiles[i]`
  // identifies `palette[i]` in the tilemaps.
  for (auto& entry : palette) {
    QD_Tile tile = *entry;
    tile.tile = tiles.emplace_back(engine::makeAsset<engine::Tile>());
    entry = std::make_shared<QD_Tile>(tile);
  }
  Map map = solidMap(palette);
  map.MapLayers[0](5, 5) = palette[0];  // not a wall, so it must disappear there
  map.MapLayers[2](5, 5) = palette[2];
  map.MapLayers[2](6, 6) = palette[1];  // a wall in a floor layer is not shown
  const auto walls = tilemap(), shared = tilemap(), other = tilemap();
  // The list has one tilemap for each floor layer in order, so the first two floors draw into
  // `shared` and the third into `other`.
  map.RedrawMap(walls, {shared, shared, other}, {});
  EXPECT_FALSE(walls->has({5, 5}));
  EXPECT_FALSE(map.MapLayers[0](5, 5));
  EXPECT_EQ(walls->get({1, 1}), tiles[1]);
  // At (5,5) the upper floor replaces the base tile. At (6,6) the upper layer shows nothing, and
  // it must not wipe out the base tile drawn there before.
  EXPECT_EQ(shared->get({5, 5}), tiles[2]);
  EXPECT_EQ(shared->get({6, 6}), tiles[0]);
  EXPECT_FALSE(other->has({6, 6}));

  engine::log::forget();
  map.RedrawMap(walls, {shared}, {});
  EXPECT_EQ(engine::log::recent().back().text,
            "[QuarrydeepMap] RedrawMap: ожидалось 3 Tilemap пола для 3 слоя(ёв) layersData (стены "
            "отдельно), получено 1. Часть слоёв не будет отрисована.");
}

TEST(MapTiles, onlyWallsThatFaceOpenGroundHaveAShadow) {
  engine::Game game{{.headless = true}};
  Map map = solidMap(smallPalette());
  const auto root = engine::createObject("shadows"), model = engine::createTemplate("shadow");
  map.MapLayers[0](8, 8) = nullptr;
  map.MapLayers[0](1, 8) = nullptr;  // too close to the edge
  map.GenerateShadows(root, model);
  // A single open cell has 8 neighbours. Two open cells side by side have 3 * 4 - 2 = 10, so the
  // second call must replace the first set, not add to it.
  EXPECT_EQ(map._shadowsDictionary.size(), 8u);
  map.MapLayers[0](9, 8) = nullptr;
  map.GenerateShadows(root, model);
  EXPECT_EQ(map._shadowsDictionary.size(), 10u);
  map.RemoveShadows();
  game.frame();
  EXPECT_EQ(root->childCount(), 0);
}

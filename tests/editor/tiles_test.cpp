// Drawing tiles and editing floor layers by mouse and keyboard.
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/maps/model/map_model.h"
#include "tests/editor/tile_author.h"

namespace fake = engine::input::fake;
using engine::Int2;

using EditorTiles = TileAuthor;

TEST_F(EditorTiles, aNewMapHasTheSizeFloorAndWallsThatItsAuthorChose) {
  hands.use("newMapWindow/sizeX");
  tap("Up");
  tap("Return");
  hands.use("newMapWindow/floor");
  hands.use("floorList/cryptFloor [6]");
  hands.use("newMapWindow/walls");
  hands.use("wallsList/prisonWall [12]");
  makeMap();
  EXPECT_EQ(map().SizeX(), 30 + 7);  // with the border
  EXPECT_EQ(map().SizeY(), 38 + 7);
  EXPECT_EQ(tile({10, 10}, 1), "cryptFloor");
  EXPECT_EQ(tile({2, 10}, 0), "prisonWall");
  EXPECT_FALSE(Visitor::find("newMapWindow"));
  expectShown();
}

TEST_F(EditorTiles, brushesHaveFourSizes) {
  makeMapWithoutWalls();
  const struct {
    const char* size;
    Int2 first, last;  // the cells that a click on (23, 23) covers
  } cases[] = {{"brush2", {23, 23}, {24, 24}},
               {"brush3", {22, 22}, {24, 24}},
               {"brush4", {22, 22}, {25, 25}},
               {"brush1", {23, 23}, {23, 23}}};
  const std::string before = saved();
  take("cryptFloor");
  for (const auto& one : cases) {
    hands.use(one.size);
    drawAt({23, 23});
    const Int2 size = one.last - one.first + Int2{1, 1};
    EXPECT_EQ(count("cryptFloor", 1), size.x * size.y) << one.size;
    EXPECT_EQ(tile(one.first, 1), "cryptFloor") << one.size;
    EXPECT_EQ(tile(one.last, 1), "cryptFloor") << one.size;
    tapWithCtrl("Z");
    EXPECT_EQ(saved(), before) << one.size;
  }
}

TEST_F(EditorTiles, areDrawnOnlyWithATileInHand) {
  makeMap();
  const std::string before = saved();
  drawAt({20, 20});
  EXPECT_EQ(saved(), before) << "right after the start";
  for (const char* tool : {"W", "E", "R", "1"}) {
    take("cryptFloor");
    tap(tool);
    drawAt({20, 20});
    EXPECT_EQ(saved(), before) << tool;
    tap("Q");
  }
}

TEST_F(EditorTiles, areDrawnErasedAndFilled) {
  makeMapWithoutWalls();
  hands.use("kindWalls");
  take("cryptWall");
  drag({18, 22}, {26, 22});
  EXPECT_EQ(count("cryptWall", 0), 9) << "a stroke has no gaps";
  EXPECT_EQ(manager().HistoryIndex(), 0) << "and is one step";
  const std::string walled = saved();

  hands.use("eraser");
  drawAt({23, 22});
  EXPECT_EQ(count("cryptWall", 0), 8);
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), walled);

  hands.use("kindFloor");
  take("gardenFloor");
  hands.use("fill");
  drawAt({23, 25});
  const std::string filled = saved();
  EXPECT_EQ(tile({5, 5}, 1), "gardenFloor") << "a fill goes round walls";
  EXPECT_EQ(tile({23, 22}, 1), "") << "and not below them";
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), walled);
  tapWithCtrl("Y");
  EXPECT_EQ(saved(), filled);
  expectShown();
}

TEST_F(EditorTiles, aRoomIsFilledAndItsWallsStay) {
  makeMap();  // full of rock, with floor below it
  take("gardenFloor");
  drag({20, 20}, {24, 20});
  const auto rock = [] { return count("", 0); };
  const int open = rock();
  take("cryptFloor");
  hands.use("fill");
  drawAt({22, 20});
  EXPECT_EQ(count("cryptFloor", 1), 5);
  EXPECT_EQ(rock(), open);
  drawAt({22, 24});
  EXPECT_GT(rock(), open) << "whoever fills the rock digs it away";
}

TEST_F(EditorTiles, theRightButtonTakesTileKindAndLayer) {
  makeMapWithoutWalls();
  hands.use("kindOverlay");
  hands.use("Layer [1]/select");
  take("catacombsBones");
  drawAt({22, 22});
  hands.use("Layer [0] - Base/select");
  hands.use("kindFloor");
  clickRight({22, 22});
  EXPECT_EQ(manager().TileLayerIndex(), 1);
  EXPECT_EQ(manager().GetTilesMod(), TilesType::Overlay);
  ASSERT_TRUE(manager().DrawedTile);
  EXPECT_EQ(manager().DrawedTile->tile->name, "catacombsBones");

  hands.use("Layer [1]/eye");
  clickRight({22, 22});
  EXPECT_EQ(manager().TileLayerIndex(), 0) << "nobody sees the bones";
  hands.use("kindWalls");
  take("cryptWall");
  drawAt({22, 22});
  take("prisonWall");
  clickRight({22, 22});
  ASSERT_TRUE(manager().DrawedTile);
  EXPECT_EQ(manager().DrawedTile->tile->name, "cryptWall") << "it hides the floor";
}

TEST_F(EditorTiles, selectedCellsAreMovedAndErased) {
  makeMapWithoutWalls();
  hands.use("kindWalls");
  take("cryptWall");
  drag({20, 22}, {22, 22});
  const std::string drawn = saved();
  tap("Q");
  drag({19, 21}, {23, 23});
  EXPECT_EQ(manager().selectedTiles.size(), 15u);

  drag({21, 22}, {21, 26});  // drags the middle of the handle
  EXPECT_EQ(tile({21, 22}, 0), "");
  EXPECT_EQ(tile({20, 26}, 0), "cryptWall");
  expectShown();
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), drawn);
  tapWithCtrl("Y");
  EXPECT_EQ(tile({20, 26}, 0), "cryptWall");
  EXPECT_EQ(manager().selectedTiles.size(), 15u);

  tap("Delete");
  EXPECT_EQ(count("cryptWall", 0), 0);
  EXPECT_TRUE(manager().selectedTiles.empty());
  expectShown();
}

TEST_F(EditorTiles, areDrawnWhereCellsWereSelected) {
  makeMapWithoutWalls();
  hands.use("kindWalls");
  drag({19, 21}, {23, 23});
  tap("1");
  drag({21, 22}, {21, 26});  // from the handle's last position
  EXPECT_EQ(count(manager().DrawedTile->tile->name, 0), 5);
}

TEST_F(EditorTiles, comeBackWhenAMoveIsInterrupted) {
  makeMap();
  const std::string before = saved();
  tap("Q");
  drag({19, 21}, {23, 23});
  fake::mouseMove(onScreen({21, 22}));
  fake::mouseButton(0, true);
  game.run(0.05);
  ASSERT_TRUE(manager().AxisDrag);
  clickRight({21, 22});
  fake::mouseButton(0, false);
  game.run(0.05);
  EXPECT_EQ(saved(), before);
  expectShown();
}

TEST_F(EditorTiles, aStrokeLeavesOutWhatThePointerDidNotCross) {
  makeMapWithoutWalls();
  take("cryptFloor");
  const engine::Vec2 high{400, 200}, low{400, 500}, palette{100, 500};
  fake::mouseMove(high);
  fake::mouseButton(0, true);
  for (const engine::Vec2 place : {high, palette, low}) {
    fake::mouseMove(place);
    game.run(0.05);
  }
  fake::mouseButton(0, false);
  game.run(0.05);
  const auto drawnAt = [](engine::Vec2 place) {
    const engine::Vec2 cell = engine::CameraView::main()->toWorld(place);
    return tile({engine::toIntNearest(cell.x), engine::toIntNearest(cell.y)}, 1) == "cryptFloor";
  };
  EXPECT_TRUE(drawnAt(high) && drawnAt(low));
  EXPECT_FALSE(drawnAt((high + low) * 0.5f)) << "it went round by the palette";
}

TEST_F(EditorTiles, floorLayersAreAddedHiddenOrderedChangedAndRemoved) {
  makeMapWithoutWalls();
  hands.use("layers/[+]");
  hands.use("layers/[+]");
  EXPECT_EQ(map().LayersCountCurrent(), 5);
  EXPECT_FALSE(Visitor::find("layers/[+]")) << "five are the most";

  hands.use("Layer [1]/select");
  take("cryptFloor");
  drawAt({20, 20});
  hands.use("Layer [1]/eye");
  EXPECT_FALSE(manager().GetTilemapByLayerIndex(2, false)->object().isActive());
  hands.use("Layer [1]/eye");
  EXPECT_TRUE(manager().GetTilemapByLayerIndex(2, false)->object().isActive());

  hands.use("Layer [1]/preferences");
  const auto layer = map().layersData[1];
  hands.use("layerWindow/layerName");
  hands.type("Bridge");
  hands.use("layerWindow/speedField");
  hands.type("3");  // typed before the old text
  EXPECT_EQ(layer->speedModifier, 2) << "the greatest one";
  hands.use("layerWindow/surface");
  tap("Down");
  tap("Return");
  EXPECT_EQ(layer->layerType, FloorSurfaceTypes::SpiderWeb);
  hands.use("layerWindow/canMove");
  EXPECT_FALSE(layer->canMove);
  EXPECT_FALSE(Visitor::find("layerWindow/speedField"));
  hands.use("layerWindow/up");
  EXPECT_EQ(map().layersData[0], layer);
  EXPECT_EQ(tile({20, 20}, 1), "cryptFloor");
  expectShown();

  hands.use("layerWindow/remove");
  EXPECT_EQ(map().LayersCountCurrent(), 5) << "it asks first";
  hands.use("question/btn_confirm");
  EXPECT_EQ(map().LayersCountCurrent(), 4);
  EXPECT_EQ(count("cryptFloor", 1), 0);
  expectShown();
  const std::string without = saved();
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), without) << "the step belonged to the removed layer";
}

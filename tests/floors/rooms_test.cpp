#include "game/dungeon/generation/palace_room.h"

#include "engine/render/tilemap.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/foundation/prefs.h"
#include "tests/floors/drawn_floor.h"

using engine::Int2;
using engine::Ref;

class HandMadeRooms : public DrawnFloor {
 protected:
  static Ref<PalaceRoom> model(int northDoor) {
    PalaceRoom& room = engine::createTemplate("room")->add<PalaceRoom>();
    room.sizeX = room.sizeY = 3;
    room.DoorNorth = northDoor;
    return &room;
  }
};

TEST_F(HandMadeRooms, areDrawnByWeightFromThoseThatFitTheFloor) {
  FileBasedPrefs::SetInt("curDeep", 3);
  const Ref<PalaceRoom> often = model(0), seldom = model(0), deeper = model(0), closed = model(-1);
  const std::vector<ManualRoomChances> rooms{
      {30, closed, 0}, {30, deeper, 4}, {9, often, 0, true}, {0, model(0), 0}, {1, seldom, 3}};
  std::map<const PalaceRoom*, int> drawn;
  for (int i = 0; i < 1000; ++i) {
    bool once;
    int index;
    const auto room = ManualRoomChances::GetRandomItem(rooms, once, index);
    ASSERT_TRUE(room);
    EXPECT_EQ(once, room == often);
    EXPECT_EQ(index, room == often ? 0 : 2) << "counted among those that fit";
    ++drawn[room.get()];
  }
  EXPECT_EQ(drawn.size(), 2u);
  EXPECT_NEAR(drawn[often.get()], 900, 50);
}

TEST_F(HandMadeRooms, hideAZoneBehindWallsThatBreak) {
  const auto room = model(1);
  room->sizeX = 5;
  room->hiddenZone = true;
  room->hiddenZoneChance = 1;
  room->hiddenZone_topOverlay = {{4, 0}, {4, 1}, {4, 2}};
  draw({"         ", "         ", "         ", "         ", "         "});
  generator.BuildManualRoom(room, 1, 5, 1, 3, false);
  EXPECT_EQ(drawing()[2], " ...Dh   ");
  ASSERT_EQ(generator.secretRoomsArray.size(), 1u);
  EXPECT_EQ(generator.secretRoomsArray[0]->secretTiles.size(), 3u);
  EXPECT_EQ(generator.secretRoomsArray[0]->secretTilesCorridor.size(), 3u);

  room->hiddenZoneChance = -1;
  draw({"         ", "         ", "         ", "         ", "         "});
  generator.BuildManualRoom(room, 1, 5, 1, 3, false);
  EXPECT_EQ(drawing()[2], " ...     ") << "solid rock when it is not used";
}

TEST_F(HandMadeRooms, areLaidOutWithTheirOwnTiles) {
  auto layer = [&](const char* name) {
    const auto model = engine::createTemplate(name);
    model->add<engine::Tilemap>();
    return model;
  };
  auto& layers = generator.object().add<GridController>();
  generator.gridController = &layers;
  layers.movementObstaclesTemplate = layer("obstacles");
  layers.minimapOverlayTemplate = layer("minimap");
  engine::Tile water;
  QD_Tile_Asset pool;
  pool.tile = &water;
  pool.type = QD_Tile::QD_TileType::movementObstacle;
  pool.index = 3;
  const auto room = model(1);
  room->overlayTiles = {&pool};
  room->customOverlayTiles = {{1, 1, 0}, {1, 1, 0}, {2, 2, 1}};
  draw({".....", ".....", ".....", ".....", "....."});
  generator.BuildManualRoom(room, 1, 3, 1, 3, false);
  generator.ApplyManualRoomCustomOverlayTilesForAllRooms();
  EXPECT_TRUE(layers.tilemap_movementObstacles()->has({2, 2}));
  EXPECT_FALSE(layers.tilemap_movementObstacles()->has({3, 3})) << "there is no second tile";
  EXPECT_TRUE(generator.IsReservedManualOverlayCell(3, 3));
  ASSERT_EQ(generator.floor->customTilesList.size(), 1u) << "each cell is stored once";
  EXPECT_EQ(generator.floor->customTilesList[0].z, 3);
}

TEST(Location, isFoundByItsNameOrTheOneBefore) {
  engine::Game game({.headless = true});
  using c::MapTypes;
  const struct {
    const char *next, *loc, *previous;
    MapTypes location, withBoss;
  } cases[] = {
      {"", "", "", MapTypes::CRYPT, MapTypes::CRYPT},
      {"", "prison", "", MapTypes::PRISON, MapTypes::PRISON},
      {"", "floor_prisonBoss", "tomb", MapTypes::PRISON, MapTypes::PRISON_BOSS},
      {"ruins", "_shop", "tomb", MapTypes::RUINs, MapTypes::TOMB},
      {"", "_shop", "tomb", MapTypes::TOMB, MapTypes::TOMB},
      {"", "_shop", "_shop", MapTypes::CRYPT, MapTypes::CRYPT},
  };
  for (const auto& [next, loc, previous, location, withBoss] : cases) {
    FileBasedPrefs::SetString("loc", loc);
    FileBasedPrefs::SetString("prevLocation", previous);
    EXPECT_EQ(AutoLocationTilemap::GetLocation(next), location) << loc;
    EXPECT_EQ(AutoLocationTilemap::GetLocationWithBossID(false), withBoss) << loc;
  }
}

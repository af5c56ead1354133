/*
 * Checks how rooms are joined: the side on which a corridor leaves, the links between separate
 * groups of rooms, and the cells that a corridor takes. The fixture puts rooms of 4 x 4 cells
 * straight into the generator, plain or with a hand-made model, and each test then calls one step
 * of the generation. A test that looks at tiles must create the floor before it adds rooms,
 * because add() carves them into it.
 */
#include "game/dungeon/generation/palace_room.h"
#include "tests/floors/drawn_floor.h"

using Side = RoomSides;

class Corridors : public DrawnFloor {
 protected:
  struct Doors {
    // A door is given by its distance from the room's first cell along that side; -1 means there
    // is none.
    int north = -1, east = -1, south = -1, west = -1;
  };
  engine::Ref<PalaceRoom> model(Doors doors) {
    PalaceRoom& room = engine::createTemplate("room")->add<PalaceRoom>();
    room.sizeX = room.sizeY = 4;
    room.DoorNorth = doors.north;
    room.DoorEst = doors.east;
    room.DoorSouth = doors.south;
    room.DoorWest = doors.west;
    return &room;
  }
  Generation::Room& add(int x, int y, engine::Ref<PalaceRoom> manual = {}) {
    // Rooms are held by shared pointers, so a reference returned earlier stays valid when the
    // vector grows.
    generator.rooms.push_back(std::make_shared<Generation::Room>(x, 4, y, 4));
    generator.rooms.back()->manualRoom = manual;
    if (generator.floor) generator.floor->FillArea(x, 4, y, 4, c::TileTypes::floor);
    return *generator.rooms.back();
  }
};

TEST_F(Corridors, leaveARoomWhereItOpensTowardsTheOther) {
  const auto &south = add(10, 10), &north = add(12, 20);
  const auto northDoor = model({.north = 1}), all = model({0, 1, 2, 3}),
             westDoor = model({.west = 0});
  const struct {
    const char* what;
    engine::Ref<PalaceRoom> from, to;
    Side side;
  } cases[] = {
      {"two plain rooms", {}, {}, Side::n},
      {"a hand-made room", all, {}, Side::n},
      {"one with no door there", westDoor, {}, Side::w},
      {"to a room that opens elsewhere", {}, westDoor, Side::e},
      {"the nearest pair of doors", all, northDoor, Side::n},
  };
  for (const auto& [what, from, to, side] : cases) {
    generator.rooms[0]->manualRoom = from;
    generator.rooms[1]->manualRoom = to;
    EXPECT_EQ(generator.GetDirectionToRoom(south, north), side) << what;
  }
}

TEST_F(Corridors, joinRoomsThatHangTogetherInTwoGroups) {
  generator.floor = std::make_shared<Floor>(60, 20);
  // The rooms cover x = 6 to 9, 14 to 17, 36 to 39 and 44 to 47. The gap between the groups is
  // therefore smallest between rooms 1 and 2.
  for (int x : {6, 14, 36, 44}) add(x, 8);
  generator.Graph = {4, 4};
  // A link is entered in both directions, as the graph is a full matrix.
  generator.Graph(0, 1) = generator.Graph(1, 0) = true;
  generator.Graph(2, 3) = generator.Graph(3, 2) = true;
  EXPECT_EQ(generator.GetGraphComponents(), (std::vector<std::vector<int>>{{0, 1}, {2, 3}}));
  generator.ConnectDisconnectedComponents();
  EXPECT_TRUE(generator.Graph(1, 2)) << "the two nearest";
  EXPECT_TRUE(generator.IsConnected());
}

TEST_F(Corridors, keepOutOfHandMadeRooms) {
  generator.floor = std::make_shared<Floor>(40, 20);
  add(6, 8);
  add(15, 8, model({.north = 1}));  // in the way
  add(24, 8);
  generator.floor->NormalizeMap(false);
  generator.Graph = {3, 3};
  Side other;
  bool neighbours;
  ASSERT_TRUE(generator.BuildCorridorFunction(*generator.rooms[0], *generator.rooms[2], Side::e,
                                              other, 0, 2, false, neighbours));
  // The middle room covers x = 15 to 18 and y = 8 to 11. The forbidden block is one cell larger on
  // each side, so its walls must stay whole too.
  for (engine::Vec2 cell : generator.corridors.back())
    EXPECT_FALSE(cell.x >= 14 && cell.x <= 19 && cell.y >= 7 && cell.y <= 12)
        << cell.x << ", " << cell.y;
}

TEST_F(Corridors, runFromCentreToCentreWithoutHandMadeRooms) {
  generator.floor = std::make_shared<Floor>(30, 30);
  // The corners go round a square, so each room lies in line with the next.
  for (engine::Int2 corner : {engine::Int2{2, 2}, {20, 2}, {20, 20}, {2, 20}})
    add(corner.x, corner.y);
  generator.GenerateCorridors();
  for (int i = 0; i < 3; ++i)
    EXPECT_EQ(generator.rooms[std::size_t(i)]->neighbour,
              generator.rooms[std::size_t(i + 1)].get());
  EXPECT_FALSE(generator.rooms[3]->neighbour);
  // Row y of the floor is at index 29 - y. In row 4 the first two rooms and their corridor form
  // one strip from x = 2 to 23. Row 10 has just the corridor at x = 22, the middle of the rooms on
  // the right; x = 4 stays empty because the last room is not joined to the first.
  const auto rows = drawing();
  EXPECT_EQ(rows[29 - 4], "  ......................      ");
  EXPECT_EQ(rows[29 - 10], "                      .       ");
}

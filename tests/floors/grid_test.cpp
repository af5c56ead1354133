/*
 * Checks a floor's grid and the generator's work on it, mostly with drawings: a test gives the
 * cells as rows of text, runs one operation and compares the rows or single cells that come back.
 * The top row has the highest y, so (1, 1) is drawn above (0, 0). Drawing again replaces the
 * cells, which lets several maps share one test.
 */
#include "tests/floors/drawn_floor.h"

using c::TileTypes;
using Rows = std::vector<std::string>;

TEST(Floor, hasNothingOutsideItsGrid) {
  Floor floor(4, 3);
  floor.FillArea(-1, 3, 0, 1, TileTypes::floor);
  // Column 4 is one past the last, so this write must have no effect. The area above also starts
  // outside, at -1, and being 3 wide it fills just columns 0 and 1.
  floor.SetTile(4, 0, TileTypes::floor);
  const struct {
    engine::Vec2 at;
    TileTypes kind;
  } cases[] = {{{0, 0}, TileTypes::floor},     {{1.9f, 0.9f}, TileTypes::floor},
               {{2, 0}, TileTypes::empty},     {{4, 0}, TileTypes::empty},
               {{-0.1f, 0}, TileTypes::empty}, {{0, -0.1f}, TileTypes::empty}};
  // -0.1 has to be rounded down to cell -1; cutting off the decimals would give cell 0, which is
  // floor.
  for (const auto& [at, kind] : cases) EXPECT_EQ(floor.GetTile(at), kind) << at.x << ", " << at.y;
  EXPECT_TRUE(floor.HasNeighbour(0, 0, TileTypes::empty));
}

TEST_F(DrawnFloor, getsWallsAroundWhatCanBeWalkedOn) {
  const Rows rooms{"           ",  //
                   "           ",  //
                   "  ... ...  ",  //
                   "  ... ...  ",  //
                   "  ... ...  ",  //
                   "           ",  //
                   "           "};
  draw(rooms);
  generator.floor->NormalizeMap(false);
  EXPECT_EQ(drawing(), (Rows{"           ",  //
                             " ######### ",  //
                             " #...#...# ",  //
                             " #...#...# ",  //
                             " #...#...# ",  //
                             " ######### ",  //
                             "           "}));
  // The first call has already put walls into the drawn cells, so the other mode needs a fresh
  // map.
  draw(rooms);
  generator.floor->NormalizeMap(true);  // makes walls between two rooms breakable
  EXPECT_EQ(drawing()[3], " #...D...# ");
  EXPECT_EQ(drawing()[1], " ######### ");
}

TEST(Floor, keepsStampedRoomsOffItsBorderAndOtherRooms) {
  Floor floor(40, 40);
  floor.SetTile(20, 20, TileTypes::floor);
  const struct {
    // A 4x4 field from 27 ends at 30 and leaves nine cells before the border, as one from 9 does.
    // Starting at 28, or a gap of 1 around 9, leaves eight and is refused.
    int x, y, gap;
    bool blocked;
  } cases[] = {{9, 9, 0, false},   {9, 9, 1, true},   {27, 27, 0, false}, {28, 27, 0, true},
               {16, 16, 0, false}, {16, 16, 1, true}, {17, 17, 0, true}};
  for (const auto& [x, y, gap, blocked] : cases)
    EXPECT_EQ(floor.CheckFieldFloor(x, y, 4, 4, gap), blocked) << x << " " << y << " " << gap;
}

TEST_F(DrawnFloor, travelsAsWalkableCells) {
  draw({"#.h", "D.#"});
  Floor copy(1, 1);
  copy.SetBoolMap(generator.floor->GetBoolMap());
  EXPECT_EQ(copy.GetWidth(), 3);
  EXPECT_TRUE(copy.TileEquals(1, 1, TileTypes::floor));
  EXPECT_TRUE(copy.TileEquals(2, 1, TileTypes::empty));

  // An entry without a colon is skipped, but one with a colon and no number throws. The new list
  // replaces the old cells, so (1, 1) is empty afterwards.
  copy.SetPositionsArray(std::string("0:1;bad;2:0"));
  EXPECT_TRUE(copy.TileEquals(0, 1, TileTypes::floor));
  EXPECT_TRUE(copy.TileEquals(2, 0, TileTypes::floor));
  EXPECT_TRUE(copy.TileEquals(1, 1, TileTypes::empty));
  EXPECT_THROW(copy.SetPositionsArray(std::string("0:x")), std::invalid_argument);
}

TEST_F(DrawnFloor, isTakenFromTheHostOnlyWhole) {
  const std::vector<std::string> received{" .", ". "};
  generator.SetFloorFromServer(2, 2, {{0, 0}, {1, 1}});
  EXPECT_EQ(drawing(), received);
  // Width and height come first, then one byte for each cell: 0 is empty and 1 is floor.
  generator.SetFloorFromServer({3, 1, 0, 1, 1});
  EXPECT_EQ(drawing(), std::vector<std::string>{" .."});
  generator.SetFloorFromServer(-1, 100000, {});
  for (const std::vector<std::uint8_t>& bytes :
       {std::vector<std::uint8_t>{}, {5}, {0, 0}, {2, 2, 1, 1, 1}, {2, 1, 1, 7}})
    generator.SetFloorFromServer(bytes);
  // {2, 2, 1, 1, 1} has three cells instead of four; {2, 1, 1, 7} has the right length, but 7 is
  // no cell value.
  EXPECT_EQ(drawing(), std::vector<std::string>{" .."}) << "broken floors change nothing";
}

TEST_F(DrawnFloor, isPlayableWhenEverythingCanBeReached) {
  const struct {
    const char* what;
    Rows rows;
    bool playable;
  } cases[] = {
      {"open", {"#######", "#@...S#", "#######"}, true},
      {"stairs in the wall", {"#####s#", "#@....#", "#######"}, true},
      {"no stairs", {"#######", "#@....#", "#######"}, false},
      {"stairs behind a wall", {"#######", "#@.##S#", "#######"}, false},
      {"a cell cut off", {"#######", "#@S##.#", "#######"}, false},
      {"a secret behind a breakable wall", {"#######", "#@SDhh#", "#######"}, true},
      {"a cut-off cell behind a breakable wall", {"#######", "#@SD..#", "#######"}, true},
  };
  for (const auto& [what, rows, playable] : cases) {
    draw(rows);
    EXPECT_EQ(generator.ValidateGeneration(""), playable) << what;
  }
  // The same map failed above as "a cell cut off"; listing its lone cell makes it pass.
  generator.unreachableFloorTiles = {{5, 1}};
  draw({"#######", "#@S##.#", "#######"});
  EXPECT_TRUE(generator.ValidateGeneration("")) << "accepted as unreachable";
}

TEST_F(DrawnFloor, hasDoorsWhereNarrowWaysEnterARoom) {
  generator.doors = {engine::createTemplate("door")};
  draw({"####.####",  //
        "####.####",  //
        "##.....##",  //
        "##.....##",  //
        "##.....##",  //
        "###..####",  //
        "###..####"});
  // Covers columns 2 to 6 and rows 2 to 4, so the door at (4, 5) stands just outside the room, in
  // the way and not in the room.
  Generation::Room room(2, 5, 2, 3);
  generator.CreateDoors(room, false);
  const auto door = engine::findByName("door (Clone)");
  ASSERT_TRUE(door);
  EXPECT_EQ(engine::Vec2(door->position()), engine::Vec2(4, 5));
  EXPECT_TRUE(generator.GetOccupied(4, 5));
  EXPECT_FALSE(generator.GetOccupied(3, 1)) << "a way of two cells has none";
}

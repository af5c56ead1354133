/*
 * Tests hand-made rooms from the draw to the finished floor, and which location a floor belongs
 * to. The fixture's tests build small room templates, place them on a floor drawn as text and
 * compare the drawing or the generator's lists. EveryHandMadeRoom loads the rooms of the content
 * folder instead and lets WaysThrough search each for a path between its doors. The location test
 * needs only preferences and a table of cases.
 */
#include "game/dungeon/generation/palace_room.h"

#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/render/tilemap.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/furnishing/decorations.h"
#include "game/foundation/prefs.h"
#include "tests/floors/drawn_floor.h"

using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

class HandMadeRooms : public DrawnFloor {
 protected:
  // Makes a 3 by 3 room whose north door is at the given offset; -1 means no door there.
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
  // Each entry holds a weight, a room, the least depth and the flag returned as once. At depth 3
  // the closed room and the one for depth 4 drop out. The entry of weight 0 is not drawn but keeps
  // its place, so the two that are drawn have the indices 0 and 2. Their weights of 9 and 1 give
  // about 900 of 1000 draws to the first.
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
  // The room's x = 0 lands on column 1, so the zone at x = 4 becomes the h in column 5. The D in
  // column 4 is the wall that breaks.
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
  // Each entry is x, y and an index into overlayTiles. The room starts at 1, 1, so its cell 1, 1
  // is 2, 2 on the floor. The last entry names a tile that the room lacks: its cell, 3, 3 on the
  // floor, is reserved but gets no obstacle.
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

namespace {

// Finds a hero's ways through a hand-made room without breaking anything. All its doors are in use.
class WaysThrough {
 public:
  // Starts with all cells open, closes the empty ones and the obstacles, then opens one cell
  // outside each door, so that heroes can stand in the doorway. A 3 by 3 room with DoorNorth 1
  // gets the cell 1, 3. A negative offset means no door.
  explicit WaysThrough(const PalaceRoom& room) : room_(room) {
    for (int x = 0; x < room.sizeX; ++x)
      for (int y = 0; y < room.sizeY; ++y) open_.insert({x, y});
    for (Int2 cell : room.emptyTiles) open_.erase(cell);
    for (const auto& [x, y, z] : room.customOverlayTiles)
      if (room.overlayTiles[std::size_t(z)]->type == QD_Tile::QD_TileType::movementObstacle)
        open_.erase({x, y});
    for (const auto& [side, outside] : {std::pair{RoomSides::n, Int2{room.DoorNorth, room.sizeY}},
                                        {RoomSides::e, {room.sizeX, room.DoorEst}},
                                        {RoomSides::s, {room.DoorSouth, -1}},
                                        {RoomSides::w, {-1, room.DoorWest}}})
      if (room.doorOffset(side) >= 0) doors_.push_back(outside);
    open_.insert(doors_.begin(), doors_.end());

    const auto inactive = SceneObject::Inactive::Include;
    for (const auto& thing : room.object().getAllInChildren<engine::CircleCollider>(inactive))
      if (!thing->isTrigger() && engine::layers::name(thing->object().layer).ends_with("Obstacle"))
        furnish(thing->object(), thing->radius());
    for (const auto& thing : room.object().getAllInChildren<RandomObject>(inactive))
      furnish(thing->object(), 0.27f);  // as wide as a barrel
  }

  // Returns the doors that cannot be reached from the first one.
  std::vector<Int2> lostDoors() const {
    // Flood fill over points a quarter of a cell apart, kept as whole numbers so that a set can
    // hold them: door 1, 3 becomes 4, 12. Only points where the hero fits are stored and spread
    // further, which ends the search at walls and furniture. The room needs at least one door, or
    // at(0) throws.
    std::set<Int2> reached;
    std::vector<Int2> next{doors_.at(0) * steps};
    while (!next.empty()) {
      const Int2 at = next.back();
      next.pop_back();
      if (!fits(Vec2(at) / steps) || !reached.insert(at).second) continue;
      for (Int2 step : {Int2{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) next.push_back(at + step);
    }
    std::vector<Int2> lost = doors_;
    std::erase_if(lost, [&](Int2 door) { return reached.contains(door * steps); });
    return lost;
  }

 private:
  static constexpr int steps = 4;       // per cell
  static constexpr float body = 0.36f;  // a hero's radius, with a small margin

  void furnish(const SceneObject& thing, float radius) {
    for (const auto* list : {&room_.disable_IfDoorNorth, &room_.disable_IfDoorEst,
                             &room_.disable_IfDoorSouth, &room_.disable_IfDoorWest})
      if (std::ranges::count(*list, &thing, [](const auto& other) { return other.get(); })) return;
    // Objects are placed around the centre of the room, while cells are counted from its corner.
    // In a 5 by 3 room the shift is 2, 1.
    const Vec2 corner{float(room_.sizeX - 1) / 2, float(room_.sizeY - 1) / 2};
    furniture_.emplace_back(Vec2(thing.position()) + corner, radius);
  }
  bool fits(Vec2 at) const {
    // The four corners of the body must lie in open cells. At x = 1 they reach from 0.64 to 1.36
    // and stay in cell 1; at 1.25 they reach 1.61 and need cell 2 as well.
    for (Vec2 side : {Vec2{-body, -body}, {body, -body}, {-body, body}, {body, body}})
      if (!open_.contains(
              {engine::toIntNearest((at + side).x), engine::toIntNearest((at + side).y)}))
        return false;
    return std::ranges::none_of(furniture_, [&](const auto& thing) {
      return distance(thing.first, at) < thing.second + body;
    });
  }

  const PalaceRoom& room_;
  std::set<Int2> open_;
  std::vector<Int2> doors_;
  std::vector<std::pair<Vec2, float>> furniture_;
};

}  // namespace

TEST(EveryHandMadeRoom, letsHeroesWalkFromDoorToDoor) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true});
  for (const auto& file : std::filesystem::directory_iterator("content/Rooms")) {
    const auto room = engine::resources::find<PalaceRoom>("Rooms/" + file.path().stem().string());
    if (room->secretRoom) continue;
    for (Int2 door : WaysThrough(*room).lostDoors())
      ADD_FAILURE() << room->object().templateName() << ": " << door.x << ", " << door.y;
  }
}

TEST(Location, isFoundByItsNameOrTheOneBefore) {
  engine::Game game({.headless = true});
  using c::MapTypes;
  // A given next location wins over loc. _shop names no location, so the previous one counts, and
  // if that is no help either, the crypt is chosen. next reaches only the first call, so in the
  // ruins row the second still gives the tomb.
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

/*
 * Checks finished floors as a hero would meet them: their size, stairs, monsters, lights, litter,
 * keys, doors and pools. Most tests make a FloorVisit from a seed and options, let frames pass
 * where something has to settle, and look at the generator, the GameManager or the objects in the
 * scene. Tests that need a changed template, or several floors for one hero, start a Game of their
 * own. Loops over several seeds name the seed in the failure, so that the floor can be made again.
 */
#include <gtest/gtest.h>

#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/furnishing/floor_lights.h"
#include "game/dungeon/furnishing/floor_litter.h"
#include "game/dungeon/furnishing/lost_keys.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/places.h"
#include "game/foundation/keys/progress.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/monsters/saveable.h"
#include "tests/floors/places.h"

using c::MapSizes;

TEST(GeneratedFloor, canBePlayedAtEverySize) {
  for (MapSizes size :
       {MapSizes::verySmall, MapSizes::small, MapSizes::middle, MapSizes::large, MapSizes::giant})
    for (std::uint64_t seed : {1, 2}) {
      const FloorVisit visit({.seed = seed, .size = size});
      EXPECT_EQ(faults(visit), "") << engine::enumName(size) << ", seed " << seed;
      // The value of the size is used as a number of cells. Each restart adds 5, so a floor that
      // needed two attempts more is 10 cells wider.
      EXPECT_EQ(visit.floor().GetWidth(), int(size) + 7 + 5 * visit.restarts());
    }
}

class EveryLand : public testing::TestWithParam<std::size_t> {};
// The lands are passed as indices, so a new entry in WorldPlace::all() is tested without a change
// here.
INSTANTIATE_TEST_SUITE_P(Lands, EveryLand,
                         testing::Range(std::size_t{0}, WorldPlace::all().size()));

TEST_P(EveryLand, canBePlayedAndHasEachThingInItsPlace) {
  const WorldPlace& place = WorldPlace::all()[GetParam()];
  for (std::uint64_t seed : {1, 2, 3}) {
    // The three seeds also go deeper: floors 3, 6 and 9.
    FloorVisit visit({.seed = seed, .depth = int(3 * seed), .location = place.name()});
    EXPECT_EQ(faults(visit), "") << place.name() << ", seed " << seed;
    EXPECT_GT(GameManager::Instance->mobsCount, 10) << place.name() << ", seed " << seed;
    EXPECT_EQ(ThingsInPlace(visit).faults(), "") << place.name() << ", seed " << seed;
  }
}

TEST(GeneratedFloor, growsWithItsDepth) {
  // The second number is what the depth adds. At depth 25 a small floor is 37 + 8 = 45 cells high
  // if no restart was needed, and at depth 9 it has not grown yet.
  for (const auto& [depth, more] : {std::pair{9, 0}, {10, 4}, {25, 8}, {50, 12}}) {
    const FloorVisit visit({.size = MapSizes::small, .depth = depth});
    EXPECT_EQ(visit.floor().GetHeight(), 37 + more + 5 * visit.restarts()) << depth;
  }
}

TEST(GeneratedFloor, hasItsStairsFarFromTheStartAndKnowsItsDangersAndWays) {
  const FloorVisit visit({.seed = 4});
  const Generation& floor = visit.generator();
  // Measured from centre to centre, with room 0 as the start.
  const auto fromStart = [&](const Generation::Room& room) {
    return distance(room.Center(), floor.rooms[0]->Center());
  };
  const Generation::Room& exit = *floor.rooms[std::size_t(floor.stairsRoomIndex)];
  for (const auto& room : floor.rooms) {
    // Hand-made rooms are left out, as they may lie further away than the exit.
    if (room->manualRoom) continue;
    EXPECT_LE(fromStart(*room), fromStart(exit));
    int danger = 0;
    for (const auto& monster : room->monstersList) danger += monster->get<Mob>()->mobPrice;
    EXPECT_GE(room->price, danger);  // includes traps
  }
  const Grid<bool>& passages = GameManager::Instance->WG->passageMap;
  for (const auto& [x, y] : floor.availableTiles) ASSERT_TRUE(passages(x, y)) << x << ", " << y;
}

TEST(GeneratedFloor, placesExistingHeroesAndCreatesMissingOnes) {
  const FloorVisit visit({.seed = 4});
  Generation& floor = visit.generator();
  const auto first = GameManager::localHero();
  const engine::Vec2 start = floor.charPos;
  // A hero who is 1.5 cells from the wanted place stays where he is, one who is 3 cells away is
  // moved there. The start of the floor follows in both cases.
  for (const auto& [way, moved] : {std::pair{1.5f, 0.f}, {3.f, 3.f}}) {
    floor.CreateCharacter(start.x + way, start.y, 0, false);
    EXPECT_EQ(first->object().position().x, start.x + moved);
    EXPECT_EQ(floor.charPos.x, start.x + way);
  }
  // Chooses the class for the second hero, who does not exist yet and is created by the next call.
  FileBasedPrefs::SetInt("curCharAlt", 1);
  floor.CreateCharacter(start.x, start.y, 1, true);
  ASSERT_EQ(GameManager::Instance->playerList.size(), 2u);
  EXPECT_EQ(GameManager::Instance->Player_Mine(1)->charClass, CharacterClasses(1));
}

TEST(GeneratedFloor, isTheSameForTheSameSeedAndDepth) {
  // The floor is kept as text because the visit ends with this statement. Each later line builds
  // its floor anew, so equal texts mean equal generation.
  const std::string first = description(FloorVisit({.seed = 5, .depth = 3}));
  EXPECT_EQ(first, description(FloorVisit({.seed = 5, .depth = 3})));
  EXPECT_NE(first, description(FloorVisit({.seed = 6, .depth = 3})));
  EXPECT_NE(first, description(FloorVisit({.seed = 5, .depth = 4})));
}

TEST(GeneratedFloor, leavesHeroesAQuietStart) {
  const FloorVisit visit({.seed = 7});
  const Generation& floor = visit.generator();
  const auto monsters = engine::findAll<Mob>();
  EXPECT_GT(monsters.size(), 5u);
  for (const auto& monster : monsters)
    EXPECT_FALSE(floor.rooms[0]->contains(cellOf(monster->object())));
  // Empty rooms near the start get a few monsters later, which are not in these lists.
  for (const auto& room : floor.rooms)
    for (const auto& monster : room->monstersList) {
      // The distance is squared, so 50 means a little more than 7 cells.
      EXPECT_GT((engine::Vec2(monster->position()) - floor.charPos).squaredLength(), 50);
      EXPECT_GE(monster->get<Mob>()->lvl, 4);
      EXPECT_LE(monster->get<Mob>()->lvl, 25);
    }
}

TEST(GeneratedFloor, leavesNoRoomDark) {
  for (std::uint64_t seed : {1, 2, 3}) {
    const FloorVisit visit({.seed = seed});
    const auto lights = lightsOf(visit.floor());
    // insert() reports false for a cell that is in the set already, which is how a second lot of
    // candles in one place is noticed. Other lights are not entered.
    std::set<engine::Int2> places;
    for (const FloorLight& light : lights)
      EXPECT_TRUE(light.kind != FloorLight::Kind::Candles || places.insert(light.cell).second)
          << "seed " << seed << ": two lots of candles in one corner blind";
    // x2 and y2 lie just outside the room. Each cell within needs a light closer than 6 cells.
    for (const auto& room : visit.generator().rooms)
      for (int x = room->x1; x < room->x2; ++x)
        for (int y = room->y1; y < room->y2; ++y)
          EXPECT_TRUE(std::ranges::any_of(lights,
                                          [&](const FloorLight& light) {
                                            return distance(light.position, engine::Int2{x, y}) < 6;
                                          }))
              << "seed " << seed << ", " << x << ", " << y;
  }
}

TEST(GeneratedFloor, isLitteredWhereNothingElseLies) {
  int overWater = 0;
  for (std::uint64_t seed : {1, 2, 3}) {
    const FloorVisit visit({.seed = seed});
    const Floor& floor = visit.floor();
    FloorLitter& litter = *visit.generator().litter;
    // A copy, because scatter() below works on the same litter.
    const auto all = litter.pieces();
    EXPECT_GT(all.size(), visit.generator().availableTiles.size() / 5) << "seed " << seed;
    for (const FloorLitter::Piece& piece : all) {
      const auto [x, y] = piece.cell;
      // A piece on a wall's face has the wall as its own cell and floor one cell below: at (5, 9)
      // it needs wall there and floor at (5, 8). Other pieces lie on the floor of their own cell.
      const bool onFace = litter.kinds[std::size_t(piece.kind)].place == LitterKind::Place::Face;
      EXPECT_TRUE(floor.TileEquals(x, onFace ? y - 1 : y, c::TileTypes::floor)) << x << ", " << y;
      EXPECT_EQ(floor.TileEquals(x, y, c::TileTypes::wall), onFace) << x << ", " << y;
      overWater += visit.isBlocked(piece.cell);
    }
    // There may be more pieces this time, but each of the first ones must be there again with the
    // same position and picture, or two players would see different floors.
    litter.scatter(floor, lightsOf(floor));  // as a friend's game does, before anything is painted
    EXPECT_GE(litter.pieces().size(), all.size());
    for (const FloorLitter::Piece& piece : all)
      EXPECT_TRUE(std::ranges::any_of(litter.pieces(), [&](const FloorLitter::Piece& other) {
        return other.position == piece.position && other.picture == piece.picture;
      }));
  }
  EXPECT_EQ(overWater, 0);
}

TEST(GeneratedFloor, startsInAHandMadeRoomThatMustBeThere) {
  // Not a FloorVisit, because the template has to be changed before the floor is spawned from it.
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 3});
  const auto model = engine::resources::find<engine::SceneObject>("Floors/catacombs");
  const auto settings = model->getInChildren<Generation>();
  const auto room = engine::resources::find<PalaceRoom>("Rooms/Catacombs_Pillars");
  // Counted from the room's first cell, so the heroes must arrive at (x1 + 1, y1 + 5).
  room->StartPosition = {1, 5};
  settings->priorityRooms_Enter = {{.ManualRoom = room}};
  engine::spawn(model);
  const Generation& floor = *Generation::Instance;
  const Generation::Room& first = *floor.rooms[0];
  EXPECT_EQ(first.manualRoom->object().templateName(), room->object().templateName());
  // The copy of the room has no places for monsters, as the heroes arrive here.
  EXPECT_TRUE(first.manualRoom->object().getAllInChildren<MobFloorPoint>().empty());
  EXPECT_EQ(floor.charPos, engine::Vec2(engine::Int2{first.x1 + 1, first.y1 + 5}));
  // These cells are also relative to the room. They have to be walls in the finished floor.
  for (engine::Int2 pillar : room->emptyTiles)
    EXPECT_TRUE(
        floor.floor->TileEquals(first.x1 + pillar.x, first.y1 + pillar.y, c::TileTypes::wall));
}

// At the end of a land, the last floor of the story leads to the boss.
TEST(GeneratedFloor, hasItsStairsInTheRoomBeforeABoss) {
  for (std::uint64_t seed = 1; seed <= 10; ++seed) {
    const FloorVisit visit({.seed = seed, .depth = 5});
    const auto& rooms = visit.generator().rooms;
    // at() throws if there is no second room, so a floor without one fails instead of reading past
    // the end.
    const Generation::Room& last = *rooms.at(1);
    ASSERT_TRUE(last.manualRoom) << seed;
    EXPECT_EQ(last.manualRoom->object().templateName(), "Catacombs_Vigil");
    EXPECT_TRUE(last.contains(cellOf(*engine::findByTag("Stairs").at(0)))) << seed;
    // Two rooms are apart if one ends before the other begins, across or upwards. As x2 and y2 are
    // outside, rooms that touch are allowed: one from 4 to 8 and one from 8 to 12 share no cell.
    for (const auto& other : rooms)
      EXPECT_TRUE(other == rooms[1] || other->x2 <= last.x1 || other->x1 >= last.x2 ||
                  other->y2 <= last.y1 || other->y1 >= last.y2)
          << "they overlap, seed " << seed;
  }
}

TEST(GeneratedFloor, hasThePlacesOfTheOldMapForAHeroWhoCarriesIt) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 3});
  int found = 0;
  for (int depth = 2; depth <= 9; ++depth) {
    FileBasedPrefs::SetInt("curDeep", depth);
    engine::scenes::load("floor_catacombs");
    game.run(0.2);
    for (const auto& room : Generation::Instance->rooms)
      found += room->manualRoom && room->manualRoom->useCondition;
    // Floors 2 and 3 are made without the map and must have no such room. The hero gets the map
    // after the check on floor 3 and takes it through the later scenes. One room on floors 4 to 9
    // is enough.
    if (depth > 3) continue;
    EXPECT_EQ(found, 0);
    if (depth == 3)
      GameManager::localHero()->inventory.push_back(
          engine::resources::find<SO_Item>("Items/Artifacts/oldMap"));
  }
  EXPECT_GT(found, 0);
}

TEST(GeneratedFloor, hidesKeysWhereNobodyNeedsOne) {
  const auto hasLock = [](Generation& floor) {
    const auto room = engine::resources::find<PalaceRoom>("Rooms/Prison_Strongroom");
    // Replaces the list, so that the strongroom is the one hand-made room to choose from.
    floor.AllManualRooms = {{.ManualRoom = room}};
  };
  std::size_t hidden = 0;
  for (std::uint64_t seed : {1, 2, 3}) {
    const FloorVisit visit({.seed = seed, .location = "prison", .adjust = hasLock});
    // The cells that the hero reaches while he has no key. A key that lies elsewhere could not be
    // fetched.
    const auto reached = reachOfHero(visit, false, Keys::None);
    const auto keys = engine::findAll<LostKey>();
    for (const auto& lost : keys)
      EXPECT_TRUE(reached.contains(cellOf(lost->object()))) << "seed " << seed;
    hidden += keys.size();
    for (const char* key : {"keyIron", "keyGold"})
      GameManager::Instance->Player_Mine()->inventory.push_back(
          engine::resources::find<SO_Item>(key));
    // Chance could leave out a key once, so it is tried five times. With both keys in the
    // inventory no further one may appear.
    for (int again = 0; again < 5; ++again) hideKeys(visit.generator());
    EXPECT_EQ(engine::findAll<LostKey>().size(), keys.size()) << "he has them, seed " << seed;
  }
  EXPECT_GT(hidden, 0u);
}

// A closed door would take the presses that are meant for a usable object beside it.
TEST(GeneratedFloor, hasNothingToUseRightBesideADoor) {
  // Makes usable objects on walls as frequent as possible, so that one beside a door would show
  // up.
  const auto fill = [](Generation& floor) { floor.ChanceOfUsableObjectsOnWalls = 1; };
  for (std::uint64_t seed : {22, 32, 53}) {
    FloorVisit visit({.seed = seed, .size = MapSizes::small, .adjust = fill});
    visit.game.frame();
    const auto doors = engine::findAll<UO_Door>();
    EXPECT_FALSE(doors.empty());
    // Doors are usable objects themselves and are skipped. Cells side by side are 1 apart and
    // fail, diagonal ones are about 1.4 apart and pass.
    for (const auto& thing : engine::findAll<UsableObject>())
      for (const auto& door : doors)
        EXPECT_TRUE(engine::is<UO_Door>(thing->_IUO) ||
                    distance(cellOf(thing->object()), cellOf(door->object())) > 1)
            << thing->object().name << ", seed " << seed;
  }
}

// The room beside a guard's has doors of its own.
TEST(GeneratedFloor, hasOneDoorInEachGap) {
  // The hook leaves the generator alone and just sets the progress of the prison in the saved
  // values.
  const FloorVisit visit({.seed = 1356,
                          .size = MapSizes::small,
                          .depth = 3,
                          .location = "prison",
                          .adjust = [](Generation&) { FileBasedPrefs::SetInt(keys::prison, 1); }});
  EXPECT_EQ(faults(visit), "");
}

TEST(GeneratedFloor, isTriedAgainLargerAndThenLeft) {
  FloorVisit visit({.seed = 1});
  const std::string scene = Generation::GetActiveSceneName();
  // Fetches the generator anew on each call, because the reloaded scene has another one. Waiting
  // ends after 600 frames, so a floor that never comes cannot hang the test.
  auto restart = [&] {
    visit.generator().RestartGeneration();
    visit.game.frame();
    for (int i = 0; i < 600 && !Generation::Instance; ++i) visit.game.frame();  // until loaded
  };
  // 0 means that no width is known yet. The first restart just stores one, and from the second on
  // the floor must be 5 cells wider than before.
  int width = 0;
  for (int fails = 1; fails <= 5; ++fails) {
    restart();
    EXPECT_EQ(visit.restarts(), fails);
    EXPECT_EQ(Generation::GetActiveSceneName(), scene);
    if (width) EXPECT_EQ(visit.floor().GetWidth(), width + 5) << "after " << fails;
    width = visit.floor().GetWidth();
  }
  // The sixth failure in a row is one too many: the count goes back to 0 and does not reach 6.
  restart();
  EXPECT_EQ(visit.restarts(), 0);
}

TEST(GeneratedFloor, hasNothingStandingInItsPools) {
  int pools = 0;
  for (const char* place : {"catacombs", "crypt", "waterDung"})
    for (std::uint64_t seed = 1; seed <= 3; ++seed) {
      FloorVisit visit({.seed = seed, .size = MapSizes::small, .location = place});
      while (!visit.generator().wasUpdateShadow) visit.game.frame();
      const auto water = visit.generator().gridController->tilemap_waterLayer();
      // Water under walls is not counted, just cells that are available. The sum is needed at the
      // end, since floors without pools would pass the checks below without testing them.
      for (const engine::Int2 cell : visit.generator().availableTiles) pools += water->has(cell);
      for (const FloorLight& light : lightsOf(visit.floor()))
        EXPECT_FALSE(light.kind == FloorLight::Kind::Candles && water->has(light.cell))
            << "candles at " << light.cell.x << ", " << light.cell.y;
      // Creatures may be in the water; other things that are saved may not.
      for (const auto& thing : engine::findAll<SavingObject>())
        EXPECT_TRUE(thing->get<Creature>() || !water->has(cellOf(thing->object())))
            << thing->object().name << " in " << place << ", seed " << seed;
    }
  EXPECT_GT(pools, 150);
}

/*
 * Checks the pathfinder first and then whole floors that are dug as caves, mazes or palaces. The
 * path tests run on plain sets of cells, where a breadth-first search gives the number of steps to
 * compare with. The floor tests make a FloorVisit from a seed and a place and expect faults() to
 * return an empty text, so a failure prints what is wrong. Two of them go further and call the
 * cave generator directly or dig through walls frame by frame.
 */
#include <gtest/gtest.h>

#include "engine/core/random.h"
#include "game/dungeon/layouts/cave.h"
#include "game/dungeon/objects/breakable.h"
#include "game/unused/paths.h"
#include "tests/floors/inspect.h"

using engine::Int2;

namespace {

// Returns the number of straight or diagonal steps to the goal; -1 if it cannot be reached.
int fewestSteps(Int2 start, Int2 goal, const std::set<Int2>& walkable) {
  // The start is entered without looking it up in walkable, so a start outside the set still
  // works, and a goal equal to the start gives 0.
  std::map<Int2, int> steps{{start, 0}};
  std::vector<Int2> open{start};
  // Counts by index because open grows inside the loop, which could invalidate iterators. Cells
  // are handled in the order they were found, so the first number a cell gets is its smallest.
  for (std::size_t i = 0; i < open.size(); ++i)
    for (int x = -1; x <= 1; ++x)
      for (int y = -1; y <= 1; ++y) {
        const Int2 next = open[i] + Int2{x, y};
        // try_emplace leaves a known cell as it is and reports false, so no cell is queued twice.
        // This also disposes of the offset (0, 0).
        if (walkable.contains(next) && steps.try_emplace(next, steps[open[i]] + 1).second)
          open.push_back(next);
      }
  return steps.contains(goal) ? steps[goal] : -1;
}

}  // namespace

TEST(PathOverCells, isFoundWhereverThereIsOne) {
  engine::Random dice;
  dice.seed(1);
  int found = 0;
  for (int round = 0; round < 300; ++round) {
    std::set<Int2> walkable;
    for (int x = 0; x < 15; ++x)
      for (int y = 0; y < 15; ++y)
        if (dice.shareChance(0.5f)) walkable.insert({x, y});
    // Neither cell has to be walkable. A goal outside the set counts as unreachable unless it is
    // the start, and FindPath has to agree with that.
    const Int2 start{dice.range(0, 15), dice.range(0, 15)},
        goal{dice.range(0, 15), dice.range(0, 15)};
    const auto path = AStarPathfinder::FindPath(start, goal, walkable);
    const int fewest = fewestSteps(start, goal, walkable);
    ASSERT_EQ(path.empty(), fewest < 0) << round;
    if (path.empty()) continue;
    ++found;
    EXPECT_EQ(path.front(), start);
    EXPECT_EQ(path.back(), goal);
    // A path holds both its ends, so three steps make four cells. This is a lower bound because
    // the cheapest path may take more steps than the shortest: six straight steps cost 60, five
    // diagonal ones 70.
    EXPECT_GE(int(path.size()), fewest + 1);
    for (std::size_t i = 1; i < path.size(); ++i) {
      const Int2 step = path[i] - path[i - 1];
      // The larger difference must be exactly 1, which rules out both jumps and standing still.
      // The loop begins at 1, so the start is not tested for being walkable.
      EXPECT_TRUE(walkable.contains(path[i]) && std::max(std::abs(step.x), std::abs(step.y)) == 1);
    }
  }
  // Keeps the test from passing when hardly any round has a path to look at.
  EXPECT_GT(found, 100);
}

// Straight steps cost 10, diagonal ones 14.
TEST(PathOverCells, isTheCheapest) {
  // The cells form a ring around (1, 1) and (2, 1), which are left out. One way round costs 10 +
  // 10 + 14 = 34, the other at least 10 + 14 + 10 + 14 = 48.
  const std::set<Int2> around{{1, 0}, {2, 0}, {3, 1}, {0, 1}, {1, 2}, {2, 2}, {3, 2}};
  EXPECT_EQ(AStarPathfinder::FindPath({0, 0}, {3, 1}, around),
            (std::vector<Int2>{{0, 0}, {1, 0}, {2, 0}, {3, 1}}));
  EXPECT_EQ(AStarPathfinder::FindPath({9, 9}, {9, 9}, {}), std::vector<Int2>{Int2(9, 9)});
}

// --- On real floors ---

TEST(CaveFloor, canBePlayedInEveryCave) {
  for (const std::string place : {"dirtDung", "waterDung", "tomb"})
    for (std::uint64_t seed = 1; seed <= 6; ++seed) {
      const FloorVisit visit({.seed = seed, .depth = int(2 * seed), .location = place});
      EXPECT_EQ(faults(visit), "") << place << ", seed " << seed;
      EXPECT_GT(GameManager::Instance->mobsGo.size(), 10u) << place << ", seed " << seed;
    }
}

TEST(CaveFloor, losesItsHollowsAndNotTheCave) {
  const FloorVisit visit({.location = "tomb"});
  auto& cave = dynamic_cast<GenerateCave&>(visit.generator());
  // Rooms, secret rooms and the grid controller are taken away so that the outcome depends on the
  // small floor made here.
  cave.rooms.clear();
  cave.secretRoomsArray.clear();
  cave.gridController = {};
  cave.floor = std::make_shared<Floor>(20, 20);
  // FillArea takes x, width, y, height. This hollow has 2 x 2 = 4 cells, the cave below has 6 x 6
  // = 36, and just the hollow may be filled in.
  cave.floor->FillArea(2, 2, 2, 2, c::TileTypes::floor);
  cave.floor->FillArea(8, 6, 4, 6, c::TileTypes::floor);
  EXPECT_TRUE(cave.SealIsolatedFloorTiles());
  EXPECT_FALSE(cave.floor->TileEquals(2, 2, c::TileTypes::floor));
  EXPECT_TRUE(cave.floor->TileEquals(8, 4, c::TileTypes::floor));
}

TEST(CaveFloor, canBePlayedInMazesAndPalaces) {
  for (const std::string place : {"maze", "palace"})
    for (std::uint64_t seed = 1; seed <= 6; ++seed) {
      const FloorVisit visit({.seed = seed, .size = c::MapSizes::middle, .location = place});
      EXPECT_EQ(faults(visit), "") << place << ", seed " << seed;
    }
}

// One wall after another can be dug away, except near the floor's edge.
TEST(CaveFloor, canBeDugOnInTheGrotto) {
  FloorVisit visit({.seed = 1, .location = "dirtDung"});
  while (!visit.generator().wasUpdateShadow) visit.game.frame();
  const Int2 start = cellOf(*engine::findByTag("Player").at(0));
  int dug = 0;
  for (Int2 cell = start; cell.x > 0; --cell.x) {
    // Cells that are open already need no digging and do not count.
    if (visit.floor().TileEquals(cell.x, cell.y, c::TileTypes::floor)) continue;
    const auto wall = visit.generator().GetDestroyableWallsCache(cell);
    ASSERT_TRUE(wall) << cell.x;
    const auto rock = wall->get<DestroyableWall>();
    // A wall without this component cannot be dug, which ends the walk.
    if (!rock) break;
    // The blow comes from the cell to the right, which is open by then: the wall at x = 7 is hit
    // from x = 8. A frame must pass before the tile is looked at.
    rock->SetDamage(100, engine::Vec3(engine::Vec2(cell + Int2{1, 0})), false);
    visit.game.frame();
    ASSERT_TRUE(visit.floor().TileEquals(cell.x, cell.y, c::TileTypes::floor)) << cell.x;
    ++dug;
  }
  EXPECT_GT(dug, 3);
  EXPECT_FALSE(visit.floor().TileEquals(2, start.y, c::TileTypes::floor));
}

TEST(CaveFloor, canBeDugRoundHandMadeRooms) {
  const auto asCave = [](Generation& floor) {
    floor.get<GenerationManager>()->caveGenerationChance = 1;
  };
  for (const std::string place : {"waterDung", "tomb"})
    for (std::uint64_t seed = 1; seed <= 4; ++seed) {
      const FloorVisit visit({.seed = seed, .location = place, .adjust = asCave});
      EXPECT_EQ(faults(visit), "") << place << ", seed " << seed;
      EXPECT_GT(visit.generator().rooms.size(), 3u) << place << ", seed " << seed;
    }
}

/*
 * Two things are tested here: the path search over a grid of open and closed cells, and the nodes
 * that a WorldGrid lays in the PathGrid on the same object.
 */
#include <gtest/gtest.h>

#include "engine/physics/path.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/unused/paths.h"

using engine::Int2;
using engine::Vec2;

TEST(PathFinding, findsShortWaysRoundWallsWithoutCuttingCorners) {
  Grid<bool> field(12, 8, true);
  for (int y = 0; y < 5; ++y) field(5, y) = false;
  EXPECT_EQ(PathFinding::FindPath(field, {2, 2}, {2.2f, 1.9f})->size(), 1u);

  // The wall fills x = 5 for y = 0 to 4, so this way has to pass it at y = 5 or beyond.
  const auto way = *PathFinding::FindPath(field, {3, 3}, {7, 3});
  EXPECT_EQ(way.front(), Vec2(3, 3));
  EXPECT_EQ(way.back(), Vec2(7, 3));
  for (std::size_t i = 1; i < way.size(); ++i) {
    const Vec2 from = way[i - 1], to = way[i];
    // A slanting step needs both cells beside it open. From (4, 4) to (5, 5) these are (4, 5) and
    // (5, 4), and the second is wall. For a straight step they are its own two ends.
    EXPECT_TRUE(field(int(from.x), int(to.y)) && field(int(to.x), int(from.y)))
        << "from " << from.x << ", " << from.y;
  }

  // Nine cells apart, the two ends are simply joined, although the line crosses the wall at (5,
  // 1).
  const std::vector<Vec2> straight{{1, 1}, {10, 1}};
  EXPECT_EQ(*PathFinding::FindPath(field, {1, 1}, {10, 1}), straight) << "too far to search";
  field = {12, 8};
  field(1, 1) = true;
  EXPECT_FALSE(PathFinding::FindPath(field, {1, 1}, {4, 1})) << "no way at all";
}

TEST(WorldGrid, laysNodesOnTheCellsOfAFloor) {
  engine::Game game({.headless = true});
  const auto run = engine::createObject("run");
  auto& paths = run->add<engine::PathGrid>();
  auto& grid = run->add<WorldGrid>();
  const struct {
    int width, height;
    Int2 last;
  } maps[] = {{20, 10, {20, 10}}, {21, 11, {20, 10}}};
  // An area of 21 by 11 ends at the same last node as one of 20 by 10, while the full grid below
  // does reach its odd width of 31.
  for (const auto& [width, height, last] : maps) {
    grid.GenerateCustomGrid(3, 3, 3 + width, 3 + height);
    EXPECT_TRUE(paths.contains({1, 1}) && paths.contains(last)) << width;
    EXPECT_FALSE(paths.contains({0, 1}) || paths.contains(last + Int2{1, 0})) << width;
  }
  grid.GenerateFullGrid(31, 30);
  EXPECT_TRUE(paths.contains({1, 1}) && paths.contains({31, 30}));
  EXPECT_FALSE(paths.contains({0, 1}) || paths.contains({32, 30}));
}

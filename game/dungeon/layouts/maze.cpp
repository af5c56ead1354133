/*
 * Builds a maze in two passes over one floor: a coarse one of large blocks, then finer branches
 * that grow out of it. Both use the same recursive walk, which opens walls on the floor and
 * collects distant blocks in `deadEnds`. Separate parts are then joined, the dead ends are moved
 * onto floor, and two of them become the start and the stairs. The remaining ones may receive
 * objects. `mazeCells` is rebuilt for each pass, so pointers into it are good for one pass only.
 */
#include "game/dungeon/layouts/maze.h"

#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/generation/flood.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/placing.h"

COMPONENT(GenerateMaze)

using c::TileTypes;
using engine::Int2;
using placing::dice;
using MazeCell = GenerateMaze::MazeCell;

namespace {

constexpr int coarse = 4, fine = 3;  // sizes of the blocks, in cells
constexpr int deep = 6;              // blocks from the start; nearer ones do not count as dead ends
constexpr Int2 around[] = {{-1, 0}, {0, -1}, {0, 1}, {1, 0}};

// Returns the floor that is connected to a cell.
std::set<Int2> connectedFloor(const Floor& floor, Int2 start) {
  return flood(start,
               [&](Int2 cell) { return floor.TileEquals(cell.x, cell.y, TileTypes::floor); });
}

// Digs the shortest way from a part of the floor to another. Returns false if there is no other.
bool digToNextPart(Floor& floor, const std::set<Int2>& part) {
  // Breadth-first from every cell of the part, through rock, so the way found has the fewest
  // steps. The part is entered in `before` at the outset, hence any floor met later belongs to
  // another part.
  std::map<Int2, Int2> before;
  std::vector<Int2> open(part.begin(), part.end());
  for (Int2 cell : open) before[cell] = cell;
  for (std::size_t i = 0; i < open.size(); ++i)
    for (Int2 step : around) {
      const Int2 from = open[i], next = from + step;
      if (!floor.CheckTileContains(next.x, next.y, 2) || !before.try_emplace(next, from).second)
        continue;
      open.push_back(next);
      if (!floor.TileEquals(next.x, next.y, TileTypes::floor)) continue;
      // Digs back from the last solid cell until it meets the part; the floor just found needs no
      // digging.
      for (Int2 cell = from; !part.contains(cell); cell = before[cell])
        floor.SetTile(cell.x, cell.y, TileTypes::floor);
      return true;
    }
  return false;
}

}  // namespace

void GenerateMaze::Generate() {
  MapInit();
  Int2 start, end;
  // On false a restart has already been requested, so nothing more may be built here.
  if (!GenerateMazeFunction(start, end)) return;
  // Marked early so that `CheckDeadEnds_Maze` puts no object on the start or the stairs, which are
  // themselves dead ends.
  occupy(start);
  occupy(end);
  CreateDestrWalls();
  CheckDeadEnds_Maze();
  // `FinilizeFloor` removes everything built so far, so the rest comes after it.
  FinilizeFloor(start, end);
  BuildCorners_Cave();
  BuildDecorations(false);
  if (ClustersManager::Instance) ClustersManager::Instance->NormalizeClusters(*floor);
}

void GenerateMaze::MapInit() {
  sizeX = int(GenerManager->width) + 2 * GenerManager->offset + 15;
  sizeY = int(GenerManager->height) + 2 * GenerManager->offset + 15;
  occupieds = {sizeX, sizeY};
  PrepareGrids();
  floor = std::make_shared<Floor>(sizeX, sizeY);
}

void GenerateMaze::FinilizeFloor(Int2 startPoint, Int2 endPoint) {
  Generation::FinilizeFloor();
  CreateCharacter(float(startPoint.x), float(startPoint.y), true);
  CreateStairs(float(endPoint.x), float(endPoint.y));
  GenerManager->WasGenerated(true);
  StartDelayUpdateShadow();
}

// --- The ways ---

void GenerateMaze::makeBlocks(int size) {
  // One block fewer than would fit leaves a strip free at the far edge: a size of 85 with blocks
  // of 4 gives 20 blocks, cells 0 to 79.
  mazeCells = Grid<MazeCell>(sizeX / size - 1, sizeY / size - 1);
  for (int x = 0; x < mazeCells.width(); ++x)
    for (int y = 0; y < mazeCells.height(); ++y) mazeCells(x, y) = {.x = x, .y = y};
}

// Places blocks that the coarse maze goes around.
void GenerateMaze::placeSolidBlocks() {
  for (int placed = 0, failed = 0; placed < 8 && failed < 21;) {
    const int x = dice().range(0, mazeCells.width()), y = dice().range(0, mazeCells.height());
    MazeCell& block = mazeCells(x, y);
    // All eight neighbours must exist and be unvisited, so solid blocks keep off the edge and are
    // not set side by side. Marking them visited is what makes the maze go around them.
    if (GetUnvisitedCells(block, false).size() < 8) {
      ++failed;
      continue;
    }
    ++placed;
    block.isVisited = true;
    for (MazeCell* beside : GetUnvisitedCells(block, true))
      if (dice().shareChance(0.15f)) beside->isVisited = true;
  }
}

bool GenerateMaze::GenerateMazeFunction(Int2& startPoint, Int2& endPoint) {
  makeBlocks(coarse);
  placeSolidBlocks();
  MazeCell* first = nullptr;
  while (!first || first->isVisited)
    first = &mazeCells(dice().range(0, mazeCells.width()), dice().range(0, mazeCells.height()));
  GenerateNext(nullptr, *first, coarse, 0);

  makeBlocks(fine);
  std::vector<MazeCell*> seeds;
  for (int x = 0; x < mazeCells.width(); ++x)
    for (int y = 0; y < mazeCells.height(); ++y)
      if (floor->TileEquals(fine * x, fine * y, TileTypes::floor)) {
        mazeCells(x, y).isVisited = true;
        seeds.push_back(&mazeCells(x, y));
      }
  if (!seeds.empty())
    for (int i = 0; i < 4; ++i) GenerateNext(nullptr, *dice().pick(seeds), fine, 0);
  if (seeds.empty() || deadEnds.empty()) {
    RestartGeneration();
    return false;
  }
  // Joining comes first, so that the floor cells to which the dead ends move are connected to each
  // other.
  joinParts();
  moveDeadEndsToFloor();

  constexpr int draws = 31, farEnough = 1000;
  // Keeps the first pair at least 1000 apart in squared distance, such as 30 by 10 cells. If none
  // of the 31 draws is far enough, the last pair is used.
  for (int i = 0; i < draws; ++i) {
    startPoint = dice().pick(deadEnds);
    endPoint = dice().pick(deadEnds);
    const Int2 way = endPoint - startPoint;
    if (way.x * way.x + way.y * way.y >= farEnough) break;
  }
  return true;
}

// Depth-first walk. The counter is passed by value, so it is the depth along the current branch
// and not the number of blocks visited.
void GenerateMaze::GenerateNext(const MazeCell* previousCell, MazeCell& currentCell, int cellSize,
                                int visitedCellsCounter) {
  currentCell.isVisited = true;
  ClearWalls(previousCell, currentCell, cellSize);
  ++visitedCellsCounter;
  // From the sixth block on, a branch ends here in 30% of cases. In addition, each further
  // neighbour has a 10% chance of ending the loop, at any depth.
  if (visitedCellsCounter < deep || dice().unit() > 0.3f)
    while (MazeCell* next = GetNextUnvisitedCell(currentCell)) {
      if (dice().shareChance(0.1f)) break;
      GenerateNext(&currentCell, *next, cellSize, visitedCellsCounter);
    }
  engine::log::info(fmt::format("finished with visitedCellsCounter: {}", visitedCellsCounter),
                    this);
  // Records each block this deep, even one that branched on; `CheckDeadEnds_Maze` later drops
  // those in open places.
  if (visitedCellsCounter >= deep) deadEnds.push_back(currentCell.corner(cellSize));
}

std::vector<MazeCell*> GenerateMaze::GetUnvisitedCells(const MazeCell& currentCell,
                                                       bool ignoreCorners) {
  std::vector<MazeCell*> cells;
  for (int i = -1; i <= 1; ++i)
    for (int j = -1; j <= 1; ++j) {
      const int x = currentCell.x + i, y = currentCell.y + j;
      if ((i == 0 && j == 0) || (ignoreCorners && i != 0 && j != 0) || !mazeCells.contains(x, y))
        continue;
      if (!mazeCells(x, y).isVisited) cells.push_back(&mazeCells(x, y));
    }
  return cells;
}

MazeCell* GenerateMaze::GetNextUnvisitedCell(const MazeCell& currentCell) {
  const auto cells = GetUnvisitedCells(currentCell, true);
  return cells.empty() ? nullptr : dice().pick(cells);
}

void GenerateMaze::ClearWalls(const MazeCell* previousCell, const MazeCell& currentCell,
                              int cellSize) {
  // The first block of a walk has no predecessor, so it is not dug until the walk leaves it.
  if (!previousCell || previousCell == &currentCell) return;
  const RoomSides side = currentCell.x > previousCell->x   ? RoomSides::e
                         : currentCell.x < previousCell->x ? RoomSides::w
                         : currentCell.y > previousCell->y ? RoomSides::n
                                                           : RoomSides::s;
  // Each block opens its own half of the shared border, so both calls are needed for a way
  // through.
  previousCell->ClearWalls(side, *floor, cellSize);
  currentCell.ClearWalls(GetOppositeDirection(side), *floor, cellSize);
}

void MazeCell::ClearWalls(RoomSides clearWallsDir, Floor& floor, int size) const {
  for (int i = 0; i < size; ++i)
    for (int j = 0; j < size; ++j) {
      // The order must match the values of `RoomSides`: west, north, east, south. A cell on two
      // edges is a corner and stays solid. A block of 4 thus opens its inner 2 by 2 and two cells
      // of the chosen edge; a block of 3 opens one and one.
      const bool edges[] = {i == 0, j == size - 1, i == size - 1, j == 0};  // by side
      const auto count = std::ranges::count(edges, true);
      if (count > 1 || (count == 1 && !edges[int(clearWallsDir)])) continue;
      const Int2 cell = corner(size) + Int2{i, j};
      floor.SetTile(cell.x, cell.y, TileTypes::floor);
    }
}

// The fine maze does not always connect to the coarse one.
void GenerateMaze::joinParts() {
  const auto start = [&] {
    for (int x = 0; x < floor->GetWidth(); ++x)
      for (int y = 0; y < floor->GetHeight(); ++y)
        if (floor->TileEquals(x, y, TileTypes::floor)) return Int2{x, y};
    return Int2{};
  }();
  // Each call digs one connection, after which the floor is flooded again, since the part has
  // grown by what it was joined to.
  while (digToNextPart(*floor, connectedFloor(*floor, start))) {
  }
}

// --- Dead ends, which are known by the solid corners of their blocks ---

void GenerateMaze::moveDeadEndsToFloor() {
  std::set<Int2> open;
  for (int x = 0; x < floor->GetWidth(); ++x)
    for (int y = 0; y < floor->GetHeight(); ++y)
      if (floor->TileEquals(x, y, TileTypes::floor)) open.insert({x, y});
  // Several corners can share the same nearest floor cell; the set removes the duplicates.
  std::set<Int2> cells;
  for (Int2 cell : deadEnds) cells.insert(RoomHelper::GetNearestWalkableTile(cell, open));
  deadEnds.assign(cells.begin(), cells.end());
}

void GenerateMaze::CreateDestrWalls() {
  for (int x = 0; x < floor->GetWidth(); ++x)
    for (int y = 0; y < floor->GetHeight(); ++y) {
      if (floor->TileEquals(x, y, TileTypes::floor)) continue;
      const auto openSides = std::ranges::count_if(around, [&](Int2 step) {
        return floor->TileEquals(x + step.x, y + step.y, TileTypes::floor);
      });
      // Only solid tiles with floor on two or more sides change, so no existing way is closed. The
      // new tiles are not floor, so they do not affect the count for later cells.
      if (openSides >= 2 && dice().shareChance(0.3f)) floor->SetTile(x, y, TileTypes::destr);
    }
}

void GenerateMaze::CheckDeadEnds_Maze() {
  std::erase_if(deadEnds, [&](Int2 end) {
    int solid = 0;
    for (int x = end.x - 1; x <= end.x + 1; ++x)
      for (int y = end.y - 1; y <= end.y + 1; ++y)
        solid += !floor->TileEquals(x, y, TileTypes::floor);
    // Keeps ends with at least 5 of 9 cells solid, destructible walls included. A straight passage
    // one cell wide has 6 and stays, but `isWay` rules it out below because it is open on two
    // sides.
    return solid <= 4;
  });
  if (destrObjects1.empty()) return;
  const auto isWay = [&](Int2 cell) {  // a path, which must stay free
    return std::ranges::count_if(around, [&](Int2 step) {
             return floor->TileEquals(cell.x + step.x, cell.y + step.y, TileTypes::floor);
           }) > 1;
  };
  for (Int2 end : deadEnds) {
    if (GetOccupied(end.x, end.y) || isWay(end)) continue;
    engine::spawn(placing::pickTemplate(destrObjects1), {engine::Vec2(end)});
    occupy(end);
  }
}

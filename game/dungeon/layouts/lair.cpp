/*
 * Digs winding tunnels with several random walkers that share one starting cell. `Generate`
 * prepares the grids and an empty floor, and `GenerateMap` starts the digging as a coroutine, so
 * the work is spread over frames and goes on after `Generate` returns. Each round replaces `floor`
 * and refills `redPos`, whose last points decide which ends may be joined. The walkers look at the
 * floor dug so far to choose their next step. `GenerManager` supplies the size and the edge offset
 * and must be set before anything runs.
 */
#include "game/dungeon/layouts/lair.h"

#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/placing.h"

COMPONENT(GenerateLair, countOfMiners, defaultMineLength, defaultMineSize)

using c::TileTypes;
using engine::Int2;
using placing::dice;

namespace {

void say(const GenerateLair& lair, const std::string& text) { engine::log::info(text, &lair); }

std::string written(engine::Vec2 point) {
  return fmt::format("({:.2f}, {:.2f})", point.x, point.y);
}

}  // namespace

void GenerateLair::Generate() {
  // With a width of 60 and an offset of 5 this gives 60 + 10 + 15 = 85.
  sizeX = int(GenerManager->width) + 2 * GenerManager->offset + 15;
  sizeY = int(GenerManager->height) + 2 * GenerManager->offset + 15;
  PrepareGrids();
  floor = std::make_shared<Floor>(sizeX, sizeY);
  GenerateMap();
  if (ClustersManager::Instance) ClustersManager::Instance->NormalizeClusters(*floor);
  StartDelayUpdateShadow();
}

// The upper end is not included: an offset of 5 and a width of 60 give 20 to 59. The width and
// height must therefore exceed four offsets.
Int2 GenerateLair::randomStart() const {
  const int first = 4 * GenerManager->offset;
  const int x = dice().range(first, int(GenerManager->width));
  return {x, dice().range(first, int(GenerManager->height))};
}

void GenerateLair::GenerateMap() {
  const int first = 4 * GenerManager->offset;
  say(*this, fmt::format("min X: {}, max X: {}", first, int(GenerManager->width)));
  say(*this, fmt::format("min Y: {}, max Y: {}", first, int(GenerManager->height)));
  const Int2 position = randomStart();
  say(*this, "Default Position : " + written(position));
  GenerManager->WasGenerated(true);
  start(InitializeMiner(position, defaultMineSize, defaultMineLength));
}

// Runs until it is stopped or a path turns out empty. `isFinished` is true only during the
// one-second pause between rounds.
engine::Routine GenerateLair::InitializeMiner(Int2 position, int size, int length) {
  for (;;) {
    floor = std::make_shared<Floor>(sizeX, sizeY);
    isFinished = false;
    redPos.clear();
    position = randomStart();
    say(*this, "POSITION : " + written(position));
    for (int miner = 0; miner < countOfMiners; ++miner) {
      redPos.emplace_back();
      Int2 cell = position, direction;
      for (int step = 0; step < length; ++step) {
        floor->FillArea(cell.x, size, cell.y, size, TileTypes::floor);
        // Moves the recorded point from the corner cell towards the middle of the square: size 2
        // adds 0.5 on both axes.
        redPos.back().push_back(engine::Vec2(cell) + engine::Vec2{0.25f, 0.25f} * float(size));
        if (!findStep(cell, direction, size, step)) break;
        // The first step is free, since a zero direction means none to `findStep`. The direction
        // is then chosen from where the miner stands and kept for the rest of its path.
        if (step == 0) direction = emptiestDirection(cell);
        co_await engine::frameEnd();
      }
    }

    // Sometimes joins two ends that are roughly in line.
    const std::size_t miners = redPos.size();
    for (std::size_t a = 0; a < miners; ++a)
      for (std::size_t b = 0; b < miners; ++b) {
        if (a == b) continue;
        if (redPos[a].empty() || redPos[b].empty()) co_return;
        const engine::Vec2 from = redPos[a].back(), to = redPos[b].back();
        const float dx = std::abs(std::abs(from.x) - std::abs(to.x));
        const float dy = std::abs(std::abs(from.y) - std::abs(to.y));
        // Ends 5 apart on one axis and 30 on the other qualify; 30 on both do not. Each pair comes
        // up in both orders, so it gets two chances of 8%, about 15% together.
        const bool isInLine = (dx < 20 && dy > 20) || (dx > 20 && dy < 20);
        if (!isInLine || !dice().shareChance(0.08f)) continue;
        MineBetweenPoints({int(from.x), int(from.y)}, {int(to.x), int(to.y)}, 1);
        redPos.push_back({from, to});
        co_await engine::nextPhysicsStep();
      }
    floor->NormalizeMap(allWallsDestroyable);
    isFinished = true;
    co_await engine::realSeconds(1);
  }
}

// Moves the cell one step. Returns false if the miner is stuck.
bool GenerateLair::findStep(Int2& cell, Int2 direction, int size, int step) const {
  constexpr int mostTries = 14, freeSteps = 8, mostFloor = 2;
  const bool hasDirection = direction != Int2{};
  const auto any = [] { return dice().range(-1, 2); };
  for (int tries = 1;; ++tries) {
    Int2 next = cell;
    // With size 2 a step is one cell. The y axis can add a directed and a random part, so it may
    // move two cells or none.
    next.x += size * (hasDirection && dice().unit() < 0.7f ? direction.x : any()) / 2;
    if (hasDirection && dice().unit() < 0.7f) next.y += size * direction.y / 2;
    next.y += size * any() / 2;
    int count = GetTypesCount(next, size, size, TileTypes::floor, false);
    // Miners begin on the same cell, so overlap is forgiven during the first eight steps, and
    // later in 3% of the tries. The -1 for the edge is not forgiven.
    if (count != -1 && ((count >= 1 && step < freeSteps) || dice().unit() < 0.03f)) count = 0;
    say(*this, fmt::format("fails: {}, count: {}", tries, count));
    // Checked before the result is used, so the fifteenth try gives up whatever it found.
    if (tries > mostTries) {
      say(*this, "fails count > 15, BREAK");
      return false;
    }
    // A square of size 2 covers four cells, so a step may overlap old floor by half.
    if (count == -1 || count > mostFloor) continue;
    cell = next;
    return true;
  }
}

Int2 GenerateLair::emptiestDirection(Int2 cell) const {
  constexpr int window = 10, apart = 6;
  Int2 best{1, 0};
  int least = 999;
  for (int i = -1; i <= 1; ++i)
    for (int j = -1; j <= 1; ++j) {
      if (i == 0 && j == 0) continue;
      // The windows overlap: on each axis they cover -12 to -3, -6 to 3 or 0 to 9 cells from the
      // miner.
      const Int2 corner{cell.x + apart * i - apart, cell.y + apart * j - apart};
      const int count = GetTypesCount(corner, window, window, TileTypes::floor, true);
      say(*this, fmt::format("{}: {} (old min floor: {}), x: {}, y: {}", countOfMiners, count,
                             least, i, j));
      // A window holds at most 100 cells, so the first one beats 999. On a tie the earlier
      // direction stays.
      if (count >= least) continue;
      least = count;
      best = {i, j};
    }
  return best;
}

// Counts the tiles of one type in an area. Cells near the edge are skipped if `ignoreNull` is set,
// so that side looks emptier. Otherwise each has a 60% chance of rejecting the area, and the outer
// three rows reject it outright. An area with four cells in the looser band passes in 0.4 to the
// fourth, about 2.6% of cases.
int GenerateLair::GetTypesCount(Int2 position, int width, int height, TileTypes type,
                                bool ignoreNull) const {
  const int offset = GenerManager->offset, w = floor->GetWidth(), h = floor->GetHeight();
  int count = 0;
  for (int i = position.x; i < position.x + width; ++i)
    for (int j = position.y; j < position.y + height; ++j) {
      const bool isInner = i > offset && i < w - offset && j > offset && j < h - offset;
      if (!isInner && ignoreNull) continue;
      if (!isInner && (dice().unit() < 0.6f || i < 3 || j < 3 || i >= w - 3 || j >= h - 3))
        return -1;
      count += floor->TileEquals(i, j, type);
    }
  return count;
}

void GenerateLair::MineBetweenPoints(Int2 pointA, Int2 pointB, int size) {
  const int offset = GenerManager->offset;
  const auto jitter = [&](int at, int end) {
    // Gives -1 in 30% of cases, 1 in 21% (0.3 of the remaining 0.7) and 0 in the rest. The next
    // line drops a shift that would leave the permitted range.
    const int by = at == 0 ? 0 : dice().unit() < 0.3f ? -1 : dice().unit() < 0.3f ? 1 : 0;
    return at + by <= offset || at + by >= end ? 0 : by;
  };
  for (Int2 cell = pointA; cell != pointB;) {
    say(*this, fmt::format("Try to fill: {} (pointA: {}, pointB: {})", written(cell),
                           written(pointA), written(pointB)));
    const int x = jitter(cell.x, int(GenerManager->width));
    const int y = jitter(cell.y, int(GenerManager->height));
    // The shift moves the corner and also changes the width: away from zero, size 1 digs 1, 2 or 3
    // cells for shifts of -1, 0 and 1.
    floor->FillArea(cell.x + x, size + x + (cell.x != 0), cell.y + y, size + y + (cell.y != 0),
                    TileTypes::floor);
    // The shift is added to the remaining distance, so the walk can pause or stray: at distance 1
    // a shift of -1 stands still. It ends only when both coordinates match.
    cell.x += std::clamp(pointB.x - cell.x + x, -1, 1);
    cell.y += std::clamp(pointB.y - cell.y + y, -1, 1);
  }
}

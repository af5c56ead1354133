/*
 * Decides whether a generated floor can be played, by flooding it from the heroes' start and
 * looking for what the flood missed. One flood covers cells reached on foot and is used for the
 * rooms; the other may also dig, and is used for loose floor cells, monsters and stairs. Ground
 * answers what is passable from the floor plan, the bridges and the obstacle layer. RoomHelper
 * uses the same breadth-first search to move a point to the nearest walkable cell.
 */
#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/flood.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/objects/props.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"

using c::TileTypes;
using engine::Int2;
using engine::Vec2;

namespace {

using Cells = std::set<Int2>;
using Test = std::function<bool(Int2)>;

constexpr Int2 around[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};

Int2 cellOf(Vec2 position) {
  return {engine::toIntFloor(position.x), engine::toIntFloor(position.y)};
}

// Things in or at a wall count as reached from a neighbouring cell.
bool isReached(const Cells& cells, Vec2 position) {
  const Int2 cell = cellOf(position);
  return cells.contains(cell) ||
         std::ranges::any_of(around, [&](Int2 step) { return cells.contains(cell + step); });
}

// Returns the nearest wanted cell, searching only over cells inside.
Int2 nearestCell(Int2 centre, const Cells& wanted, const Test& isInside) {
  Cells seen{centre};
  std::deque<Int2> queue{centre};
  // Nearness is counted in steps between side-by-side cells, and ties go to the earlier direction
  // in `around`. The centre is also the answer when nothing is found, so callers must check the
  // result. If isInside accepts all cells, `wanted` must not be empty, or the search would never
  // end.
  for (; !queue.empty(); queue.pop_front()) {
    if (wanted.contains(queue.front()) && isInside(queue.front())) return queue.front();
    for (Int2 step : around) {
      const Int2 next = queue.front() + step;
      if (isInside(next) && seen.insert(next).second) queue.push_back(next);
    }
  }
  return centre;
}

// The cells where creatures can walk. Digging also opens breakable walls and hidden places.
class Ground {
 public:
  // Keeps a reference to the floor, so the generator must have one, and it must outlive this
  // object.
  explicit Ground(Generation& generator)
      : floor_(*generator.floor), bridges_(bridgesOf(generator)) {
    const auto layers = generator.gridController;
    if (layers && layers->HasMovementObstaclesLayer())
      obstacles_ = layers->tilemap_movementObstacles();
  }

  bool isWalkable(Int2 cell) const { return isPassable(cell, false); }
  bool isWalkableOrDiggable(Int2 cell) const { return isPassable(cell, true); }
  Cells walkableCells() const {
    Cells cells;
    for (int x = 0; x < floor_.GetWidth(); ++x)
      for (int y = 0; y < floor_.GetHeight(); ++y)
        if (isWalkable({x, y})) cells.insert({x, y});
    return cells;
  }

 private:
  static Cells bridgesOf(const Generation& generator) {
    Cells cells(generator.bridgeTiles.begin(), generator.bridgeTiles.end());
    for (const auto& bridge : engine::findAll<ObjectBridge>()) {
      bool isRotated;
      const auto own = bridge->GetBridgeTiles(isRotated);
      cells.insert(own.begin(), own.end());
    }
    return cells;
  }
  bool isPassable(Int2 cell, bool digs) const {
    if (!floor_.CheckTileContains(cell.x, cell.y)) return false;
    // Bridges are tested before obstacles and tile kinds, so a bridge is passable whatever lies
    // under it.
    if (bridges_.contains(cell)) return true;
    if (obstacles_ && obstacles_->has(cell)) return false;
    const TileTypes kind = floor_.GetTile(cell.x, cell.y);
    // Digging relies on the order of TileTypes: kinds placed after `floor` count as diggable.
    return kind == TileTypes::floor || (digs && kind > TileTypes::floor);
  }

  const Floor& floor_;
  Cells bridges_;
  engine::Ref<engine::Tilemap> obstacles_;
};

}  // namespace

bool Generation::ValidateGeneration(const std::string& label) {
  // With no floor plan there is nothing to check, so this passes.
  if (!floor || floor->GetWidth() == 0) return true;
  const Ground ground(*this);
  const Test isWalkable = [&](Int2 cell) { return ground.isWalkable(cell); };
  const Test isWalkableOrDiggable = [&](Int2 cell) { return ground.isWalkableOrDiggable(cell); };
  const auto run = GameManager::Instance;
  const auto hero = GameManager::localHero();  // all heroes start together, so any of them will do

  const Cells all = ground.walkableCells();
  Int2 start = cellOf(hero ? Vec2(hero->object().position()) : charPos);
  // The start may lie on a blocked cell, so it is moved to the nearest walkable one. With no
  // walkable cells at all it comes back unchanged, and the next test rejects the floor.
  if (!isWalkable(start)) start = RoomHelper::GetNearestWalkableTile(start, all);
  if (!isWalkable(start)) return false;
  const Cells walked = flood(start, isWalkable), dug = flood(start, isWalkableOrDiggable);
  for (const auto& room : rooms)
    if (!IsRoomInteriorReachableForValidation(*room, walked, isWalkable)) return false;

  // Cells listed in unreachableFloorTiles are allowed to be cut off.
  const auto lostCells = std::ranges::count_if(
      all, [&](Int2 cell) { return !dug.contains(cell) && !unreachableFloorTiles.contains(cell); });
  int lostMonsters = 0;
  if (run)
    for (const auto& ai : run->mobsAI)
      lostMonsters += ai && !isReached(dug, ai->object().position());
  const auto stairs = engine::findAll<UO_Stairs>();
  const auto lostStairs = std::ranges::count_if(
      stairs, [&](const auto& way) { return !isReached(dug, way->object().position()); });
  engine::log::info(fmt::format("Floor of{}: {} cells on foot from ({}, {}); out of reach: {} "
                                "cells, {} monsters, {} of {} stairs",
                                label, walked.size(), start.x, start.y, lostCells, lostMonsters,
                                lostStairs, stairs.size()),
                    this);
  // With ignoreStairs a floor may have no stairs, but any that exist must still be within reach.
  return lostCells == 0 && lostMonsters == 0 && lostStairs == 0 &&
         (ignoreStairs || !stairs.empty());
}

bool Generation::IsRoomInteriorReachableForValidation(const Room& room,
                                                      const std::set<Int2>& reachable,
                                                      const std::function<bool(Int2)>& isPassable) {
  const PalaceRoom* model = room.manualRoom.get();
  bool anyPassable = false;
  for (int x = room.x1; x < room.x2; ++x)
    for (int y = room.y1; y < room.y2; ++y) {
      // The template's empty tiles are relative to the room's corner: with x1 = 12 and y1 = 5,
      // cell (14, 9) is looked up as (2, 4).
      if (model && std::ranges::count(model->emptyTiles, Int2{x - room.x1, y - room.y1})) continue;
      if (!isPassable({x, y})) continue;
      // One reached cell is enough for the room. Parts of it that are cut off show up later among
      // the lost cells.
      if (reachable.contains({x, y})) return true;
      anyPassable = true;
    }
  // A room without passable cells has nothing to reach and passes.
  return !anyPassable;
}

Int2 RoomHelper::GetNearestWalkableTile(Vec2 center, const std::set<Int2>& walkableTiles) {
  const Int2 cell = cellOf(center);
  // Guards the unbounded search below, which ends only when it meets a wanted cell.
  if (walkableTiles.empty()) return cell;
  return nearestCell(cell, walkableTiles, [](Int2) { return true; });
}

Int2 RoomHelper::GetNearestWalkableTileInsideRoom(Vec2 center, const std::set<Int2>& walkableTiles,
                                                  int x1, int y1, int x2Exclusive,
                                                  int y2Exclusive) {
  return nearestCell(cellOf(center), walkableTiles, [&](Int2 cell) {
    return cell.x >= x1 && cell.y >= y1 && cell.x < x2Exclusive && cell.y < y2Exclusive;
  });
}

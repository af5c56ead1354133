// Part of GenerateCave: finds out which parts heroes can reach, and digs ways to the others.
#include "engine/core/log.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/flood.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/layouts/cave.h"
#include "game/dungeon/objects/props.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/cell_at.h"
#include "game/monsters/ai/ai_controller.h"

using c::TileTypes;
using engine::Int2;
using Cells = std::set<Int2>;
using Room = GenerationRoom;

namespace {

constexpr Int2 around[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};

// Returns a start position of a room, else the middle of a room, else any of its cells.
template <class Test>
std::optional<Int2> startInRooms(const std::vector<std::shared_ptr<Room>>& rooms,
                                 const Test& isGood) {
  // `StartPosition` is relative to the corner of the room: (2, 3) in a room at (10, 20) gives (12,
  // 23). A negative coordinate rules the position out.
  for (const auto& room : rooms) {
    const PalaceRoom* model = room->manualRoom.get();
    if (!model || !model->canBeStartRoom) continue;
    const Int2 own = model->StartPosition, cell = Int2{room->x1, room->y1} + own;
    if (own.x >= 0 && own.y >= 0 && isGood(cell)) return cell;
  }
  // This pass takes any kind of room, in list order, and the first room with a good cell decides.
  for (const auto& room : rooms) {
    const Int2 centre{int(room->centerX()), int(room->centerY())};
    if (isGood(centre)) return centre;
    for (int x = room->x1; x < room->x2; ++x)
      for (int y = room->y1; y < room->y2; ++y)
        if (isGood(Int2{x, y})) return Int2{x, y};
  }
  return {};
}

}  // namespace

// --- Walkable cells ---

bool GenerateCave::hasObstacle(Int2 cell) const {
  // Without a grid controller or its obstacle layer, no cell counts as blocked.
  return gridController && gridController->HasMovementObstaclesLayer() &&
         gridController->tilemap_movementObstacles()->has(cell);
}

Cells GenerateCave::CollectAllBridgeTiles() {
  Cells cells;
  for (const auto& room : rooms) {
    if (!room->manualRoom) continue;
    for (const auto& bridge : room->manualRoom->object().getAllInChildren<ObjectBridge>()) {
      bool isRotated;
      const auto own = bridge->GetBridgeTiles(isRotated);
      cells.insert(own.begin(), own.end());
    }
  }
  return cells;
}

// Marks only the cell under the centre of each circle collider, whatever its radius, and only for
// layers that the path grid treats as obstacles. Without a path grid the result is empty.
Cells GenerateCave::solidFurniture() const {
  Cells cells;
  if (!engine::PathGrid::Instance) return cells;
  for (const auto& room : rooms)
    if (room->manualRoom)
      for (const auto& collider :
           room->manualRoom->object().getAllInChildren<engine::CircleCollider>()) {
        const engine::Vec2 at = collider->object().position();
        if (engine::PathGrid::Instance->obstacles.has(collider->object().layer))
          cells.insert(cellAt(at));
      }
  return cells;
}

// Derives the walkable cells from `map`, so it must run again after each change there. Bridge
// cells go in first and unconditionally: they count even over rock or obstacles.
void GenerateCave::RebuildWalkableTiles() {
  bridgeWalkableTiles = CollectAllBridgeTiles();
  walkableTiles = bridgeWalkableTiles;
  for (int x = 0; x < map.width(); ++x)
    for (int y = 0; y < map.height(); ++y)
      if (map(x, y) == 0 && !manualRoomObstacleTiles.contains({x, y}) &&
          !furniture_.contains({x, y}) && !hasObstacle({x, y}))
        walkableTiles.insert({x, y});
}

// Unlike `RebuildWalkableTiles`, this asks the built `floor` and not `map`, and it does not look
// at `furniture_`. A bridge lifts the obstacle tests, but the tile must still be floor.
bool GenerateCave::IsWalkableForConnectivity(Int2 tile) const {
  return floor->TileEquals(tile.x, tile.y, TileTypes::floor) &&
         (bridgeWalkableTiles.contains(tile) ||
          (!manualRoomObstacleTiles.contains(tile) && !hasObstacle(tile)));
}

Cells GenerateCave::ComputeReachableFrom(Int2 start) {
  return flood(start, [&](Int2 cell) { return IsWalkableForConnectivity(cell); });
}

// If no room offers a cell, takes the first walkable one in the order of the set. Returns nothing
// only when there are no walkable cells.
std::optional<Int2> GenerateCave::GetConnectivityStartWalkable(const Cells& walkable) {
  const auto start = startInRooms(rooms, [&](Int2 cell) { return walkable.contains(cell); });
  if (start || walkable.empty()) return start;
  return *walkable.begin();
}

std::optional<Int2> GenerateCave::FindConnectivityStart() {
  const auto isGood = [&](Int2 cell) { return IsWalkableForConnectivity(cell); };
  if (const auto start = startInRooms(rooms, isGood)) return start;
  // Start in the largest connected part: small caves may come first.
  std::optional<Int2> start;
  std::size_t largest = 0;
  Cells seen;
  for (int x = 0; x < floor->GetWidth(); ++x)
    for (int y = 0; y < floor->GetHeight(); ++y) {
      // Cells of parts already flooded are skipped, so each part is measured once.
      if (!isGood({x, y}) || seen.contains({x, y})) continue;
      Cells part = ComputeReachableFrom({x, y});
      if (part.size() > largest) {
        start = {x, y};
        largest = part.size();
      }
      // `merge` moves the cells out of `part`, so its size has to be read before this.
      seen.merge(part);
    }
  return start;
}

// --- Connecting separate parts ---

bool GenerateCave::ConnectRoomsOfCave() {
  // Found once, before any digging. They stay valid because rescues only turn rock into cave,
  // which takes no cell out of `walkableTiles`. That set must be filled before this method is
  // called.
  std::vector<Int2> centres;
  for (const auto& room : rooms)
    centres.push_back(RoomHelper::GetNearestWalkableTileInsideRoom(
        Int2{int(room->centerX()), int(room->centerY())}, walkableTiles, room->x1, room->y1,
        room->x2, room->y2));
  Cells reachable;
  int rescues = 0;
  while (!AreAllRoomsConnected(centres, walkableTiles, reachable)) {
    // Gives up when there is no start, when the limit is reached (8 rescues for 6 rooms) or when
    // no way can be dug. The rescue comes last because it changes `map`.
    if (reachable.empty() || rescues == int(rooms.size()) + 2 ||
        !TryRescueConnectivity(centres, reachable)) {
      RestartGeneration();
      return false;
    }
    ++rescues;
    // Carving changes only `map`, so without this the next check would see the old cells and find
    // the same room cut off.
    RebuildWalkableTiles();
  }
  // Must wait until the rooms are connected, since it fills what lies outside `reachable`.
  fillUnreached(reachable);
  return true;
}

bool GenerateCave::AreAllRoomsConnected(const std::vector<Int2>& roomCenters, const Cells& walkable,
                                        Cells& reachableTiles) {
  // An empty result tells the caller that there was no starting cell, as opposed to rooms that are
  // merely cut off.
  reachableTiles.clear();
  const auto start = GetConnectivityStartWalkable(walkable);
  if (!start) {
    engine::log::info("Нет проходимой стартовой точки для проверки связности!", this);
    return false;
  }
  reachableTiles = flood(*start, [&](Int2 cell) { return walkable.contains(cell); });
  return std::ranges::all_of(roomCenters,
                             [&](Int2 centre) { return reachableTiles.contains(centre); });
}

// Digs from one cut-off room to the reachable area; the caller repeats it for the rest. Returns
// false if no lost centre is walkable or every way is blocked.
bool GenerateCave::TryRescueConnectivity(const std::vector<Int2>& roomCenters,
                                         const Cells& reachableTiles) {
  constexpr int margin = 2;
  const auto lost = std::ranges::find_if(roomCenters, [&](Int2 centre) {
    return !reachableTiles.contains(centre) && walkableTiles.contains(centre);
  });
  if (lost == roomCenters.end()) return false;
  const Cells isolated = flood(*lost, [&](Int2 cell) { return walkableTiles.contains(cell); });
  const Cells blocked = GetRescueBlockedTiles();
  const int w = map.width(), h = map.height();

  std::map<Int2, Int2> parents;  // cells of the isolated area are their own parents
  // The search starts from the whole isolated area at once, so the tunnel leaves from whichever of
  // its cells is nearest.
  std::vector<Int2> open(isolated.begin(), isolated.end());
  for (Int2 cell : open) parents[cell] = cell;
  for (std::size_t i = 0; i < open.size(); ++i)
    for (Int2 step : around) {
      const Int2 from = open[i], next = from + step;
      // `try_emplace` stands last so that only permitted cells are recorded. It also fails for
      // cells already visited. The margin keeps x between 2 and 57 on a map 60 wide.
      if (next.x < margin || next.y < margin || next.x >= w - margin || next.y >= h - margin ||
          blocked.contains(next) || hasObstacle(next) || !parents.try_emplace(next, from).second)
        continue;
      // Rock and cave cost the same here, so the first reachable cell found ends a way with the
      // fewest steps.
      if (!reachableTiles.contains(next)) {
        open.push_back(next);
        continue;
      }
      // Follows the parents back from the reached cell and stops at a cell that is its own parent,
      // which is where the isolated area begins.
      for (Int2 cell = next; parents[cell] != cell; cell = parents[cell])
        CarveRescueTile(cell, blocked, w, h, margin);
      return true;
    }
  return false;
}

// Collects what a tunnel must not touch: obstacles, furniture, the empty tiles of manual rooms,
// and secret rooms with their corridors.
Cells GenerateCave::GetRescueBlockedTiles() {
  Cells cells = manualRoomObstacleTiles;
  cells.insert(furniture_.begin(), furniture_.end());
  for (const auto& room : rooms) {
    if (!room->manualRoom) continue;
    for (Int2 own : room->manualRoom->emptyTiles) cells.insert(Int2{room->x1, room->y1} + own);
    if (!room->hasHiddenZone) continue;
    // Blocks the whole room and a ring of one cell, so that no tunnel opens a hidden zone from the
    // side. A room from 10 to 15 blocks 9 to 16.
    for (int x = room->x1 - 1; x <= room->x2 + 1; ++x)
      for (int y = room->y1 - 1; y <= room->y2 + 1; ++y) cells.insert({x, y});
  }
  for (const auto& secret : secretRoomsArray) {
    cells.insert(secret->secretTiles.begin(), secret->secretTiles.end());
    cells.insert(secret->secretTilesCorridor.begin(), secret->secretTilesCorridor.end());
  }
  return cells;
}

// Opens the cell and its four neighbours, which makes the tunnel about three cells wide. The cell
// itself needs no test, because the search has already passed it; the neighbours do.
void GenerateCave::CarveRescueTile(Int2 p, const Cells& blocked, int mapW, int mapH, int margin) {
  map(p.x, p.y) = 0;
  for (Int2 step : around) {
    const Int2 next = p + step;
    if (next.x >= margin && next.y >= margin && next.x < mapW - margin && next.y < mapH - margin &&
        !blocked.contains(next) && !hasObstacle(next))
      map(next.x, next.y) = 0;
  }
}

// Fills parts of the cave that cannot be reached. Those in rooms stay, but get no monsters.
void GenerateCave::fillUnreached(const Cells& reachable) {
  unreachableFloorTiles.clear();
  for (Int2 cell : manualRoomObstacleTiles)
    if (!bridgeWalkableTiles.contains(cell)) unreachableFloorTiles.insert(cell);
  // The loop erases from `walkableTiles`, so it goes through a copy; erasing the current element
  // would break the iteration.
  const Cells walkable = walkableTiles;
  for (Int2 cell : walkable) {
    if (reachable.contains(cell)) continue;
    if (IsInsideAnyRoom(cell) || bridgeWalkableTiles.contains(cell) || map(cell.x, cell.y) != 0) {
      // `RemoveMobsOnUnreachableTiles` deletes monsters on the listed cells, so cells of hidden
      // zones are not added here.
      if (!IsInsideHiddenZoneRoom(cell)) unreachableFloorTiles.insert(cell);
    } else {
      map(cell.x, cell.y) = 1;
      walkableTiles.erase(cell);
    }
  }
}

// --- The finished floor ---

bool GenerateCave::IsInsideAnyRoom(Int2 tile) const {
  const auto holds = [&](const auto& room) { return placing::isInOrBeside(*room, tile); };
  return std::ranges::any_of(rooms, holds) || std::ranges::any_of(secretRoomsArray, holds);
}

bool GenerateCave::IsInsideHiddenZoneRoom(Int2 tile) const {
  const auto holds = [&](const auto& room) {
    return room->hasHiddenZone && placing::isInOrBeside(*room, tile);
  };
  return std::ranges::any_of(rooms, holds) || std::ranges::any_of(secretRoomsArray, holds);
}

// Repeats the check on the built `floor`. Unreached cells outside rooms become empty, and those in
// rooms are only listed. Returns whether the interior of every room can be reached; without a
// floor there is nothing to check and the answer is true, without a start it is false.
bool GenerateCave::SealIsolatedFloorTiles() {
  if (!floor) return true;
  // `IsWalkableForConnectivity` reads this set, so it must be current before the search for a
  // start.
  bridgeWalkableTiles = CollectAllBridgeTiles();
  const auto start = FindConnectivityStart();
  if (!start) return false;
  const Cells reachable = ComputeReachableFrom(*start);
  bool isChanged = false;
  for (int x = 0; x < floor->GetWidth(); ++x)
    for (int y = 0; y < floor->GetHeight(); ++y) {
      const Int2 cell{x, y};
      if (!floor->TileEquals(x, y, TileTypes::floor) || reachable.contains(cell) ||
          bridgeWalkableTiles.contains(cell) || IsInsideHiddenZoneRoom(cell))
        continue;
      if (IsInsideAnyRoom(cell)) {
        unreachableFloorTiles.insert(cell);
      } else {
        floor->SetTile(x, y, TileTypes::empty);
        isChanged = true;
      }
    }
  if (isChanged) floor->NormalizeMap(allWallsDestroyable);
  // Sealing took away only cells that were not in `reachable`, so the set can still be used here.
  return std::ranges::all_of(
      rooms, [&](const auto& room) { return IsRoomInteriorReachable(*room, reachable); });
}

bool GenerateCave::IsRoomInteriorReachable(const Room& r, const Cells& reachable) {
  return IsRoomInteriorReachableForValidation(
      r, reachable, [&](Int2 cell) { return IsWalkableForConnectivity(cell); });
}

void GenerateCave::RemoveMobsOnUnreachableTiles() {
  const auto run = GameManager::Instance;
  if (unreachableFloorTiles.empty() || !run) return;
  // Reachability is measured again, so a listed cell that has since become reachable keeps its
  // monster. Without a start the set is empty and only the list decides.
  const auto start = FindConnectivityStart();
  const Cells reach = start ? ComputeReachableFrom(*start) : Cells();
  std::erase_if(run->mobsAI, [&](const auto& ai) {
    if (!ai) return false;
    const engine::Vec2 at = ai->object().position();
    const Int2 cell{engine::toIntFloor(at.x), engine::toIntFloor(at.y)};
    if (!unreachableFloorTiles.contains(cell) || reach.contains(cell)) return false;
    // The object is destroyed while its entry still exists; `erase_if` then drops the entry. Null
    // entries are kept.
    engine::destroy(engine::Ref(&ai->object()));
    return true;
  });
}

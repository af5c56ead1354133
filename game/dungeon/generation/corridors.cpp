/*
 * Plans corridors between rooms as lists of cells and records in `Graph` which rooms are joined.
 * The door-to-door pass takes each room that has no neighbour, picks a near room and a side to
 * leave by, and walks greedily from one door cell to the other; afterwards, groups of rooms that
 * are still apart are linked to the largest group. An ordinary walk writes its cells to the last
 * entry of `corridors` and marks `Graph` both ways on arrival, which the grouping relies on. The
 * simpler pass hands pairs of rooms without neighbours to CreateCorridor.
 */
#include "engine/core/random.h"
#include "engine/core/squared_distance.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using engine::squaredDistance;
using engine::Vec2;

namespace {

constexpr RoomSides allSides[] = {RoomSides::w, RoomSides::e, RoomSides::n, RoomSides::s};
constexpr int longestCorridor = 150;  // steps

// A generated room can have a door anywhere, a hand-made one only where its template has one.
bool opensTo(const GenerationRoom& room, RoomSides side) {
  return !room.manualRoom || room.manualRoom->doorOffset(side) != -1;
}

// False for a hand-made room without a single door. Where it is true, at least one side passes
// opensTo, so the searches in GetDirectionToRoom find a side and may be dereferenced.
bool hasDoors(const GenerationRoom& room) {
  return room.manualRoom && std::ranges::any_of(allSides, [&](RoomSides side) {
           return room.manualRoom->doorOffset(side) >= 0;
         });
}

// Returns the side of `a` that faces `b`.
RoomSides facingSide(const GenerationRoom& a, const GenerationRoom& b) {
  const Vec2 way = b.Center() - a.Center();
  const float x = std::abs(way.x), y = std::abs(way.y);
  // The longer axis decides: from (5, 5) to (20, 9) the way is (15, 4), so the east side is taken.
  // On an exact diagonal the choice is random, so two calls for the same rooms can differ.
  const bool horizontal = x != y ? x > y : engine::floorRandom().shareChance(0.5f);
  if (horizontal) return way.x < 0 ? RoomSides::w : RoomSides::e;
  return way.y < 0 ? RoomSides::s : RoomSides::n;
}

void addSide(GenerationRoom& room, RoomSides side) {
  if (!std::ranges::count(room.neighbourDirections, side)) room.neighbourDirections.push_back(side);
}

}  // namespace

RoomSides Generation::GetOppositeDirection(RoomSides dir) {
  switch (dir) {
    case RoomSides::w:
      return RoomSides::e;
    case RoomSides::e:
      return RoomSides::w;
    case RoomSides::n:
      return RoomSides::s;
    default:
      return RoomSides::n;
  }
}

RoomSides Generation::GetDirectionToRoom(const Room& a, const Room& b) {
  if (hasDoors(a) && hasDoors(b)) return NearestDoors(a, b);
  const RoomSides preferred = facingSide(a, b);
  if (hasDoors(a) && !opensTo(a, preferred))
    return *std::ranges::find_if(allSides, [&](RoomSides side) { return opensTo(a, side); });
  // The result is a side of `a`, so it is turned round to test b's door and b's door is turned
  // round for the answer.
  if (!hasDoors(a) && hasDoors(b) && !opensTo(b, GetOppositeDirection(preferred))) {
    return GetOppositeDirection(
        *std::ranges::find_if(allSides, [&](RoomSides side) { return opensTo(b, side); }));
  }
  return preferred;
}

RoomSides Generation::NearestDoors(const Room& a, const Room& b) {
  constexpr RoomSides order[] = {RoomSides::w, RoomSides::e, RoomSides::s, RoomSides::n};
  RoomSides best = RoomSides::n;
  float nearest = engine::infinity;
  for (RoomSides from : order)
    for (RoomSides to : order) {
      if (!opensTo(a, from) || !opensTo(b, to)) continue;
      const Vec2 way = GetDoorScenePosition(a, from) - GetDoorScenePosition(b, to);
      if (way.squaredLength() >= nearest) continue;
      nearest = way.squaredLength();
      best = from;
    }
  return best;
}

// Returns a cell just outside the room: x2 and y2 are outside already, while west and south need 1
// subtracted. With x1 = 10 and y2 = 20, offset 3 on the north side gives (13, 20). A generated
// room draws a new offset on each call, so keep the result if the same cell is needed again.
Int2 Generation::GetDoorPoint(const Room& r, RoomSides dir) {
  const bool alongX = dir == RoomSides::n || dir == RoomSides::s;
  const int offset = r.manualRoom
                         ? r.manualRoom->doorOffset(dir)
                         : engine::floorRandom().range(1, (alongX ? r.Width() : r.Height()) - 2);
  switch (dir) {
    case RoomSides::n:
      return {r.x1 + offset, r.y2};
    case RoomSides::e:
      return {r.x2, r.y1 + offset};
    case RoomSides::s:
      return {r.x1 + offset, r.y1 - 1};
    default:
      return {r.x1 - 1, r.y1 + offset};
  }
}

Generation::Room* Generation::GetNearest(const Room& r, RoomSides& side, int& index) {
  return GetNearestExcluding(r, {}, side, index);
}

Generation::Room* Generation::GetNearestExcluding(const Room& r, const std::set<int>& excludeRooms,
                                                  RoomSides& side, int& index) {
  Room* best = nullptr;
  // Side and index keep these values when no room is found, so callers must test the returned
  // pointer.
  side = RoomSides::w;
  index = 0;
  float nearest = engine::infinity;
  for (int i = 0; i < int(rooms.size()); ++i) {
    Room& room = *rooms[std::size_t(i)];
    if (&room == &r || &room == r.neighbour || excludeRooms.contains(i)) continue;
    const float distance = squaredDistance(room.Center(), r.Center());
    if (distance >= nearest) continue;
    const RoomSides toRoom = GetDirectionToRoom(r, room);
    if (!opensTo(r, toRoom) || !opensTo(room, GetOppositeDirection(toRoom))) continue;
    nearest = distance;
    best = &room;
    side = toRoom;
    index = i;
  }
  return best;
}

// --- Which rooms are joined ---

bool Generation::IsConnected() const { return GetGraphComponents().size() <= 1; }

// Searches breadth-first from the lowest index not yet known. With four rooms and joins 0-2 and
// 2-3 it returns {0, 2, 3} and {1}.
std::vector<std::vector<int>> Generation::GetGraphComponents() const {
  std::vector<std::vector<int>> components;
  std::vector<bool> known(rooms.size());
  for (int first = 0; first < int(rooms.size()); ++first) {
    if (known[std::size_t(first)]) continue;
    known[std::size_t(first)] = true;
    std::vector<int> component{first};
    // The list grows during the loop, so it is walked by index; push_back may move the elements
    // and invalidate iterators.
    for (std::size_t i = 0; i < component.size(); ++i)
      for (int other = 0; other < int(rooms.size()); ++other)
        if (Graph(component[i], other) && !known[std::size_t(other)]) {
          known[std::size_t(other)] = true;
          component.push_back(other);
        }
    components.push_back(std::move(component));
  }
  return components;
}

bool Generation::AnyRoomsHasNotNeighbor() const {
  return std::ranges::any_of(rooms, [](const auto& room) { return !room->neighbour; });
}

// --- Corridors from centre to centre ---

void Generation::GenerateCorridors() {
  for (auto& a : rooms) {
    if (a->neighbour) continue;
    const auto b = std::ranges::find_if(
        rooms, [&](const auto& room) { return room != a && !room->neighbour; });
    if (b != rooms.end()) CreateCorridor(*a, **b);
  }
}

// --- Corridors from door to door ---

void Generation::GenerateCorridorsCoroutine() {
  for (int a = 0; a < int(rooms.size()); ++a) {
    Room& room = *rooms[std::size_t(a)];
    if (room.neighbour) continue;
    std::set<int> excluded;
    for (int attempt = 0; attempt < 10; ++attempt) {
      RoomSides side;
      int b;
      Room* nearest = GetNearestExcluding(room, excluded, side, b);
      if (!nearest) break;
      if (JoinByCorridor(a, b, side)) {
        // Set on this room alone: the other one, if its turn is still to come and it has no
        // neighbour, searches for itself.
        room.neighbour = nearest;
        break;
      }
      excluded.insert(b);
    }
  }
  // Rooms can all have neighbours while the floor is still split, as when 0 is joined to 1 and 2
  // to 3.
  ConnectDisconnectedComponents();
}

bool Generation::JoinByCorridor(int a, int b, RoomSides side) {
  Room &from = *rooms[std::size_t(a)], &to = *rooms[std::size_t(b)];
  RoomSides otherSide;
  bool isNeighbour;
  if (!BuildCorridorFunction(from, to, side, otherSide, a, b, false, isNeighbour)) return false;
  if (wideCorridors) WidenLastCorridor(from, to);
  if (isNeighbour) {
    addSide(from, side);
    addSide(to, otherSide);
  }
  return true;
}

void Generation::WidenLastCorridor(const Room& a, const Room& b) {
  auto touches = [](const Room& room, int x, int y) {
    return x == room.x1 - 1 || x == room.x2 + 1 || y == room.y1 - 1 || y == room.y2 + 1;
  };
  for (Vec2 cell : corridors.back()) {
    // Opens the next cell up and to the right, so (4, 7) adds (5, 8). The lines tested by
    // `touches` run across the whole floor, not just along the room.
    const int x = int(cell.x) + 1, y = int(cell.y) + 1;
    if (!touches(a, x, y) && !touches(b, x, y)) floor->SetTile(x, y, TileTypes::floor);
  }
}

void Generation::ConnectDisconnectedComponents() {
  // Counts examined pairs, not rounds. It is tested between rounds, so a single round may go past
  // 50.
  for (int examined = 0; examined < 50;) {
    const auto components = GetGraphComponents();
    if (components.size() < 2) return;
    const auto main = std::ranges::max_element(components, {}, &std::vector<int>::size);
    bool joined = false;
    // The `|=` still calls JoinComponents after a success; a short-circuiting `||` would skip the
    // other groups of this round.
    for (auto other = components.begin(); other != components.end(); ++other)
      if (other != main) joined |= JoinComponents(*other, *main, examined);
    if (!joined) return;
  }
}

bool Generation::JoinComponents(const std::vector<int>& component, const std::vector<int>& main,
                                int& examined) {
  struct Pair {
    int a, b;
    float distance;
    RoomSides side;
  };
  std::vector<Pair> pairs;
  for (int a : component)
    for (int b : main) {
      const Room &from = *rooms[std::size_t(a)], &to = *rooms[std::size_t(b)];
      pairs.push_back(
          {a, b, squaredDistance(from.Center(), to.Center()), GetDirectionToRoom(from, to)});
    }
  std::ranges::stable_sort(pairs, {}, &Pair::distance);
  if (pairs.size() > 10) pairs.resize(10);
  for (const auto& [a, b, distance, side] : pairs) {
    ++examined;
    if (!opensTo(*rooms[std::size_t(a)], side) ||
        !opensTo(*rooms[std::size_t(b)], GetOppositeDirection(side)))
      continue;
    bool joined = false;
    engine::guarded("corridor", this, [&] { joined = JoinByCorridor(a, b, side); });
    if (joined) return true;
  }
  return false;
}

// --- One corridor: a greedy walk that keeps out of hand-made rooms ---

namespace {

constexpr Int2 steps[] = {{-1, 0}, {0, -1}, {0, 1}, {1, 0}};  // west, south, north, east

// Whether a secret corridor must end here, because it meets open floor before its goal.
bool meetsOpenFloor(const Floor& floor, const GenerationRoom& from, const GenerationRoom& to,
                    Int2 cell) {
  const bool anyKind = from.hasHiddenZone || to.hasHiddenZone;
  return std::ranges::any_of(steps, [&](Int2 step) {
    const Int2 next = cell + step;
    const TileTypes kind = floor.GetTile(next.x, next.y);
    // Cells of the two rooms do not count, or the corridor could end right at its start or just
    // short of its goal.
    if (placing::isInOrBeside(to, next) || from.contains(next)) return false;
    return anyKind ? kind > TileTypes::wall : kind == TileTypes::floor;
  });
}

// Whether a corridor in this cell would open the room's hidden zone together with the room.
bool touchesHiddenZone(const GenerationRoom& room, Int2 cell) {
  // Overlay cells are relative to the room's corner, and diagonals count as touching. With x1 = 20
  // and y1 = 10, own cell (3, 2) lies at (23, 12), so (24, 13) touches it and (25, 12) does not.
  return room.hasHiddenZone &&
         std::ranges::any_of(room.manualRoom->hiddenZone_topOverlay, [&](Int2 own) {
           return std::abs(room.x1 + own.x - cell.x) <= 1 &&
                  std::abs(room.y1 + own.y - cell.y) <= 1;
         });
}

}  // namespace

bool Generation::IsOpenToCorridors(Int2 cell, const RoomSecret* secret) {
  // For an ordinary corridor the last entry is the walk's own path, so the walk cannot step back
  // or go in circles.
  if (!corridors.empty() && std::ranges::count(corridors.back(), Vec2(cell))) return false;
  if (secret && std::ranges::count(secret->secretTiles, cell)) return false;
  if (secret && touchesHiddenZone(*secret, cell)) return false;
  const Room* holder = TileFromRoom(cell.x, cell.y);
  if (!holder) return true;
  // Generated rooms may be crossed, but a hand-made one is open only where its cells are empty.
  if (holder->manualRoom && floor->GetTile(cell.x, cell.y) != TileTypes::empty) return false;
  return !holder->hasHiddenZone || !CheckNearestHidden(cell.x, cell.y);
}

bool Generation::BuildCorridorFunction(Room& r1, Room& r2, RoomSides curDirection,
                                       RoomSides& otherDirection, int roomIndex_1, int roomIndex_2,
                                       bool secretRoom, bool& addToNeighbours) {
  addToNeighbours = true;
  otherDirection = GetDirectionToRoom(r2, r1);
  auto* secret = dynamic_cast<RoomSecret*>(&r1);
  // Must come before the first step, since recording and IsOpenToCorridors take the last entry as
  // the current corridor.
  if (!secretRoom) corridors.emplace_back();
  auto record = [&](Int2 cell) {
    if (secret) {
      secret->secretTiles.push_back(cell);
      secret->secretTilesCorridor.push_back(cell);
    } else if (!secretRoom) {
      corridors.back().push_back(cell);
    }
  };
  auto fail = [&] {
    if (!secretRoom) corridors.pop_back();
    return false;
  };

  Int2 cursor = GetDoorPoint(r1, curDirection);
  const Int2 target = GetDoorPoint(r2, otherDirection);
  if (cursor == target) return fail();
  for (int step = 0; step <= longestCorridor; ++step) {
    record(cursor);
    if (secret && meetsOpenFloor(*floor, r1, r2, cursor)) {
      // Meeting open floor early counts as success, but `Graph` stays unchanged and the caller
      // learns that the two rooms did not become neighbours.
      addToNeighbours = false;
      return true;
    }
    std::optional<Int2> next;
    float nearest = engine::infinity;
    for (Int2 way : steps) {
      const Int2 cell = cursor + way;
      // The goal is accepted before IsOpenToCorridors is asked, because that test could refuse the
      // door cell.
      if (cell == target) {
        record(target);
        if (!secretRoom) Graph(roomIndex_1, roomIndex_2) = Graph(roomIndex_2, roomIndex_1) = true;
        return true;
      }
      const float distance = (Vec2(cell) - target).squaredLength();
      // From (5, 5) towards (9, 6) the squared distances are 26 west, 20 south, 16 north and 10
      // east, so the walk goes east. If east is closed, it goes north.
      if (distance >= nearest || !IsOpenToCorridors(cell, secret)) continue;
      next = cell;
      nearest = distance;
    }
    // The walk does not backtrack, so a dead end fails the whole corridor.
    if (!next) return fail();
    cursor = *next;
  }
  return fail();
}

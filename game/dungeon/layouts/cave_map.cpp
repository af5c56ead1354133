// Part of GenerateCave: the map of rock and caves, and the passages between them.
#include "engine/core/log.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/layouts/cave.h"

using c::TileTypes;
using placing::dice;
using Coord = GenerateCave::Coord;
using Room2 = GenerateCave::Room2;

namespace {

// Only cells that share a side count as neighbours, so two caves that touch just at a corner are
// separate regions and need a passage.
constexpr Coord around[] = {{-1, 0}, {0, -1}, {0, 1}, {1, 0}};
constexpr int border = 4;  // cells of rock around the map

// Averages the tiles with integer division, so the result may lie on rock when the hollow is
// curved. It serves only to measure distance and to choose an edge tile. The room must not be
// empty, which holds for regions from `GetRegionTiles`, since each has at least its starting tile.
Coord middle(const Room2& room) {
  Coord sum;
  for (Coord tile : room.tiles) sum = sum + tile;
  return {sum.x / room.roomSize, sum.y / room.roomSize};
}

int squaredDistance(Coord a, Coord b) {
  const int x = a.x - b.x, y = a.y - b.y;
  return x * x + y * y;
}

Coord nearestEdge(const Room2& room, Coord point) {
  return std::ranges::min(room.edgeTiles, {},
                          [&](Coord tile) { return squaredDistance(tile, point); });
}

}  // namespace

// --- Hollows ---

Room2::Room2(std::vector<Coord> roomTiles, const Grid<int>& map)
    : tiles(std::move(roomTiles)), roomSize(int(tiles.size())) {
  // A tile is added once for each rock neighbour, so a tile with rock on two sides is in
  // `edgeTiles` twice. Neighbours outside the map do not count as rock here, unlike in
  // `GetSurroundingWallCount`.
  for (Coord tile : tiles)
    for (Coord step : around) {
      const Coord next = tile + step;
      if (map.contains(next.x, next.y) && map(next.x, next.y) == 1) edgeTiles.push_back(tile);
    }
}

// Rooms are compared by address, so they must stay where they are in memory once the first
// connection is made.
bool Room2::IsConnected(const Room2& otherRoom) const {
  return std::ranges::count(connectedRooms, &otherRoom);
}

// Passes accessibility on before the two rooms are linked. The flag then spreads through the links
// that the newly reached room already had, so a whole group of joined hollows becomes accessible
// at once.
void Room2::ConnectRooms(Room2& roomA, Room2& roomB) {
  if (roomA.isAccessibleFromMainRoom)
    roomB.SetAccessibleFromMainRoom();
  else if (roomB.isAccessibleFromMainRoom)
    roomA.SetAccessibleFromMainRoom();
  roomA.connectedRooms.push_back(&roomB);
  roomB.connectedRooms.push_back(&roomA);
}

void Room2::SetAccessibleFromMainRoom() {
  // Connections go both ways, so without this check the recursion would run back and forth without
  // end.
  if (isAccessibleFromMainRoom) return;
  isAccessibleFromMainRoom = true;
  for (Room2* room : connectedRooms) room->SetAccessibleFromMainRoom();
}

// --- The automaton ---

void GenerateCave::GenerateMap() {
  map = Grid<int>(width, height);
  RandomFillMap();
  SmoothMap();
  // On false the restart has already been requested, so no floor is built from this map.
  if (ProcessMap(false)) BuildCaveWithBorders();
}

void GenerateCave::RandomFillMap() {
  for (int x = 0; x < width; ++x)
    for (int y = 0; y < height; ++y) {
      const bool isBorder = x == 0 || y == 0 || x == width - 1 || y == height - 1;
      // The draw is compared with a percentage: with `randomFillPercent` at 45, a draw of 44.9
      // gives rock (1) and 45.0 gives cave (0). Border cells are rock without a draw.
      map(x, y) = isBorder || dice().range(0.f, 100.f) < randomFillPercent;
    }
}

// Works in place, so cells later in the scan already see the new values of earlier ones. With
// `smoothValue` 4, five walls make rock, three make cave, and exactly four leave the cell as it
// was.
void GenerateCave::SmoothMap() {
  for (int x = 0; x < width; ++x)
    for (int y = 0; y < height; ++y) {
      const int walls = GetSurroundingWallCount(x, y);
      if (walls != smoothValue) map(x, y) = walls > smoothValue;
    }
}

// Returns 0 to 8. Cells outside the map count as rock, so a corner cell starts with five walls and
// the caves tend to close towards the edge.
int GenerateCave::GetSurroundingWallCount(int gridX, int gridY) const {
  int walls = 0;
  for (int x = gridX - 1; x <= gridX + 1; ++x)
    for (int y = gridY - 1; y <= gridY + 1; ++y)
      if (x != gridX || y != gridY) walls += map.contains(x, y) ? map(x, y) : 1;
  return walls;
}

std::vector<std::vector<Coord>> GenerateCave::GetRegions(int tileType) const {
  std::vector<std::vector<Coord>> regions;
  Grid<bool> seen(map.width(), map.height());
  for (int x = 0; x < map.width(); ++x)
    for (int y = 0; y < map.height(); ++y) {
      if (seen(x, y) || map(x, y) != tileType) continue;
      regions.push_back(GetRegionTiles(x, y));
      for (Coord tile : regions.back()) seen(tile.x, tile.y) = true;
    }
  return regions;
}

// Breadth-first search in which `tiles` is both the queue and the result. The loop goes by index
// because the vector grows, and may move its storage, while it is read.
std::vector<Coord> GenerateCave::GetRegionTiles(int startX, int startY) const {
  const int kind = map(startX, startY);
  std::vector<Coord> tiles{{startX, startY}};
  std::set<Coord> seen{tiles[0]};
  for (std::size_t i = 0; i < tiles.size(); ++i)
    for (Coord step : around) {
      const Coord next = tiles[i] + step;
      if (map.contains(next.x, next.y) && map(next.x, next.y) == kind && seen.insert(next).second)
        tiles.push_back(next);
    }
  return tiles;
}

// --- Passages ---

bool GenerateCave::ProcessMap(bool addExtraConnections) {
  std::vector<Room2> hollows;
  for (auto& region : GetRegions(0)) hollows.emplace_back(std::move(region), map);
  // Sorting must come before connecting: links and `gaps_` hold the addresses of the hollows, and
  // sorting would put other hollows at those addresses.
  std::ranges::stable_sort(hollows,
                           [](const Room2& a, const Room2& b) { return a.CompareTo(b) < 0; });
  if (hollows.empty()) {
    RestartGeneration();
    return false;
  }
  // The forced passes join hollows to accessible ones, so one must be marked first. Without it
  // they would find no pair.
  hollows[0].isMainRoom = hollows[0].isAccessibleFromMainRoom = true;
  gaps_.clear();
  ConnectAllRooms(hollows);
  if (addExtraConnections) AddExtraConnections(hollows, 0.5f, 15);
  // The keys point into `hollows`, which is about to be destroyed. A later run could reuse the
  // same addresses and find distances that belong to other hollows.
  gaps_.clear();
  return true;
}

// The first pass joins the nearest pair anywhere. Each forced pass then joins one hollow outside
// the main group to one inside it, together with everything already linked to it, until no pair is
// left. Reaching 51 forced joins restarts the generation.
void GenerateCave::ConnectAllRooms(std::vector<Room2>& allRooms) {
  constexpr int mostJoins = 51;
  ConnectClosestRoomsOnce(allRooms, false);
  int joins = 0;
  while (joins < mostJoins && ConnectClosestRoomsOnce(allRooms, true)) ++joins;
  if (joins == mostJoins) RestartGeneration();
}

// Compares every edge tile of one hollow with every one of the other, which is costly, so the
// result is kept for later passes. Digging does not change `edgeTiles`, so it stays valid. If
// either list is empty, the distance stays at the maximum and the caller rejects the pair.
const GenerateCave::Gap& GenerateCave::gapBetween(const Room2& a, const Room2& b) {
  const auto [found, isNew] = gaps_.try_emplace({&a, &b});
  Gap& gap = found->second;
  if (!isNew) return gap;
  gap.squared = std::numeric_limits<int>::max();
  for (Coord from : a.edgeTiles)
    for (Coord to : b.edgeTiles)
      if (const int squared = squaredDistance(from, to); squared < gap.squared)
        gap = {from, to, squared};
  return gap;
}

bool GenerateCave::ConnectClosestRoomsOnce(std::vector<Room2>& allRooms,
                                           bool forceAccessibilityFromMainRoom) {
  Room2 *bestA = nullptr, *bestB = nullptr;
  Gap best{.squared = std::numeric_limits<int>::max()};
  for (Room2& a : allRooms) {
    // In a forced pass the first room must be cut off and the second accessible, so each join
    // enlarges the main group.
    if (forceAccessibilityFromMainRoom && a.isAccessibleFromMainRoom) continue;
    for (Room2& b : allRooms) {
      if (&a == &b || (forceAccessibilityFromMainRoom && !b.isAccessibleFromMainRoom) ||
          a.IsConnected(b))
        continue;
      const Gap& gap = gapBetween(a, b);
      if (gap.squared >= best.squared) continue;
      best = gap;
      bestA = &a;
      bestB = &b;
    }
  }
  if (bestA) CreatePassage(*bestA, *bestB, best.from, best.to);
  return bestA;
}

void GenerateCave::AddExtraConnections(std::vector<Room2>& hollows, float connectionChance,
                                       float maxDistance) {
  for (std::size_t i = 0; i < hollows.size(); ++i)
    for (std::size_t j = i + 1; j < hollows.size(); ++j) {
      Room2 &a = hollows[i], &b = hollows[j];
      if (a.IsConnected(b)) continue;
      const Coord middleA = middle(a), middleB = middle(b);
      // Compares squares to avoid a root. With `maxDistance` 15 the limit is 225, so middles 9 and
      // 12 cells apart (81 + 144) are just too far.
      if (float(squaredDistance(middleA, middleB)) >= maxDistance * maxDistance ||
          !dice().shareChance(connectionChance))
        continue;
      CreatePassage(a, b, nearestEdge(a, middleB), nearestEdge(b, middleA));
    }
}

void GenerateCave::CreatePassage(Room2& roomA, Room2& roomB, Coord tileA, Coord tileB) {
  Room2::ConnectRooms(roomA, roomB);
  for (Coord cell : GetLine(tileA, tileB)) {
    const bool isWide = caveCorridorsNoiseChange > 0 && dice().unit() < caveCorridorsNoiseChange;
    DrawCircle(cell, isWide ? 2 : 1);
  }
}

// Steps along the longer axis and moves sideways whenever `drift` reaches its length. From (0, 0)
// to (5, 2) drift starts at 2 and the line is (0, 0), (1, 0), (2, 1), (3, 1), (4, 2). The end
// itself is left out, and equal points give an empty line.
std::vector<Coord> GenerateCave::GetLine(Coord from, Coord to) {
  const auto sign = [](int value) { return (value > 0) - (value < 0); };
  const Coord way = to - from;
  const bool alongX = std::abs(way.x) >= std::abs(way.y);
  const Coord x{sign(way.x), 0}, y{0, sign(way.y)};
  const int longest = std::max(std::abs(way.x), std::abs(way.y));
  const int shortest = std::min(std::abs(way.x), std::abs(way.y));
  std::vector<Coord> line;
  int drift = longest / 2;
  for (Coord cell = from; int(line.size()) < longest;) {
    line.push_back(cell);
    cell = cell + (alongX ? x : y);
    drift += shortest;
    if (drift < longest) continue;
    cell = cell + (alongX ? y : x);
    drift -= longest;
  }
  return line;
}

void GenerateCave::DrawCircle(Coord c, int r) {
  const float roughness = caveCorridorsNoiseChange;
  Coord centre = c;
  if (dice().unit() < roughness) {
    centre.x += dice().rangeInclusive(-1, 1);
    centre.y += dice().rangeInclusive(-1, 1);
  }
  for (int i = -r; i <= r; ++i)
    for (int j = -r; j <= r; ++j) {
      // Radius 1 opens a plus of 5 cells, radius 2 opens 13.
      if (i * i + j * j > r * r) continue;
      // Cells on the two axes are not skipped, so roughness only frays the diagonal parts, and a
      // circle of radius 1 keeps its shape.
      if (i != 0 && j != 0 && roughness > 0 && dice().unit() < roughness) continue;
      const Coord cell = centre + Coord{i, j};
      if (map.contains(cell.x, cell.y) && !IsRoomWall(cell.x, cell.y)) map(cell.x, cell.y) = 0;
    }
  // Opens the cell of the line itself, even if the centre was shifted away from it or `IsRoomWall`
  // held it back.
  map(c.x, c.y) = 0;
}

// `emptyTiles` are relative to the corner of the room, so the cell is converted before the search.
// Here `x2` and `y2` belong to the room.
bool GenerateCave::IsRoomWall(int x, int y) const {
  return std::ranges::any_of(rooms, [&](const auto& room) {
    return room->manualRoom && x >= room->x1 && x <= room->x2 && y >= room->y1 && y <= room->y2 &&
           std::ranges::count(room->manualRoom->emptyTiles, Coord{x - room->x1, y - room->y1});
  });
}

// --- From the map to the floor ---

void GenerateCave::BuildCaveWithBorders() {
  // The frame starts as rock and the map is copied into its middle: cell (0, 0) goes to (4, 4),
  // and a width of 60 becomes 68.
  Grid<int> framed(width + 2 * border, height + 2 * border, 1);
  for (int x = 0; x < width; ++x)
    for (int y = 0; y < height; ++y) framed(x + border, y + border) = map(x, y);
  floor = ReturnFloor(framed);
}

// The parameter hides the member `map`, so this reads the framed copy. Rock is not written and
// keeps whatever a new `Floor` holds.
std::shared_ptr<Floor> GenerateCave::ReturnFloor(const Grid<int>& map) {
  auto made = std::make_shared<Floor>(map.width(), map.height());
  for (int x = 0; x < map.width(); ++x)
    for (int y = 0; y < map.height(); ++y)
      if (map(x, y) == 0) made->SetTile(x, y, TileTypes::floor);
  return made;
}

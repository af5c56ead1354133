/*
 * Turns rock into a playable level, either as a cave or as rooms and corridors whose walls have
 * crumbled. Generate sizes the grids, takes its shape from GenerateMap or buildAroundRooms, then
 * seals, furnishes and validates the result. The route with hand-made rooms goes from floor to map
 * and back: rooms are placed on the floor, passages are dug in the map, and a new floor is made
 * from it. GenerateCatsCoroutine reshapes the floor directly and, online, pauses for the heroes
 * before it adds the monsters. Several failures end the run through RestartGeneration instead of
 * repairing the level.
 */
#include "game/dungeon/layouts/cave.h"

#include "engine/core/types/type.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/net/dungeon_network_manager.h"

COMPONENT(GenerateCave, width, height, seed, useSeed, wallNoiseSteps, wallNoiseChance,
          randomFillPercent, smoothValue, caveCorridorsNoiseChange)

using c::TileTypes;
using engine::Int2;
using placing::dice;
using Mod = TowerMod::ModTypes;

namespace {

// Just the four straight neighbours count, so a cell that touches open ground at a corner alone is
// treated as closed in.
constexpr Int2 around[] = {{-1, 0}, {0, -1}, {0, 1}, {1, 0}};

// Instance is read after isOnline has returned true, so the check does not need it offline.
bool isGuest() { return GameManager::isOnline() && !GameManager::Instance->IsServer(); }

}  // namespace

// --- A cave ---

void GenerateCave::Generate() {
  if (isGuest()) {
    start(WaitWhileFloorGenerate(true));
    return;
  }
  chooseSize();
  if (storeDestrData) {
    objectsOnWallCache.emplace();
    destroyableWallsCache.emplace();
  }
  if (AllManualRooms.empty())
    GenerateMap();
  else
    buildAroundRooms();
  // buildAroundRooms asks for a restart when no room fits, and this run must then leave the floor
  // alone.
  if (restarted) return;
  addSecretRoom();
  floor->NormalizeMap(allWallsDestroyable);
  RemoveSingleTiles();
  // Sealing waits until the secret room is in and single cells are gone, because both change the
  // floor; false means starting over.
  if (!SealIsolatedFloorTiles()) return RestartGeneration();
  RemoveMobsOnUnreachableTiles();
  // With hand-made rooms, buildAroundRooms has already looked after their closed doors.
  if (AllManualRooms.empty()) CheckDeadEnds();
  floor->asBuilt = floor->map;
  BuildFloor(*floor, true);
  for (Int2 cell : unreachableFloorTiles)
    occupy(cell);  // things there could be seen, but not reached
  if (!RandomGen()) return;
  placing::removeStrayLaunchers(*this);
  BuildCorners_Cave();
  if (const auto clusters = ClustersManager::Instance) {
    clusters->GenerateClusters({0, 0}, {floor->GetWidth(), floor->GetHeight()});
    clusters->NormalizeClusters(*floor);
  }
  ApplyRemoveTiles();
  if (!ValidateGeneration(" Cave")) return RestartGeneration();
  GenerManager->WasGenerated(true);
  StartDelayUpdateShadow();
}

// Depth is applied first and tower mods second, so the mods scale the enlarged size. At depth 25 a
// width of 50 grows by 8 to 58, and LocationsBig makes it int(75.4) = 75; a mob limit of 20
// becomes 25, and MobsMany then gives int(32.5) + 10 = 42. The two size mods matter only when
// autoIncreaseSizeWithDeep is on, while MobsMany applies either way.
void GenerateCave::chooseSize() {
  GenerationManager& settings = *GenerManager;
  width = int(settings.width);
  height = int(settings.height);
  const auto grow = [&](float size, float mobs) {
    width = int(float(width) * size);
    height = int(float(height) * size);
    settings.maxMobsDefault = int(float(settings.maxMobsDefault) * mobs);
  };
  if (settings.autoIncreaseSizeWithDeep) {
    const int depth = CurrentDeep(), more = depth > 40 ? 12 : depth > 20 ? 8 : depth > 10 ? 4 : 0;
    width += more;
    height += more;
    if (TowerMod::isActive(Mod::LocationsBig))
      grow(1.3f, 1.25f);
    else if (TowerMod::isActive(Mod::LocationsGiant))
      grow(1.6f, 1.5f);
  }
  if (TowerMod::isActive(Mod::MobsMany))
    settings.maxMobsDefault = int(float(settings.maxMobsDefault) * 1.3f) + 10;
  // The grids exceed the cave by the offset on both sides plus 6: width 75 with offset 10 gives
  // 101.
  sizeX = width + 2 * settings.offset + 6;
  sizeY = height + 2 * settings.offset + 6;
  occupieds = {sizeX, sizeY};
  PrepareGrids();
}

// Tries up to 40 times, offline only, and stops early when the candidate list runs empty. The
// corridor comes before BuildSecretRooms because BuildSecretCorridor_Cave can still drop a secret
// that has no way in.
void GenerateCave::addSecretRoom() {
  if (GameManager::isOnline() || !dice().shareChance(0.55f)) return;
  SealIsolatedFloorTiles();  // otherwise, the way in could lead to a cave that is filled later
  _currentSecretRooms = SecretRooms;
  for (int attempt = 0; attempt < 40 && !_currentSecretRooms.empty(); ++attempt) {
    if (!CreateSecretRoom()) continue;
    if (!HasSecretRoom()) return;
    BuildSecretCorridor_Cave();
    BuildSecretRooms();
    return;
  }
}

// --- Hand-made rooms in the rock, joined by rough passages ---

void GenerateCave::buildAroundRooms() {
  map = Grid<int>(width, height, 1);
  BuildCaveWithBorders();
  if (_currentManualRooms.empty()) _currentManualRooms = AllManualRooms;
  _currentPriorityRooms_Enter = priorityRooms_Enter;
  const int first = GenerManager->roomsOffset;
  // A position that does not fit just uses up a try, and one placed room is enough to go on.
  for (int attempt = 0; attempt < 55 && rooms.size() < 12; ++attempt) {
    const int x = dice().range(first, sizeX - sizeX / 4);
    const int y = dice().range(first, sizeY - sizeY / 4);
    TryBuildManualRoom(x, y, false);
  }
  if (rooms.empty()) return RestartGeneration();
  furnishHandMadeRooms();
  // From here on width and height are those of the floor, so a cell has the same coordinates in
  // map and floor and can be copied without a shift.
  width = floor->GetWidth();
  height = floor->GetHeight();
  map = Grid<int>(width, height, 1);
  for (int x = 0; x < width; ++x)
    for (int y = 0; y < height; ++y)
      if (floor->TileEquals(x, y, TileTypes::floor)) map(x, y) = 0;
  manualRoomObstacleTiles = GetManualRoomObstacleTiles();
  furniture_ = solidFurniture();
  ProcessMap(true);
  NormalizeCaveWithRooms();
  RebuildWalkableTiles();
  if (restarted || !ConnectRoomsOfCave()) return;

  // Hidden cells of the rooms stay hidden.
  const auto dug = ReturnFloor(map);
  // The map knows only rock and open, so kinds above floor are copied from the old floor before it
  // is replaced.
  for (int x = 0; x < width; ++x)
    for (int y = 0; y < height; ++y)
      if (const TileTypes kind = floor->GetTile(x, y); kind > TileTypes::floor)
        dug->SetTile(x, y, kind);
  floor = dug;
  // The dug floor has to be in place by now, because the chest check reads it to see which sides
  // the passages reached. Shuffling keeps the chest from favouring one side.
  for (const auto& room : rooms) {
    std::vector<RoomSides> sides{RoomSides::n, RoomSides::e, RoomSides::s, RoomSides::w};
    for (int i = 3; i > 0; --i)
      std::swap(sides[std::size_t(i)], sides[std::size_t(dice().range(0, i + 1))]);
    // Rolls of 1 and 2 both become 1, so a room gets at most one chest here.
    CheckDeadEnds_CaveManualRoom(*room, sides, std::clamp(dice().range(0, 3), 0, 1));
  }
  placing::resolve(*this, randomMobsTempList);
  CreateMobsFromSpawnPoints();
}

void GenerateCave::furnishHandMadeRooms() {
  for (const auto& room : rooms) {
    engine::Ref<engine::SceneObject> copy;
    if (room->manualRoom) BuildEnvironment(*room, copy);
    if (copy) _instancedRooms.push_back(copy);
  }
}

// Overlay cells are relative to the room, and z is an index into overlayTiles: with x1 = 12 and y1
// = 7, the entry (3, 2, 0) uses tile 0 and stands for floor cell (15, 9). Entries with an index
// out of range or a null tile are skipped.
std::set<Int2> GenerateCave::GetManualRoomObstacleTiles() {
  std::set<Int2> cells;
  for (const auto& room : rooms) {
    if (!room->manualRoom) continue;
    const auto& tiles = room->manualRoom->overlayTiles;
    for (const auto& [x, y, z] : room->manualRoom->customOverlayTiles) {
      if (z < 0 || z >= int(tiles.size()) || !tiles[std::size_t(z)]) continue;
      const QD_Tile_Asset& tile = *tiles[std::size_t(z)];
      if (tile.type == QD_Tile::QD_TileType::movementObstacle || tile.forceRemoveFloor)
        cells.insert({room->x1 + x, room->y1 + y});
    }
  }
  return cells;
}

// One pass is enough in whatever order cells are visited: a cell filled here had no open
// neighbour, so filling it cannot close in another. The outermost cells are left out because their
// neighbours would lie outside the map.
void GenerateCave::NormalizeCaveWithRooms() {
  for (int x = 1; x < map.width() - 1; ++x)
    for (int y = 1; y < map.height() - 1; ++y)
      if (std::ranges::all_of(around, [&](Int2 step) { return map(x + step.x, y + step.y) == 1; }))
        map(x, y) = 1;
}

// Unlike the pass over the map, this one also lets obstacles close a cell, so floor shut in by
// walls and obstacles together becomes wall.
void GenerateCave::RemoveSingleTiles() {
  const auto closes = [&](Int2 cell) {
    return floor->GetTile(cell.x, cell.y) <= TileTypes::wall || hasObstacle(cell);
  };
  for (int x = 0; x < floor->GetWidth(); ++x)
    for (int y = 0; y < floor->GetHeight(); ++y)
      if (floor->TileEquals(x, y, TileTypes::floor) && std::ranges::all_of(around, [&](Int2 step) {
            return closes(Int2{x, y} + step);
          }))
        floor->SetTile(x, y, TileTypes::wall);
}

// Puts chests where a hand-made room has a door that nothing leads to. A side qualifies when its
// doorOffset is not negative and no cell just outside it is floor; a single floor cell along the
// side rules it out, even away from the door. Earlier entries in directionsOrder win once
// maxChests is reached.
void GenerateCave::CheckDeadEnds_CaveManualRoom(Room& r,
                                                const std::vector<RoomSides>& directionsOrder,
                                                int maxChests) {
  if (!r.manualRoom || !r.manualRoom->chestIfDeadEnd) return;
  const auto isOpen = [&](RoomSides side) {
    const bool alongX = side == RoomSides::n || side == RoomSides::s;
    for (int i = 0; i < (alongX ? r.Width() : r.Height()); ++i) {
      const Int2 cell = side == RoomSides::w   ? Int2{r.x1 - 1, r.y1 + i}
                        : side == RoomSides::n ? Int2{r.x1 + i, r.y2}
                        : side == RoomSides::e ? Int2{r.x2, r.y1 + i}
                                               : Int2{r.x1 + i, r.y1 - 1};
      if (floor->TileEquals(cell.x, cell.y, TileTypes::floor)) return true;
    }
    return false;
  };
  int chests = 0;
  for (RoomSides side : directionsOrder) {
    if (chests >= maxChests) return;
    if (r.manualRoom->doorOffset(side) < 0 || isOpen(side)) continue;
    CreateChestFromWall(r, GetOppositeDirection(side), false);
    ++chests;
  }
}

// --- Catacombs ("cats"): rooms and corridors with crumbled walls ---

void GenerateCave::GenerateCats() { start(GenerateCatsCoroutine()); }

engine::Routine GenerateCave::GenerateCatsCoroutine() {
  if (isGuest()) {
    start(WaitWhileFloorGenerate(true));
    co_return;
  }
  if (!TryGenerateWalls()) co_return;
  if (rooms.empty()) {
    RestartGeneration();
    co_return;
  }
  // Crumbling comes before creatures and furniture, so that they are placed on the roughened
  // shape.
  for (int step = 0; step < wallNoiseSteps; ++step) WallNoiseProcess();
  objectsOnWallCache.emplace();
  destroyableWallsCache.emplace();
  storeDestrData = true;
  FinilizeFloor();
  BuildCreatures(*rooms[0], true, false);

  // Guests must see the floor and stand on it before monsters appear.
  if (const auto net = DungeonNetworkManager::Instance; net && GameManager::isOnline()) {
    ApplyManualRoomCustomOverlayTilesForAllRooms();  // pools are sent together with the cells
    net->SetSpawnPosition(charPos);
    net->SendDungeon();
    co_await net->WaitForHeroes(charPos);
  }
  if (!TryBuildOtherForRoomsBase()) co_return;
  furnishHandMadeRooms();
  placing::resolve(*this, randomMobsTempList);
  CreateMobsFromSpawnPoints();
  placing::removeStrayLaunchers(*this);
  RandomTraps();
  RandomEnvironment();
  BuildDecorations(false);
  ApplyManualRoomCustomOverlayTilesForAllRooms();
  ApplyRemoveTiles();
  ReBuildRoomsContent();
  if (GameManager::Instance) GameManager::Instance->Recalculate_AI_Range();
  if (!ValidateGeneration(" CaveCats")) {
    RestartGeneration();
    co_return;
  }
  GenerManager->WasGenerated(true);
  StartDelayUpdateShadow();
}

// Opens random cells of walls, all chosen in advance. Walls that hide a secret stay.
void GenerateCave::WallNoiseProcess() {
  const float chance = float(wallNoiseChance) / 100;
  const auto isSecret = [&](int x, int y) {
    return HasSecretRoom() &&
           (floor->GetTile(x, y) > TileTypes::floor || CheckNearestHidden(x, y) ||
            floor->HasNeighbour(x, y, TileTypes::hidden));
  };
  // The two outermost lines of cells on each side are never picked, so crumbling cannot open the
  // edge of the floor.
  for (int x = 2; x < floor->GetWidth() - 2; ++x)
    for (int y = 2; y < floor->GetHeight() - 2; ++y) {
      const bool isRock = !floor->TileEquals(x, y, TileTypes::floor);
      const bool crumbles = (isRock && dice().unit() < chance && IsFlatWall(x, y, 3)) ||
                            (dice().unit() < chance / 2 && IsFlatWall(x, y, 2));
      if (crumbles && !isSecret(x, y)) flatWalls.push_back({x, y});
    }
  // The list still holds the cells of earlier passes; setting them to floor again changes nothing.
  for (const auto& [x, y] : flatWalls) floor->SetTile(x, y, TileTypes::floor);
}

// Accepts a 3x3 block with exactly two lines of at least minWalls closed cells in one direction
// and none in the other. With minWalls 3, closed rows at y - 1 and y below an open row at y + 1
// give rows = 2 and columns = 0, which passes. A wall one cell thick gives rows = 1 and solid rock
// gives 3 and 3, so both fail. Two closed rows around an open middle row pass too, which is why
// the caller tests isRock as well.
bool GenerateCave::IsFlatWall(int x, int y, int minWalls) const {
  int rows = 0, columns = 0;
  for (int i = -1; i <= 1; ++i) {
    int inRow = 0, inColumn = 0;
    for (int j = -1; j <= 1; ++j) {
      inRow += !floor->TileEquals(x + j, y + i, TileTypes::floor);
      inColumn += !floor->TileEquals(x + i, y + j, TileTypes::floor);
    }
    rows += inRow >= minWalls;
    columns += inColumn >= minWalls;
  }
  return (rows == 2 && columns == 0) || (columns == 2 && rows == 0);
}

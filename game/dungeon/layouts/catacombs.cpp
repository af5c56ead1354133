/*
 * Builds a floor of rooms joined by corridors and then fills it. `GenerateCoroutine` leads through
 * the steps: `TryGenerateWalls` chooses the size, places the rooms and joins them, then the first
 * room is filled, and the others follow. In a shared game the host does this and sends the cells,
 * while guests wait for them. If rooms cannot be placed or joined, `RestartGeneration` counts the
 * failure in the preferences, and `chooseSize` reads that count to make the next floor larger. The
 * steps share `floor`, `rooms` and `occupieds`, so their order matters.
 */
#include "game/dungeon/layouts/catacombs.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/furnishing/lost_keys.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/net/dungeon_network_manager.h"

COMPONENT(GenerateCatacombs)

using c::TileTypes;
using engine::floorRandom;
using engine::Int2;
using engine::Ref;
using engine::Vec2;

namespace {

constexpr int mostFails = 5;  // in a row; see restart.cpp

}  // namespace

// Returns at once, long before the floor is ready. `WasGenerated` reports the end.
void GenerateCatacombs::Generate() { start(GenerateCoroutine()); }

engine::Routine GenerateCatacombs::GenerateCoroutine() {
  // Guests build nothing of their own here, since their floor must match the host's.
  if (GameManager::isOnline() && !GameManager::Instance->IsServer()) {
    start(WaitWhileFloorGenerate(true));
    co_return;
  }
  if (storeDestrData) {
    objectsOnWallCache.emplace();
    destroyableWallsCache.emplace();
  }
  // On false a restart has already been requested, so the routine only has to end.
  if (!TryGenerateWalls()) co_return;
  // Rooms can be missing even after success, because `TryGenerateWalls` places none if the map was
  // given. The steps below need `rooms[0]`.
  if (rooms.empty()) {
    RestartGeneration();
    co_return;
  }
  FinilizeFloor();
  BuildCreatures(*rooms[0], true, false);
  if (!rooms[0]->manualRoom) CreateDoors(*rooms[0], false);

  // Guests must see the floor and stand on it before monsters appear.
  if (const auto net = DungeonNetworkManager::Instance; net && GameManager::isOnline()) {
    ApplyManualRoomCustomOverlayTilesForAllRooms();  // pools are sent together with the cells
    // The position and the cells go out before the wait, because guests hold back their hero until
    // they know both.
    net->SetSpawnPosition(charPos);
    net->SendDungeon();
    co_await net->WaitForHeroes(charPos);
    co_await engine::realSeconds(0.5);
  }
  if (!TryBuildOtherForRooms()) co_return;
  hideKeys(*this);
  co_await engine::realSeconds(0.5);
  GenerManager->WasGenerated(true);
  later("UpdateShadow", 0.05, [this] { UpdateShadow(); });
}

// --- Size ---

namespace {

using Mod = TowerMod::ModTypes;

// Floors grow with the depth, and after every failed attempt.
struct Growth {
  // `size` is added to the width and to the height.
  int size = 0, rooms = 0;
};
// The deepest step that is reached counts alone, and the steps do not add up: depth 30 gives 8
// cells and 10 rooms.
Growth growthAt(int depth) {
  if (depth >= 50) return {12, 15};
  if (depth >= 25) return {8, 10};
  if (depth >= 10) return {4, 5};
  return {};
}

void enlarge(Generation& floor, GenerationManager& settings) {
  const struct {
    Mod mod;
    float size;
    int rooms;
    float mobs;
  } rows[] = {{Mod::LocationsBig, 1.25f, 5, 1.15f}, {Mod::LocationsGiant, 1.5f, 10, 1.3f}};
  // The first active row ends the search, so the two mods never multiply each other. Sizes are cut
  // to whole cells: 65 becomes 81 with `LocationsBig`.
  for (const auto& row : rows) {
    if (!TowerMod::isActive(row.mod)) continue;
    floor.sizeX = int(float(floor.sizeX) * row.size);
    floor.sizeY = int(float(floor.sizeY) * row.size);
    settings.roomsCount += row.rooms;
    settings.maxMobsDefault = int(float(settings.maxMobsDefault) * row.mobs);
    return;
  }
}

void chooseSize(Generation& floor) {
  // This is the manager itself and no copy, so changes to `roomsCount` and `maxMobsDefault` last
  // beyond this call.
  GenerationManager& settings = *floor.GenerManager;
  const int fails = std::clamp(FileBasedPrefs::GetInt(keys::genFails, 0), 0, mostFails);
  // With a width of 40 and two failures this gives 40 + 7 + 10 = 57. The extra room makes it
  // likelier that the next attempt succeeds.
  floor.sizeX = int(settings.width) + 7 + 5 * fails;
  floor.sizeY = int(settings.height) + 7 + 5 * fails;
  if (settings.autoIncreaseSizeWithDeep) {
    const Growth growth = growthAt(floor.CurrentDeep());
    floor.sizeX += growth.size;
    floor.sizeY += growth.size;
    settings.roomsCount += growth.rooms;
    if (!floor.restarted) enlarge(floor, settings);
  }
  // Comes after `enlarge`, so it multiplies a number that may already have grown: 20 becomes 28 +
  // 15 = 43.
  if (TowerMod::isActive(Mod::MobsMany))
    settings.maxMobsDefault = int(float(settings.maxMobsDefault) * 1.4f) + 15;
}

}  // namespace

// Hosts and guests both call this, and `sizeX` and `sizeY` must be final by then, because the
// grids take their size from them.
void Generation::PrepareGrids() {
  if (const auto run = GameManager::Instance) {
    if (!run->WG) run->WG = run->get<WorldGrid>();
    if (run->WG) run->WG->InitGrid(sizeX, sizeY);
  }
  if (ClustersManager::Instance)
    ClustersManager::Instance->GenerateClusters({0, 0}, {sizeX, sizeY});
}

// --- Rooms and what joins them ---

bool Generation::TryGenerateWalls() {
  wideCorridors = false;
  chooseSize(*this);
  occupieds = {sizeX, sizeY};
  PrepareGrids();
  // A given map keeps its cells, and the steps for rooms and corridors are skipped.
  if (!WasGetBoolMap) {
    floor = std::make_shared<Floor>(sizeX, sizeY);
    rooms.clear();
    secretRoomsArray.clear();
    // An exception while placing or joining counts as one more failed attempt and does not end the
    // game.
    try {
      if (!PlaceRooms() || !JoinRooms()) {
        RestartGeneration();
        return false;
      }
      TryAddSecretRoom();
    } catch (const std::exception& e) {
      engine::log::warning(std::string("Rooms could not be joined: ") + e.what(), this);
      RestartGeneration();
      return false;
    }
  }
  if (ClustersManager::Instance && floor) ClustersManager::Instance->NormalizeClusters(*floor);
  return true;
}

// Stops after enough rooms or after too many failures, whichever comes first. Fewer rooms than
// wanted are accepted, but none at all is a failure.
bool Generation::PlaceRooms() {
  // Refilled only when empty, so rooms that this object has used up stay out of the list.
  if (_currentManualRooms.empty()) _currentManualRooms = AllManualRooms;
  _currentPriorityRooms_Enter = priorityRooms_Enter;
  // Decided before any room is taken, so it stays true when the list runs out later.
  manualRoomsGeneration = !_currentManualRooms.empty();
  const GenerationManager& settings = *GenerManager;
  for (int built = 0, failed = 0; built < settings.roomsCount && failed < settings.failsMax;) {
    // With a chance of 1 the floor is meant to consist of hand-made rooms. Without this break,
    // plain ones would fill the remaining places.
    if (changeOfManualRoom == 1 && _currentPriorityRooms_Enter.empty() &&
        _currentManualRooms.empty())
      break;
    ++(GenerateRoom() ? built : failed);
  }
  return !rooms.empty();
}

bool Generation::JoinRooms() {
  // One row and one column for each room, so the rooms must be complete before this.
  Graph = {int(rooms.size()), int(rooms.size())};
  if (!manualRoomsGeneration) {
    GenerateCorridors();
    return true;
  }
  corridors.clear();
  floor->NormalizeMap(allWallsDestroyable);
  // Limits the passes, so that rooms that cannot be joined lead to a restart and not to an endless
  // loop. A floor of 60 x 60 gets 81.
  const int mostPasses = (floor->GetWidth() + floor->GetHeight()) / 2 + 21;
  for (int pass = 1; !IsConnected(); ++pass) {
    GenerateCorridorsCoroutine();
    if (pass == mostPasses) return false;
  }
  // The cells become floor only after all rooms are joined. Corridors of fewer than two cells are
  // left out.
  for (const auto& corridor : corridors)
    if (corridor.size() >= 2)
      for (Vec2 cell : corridor) floor->SetTile(int(cell.x), int(cell.y), TileTypes::floor);
  return true;
}

// Offline, 55 of 100 floors try to get a secret room. Online the first test already returns, so no
// number is drawn.
void Generation::TryAddSecretRoom() {
  if (GameManager::isOnline() || floorRandom().unit() >= 0.55f) return;
  _currentSecretRooms = SecretRooms;
  for (int attempt = 0; attempt < 100 && !_currentSecretRooms.empty(); ++attempt) {
    if (!CreateSecretRoom()) continue;
    // Success without an entry in the list leaves nothing to connect.
    if (secretRoomsArray.empty()) return;
    manualRoomsGeneration ? BuildSecretCorridor() : BuildSecretCorridor_Cave();
    BuildSecretRooms();
    return;
  }
}

namespace {

// Stays in the lower three quarters of each axis, which leaves space for the room itself. With an
// offset of 1 and a size of 60 the result is 5 to 44. The caller still has to check the far edge.
Int2 randomCorner(const Generation& floor) {
  const int first = floor.GenerManager->roomsOffset + 4;
  const int x = floorRandom().range(first, floor.sizeX - floor.sizeX / 4);
  const int y = floorRandom().range(first, floor.sizeY - floor.sizeY / 4);
  return {x, y};
}

bool fits(const Generation& floor, const PalaceRoom& room, Int2 corner) {
  // Hand-made rooms keep one cell more to the edge than plain ones.
  const int gap = floor.GenerManager->roomsOffset + 1;
  return corner.x + room.sizeX + gap < floor.sizeX && corner.y + room.sizeY + gap < floor.sizeY;
}

void stamp(Generation& floor, const Ref<PalaceRoom>& room, Int2 corner) {
  floor.BuildManualRoom(room, corner.x, room->sizeX, corner.y, room->sizeY, false);
}

// Whether a rectangle and a gap around it contain nothing but walls and empty cells.
bool isFree(const Floor& floor, Int2 corner, Int2 size, int gap) {
  for (int x = corner.x - gap; x < corner.x + size.x + gap; ++x)
    for (int y = corner.y - gap; y < corner.y + size.y + gap; ++y)
      if (floor.GetTile(x, y) > TileTypes::wall) return false;
  return true;
}

}  // namespace

// Makes one attempt and returns false if it failed, which `PlaceRooms` counts. Priority rooms come
// first, then the story's start and finish, then hand-made rooms by chance, then plain ones.
bool Generation::GenerateRoom() {
  if (!_currentPriorityRooms_Enter.empty()) return BuildPriorityRoom();
  const Int2 corner = randomCorner(*this);
  const int story = (GameManager::Instance ? GameManager::Instance->curDungLvl : 1) - 1;
  if (enableStoryRooms && FileBasedPrefs::GetInt(keys::Endless, 0) == 0 && story >= 0 &&
      story < int(storyModRooms.size())) {
    // A copy, because `BuildStoryRoom` clears `storyModRooms` when it gives up.
    const StoryModeRooms rows = storyModRooms[std::size_t(story)];
    if (rooms.empty() && rows.startRoom_firstVisit)
      return BuildStoryRoom(rows.startRoom_firstVisit, corner);
    // -1 means that no exit room is chosen yet. The finish is placed early, while there is still
    // much free space, and the new room is the last in `rooms`.
    if (customExitRoomIndex == -1 && rows.finishRoom_firstVisit) {
      if (!BuildStoryRoom(rows.finishRoom_firstVisit, corner)) return false;
      customExitRoomIndex = int(rooms.size()) - 1;
      return true;
    }
  }
  // The first room is never one of these, so without a priority or story room the floor begins
  // with a plain one.
  if (manualRoomsGeneration && !rooms.empty() && !_currentManualRooms.empty() &&
      floorRandom().unit() < changeOfManualRoom)
    return TryBuildManualRoom(corner.x, corner.y, false);
  return BuildPlainRoom(corner);
}

// Needs no check for free cells, because this runs before any other room is placed. One success
// empties the list, so a floor gets at most one such room. After 51 misses the list stays, and the
// next call tries again.
bool Generation::BuildPriorityRoom() {
  for (int attempt = 0; attempt < 51; ++attempt) {
    bool once;
    int index;
    const auto room = ManualRoomChances::GetRandomItem(_currentPriorityRooms_Enter, once, index);
    if (!room) {  // no room is allowed on this floor
      _currentPriorityRooms_Enter.clear();
      return false;
    }
    const Int2 corner = randomCorner(*this);
    if (!fits(*this, *room, corner)) continue;
    stamp(*this, room, corner);
    _currentPriorityRooms_Enter.clear();
    // The same room must not come up a second time as an ordinary one.
    std::erase_if(_currentManualRooms, [&](const auto& other) { return other.ManualRoom == room; });
    if (ignoreStairs) customExitRoomIndex = int(rooms.size()) - 1;
    return true;
  }
  engine::log::error("CAN'T CREATE PRIORITY ROOM (START)", this);
  storyModRooms.clear();
  return false;
}

bool Generation::BuildStoryRoom(Ref<PalaceRoom> room, Int2 corner) {
  const Int2 size{room->sizeX, room->sizeY};
  // Tries the given corner first and then up to 101 random ones.
  for (int position = 0; position < 102; ++position, corner = randomCorner(*this)) {
    if (!fits(*this, *room, corner)) continue;
    if (!isFree(*floor, corner, size, GenerManager->roomsOffset + 1)) continue;
    stamp(*this, room, corner);
    return true;
  }
  engine::log::error("CAN'T CREATE STORY ROOM (START)", this);
  // Without story rooms, later calls go on to hand-made and plain rooms and do not repeat this
  // search.
  storyModRooms.clear();
  return false;
}

bool Generation::BuildPlainRoom(Int2 corner) {
  // 4 to 8 cells, usually 4 to 6
  auto side = [] {
    const int length = floorRandom().range(4, 7);
    // The extra is 0 in four of six draws, as -3 to 0 all give 0. A length of 6 with an extra of 2
    // makes the longest side, 8.
    return length + std::max(floorRandom().range(-3, 3), 0);
  };
  const int width = side(), height = side(), gap = GenerManager->roomsOffset;
  if (gap + width + corner.x >= sizeX || gap + height + corner.y >= sizeY) return false;
  if (!isFree(*floor, corner, {width, height}, gap)) return false;
  floor->FillArea(corner.x, width, corner.y, height, TileTypes::floor);
  rooms.push_back(std::make_shared<Room>(corner.x, width, corner.y, height));
  return true;
}

bool Generation::TryBuildManualRoom(int x, int y, bool caveType) {
  bool once;
  int index;
  const auto room = ManualRoomChances::GetRandomItem(_currentManualRooms, once, index);
  // Rooms with a hidden zone are left out of shared games.
  if (!room || (room->hiddenZone && GameManager::isOnline())) return false;
  const Int2 corner{x, y}, size{room->sizeX, room->sizeY};
  if (!fits(*this, *room, corner)) return false;
  if (!isFree(*floor, corner, size, GenerManager->roomsOffset + 1)) return false;
  BuildManualRoom(room, x, size.x, y, size.y, caveType);
  if (!once && !allManualRoomsUnique) return true;
  // The room was drawn from this list, so the search finds it. Only its first entry is removed.
  const auto used = std::ranges::find(_currentManualRooms, room, &ManualRoomChances::ManualRoom);
  _currentManualRooms.erase(used);
  return true;
}

void Generation::BuildManualRoom(Ref<PalaceRoom> tempRoom, int x, int width, int y, int height,
                                 bool caveType) {
  const PalaceRoom& model = *tempRoom;
  const bool hides = model.hiddenZone && floorRandom().unit() < model.hiddenZoneChance;
  for (int dx = 0; dx < width; ++dx)
    for (int dy = 0; dy < height; ++dy) {
      // These cells keep what the floor already has there and stay unoccupied, so others may use
      // them.
      if (std::ranges::count(model.emptyTiles, Int2{dx, dy})) continue;
      if (model.GetHiddenZoneTile(dx, dy) == TileTypes::floor)
        floor->SetTile(x + dx, y + dy, TileTypes::floor);
      else if (!hides)
        floor->SetTile(x + dx, y + dy, TileTypes::empty);
      occupy({x + dx, y + dy});
    }
  auto room = std::make_shared<Room>(x, width, y, height);
  room->manualRoom = tempRoom;
  room->hasHiddenZone = hides;
  // A template used twice points to its latest room, while each room keeps its own pointer to the
  // template.
  tempRoom->room = room;
  rooms.push_back(std::move(room));
  if (hides) HideZone(tempRoom, x, width, y, height);
}

void Generation::HideZone(Ref<PalaceRoom> tempRoom, int x, int width, int y, int height) {
  // The zone covers the same rectangle as its room. Its cells are stored in floor coordinates, not
  // in those of the template.
  auto zone = std::make_shared<RoomSecret>(x, width, y, height);
  zone->manualRoom = tempRoom;
  zone->pseudoSecret = true;
  for (int dx = 0; dx < width; ++dx)
    for (int dy = 0; dy < height; ++dy) {
      const TileTypes kind = tempRoom->GetHiddenZoneTile(dx, dy);
      if (kind != TileTypes::hidden && kind != TileTypes::destr) continue;
      floor->SetTile(x + dx, y + dy, kind);
      // Hidden cells form the secret itself, and destroyable ones count as the way into it.
      auto& cells = kind == TileTypes::hidden ? zone->secretTiles : zone->secretTilesCorridor;
      cells.push_back({x + dx, y + dy});
    }
  secretRoomsArray.push_back(std::move(zone));
}

// Digs an L, first along x in the row of `a`, then along y in the column of `b`. From (5, 5) to
// (8, 3) it goes through (6, 5), (7, 5), (8, 5), (8, 4) and (8, 3).
void Generation::CreateCorridor(Room& a, Room& b) {
  const Int2 from{int(a.centerX()), int(a.centerY())}, to{int(b.centerX()), int(b.centerY())};
  const Int2 step{to.x < from.x ? -1 : 1, to.y < from.y ? -1 : 1};
  auto dig = [&](int x, int y, Int2 secondLane) {
    // Where the main lane crosses something that is not empty, such as another room, nothing is
    // dug.
    if (!floor->TileEquals(x, y, TileTypes::empty)) return;
    floor->SetTile(x, y, TileTypes::floor);
    if (wideCorridors) floor->SetTile(x + secondLane.x, y + secondLane.y, TileTypes::floor);
  };
  for (int x = from.x; x != to.x;) dig(x += step.x, from.y, {0, step.y});
  for (int y = from.y; y != to.y;) dig(to.x, y += step.y, {1, 0});
  // A plain pointer, so `b` must live as long as `a` uses it.
  a.neighbour = &b;
}

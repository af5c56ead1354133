// Part of Generation: secret rooms, from their place in the rock to their discovery.
#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/net/session.h"
#include "engine/render/renderer.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/statistics.h"
#include "game/monsters/ai/ai_controller.h"

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using placing::dice;
using Room = GenerationRoom;
using RoomSecret = GenerationRoomSecret;

// --- A place in the rock ---

namespace {

// Calls the function with each cell of the room, first in the template's coordinates, then in the
// floor's.
template <class Function>
void forEachCell(const Room& room, Function function) {
  // x2 and y2 are exclusive here: x1 = 10 and x2 = 14 give columns 10 to 13, which are columns 0
  // to 3 of the template. A hidden zone has inclusive bounds and would lose its last row and
  // column in this loop.
  for (int x = room.x1; x < room.x2; ++x)
    for (int y = room.y1; y < room.y2; ++y) function(Int2{x - room.x1, y - room.y1}, Int2{x, y});
}

// The room is widened by gap cells on each side, and a single match rejects the place.
bool isSolidRock(const Floor& floor, const Room& room, int gap) {
  for (int x = room.x1 - gap; x < room.x2 + gap; ++x)
    for (int y = room.y1 - gap; y < room.y2 + gap; ++y)
      if (floor.TileEqualsOrHidden(x, y, TileTypes::floor)) return false;
  return true;
}

// Cells in the template's emptyTiles keep what the floor has there. The others become hidden if
// they belong to the room itself, or empty if not. This includes the cells of a hidden zone, so
// carveHiddenZone must run afterwards or its tiles would be overwritten.
void carve(Floor& floor, RoomSecret& room) {
  const PalaceRoom& model = *room.manualRoom;
  forEachCell(room, [&](Int2 own, Int2 cell) {
    if (std::ranges::count(model.emptyTiles, own)) return;
    const bool belongs = model.GetHiddenZoneTile(own.x, own.y) == TileTypes::floor;
    floor.SetTile(cell.x, cell.y, belongs ? TileTypes::hidden : TileTypes::empty);
    if (belongs) room.secretTiles.push_back(cell);
  });
}

// Creates the zone. Its walls stay rock until the room around it is found. x2 and y2 are inclusive.
std::shared_ptr<RoomSecret> carveHiddenZone(Floor& floor, const RoomSecret& outer) {
  auto zone = std::make_shared<RoomSecret>();
  // Reversed bounds, so that the first hidden cell replaces all four. Without such a cell, x1
  // stays greater than x2.
  zone->x1 = zone->y1 = 999;
  zone->x2 = zone->y2 = -999;
  zone->manualRoom = outer.manualRoom;
  // Keeps the zone out of the corridor search and out of BuildEnvironment, since it is reached
  // through the room around it.
  zone->pseudoSecret = true;
  forEachCell(outer, [&](Int2 own, Int2 cell) {
    const TileTypes kind = outer.manualRoom->GetHiddenZoneTile(own.x, own.y);
    // These cells separate the zone from its room. They are only recorded here; wallInHiddenZone
    // gives them their breakable wall when the room is found.
    if (kind == TileTypes::destr) zone->secretTilesCorridor.push_back(cell);
    if (kind != TileTypes::hidden) return;
    floor.SetTile(cell.x, cell.y, TileTypes::hidden);
    zone->secretTiles.push_back(cell);
    zone->x1 = std::min(zone->x1, cell.x);
    zone->x2 = std::max(zone->x2, cell.x);
    zone->y1 = std::min(zone->y1, cell.y);
    zone->y2 = std::max(zone->y2, cell.y);
  });
  return zone;
}

}  // namespace

// Makes one attempt at a random place and returns false if it does not fit. Until all checks have
// passed, neither the floor nor secretRoomsArray is changed, so a failed attempt needs no cleaning
// up.
bool Generation::CreateSecretRoom() {
  const int gap = GenerManager->roomsOffset + 2;
  // Starting at gap keeps the widened search of isSolidRock from going below cell 0.
  const int x = dice().range(gap, sizeX - 8), y = dice().range(gap, sizeY - 8);
  bool once;
  int index;
  const auto model = ManualRoomChances::GetRandomItem(_currentSecretRooms, once, index);
  if (!model) return false;
  const auto room = std::make_shared<RoomSecret>(x, model->sizeX, y, model->sizeY);
  if (room->x2 + 2 >= floor->GetWidth() || room->y2 + 2 >= floor->GetHeight()) return false;
  if (!isSolidRock(*floor, *room, gap)) return false;

  secretRoomsArray.push_back(room);
  room->manualRoom = model;
  // The dice are only rolled for templates that have a hidden zone; the others use up no roll.
  room->hasHiddenZone = model->hiddenZone && dice().shareChance(model->hiddenZoneChance);
  model->room = room;
  carve(*floor, *room);
  // The zone directly follows its room in the array. If the room has index 4, the zone has index
  // 5, and ShowSecretRoom can open each by its own index.
  if (room->hasHiddenZone) secretRoomsArray.push_back(carveHiddenZone(*floor, *room));
  // A template that may appear only once leaves the list of candidates, so later attempts cannot
  // pick it again.
  if (once || allManualRoomsUnique)
    _currentSecretRooms.erase(
        std::ranges::find(_currentSecretRooms, model, &ManualRoomChances::ManualRoom));
  return true;
}

// --- The entrance ---

namespace {

// Digs a corridor to the goal. It ends at the first cell beside open floor, because a longer one
// could block other ways. If it finds no floor or meets another secret, it is removed, and the
// function returns false.
bool tryCorridor(Generation& generator, RoomSecret& secret, Room& goal) {
  const Floor& floor = *generator.floor;
  // The corridor cells are added to secretTiles as well as to secretTilesCorridor. This count
  // marks where the room's own cells end, so that both lists can be cut back together.
  const std::size_t ownCells = secret.secretTiles.size();
  const RoomSides side = generator.GetDirectionToRoom(secret, goal);
  RoomSides otherSide;
  bool isNeighbour;
  generator.BuildCorridorFunction(secret, goal, side, otherSide, -1, -1, true, isNeighbour);

  auto& way = secret.secretTilesCorridor;
  const auto mouth = std::ranges::find_if(
      way, [&](Int2 cell) { return floor.HasLineNeighbour(cell.x, cell.y, TileTypes::floor); });
  // Each cell up to and including the mouth must pass. The comparison relies on the order of
  // TileTypes: a value above wall stops the corridor. The test for a missing mouth must come
  // first, because mouth + 1 would otherwise lie beyond the end.
  const bool arrives = mouth != way.end() && std::all_of(way.begin(), mouth + 1, [&](Int2 cell) {
                         return floor.CheckTileContains(cell.x, cell.y, 2) &&
                                floor.GetTile(cell.x, cell.y) <= TileTypes::wall;
                       });
  way.erase(arrives ? mouth + 1 : way.begin(), way.end());
  // With 20 own cells and a corridor of 7 whose mouth is at index 4, 5 corridor cells remain and
  // secretTiles is cut to 25. After a failure it returns to 20, and the next goal starts with
  // clean lists.
  secret.secretTiles.resize(ownCells + way.size());
  // Recorded only for a corridor that arrives, and once for each side.
  if (arrives && !std::ranges::count(secret.neighbourDirections, side))
    secret.neighbourDirections.push_back(side);
  return arrives;
}

void joinToNearestRoom(Generation& floor, RoomSecret& secret) {
  // A copy, so that sorting does not change the order of the floor's rooms.
  auto goals = floor.rooms;
  // Squared distances sort just like real ones. The stable sort keeps rooms at equal distance in
  // their original order, so ties always resolve the same way.
  std::ranges::stable_sort(goals, {}, [&](const auto& room) {
    return (room->Center() - secret.Center()).squaredLength();
  });
  // The nearest room that can be reached wins. If none can, the secret keeps an empty corridor,
  // and BuildSecretRooms passes over it.
  for (const auto& goal : goals)
    if (tryCorridor(floor, secret, *goal)) return;
}

}  // namespace

// Runs after the secret rooms are created and before BuildSecretRooms, which needs the corridors
// found here.
void Generation::BuildSecretCorridor() {
  try {
    for (const auto& secret : secretRoomsArray)
      if (!secret->pseudoSecret) joinToNearestRoom(*this, *secret);
  } catch (const std::exception&) {
    // An exception ends the whole loop: secrets joined before it keep their corridors, later ones
    // get none, and generation goes on.
    engine::log::error(
        fmt::format(
            "<color=red>BuildSecretCorridor error!</color> secretRoomsArray is null: False, "
            "secretRoomsArray count: {}",
            secretRoomsArray.size()),
        this);
  }
}

void Generation::BuildSecretRooms() {
  for (const auto& secret : secretRoomsArray) {
    // No corridor means no entrance, so neither walls nor contents are built for this secret.
    if (secret->secretTilesCorridor.empty()) continue;
    for (const auto& [x, y] : secret->secretTilesCorridor)
      if (floor->HasLineNeighbour(x, y, TileTypes::floor)) floor->SetTile(x, y, TileTypes::destr);
    // In an ordinary secret, the corridor cells are also at the end of secretTiles, so this pass
    // decides their tile again. In a hidden zone the two lists are separate, and the result of the
    // first pass stays.
    for (const auto& [x, y] : secret->secretTiles)
      floor->SetTile(
          x, y, floor->HasNeighbour(x, y, TileTypes::floor) ? TileTypes::destr : TileTypes::hidden);
    if (secret->pseudoSecret) continue;
    BuildEnvironment(*secret, secret->contentRoot);
    // The hidden zone is shown separately, with its own wall.
    secret->manualRoom->hiddenZoneGo = {};
  }
}

// Checks the cell itself and its eight neighbours, and is true as soon as one matches a breakable
// wall.
bool Generation::CheckNearestHidden(int x, int y) const {
  for (int i = x - 1; i <= x + 1; ++i)
    for (int j = y - 1; j <= y + 1; ++j)
      if (floor->TileEqualsOrHidden(i, j, TileTypes::destr)) return true;
  return false;
}

// --- Discovery ---

namespace {

void shakeAtDiscovery() { show::shake(0.15f, 0.2f); }

void playDiscovery(const PalaceRoom* model) {
  if (!SFXController::Instance) return;
  // The room's own sound goes before the shared one.
  const auto clip =
      model && model->sfx_onShow
          ? model->sfx_onShow
          : AssetsContainerManager::shared(&AssetsContainerManager::sfx_event_showSecretRoom);
  if (clip) SFXController::Instance->PlaySFX_Override(clip);
}

void countDiscovery(const PalaceRoom* model) {
  using Statistics = CharacterStatisticDatabase;
  using Kind = Statistics::StatisticTypesChilds;
  // Indexed by the number of _secretType, so the entries must keep the order of that enumeration
  // and cover all its values. Types 1 and 4 both count as chests.
  constexpr Kind bySecretType[] = {Kind::_none, Kind::secrets_chests, Kind::secrets_monsters,
                                   Kind::secrets_altars, Kind::secrets_chests};
  if (const Kind kind = model ? bySecretType[int(model->_secretType)] : Kind::_none;
      kind != Kind::_none)
    Statistics::AddValue_All_Simple(kind, false);
  // The total grows with each discovery, even without a template or for a type that has no counter
  // of its own.
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::foundedSecrets, false);
}

void removeWallObject(Generation& floor, Int2 cell) {
  std::erase(floor.shadowsList, cell);
  // The object is found through the cache, so it must be destroyed before its entry is removed.
  engine::destroy(floor.GetDestroyableWallsCache(cell));
  floor.RemoveDestroyableWallsCache(cell);
}

// Opens all cells of a secret room. Those that the first broken wall left standing must be removed,
// or there would be floor that nobody can walk on.
void openCells(Generation& floor, const RoomSecret& secret) {
  std::vector<Int2> standing;
  for (const auto* cells : {&secret.secretTiles, &secret.secretTilesCorridor})
    for (Int2 cell : *cells) {
      // Tested before the cell becomes floor. A corridor cell that is in both lists is therefore
      // noted only once, because it is already floor the second time.
      if (!floor.floor->TileEquals(cell.x, cell.y, TileTypes::floor)) standing.push_back(cell);
      floor.floor->SetTile(cell.x, cell.y, TileTypes::floor);
    }
  // A second loop, so that the whole room is already floor when the remaining walls are taken
  // down.
  for (Int2 cell : standing) {
    bool openedMore;
    removeWallObject(floor, cell);
    floor.DestroyTileFunction(cell.x, cell.y, openedMore);
    floor.DestroyTile_Shadow(cell.x, cell.y);
  }
  // One delayed shadow update serves all removed walls; if none was left, no update is needed.
  if (!standing.empty()) floor.StartDelayUpdateShadow();
}

// Takes the outer room, not the zone, because the template's coordinates start at the outer room's
// corner. It puts a breakable wall before a zone that is still closed.
void wallInHiddenZone(Generation& floor, const RoomSecret& secret) {
  forEachCell(secret, [&](Int2 own, Int2 cell) {
    if (secret.manualRoom->GetHiddenZoneTile(own.x, own.y) != TileTypes::destr ||
        floor.floor->TileEquals(cell.x, cell.y, TileTypes::floor))  // already open
      return;
    floor.floor->SetTile(cell.x, cell.y, TileTypes::destr);
    removeWallObject(floor, cell);
    floor.TryCreateShadowInPoint(cell.x, cell.y);
  });
}

// Monsters in a secret room do not count for the floor until the room is found.
void wakeMonsters(Generation& floor, const engine::SceneObject& content) {
  if (GameManager::Instance)
    for (const auto& ai : content.getAllInChildren<AIController>())
      GameManager::Instance->AddMob(ai, true);
  // Random monsters are resolved before the spawn points are collected, so the list reflects the
  // result.
  placing::resolve(floor, content.getAllInChildren<RandomMob>());
  // Replaces the list, so the spawning below works with the points of this room only.
  floor.floorMobsTempList = content.getAllInChildren<MobFloorPoint>();
  floor.CreateMobsFromSpawnPoints();
}

}  // namespace

// Opens the secret with this index in secretRoomsArray; an index outside the array is ignored. The
// contents are switched on first, then the cells are opened, and the wall of a hidden zone comes
// last.
void Generation::ShowSecretRoom(int roomIndex, bool shakeCamera) {
  if (roomIndex < 0 || roomIndex >= int(secretRoomsArray.size())) return;
  RoomSecret& secret = *secretRoomsArray[std::size_t(roomIndex)];
  if (secret.x2 == 0) return;
  if (shakeCamera) shakeAtDiscovery();
  playDiscovery(secret.manualRoom.get());
  if (const auto content = secret.contentRoot) {
    content->setActive(true);
    if (const auto room = content->get<PalaceRoom>(); room && room->hiddenZoneGo)
      room->hiddenZoneGo->setActive(true);
    // The flag is cleared below, so a repeated call does not wake the monsters again.
    if (secret.isSecret) wakeMonsters(*this, *content);
  }
  secret.isSecret = false;
  openCells(*this, secret);
  countDiscovery(secret.manualRoom.get());
  // Must follow openCells, since the zone's wall only makes sense once the room before it is open.
  if (secret.hasHiddenZone) wallInHiddenZone(*this, secret);
}

// This overload only fades the covers away; it opens no cells and counts nothing.
void Generation::ShowSecretRoom(const std::vector<Ref<engine::Sprite>>& overlayTiles,
                                bool shakeCamera) {
  start(ShowRoomCoroutine(overlayTiles));
  if (shakeCamera) shakeAtDiscovery();
}

// Takes the list by value, because the routine goes on after its caller has returned and a
// reference could then be dangling.
engine::Routine Generation::ShowRoomCoroutine(std::vector<Ref<engine::Sprite>> overlayTiles) {
  if (overlayTiles.empty() || !overlayTiles[0]) co_return;
  // The first cover sets the pace for all. From an alpha of 1 the steps are 0.82, 0.64, 0.46,
  // 0.28, 0.10 and -0.08, shown as 0, so the fade takes six rounds.
  for (float alpha = overlayTiles[0]->colour.a; alpha > 0;) {
    alpha -= 0.18f;
    for (const auto& cover : overlayTiles) {
      if (!cover) continue;
      cover->colour = {1, 1, 1, std::max(alpha, 0.f)};
      engine::SceneObject& dark = cover->object();
      // Objects are switched off only when their cover is practically invisible, and only if they
      // are tagged for it.
      if (alpha > 0.05f || dark.tag != "HiddenObject") continue;
      dark.setActive(false);
      // Otherwise, players who join later would find it dark again.
      if (engine::net::isShared(dark)) engine::net::destroy(&dark);
    }
    co_await engine::realSeconds(0.02);
  }
}

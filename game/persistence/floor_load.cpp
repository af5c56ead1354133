// DungeonSaving: reading a save, and restoring the floor's cells and secret rooms.
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/furnishing/corner_light.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/monster_level.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/json_helper.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/floor_cells.h"
#include "game/persistence/records.h"

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using engine::Vec2;
using Place = DungeonSaving::Place;
using Prefs = FileBasedPrefs;
using Secret = GenerationRoomSecret;

namespace {

constexpr int widestFloor = 512;  // in cells; larger than any generated floor

// --- Texts ---

std::string textOf(Place place, const char* ofFloor, const char* ofCamp) {
  if (place == Place::Camp) std::swap(ofFloor, ofCamp);
  for (const char* key : {ofFloor, ofCamp})
    for (const std::string prefix : {"", keys::reserve_})
      if (std::string text = Prefs::GetString(prefix + key, ""); !text.empty()) return text;
  return {};
}

template <class Record>
std::vector<Record> listOf(Place place, const char* ofFloor, const char* ofCamp) {
  const std::string text = textOf(place, ofFloor, ofCamp);
  return text.empty() ? std::vector<Record>() : JsonHelper::FromJson<Record>(text);
}

void readRecords(DungeonSaving& into, Place place) {
  into.dung = std::make_shared<Dung>();
  if (std::string error; !engine::json::load(
          *into.dung, textOf(place, keys::dungData_data, keys::staticData_data), &error))
    throw std::invalid_argument("the saved floor cannot be read: " + error);
  into.DO = listOf<DungObject>(place, keys::dungData_objData, keys::staticData_objData);
  into.DO_mob = listOf<DungMob>(place, keys::dungData_mobsData, keys::staticData_mobsData);
  into.DO_traders =
      listOf<DungTrader>(place, keys::dungData_tradersData, keys::staticData_tradersData);
  into.inv = listOf<DungItem>(place, keys::dungData_invData, keys::staticData_invData);
}

// --- Cells ---

void layCells(Generation& generator, const Dung& record) {
  const auto [width, height] = record.floorSize;
  if (std::min(width, height) < 1 || std::max(width, height) > widestFloor || record.floor.empty())
    throw std::invalid_argument("the saved floor has no usable cells");
  generator.floor = std::make_shared<Floor>(width, height);
  generator.sizeX = width;
  generator.sizeY = height;
  generator.PrepareGrids();
  for (const auto& [x, y] : record.floor) generator.floor->SetTile(x, y, TileTypes::floor);
  generator.floor->NormalizeMap(generator.allWallsDestroyable);
  if (ClustersManager::Instance) ClustersManager::Instance->NormalizeClusters(*generator.floor);
}

void recallBuiltCells(Floor& floor, const Dung& record) {
  floor.asBuilt = floor.map;
  for (const auto& [x, y, kind] : record.openedCells)
    if (floor.asBuilt.contains(x, y))
      floor.asBuilt(x, y) = TileTypes(std::clamp(kind, 0, int(TileTypes::hidden)));
  restoreCells(floor, record);
}

void paintTiles(Generation& generator, const Dung& record) {
  const Floor& floor = *generator.floor;
  for (const auto& [x, y, index] : record.customTilesList)
    if (const QD_Tile* tile = TilesDatabase::Instance()->FindTile(index);
        tile && floor.CheckTileContains(x, y))
      generator.DrawTile(x, y, *tile, floor.TileEquals(x, y, TileTypes::floor), true);
}

// --- Secrets ---

// A whole secret room has doors, but a zone is part of another room.
bool isZone(const Secret& secret) {
  return secret.manualRoom && secret.manualRoom->hiddenZoneGo && secret.neighbourDirections.empty();
}

void setBounds(Secret& secret, const DungSecretZone& saved) {
  if (const PalaceRoom* room = secret.manualRoom.get(); room && !secret.pseudoSecret) {
    const Vec2 corner = saved.rootPos - Vec2(Int2{room->sizeX - 1, room->sizeY - 1}) * 0.5f;
    secret.x1 = std::clamp(engine::toIntNearest(corner.x), 0, widestFloor);
    secret.y1 = std::clamp(engine::toIntNearest(corner.y), 0, widestFloor);
    secret.x2 = secret.x1 + room->sizeX;
    secret.y2 = secret.y1 + room->sizeY;
    return;
  }
  const auto [left, right] = std::ranges::minmax(saved.tiles_secret, {}, &Int2::x);
  const auto [low, high] = std::ranges::minmax(saved.tiles_secret, {}, &Int2::y);
  secret.x1 = left.x;
  secret.x2 = right.x;
  secret.y1 = low.y;
  secret.y2 = high.y;
}

// Walls that were broken without finding the secret stay open. The wall of a zone in a secret room
// stays rock until that room is found.
void hideCells(Floor& floor, Secret& secret, const DungSecretZone& saved, bool isInSecretRoom) {
  const auto close = [&](Int2 cell, TileTypes kind) {
    if (!floor.TileEquals(cell.x, cell.y, TileTypes::floor)) floor.SetTile(cell.x, cell.y, kind);
  };
  secret.secretTiles = saved.tiles_secret;
  for (const Int2 cell : saved.tiles_secret) close(cell, TileTypes::hidden);
  for (const Int2 cell : saved.tiles_destr) {
    const bool isAtFloor = floor.HasNeighbour(cell.x, cell.y, TileTypes::floor);
    if (isAtFloor || isInSecretRoom || contains(saved.tiles_secret, cell)) {
      secret.secretTilesCorridor.push_back(cell);
      if (isAtFloor) close(cell, TileTypes::destr);
    } else {
      secret.secretTiles.push_back(cell);
      close(cell, TileTypes::hidden);
    }
  }
}

void addSecret(Generation& generator, const DungSecretZone& saved) {
  const auto secret = std::make_shared<Secret>();
  const int number = saved.manualRoomIndex;
  const auto& rooms = number < 0 ? generator.AllManualRooms : generator.SecretRooms;
  secret->manualRoom = rooms[std::size_t(std::abs(number) - 1)].ManualRoom;
  for (const auto& [isOpen, side] : {std::pair{saved.n, RoomSides::n},
                                     {saved.e, RoomSides::e},
                                     {saved.s, RoomSides::s},
                                     {saved.w, RoomSides::w}})
    if (isOpen && secret->manualRoom) secret->neighbourDirections.push_back(side);
  secret->pseudoSecret = isZone(*secret);
  setBounds(*secret, saved);

  auto& secrets = generator.secretRoomsArray;
  const auto outer = std::ranges::find_if(secrets, [&](const auto& other) {
    return secret->pseudoSecret && !other->pseudoSecret && other->manualRoom == secret->manualRoom;
  });
  const bool isInSecretRoom = outer != secrets.end();
  if (isInSecretRoom) (*outer)->hasHiddenZone = true;
  hideCells(*generator.floor, *secret, saved, isInSecretRoom);
  secrets.push_back(secret);
}

// A hidden doorway without a corridor is a dead end with a chest.
void findDeadEnd(Generation& generator, Secret& secret) {
  const PalaceRoom& room = *secret.manualRoom;
  for (const RoomSides side : {RoomSides::n, RoomSides::e, RoomSides::s, RoomSides::w}) {
    if (!room.chestIfDeadEnd || room.doorOffset(side) < 0) continue;
    const Int2 door = generator.GetDoorPoint(secret, side);
    if (!contains(secret.secretTiles, door) || contains(secret.secretTilesCorridor, door)) continue;
    secret.chestDoor = side;
    return;
  }
}

void furnishRoom(Generation& generator, Secret& secret) {
  findDeadEnd(generator, secret);
  generator.BuildEnvironment(secret, secret.contentRoot);
  secret.manualRoom->hiddenZoneGo = {};  // the zone has its own wall
  if (!secret.chestDoor) return;
  const Int2 door = generator.GetDoorPoint(secret, *secret.chestDoor);
  generator.CreateChestFromWall(door.x, door.y, secret.manualRoom->chestIfDeadEnd,
                                Generation::GetOppositeDirection(*secret.chestDoor), true);
  generator._instancedObjects.back()->setParent(secret.contentRoot);
}

// Everything in a zone stays inactive until it is found.
void furnishZone(Secret& secret, Vec2 position) {
  const auto holder = engine::createObject("HiddenZone");
  holder->setActive(false);
  secret.contentRoot = engine::spawn(secret.manualRoom->hiddenZoneGo, {position}, holder);
  secret.contentRoot->setActive(false);
  holder->setActive(true);
}

void restoreSecrets(Generation& generator, const Dung& record) {
  std::vector<Vec2> positions;
  for (const DungSecretZone& saved : record.hiddenZones) {
    if (saved.tiles_secret.empty() ||
        !DungeonSaving::CanResolveHiddenZoneManualRoom(saved.manualRoomIndex, &generator))
      continue;
    addSecret(generator, saved);
    positions.push_back(saved.rootPos);
  }
  // Skips zones that already got their content with their room.
  for (std::size_t i = 0; i < positions.size(); ++i) {
    Secret& secret = *generator.secretRoomsArray[i];
    if (!secret.manualRoom || secret.contentRoot) continue;
    if (secret.pseudoSecret)
      furnishZone(secret, positions[i]);
    else
      furnishRoom(generator, secret);
  }
}

}  // namespace

bool DungeonSaving::CanResolveHiddenZoneManualRoom(int manualRoomIndex, Ref<Generation> generator) {
  if (manualRoomIndex == 0 || !generator) return false;
  return manualRoomIndex < 0 ? manualRoomIndex >= -std::ssize(generator->AllManualRooms)
                             : manualRoomIndex <= std::ssize(generator->SecretRooms);
}

void DungeonSaving::LoadFloor() {
  if (!GM) GM = GameManager::Instance;
  if (!Gen) Gen = GenerationManager::Instance;
  const Place place = GM->BossArena && HasStaticPrefs(false) ? Place::Camp : Place::Floor;
  if (place == Place::Floor && !HasSavePrefs(false))
    return engine::log::warning("I DONT SEE SAVES");
  readRecords(*this, place);
  GM->location = Locations(dung->location);
  using engine::texts::isBlank;
  if (isBlank(Prefs::GetString(keys::prevLocation, "")) && !isBlank(dung->locationName))
    Prefs::SetString(keys::prevLocation, dung->locationName);
  if (dung->staticLocation) return;

  // A floor that was saved on its stairs keeps its own depth.
  GM->curDungLvl = std::clamp(dung->deep, 1, deepestFloor);
  Prefs::SetInt(keys::curDeep, GM->curDungLvl);
  Gen->mapType = c::MapTypes(dung->locationGen);
  Generation& generator = *Gen->GEN;
  layCells(generator, *dung);
  restoreSecrets(generator, *dung);
  // Needed again, because hidden cells are no longer empty, so more rock can be dug.
  generator.floor->NormalizeMap(generator.allWallsDestroyable);
  recallBuiltCells(*generator.floor, *dung);
  generator.BuildFloor(*generator.floor, true);
  CornerLight::restore(dung->cornerLights);
  generator.BuildDecorations(true);
  paintTiles(generator, *dung);
  restoreGround(generator, *dung);
}

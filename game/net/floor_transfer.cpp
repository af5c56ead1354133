// DungeonNetworkManager: sending the host's floor to the others.
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/shrines.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/net/character_net_controller.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/ui/hud/minimap.h"

using engine::Ref;
using engine::Vec2;
using engine::texts::isBlank;

namespace {

constexpr int farthestStart = 100;  // initial value when searching for the first cell
constexpr char rock = '0', ground = '1', dug = '2';

Ref<Generation> generator() {
  return GenerationManager::Instance ? GenerationManager::Instance->GEN : nullptr;
}

bool hasFloorToSend() {
  return !LobbyManager::CheckStaticLocation() && generator() && generator()->floor;
}

// Dug cells are not part of the original floor. Otherwise, water could appear there.
void rememberBuilt(Generation& generator, const std::vector<Vec2>& dugCells) {
  if (!generator.floor) return;
  Floor built = *generator.floor;
  for (const Vec2 cell : dugCells) built.SetTile(int(cell.x), int(cell.y), c::TileTypes::empty);
  built.NormalizeMap(generator.allWallsDestroyable);
  generator.floor->asBuilt = built.map;
}

std::vector<std::string> split(const std::string& text) {
  std::vector<std::string> pieces;
  std::size_t begin = 0;
  for (std::size_t end; (end = text.find(':', begin)) != text.npos; begin = end + 1)
    pieces.push_back(text.substr(begin, end - begin));
  pieces.push_back(text.substr(begin));
  return pieces;
}

}  // namespace

// --- The host ---

void DungeonNetworkManager::SendDungeon() {
  stop(sending);
  sending = start(sendFloor());
}

engine::Routine DungeonNetworkManager::sendFloor() {
  if (!net::isHost() || !isAttached()) co_return;
  ResetMapParams();
  if (!hasFloorToSend()) co_return;
  co_await engine::realSeconds(0.2);
  if (!hasFloorToSend()) co_return;  // everybody has moved on
  writeFloor();
  SendDungeonSurfaces();
  co_await engine::realSeconds(0.2);
  state().DungeonUpdated();
}

void DungeonNetworkManager::withdrawFloor() {
  stop(sending);
  ResetMapParams();
}

void DungeonNetworkManager::noteOpenWall() {
  if (net::isHost() && isAttached() && isFloorComplete()) writeFloor();
}

void DungeonNetworkManager::writeFloor() {
  int sizeX = 0, sizeY = 0, startX = 0, startY = 0;
  const std::vector<std::string> rows = split(CreateDungString(sizeX, sizeY, startX, startY));
  DungeMapStringArray& map = state().DungeonMap;
  // The last text takes all remaining rows.
  const std::size_t last = std::size_t(map.Map.length()) - 1;
  for (std::size_t i = 0; i <= last; ++i) {
    std::string row = i < rows.size() ? rows[i] : "";
    for (std::size_t more = last + 1; i == last && more < rows.size(); ++more)
      if (!rows[more].empty()) row += ":" + rows[more];
    map.Map[int(i)](row);
  }
  map.SizeX(sizeX);
  map.SizeY(sizeY);
  map.MinX(startX);
  map.MinY(startY);
}

std::string DungeonNetworkManager::CreateDungString(int& sizeX, int& sizeY, int& startX,
                                                    int& startY) const {
  const Floor& floor = *generator()->floor;
  const Floor built = floor.beforeDigging();
  const Grid<bool> cells = floor.GetBoolMap();
  int endX = 0, endY = 0;
  sizeX = cells.width();
  sizeY = cells.height();
  startX = startY = farthestStart;
  for (int x = 0; x < sizeX; ++x)
    for (int y = 0; y < sizeY; ++y) {
      if (!cells(x, y)) continue;
      startX = std::min(startX, x);
      startY = std::min(startY, y);
      endX = std::max(endX, x);
      endY = std::max(endY, y);
    }
  std::string rows;
  for (int x = startX; x <= endX; ++x) {
    for (int y = startY; y <= endY; ++y)
      rows += !cells(x, y) ? rock : built.TileEquals(x, y, c::TileTypes::floor) ? ground : dug;
    rows += ':';
  }
  return rows;
}

void DungeonNetworkManager::SendDungeonSurfaces() {
  const std::vector<PaintedTile>& painted = generator()->floor->customTilesList;
  auto& surfaces = state().Surfaces.SurfacesList;
  for (int i = 0; i < surfaces.length(); ++i) {
    const PaintedTile tile = i < std::ssize(painted) ? painted[std::size_t(i)] : PaintedTile{};
    surfaces[i]({float(tile.x), float(tile.y), float(tile.z)});
  }
}

void DungeonNetworkManager::SetSpawnPosition(Vec2 position) {
  if (isAttached()) state().DungeonMap.SpawnPosition(engine::Vec3(position));
  SetStartPoint(position);
  noteReturn(false, false);
}

void DungeonNetworkManager::noteReturn(bool isResumed, bool wasCleared) {
  if (!isAttached()) return;
  state().IsResumed(isResumed);
  state().WasCleared(wasCleared);
}

void DungeonNetworkManager::SetStartPoint(Vec2 position) {
  if (isAttached()) state().StartPoint(engine::Vec3(position));
}

void DungeonNetworkManager::ResetMapParams() {
  if (!isAttached()) return;
  DungeMapStringArray& map = state().DungeonMap;
  map.Map[0]("");
  for (net::Int* value : {&map.SizeX, &map.SizeY, &map.MinX, &map.MinY}) (*value)(0);
}

// Heroes who do not exist yet appear there anyway. Those who have arrived may move on while others
// are still awaited.
engine::Routine DungeonNetworkManager::WaitForHeroes(Vec2 start) {
  constexpr float near = 10;  // squared distance
  const auto isAwaited = [start](const Ref<LobbyPlayer>& player) {
    return player && player->isAttached() && player->NetCharacter &&
           (Vec2(player->NetCharacter->object().position()) - start).squaredLength() > near;
  };
  std::vector<Ref<LobbyPlayer>> awaited = LobbyPlayer::all();
  do {
    co_await engine::nextPhysicsStep();
    std::erase_if(awaited, [&](const auto& player) { return !isAwaited(player); });
  } while (!awaited.empty());
}

// --- The guests ---

void DungeonNetworkManager::OnGetDungeon() {
  // The host may send the floor again for another player. This game must not start it again.
  if (net::isHost() || (GenerationManager::Instance && GenerationManager::Instance->WasGenerated()))
    return;
  const DungeMapStringArray& map = state().DungeonMap;
  engine::log::info("!!! OnGetDungeon (sizeX: " + std::to_string(map.SizeX()) +
                    ", sizeY: " + std::to_string(map.SizeY()) +
                    ", map length: " + std::to_string(map.Map.length()) + ")");
  stop(receiving_);
  receiving_ = start(WaitAllDungData());
}

// Does not check MinX and MinY, which may be 0 on a complete floor.
bool DungeonNetworkManager::isFloorComplete() const {
  const DungeMapStringArray& map = state().DungeonMap;
  return !isBlank(map.Map[0]()) && map.SizeX() != 0 && map.SizeY() != 0;
}

engine::Routine DungeonNetworkManager::WaitAllDungData() {
  do {
    do co_await engine::frameEnd();
    while (!isFloorComplete());
    co_await engine::realSeconds(0.5);
  } while (!isFloorComplete());  // the host may have started to send it again
  DungeMapStringArray& map = state().DungeonMap;
  std::vector<Vec2> cells, dugCells;
  int x = map.MinX();
  for (net::Text& element : map.Map)
    for (const std::string& row : split(element())) {
      for (std::size_t y = 0; y < row.size(); ++y) {
        const Vec2 cell(float(x), float(map.MinY() + int(y)));
        if (row[y] == ground || row[y] == dug) cells.push_back(cell);
        if (row[y] == dug) dugCells.push_back(cell);
      }
      ++x;
    }
  if (!generator()) co_return;                                          // the scene has ended
  if (!state().IsResumed()) MinimapFowController::ClearSavedMinimap();  // the last floor's map
  generator()->SetFloorFromServer(map.SizeX(), map.SizeY(), cells);
  rememberBuilt(*generator(), dugCells);
  placeOwnHeroes();
  OnGetDungeonSurfaces();
  // Otherwise, the guest would get the reward for clearing the floor again.
  if (GameManager& run = *GameManager::Instance; state().WasCleared() && !run.floorWasCleared) {
    run.floorWasCleared = true;
    run.CreateDirArrow();
    run.PIM->CharacterStats_ShowHeal(ownSide_.offersHeal);
    run.PIM->CharacterStats_ShowPortal(ownSide_.offersPortal);
  }
}

void DungeonNetworkManager::saveOwnSide() {
  const Offers& own = GameManager::Instance->PIM->offers[0];
  ownSide_ = {true, own.mayHeal, own.mayOpenPortal, {}};
  for (const auto& statue : engine::findAll<UO_SacrificeCompanion>())
    if (statue->finished) ownSide_.statues.emplace_back(statue->object().position());
  if (MinimapFowController::Instance) MinimapFowController::Instance->SaveMinimap();
}

void DungeonNetworkManager::restoreOwnSide(UO_SacrificeCompanion& statue) {
  constexpr float near = 0.1f;
  const Vec2 here = statue.object().position();
  const auto isHere = [&](Vec2 place) { return distance(place, here) < near; };
  if (!statue.finished && std::ranges::any_of(ownSide_.statues, isHere)) statue.finish();
}

Vec2 DungeonNetworkManager::besideFriends(Vec2 start, Vec2 otherwise) {
  const auto self = Instance ? Instance->Player_Mine() : Ref<LobbyPlayer>();
  if (!self) return otherwise;
  return GameManager::Instance->besideStart(start, self->GetIndex(), otherwise);
}

void DungeonNetworkManager::placeOwnHeroes() {
  constexpr float near = 4;  // squared distance
  for (const Ref<LobbyPlayer>& player : lobbyPlayers) {
    if (!player || !player->isOwner() || !player->NetCharacter) continue;
    engine::SceneObject& hero = player->NetCharacter->object();
    const Vec2 start = SpawnPosition();
    if ((Vec2(hero.position()) - start).squaredLength() <= near) continue;
    hero.position(start);
    if (CameraController::Instance) CameraController::Instance->HardUpdatePosition(start);
    player->ChangeColor();
  }
}

void DungeonNetworkManager::OnGetDungeonSurfaces() {
  const auto floor = generator();
  for (net::Vector& element : state().Surfaces.SurfacesList) {
    const engine::Vec3 tile = element();
    if (tile == engine::Vec3{}) continue;
    const int x = int(tile.x), y = int(tile.y);
    if (const QD_Tile* look = TilesDatabase::Instance()->FindTile(int(tile.z)))
      floor->DrawTile(x, y, *look, floor->floor->TileEquals(x, y, c::TileTypes::floor), true);
  }
}

int DungeonNetworkManager::MapSizeX() const {
  return isAttached() ? state().DungeonMap.SizeX() : 0;
}

Vec2 DungeonNetworkManager::SpawnPosition() const {
  return isAttached() ? Vec2(state().DungeonMap.SpawnPosition()) : Vec2{999, 0};
}

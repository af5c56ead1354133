#include "engine/core/log.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/net/run_events.h"
#include "game/persistence/policy.h"

using engine::Vec2;
namespace scenes = engine::scenes;

namespace {

using Policy = DungeonSaveLoadPolicy;

constexpr const char* loadingScreen = Policy::LoadingScreenSceneName;
constexpr int mostRetries = 5;
constexpr int widestSharedFloor = 255;  // in cells; the most that a host can send

// Returns the scene to go to if a floor cannot be built.
std::string fallbackScene() {
  std::string name;
  for (const char* key : {keys::prevLocation, keys::prevLoc_temp, keys::loc})
    if (name.empty()) name = FileBasedPrefs::GetString(key, "");
  const bool found = !name.empty() && scenes::loaded(name);
  engine::log::info("try restart in location: " + name);
  engine::log::info(std::string("GetSceneByName: ") + (found ? "True" : "False"));
  if (found) return name;
  return !name.empty() && scenes::loaded("floor_" + name) ? "floor_" + name : "_shop";
}

// Returns the scene for another attempt. Offline, this is the loading screen, which then loads the
// floor. In a shared game, it would take guests to the place where they last played alone.
std::string sceneForRetry() {
  const std::string name = Generation::GetActiveSceneName();
  if (engine::net::connected() ||
      !Policy::ShouldRetryGenerationViaLoadingScreen(scenes::exists(loadingScreen)))
    return name;
  if (!name.empty()) FileBasedPrefs::SetString(keys::sceneName, name);
  return loadingScreen;
}

}  // namespace

std::string Generation::GetActiveSceneName() {
  return Policy::ResolveActiveDungeonSceneName(scenes::active()->name(),
                                               FileBasedPrefs::GetString(keys::sceneName, ""));
}

void Generation::RestartGeneration() {
  engine::log::info("!!! <color=red>RestartGeneration!</color> fails: " +
                        std::to_string(FileBasedPrefs::GetInt(keys::genFails, 0)),
                    this);
  restarted = true;
  stopAllRoutines();
  start(RestartGenerationCoroutine());
}

engine::Routine Generation::RestartGenerationCoroutine() {
  const int fails = FileBasedPrefs::GetInt(keys::genFails, 0);
  co_await engine::frameEnd();
  if (GenerationManager::Instance) GenerationManager::Instance->WasGenerated(true);
  const bool givesUp = fails >= mostRetries;
  FileBasedPrefs::SetInt(keys::genFails, givesUp ? 0 : fails + 1);
  if (const auto shared = DungeonNetworkManager::Instance) shared->withdrawFloor();
  engine::net::loadScene(givesUp ? fallbackScene() : sceneForRetry());
}

// --- Guests of a shared game ---

engine::Routine Generation::WaitWhileFloorGenerate(bool waitFloor) {
  co_await engine::nextFrame();
  if (waitFloor) co_await ReceiveFloor();
  const auto manager = GenerationManager::Instance;
  Vec2 target = manager->customCharacterPosition;
  if (!manager->useCustomCP || target == Vec2{}) {
    auto isKnown = [] {
      const auto net = DungeonNetworkManager::Instance;
      return net && net->MapSizeX() != 0 && net->SpawnPosition().x != 999;
    };
    while (GameManager::isOnline() && !isKnown()) co_await engine::realSeconds(0.2);
    if (!isKnown()) co_return;  // the host has left
    target = DungeonNetworkManager::Instance->SpawnPosition();
  }
  const Vec2 point = DungeonNetworkManager::besideFriends(
      target, GameManager::Instance->GetPositionAround(target, 0.5f, 1.5f, 0));
  CreateCharacter(point.x, point.y, true);
  // `CreateCharacter` does not move a hero who already stands near the start, among friends.
  if (const auto hero = soleHero()) hero->object().position(point);
  manager->SetStairsForced();
  manager->WasGenerated(true);
  later("UpdateShadow", 0.05, [this] { UpdateShadow(); });
}

engine::Routine Generation::ReceiveFloor() {
  const std::string scene = GetActiveSceneName();
  co_await engine::realSeconds(0.1);
  if (LobbyManager::CheckStaticLocation(scene)) co_return;
  int checks = 0;
  while (!floor || floor->GetWidth() == 0) {
    if (!GameManager::isOnline()) co_return;
    ++checks;
    co_await engine::realSeconds(0.1);
    if (checks < 61) continue;
    GlobalEventListener_Dungeon::SendEvent_ForceDungRequest();
    checks = -50;
  }
  sizeX = floor->GetWidth();
  sizeY = floor->GetHeight();
  PrepareGrids();
  if (storeDestrData) objectsOnWallCache.emplace();  // so that lamps can fall with their walls
  floor->NormalizeMap(allWallsDestroyable);
  if (floor->asBuilt.width() == 0) floor->asBuilt = floor->map;
  BuildFloor(*floor, true);
  PaintSurfaces();
  if (ClustersManager::Instance) ClustersManager::Instance->NormalizeClusters(*floor);
}

namespace {

// Returns null if the floor is empty or larger than any that a host can send.
std::shared_ptr<Floor> sharedFloor(int width, int height) {
  if (std::min(width, height) > 0 && std::max(width, height) <= widestSharedFloor)
    return std::make_shared<Floor>(width, height);
  engine::log::error("The host sent a floor of " + std::to_string(width) + " x " +
                     std::to_string(height) + " cells");
  return {};
}

void takeDepthOfHost() {
  if (const auto host = DungeonNetworkManager::Instance)
    GameManager::SetCurDungLvlIfCan(host->FloorDeep());
}

}  // namespace

void Generation::SetFloorFromServer(int width, int height, const std::vector<Vec2>& positions) {
  engine::log::info("Generate : GET SetFloorFromServer", this);
  const auto received = sharedFloor(width, height);
  if (!received) return;
  received->SetPositionsArray(positions);
  floor = received;
  takeDepthOfHost();
}

// The bytes are width, height, and for each cell, row by row, 1 if it is floor and 0 if not.
void Generation::SetFloorFromServer(const std::vector<std::uint8_t>& bytes) {
  engine::log::info("Generate : GET SetFloorFromServer", this);
  const std::span cells = std::span(bytes).subspan(std::min<std::size_t>(bytes.size(), 2));
  if (bytes.size() < 2 || cells.size() != std::size_t(bytes[0]) * bytes[1] ||
      std::ranges::any_of(cells, [](std::uint8_t cell) { return cell > 1; })) {
    engine::log::error("The host sent something that is no floor", this);
    return;
  }
  const auto received = sharedFloor(bytes[0], bytes[1]);
  if (!received) return;
  Grid<bool> walkable(bytes[0], bytes[1]);
  for (int i = 0; i < int(cells.size()); ++i)
    walkable(i % bytes[0], i / bytes[0]) = cells[std::size_t(i)];
  received->SetBoolMap(walkable);
  floor = received;
  takeDepthOfHost();
}

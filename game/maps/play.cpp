#include "game/maps/play.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/type.h"
#include "engine/physics/collider.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/surfaces.h"
#include "game/editor/core/editor_tile.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/maps/file/map_io.h"
#include "game/maps/model/map_model.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"

COMPONENT(CustomMapManager, gridController, tilemap_FloorPrefab, tilemap_Walls, shadowsColliders,
          shadowsTiles, shadowTilePrefab, characters, tilesDatabase, allTiles, appearance_water,
          _scenarioUiCanvasRoot, _scenarioCustomMenuPanelPrefab, _scenarioCustomMenuButtonPrefab)

using engine::Ref;
using engine::SceneObject;
using engine::Tilemap;
using engine::Vec2;

namespace {

Ref<CustomMapManager> current;

std::vector<QuarrydeepMap::TileRef> paletteOf(const Ref<TilesDatabase>& database) {
  std::vector<QuarrydeepMap::TileRef> palette;
  for (const QD_Tile& tile : TilesDatabaseExtensions::GetTilesList(database))
    palette.push_back(std::make_shared<QD_Tile>(tile));
  std::ranges::stable_sort(palette, {}, [](const auto& tile) { return tile->index; });
  return palette;
}

// Whoever walks on the layer feels what it is made of.
void addSurface(SceneObject& layer, const QuarrydeepMap::LayerData& data) {
  layer.add<engine::CompositeCollider>().isTrigger(true);
  auto& surface = layer.add<TilemapTrigger_CustomMoveSpeed>();
  surface.useCustomSpeed = true;
  surface.surfaceType = data.layerType;
  surface.customSpeed = data.speedModifier;
}

void addWater(Tilemap& layer, const TilemapTrigger_CustomAppearance& model) {
  auto& look = layer.object().add<TilemapTrigger_CustomAppearance>();
  look.showHeadOnly = model.showHeadOnly;
  look.stepsAfterExitTime = model.stepsAfterExitTime;
  look.customStepsParticles = model.customStepsParticles;
  look.customStepsParticles_AfterExit = model.customStepsParticles_AfterExit;
}

}  // namespace

Ref<CustomMapManager> CustomMapManager::Current() { return current; }

void CustomMapManager::started() {
  tilemap_Floor.clear();
  std::ranges::stable_sort(allTiles, {}, [](const auto& tile) { return tile->index; });
  LoadCustomMap(FileBasedPrefs::GetString(keys::customMapDATA, ""));
}

// --- The map ---

void CustomMapManager::LoadCustomMapFromFile(const std::string& path) {
  LoadCustomMap(engine::files::read(path).value_or(""));
}

void CustomMapManager::LoadCustomMap(const std::string& mapJSON) {
  if (current == Ref(this)) current = {};
  std::shared_ptr<QDMapFile> file;
  if (std::string error; !QDMapFileSerialization::TryDeserializeFromJson(mapJSON, file, error))
    return engine::log::error("[CustomMapManager] customMapDATA / .qdm v2: " + error);
  CurrentMap = QDMapFileSerialization::LoadQuarrydeepMapFromQdmFile(file.get(), mapJSON);
  if (!CurrentMap)
    return engine::log::error(
        "[CustomMapManager] Не удалось построить QuarrydeepMap из валидного .qdm JSON.");
  current = this;
  if (!loadTiles())
    return engine::log::error(
        "[CustomMapManager] Нет палитры тайлов: укажи tilesDatabase (предпочтительно) или legacy "
        "allTiles.");
  for (int i = 0; i < CurrentMap->LayersCountCurrent(); ++i)
    tilemap_Floor.push_back(makeFloorLayer(i));
  CurrentMap->RedrawMap(tilemap_Walls, tilemap_Floor,
                        allTiles.empty() ? Ref<InEditor_Tile>() : allTiles[0]);
  CurrentMap->GenerateShadows(shadowsTiles, shadowTilePrefab);
  start(GenerateShadow_Delay());
  start(SpawnPlayerAndFinishMapLoad());
}

bool CustomMapManager::loadTiles() {
  if (const auto palette = paletteOf(tilesDatabase); !palette.empty())
    CurrentMap->LoadMapFromWrapper(palette);
  else if (!allTiles.empty())
    CurrentMap->LoadMapFromWrapper(allTiles);
  else
    return false;
  return true;
}

// Cells are centred on whole coordinates, so the layers stand at the origin.
Ref<Tilemap> CustomMapManager::makeFloorLayer(int index) {
  const QuarrydeepMap::LayerData& data = *CurrentMap->layersData.at(std::size_t(index));
  const auto parent = tilemap_Walls->object().parent();
  if (!data.canMove && !gridController)
    engine::log::error(
        "[CustomMapManager] gridController не задан — нужен префаб movement obstacles для слоя без "
        "canMove.");
  const bool isObstacle = !data.canMove && gridController;
  const Ref<Tilemap> map = isObstacle ? gridController->InstantiateMovementObstacleLayer(parent)
                                      : engine::spawn(tilemap_FloorPrefab, parent)->get<Tilemap>();
  map->object().name = "TileMap_Floor [" + std::to_string(index) + "]: " + data.layerID;
  map->object().localPosition({0, 0, 1 - 0.5f * float(index)});
  map->order = data.layerIndex;
  if (data.layerType != FloorSurfaceTypes::Ground || data.speedModifier != 1)
    addSurface(map->object(), data);
  if (data.layerType == FloorSurfaceTypes::Water) {
    if (appearance_water) addWater(*map, *appearance_water);
    map->sortingLayer = engine::SortingLayer::Environment;
    map->order = 100;
  }
  return map;
}

// The outlines of walls are there once physics has seen their tiles. A map may have no walls.
engine::Routine CustomMapManager::GenerateShadow_Delay() {
  const auto walls = tilemap_Walls->object().get<engine::CompositeCollider>();
  do co_await engine::nextPhysicsStep();
  while (walls->paths().empty() && tilemap_Walls->usedCells().size.x > 0);
  CurrentMap->GenerateShadowPolygons(
      tilemap_Walls, shadowsColliders,
      CurrentMap->scenarioData.MapSettings().environmentSettings.GetNormalizedAmbientColor());
  const auto run = GameManager::Instance;
  if (run && run->WG)
    run->WG->GenerateCustomGrid(3, 3, CurrentMap->SizeX() + 3, CurrentMap->SizeY() + 3);
  co_await engine::nextPhysicsStep();
  if (run)
    for (const auto& monster : std::vector(run->mobsAI))
      if (monster) monster->OverlapTargets(false);
}

// --- Who and what stands on it ---

engine::Routine CustomMapManager::SpawnPlayerAndFinishMapLoad() {
  InstantiateCharacter();
  CurrentMap->LoadObjects(false);
  CurrentMap->LoadCreatures(false);
  CurrentMap->LoadPrefabs(false);
  ApplySpawnZoneRuntimeColliderState();
  CurrentMap->connectionsData.LoadConnections();
  InitializeScenarioRuntime();
  co_return;
}

void CustomMapManager::InitializeScenarioRuntime() {
  if (!scenarioRuntime) scenarioRuntime = get<QD_ScenarioRuntime>();
  if (!scenarioRuntime) scenarioRuntime = &object().add<QD_ScenarioRuntime>();
  EnsureScenarioCustomMenuController(scenarioRuntime);
  scenarioRuntime->Initialize(CurrentMap);
  scenarioRuntime->ApplyTestModeDebugSettings(
      &CurrentMap->scenarioData.MapSettings().debugSettings);
}

void CustomMapManager::NotifyUsableObjectInteracted(const std::string& objectUniqueId) {
  if (scenarioRuntime && !objectUniqueId.empty())
    scenarioRuntime->ReportObjectInteracted(objectUniqueId);
}

void CustomMapManager::NotifyPlayerRespawned(
    const Ref<Character>& character,
    const QD_CustomMapRulesRespawnEventValues::Snapshot& snapshot) {
  if (scenarioRuntime) scenarioRuntime->ReportPlayerRespawned(character, snapshot);
}

void CustomMapManager::ApplySpawnZoneRuntimeColliderState() {
  for (const auto& zone : engine::findAll<QD_ScenarioZone>(SceneObject::Inactive::Include))
    zone->ApplyRuntimeTriggerColliderState();
}

void CustomMapManager::InstantiateCharacter() {
  float angle = 0;
  const Vec2 at = CurrentPlayerSpawnPosition = GetSafeSpawnPosition(angle);
  const auto chosen = CharacterClasses(FileBasedPrefs::GetInt(keys::curChar, 0));
  const auto model = std::ranges::find_if(characters, [&](const Ref<SceneObject>& hero) {
    return hero && hero->get<Character>()->charClass == chosen;
  });
  if (model == characters.end())
    return engine::log::error(
        "[CustomMapManager] Invalid character prefab index after start settings resolve.");
  const auto hero = engine::spawn(*model, {engine::Vec3(at), angle});
  hero->get<Character>()->Init();
  const auto run = GameManager::Instance;
  if (run) {
    run->RegisterPlayer(hero);
    if (!run->Player_Mine()) run->Player_Add(hero->get<Character>());
  }
  if (CameraController::Instance) CameraController::Instance->HardUpdatePosition(at);
}

Vec2 CustomMapManager::GetSafeSpawnPosition(float& spawnRotation) const {
  spawnRotation = 0;
  if (!CurrentMap) return {};
  std::vector<int> valid;
  QuarrydeepMap::CollectValidPlayerSpawnIndices(CurrentMap.get(), valid);
  if (!valid.empty()) {
    const auto index = std::size_t(engine::random().pick(valid));
    if (index < CurrentMap->SpawnRotation.size()) spawnRotation = CurrentMap->SpawnRotation[index];
    return CurrentMap->SpawnPosition[index];
  }
  engine::log::warning(std::string("[CustomMapManager] ") +
                       (CurrentMap->SpawnPosition.empty()
                            ? "Spawn points list is empty."
                            : "No valid player spawn points inside map bounds.") +
                       " Fallback to map center.");
  return Vec2{float(CurrentMap->SizeX()), float(CurrentMap->SizeY())} * 0.5f;
}

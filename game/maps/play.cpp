/*
 * Runs a custom map, from its JSON text to a playable level. CustomMapManager first begins a
 * rehearsal of the stored values, then parses the map, draws floors, walls and minimap, and starts
 * two routines: one waits for physics to build shadows and the walking grid, the other waits for
 * the choice of a hero and then creates hero, objects, creatures and scenario. The static
 * reference to the current manager is set only once a map has been built. When the manager is
 * destroyed, the rehearsal ends and the shared state of the map is cleared.
 */
#include "game/maps/play.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/store.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/traps/surfaces.h"
#include "game/editor/core/editor_tile.h"
#include "game/flow/fading.h"
#include "game/flow/raid.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/players_language.h"
#include "game/foundation/prefs.h"
#include "game/foundation/variable.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/maps/file/map_io.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play/class_menu.h"
#include "game/maps/play/crowds.h"
#include "game/maps/play/death_rules.h"
#include "game/maps/play/lighting.h"
#include "game/maps/play/settings_context.h"
#include "game/maps/play/test_debug.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/persistence/snapshot.h"
#include "game/scenario/debug/debug_console.h"
#include "game/scenario/debug/debug_session.h"
#include "game/scenario/model/texts.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/scenario_objective_tracker.h"
#include "game/scenario/runtime/zone.h"
#include "game/ui/popups/popup_events_manager.h"

COMPONENT(CustomMapManager, gridController, tilemap_FloorPrefab, tilemap_Walls, shadowsColliders,
          shadowsTiles, shadowTilePrefab, characters, tilesDatabase, allTiles, appearance_water,
          _scenarioUiCanvasRoot, _scenarioCustomMenuPanelPrefab, _scenarioCustomMenuButtonPrefab,
          _enableRuntimeScenarioDebugConsole, _scenarioDebugConsoleSceneInstance)

using engine::Ref;
using engine::SceneObject;
using engine::Tilemap;
using engine::Vec2;

namespace {

// Set by LoadCustomMap after the map is built, and emptied at the start of each load, so Current
// returns nothing after a map was refused.
Ref<CustomMapManager> current;

std::vector<QuarrydeepMap::TileRef> paletteOf(const Ref<TilesDatabase>& database) {
  std::vector<QuarrydeepMap::TileRef> palette;
  // Each tile is copied, so the palette does not depend on the database's list.
  for (const QD_Tile& tile : TilesDatabaseExtensions::GetTilesList(database))
    palette.push_back(std::make_shared<QD_Tile>(tile));
  // The sort is stable, so tiles with the same index keep the order of the database.
  std::ranges::stable_sort(palette, {}, [](const auto& tile) { return tile->index; });
  return palette;
}

// Continues the walls at the edge of the map as far as players can see, but without colliders.
void continueWalls(const Tilemap& walls, engine::Int2 size) {
  constexpr int width = 20;
  auto& rock = engine::createObject("walls beyond", walls.object().parent())->add<Tilemap>();
  rock.object().localPosition(walls.object().localPosition());
  rock.sortingLayer = walls.sortingLayer;
  rock.order = walls.order;
  for (int y = -width; y < size.y + width; ++y)
    for (int x = -width; x < size.x + width; ++x) {
      // Clamping finds the nearest cell inside the map. With a width of 30, cell (-3, 12) copies
      // (1, 12), and (30, 12) copies (29, 12); corners copy the corner cell. Cells that the clamp
      // does not move belong to the map and are skipped. Width and height must be at least 2, or
      // the limits would be reversed.
      const engine::Int2 inside{std::clamp(x, 1, size.x - 1), std::clamp(y, 1, size.y - 1)};
      if (inside != engine::Int2{x, y}) rock.set({x, y}, walls.get(inside));
    }
}

// Stops players at the edge, where some maps have no walls.
void closeEdge(const Tilemap& walls, engine::Int2 size) {
  constexpr float width = 20;  // too wide to leap over
  const auto edge = engine::createObject("edge of the map", walls.object().parent());
  edge->localPosition(walls.object().localPosition());
  // Layer and tag are those of the walls, so whatever asks for these treats the edge as a wall.
  edge->layer = walls.object().layer;
  edge->tag = walls.object().tag;
  const Vec2 middle = Vec2{float(size.x), float(size.y)} * 0.5f,
             whole{float(size.x) + 2 * width, float(size.y) + 2 * width};
  for (const float side : {-1.f, 1.f}) {
    auto& across = edge->add<engine::BoxCollider>();
    across.size({whole.x, width});
    // Cells are centred on integers, so the open area ends half a cell outside the last one. For a
    // width of 30, the right-hand box is centred at 15 + 14.5 + 10 = 39.5 and covers 29.5 to 49.5,
    // while the left-hand one covers -19.5 to 0.5. That leaves columns 1 to 29 free. The boxes run
    // past the map's ends by their own width, which closes the corners too.
    across.offset({middle.x, middle.y + side * (middle.y - 0.5f + width / 2)});
    auto& upright = edge->add<engine::BoxCollider>();
    upright.size({width, whole.y});
    upright.offset({middle.x + side * (middle.x - 0.5f + width / 2), middle.y});
  }
}

// Returns the tile of the topmost layer, or empty for a wall.
Ref<engine::Tile> minimapTileAt(const QuarrydeepMap& map, engine::Int2 cell) {
  // Layer 0 holds the walls; the floors begin at 1, which is why the loop below includes
  // LayersCountCurrent itself.
  if (map.GetQdTile(cell.x, cell.y, 0)) return {};
  Ref<engine::Tile> shown;
  // Later layers replace earlier ones. A tile without a picture for the minimap does not hide the
  // one below it.
  for (int layer = 1; layer <= map.LayersCountCurrent(); ++layer)
    if (const auto tile = map.GetQdTile(cell.x, cell.y, layer); tile && tile->minimapTile)
      shown = tile->minimapTile;
  return shown;
}

// Draws the whole map, without fog.
Ref<Tilemap> drawMinimap(const QuarrydeepMap& map, const Tilemap& walls) {
  const auto object = engine::createObject("minimap", walls.object().parent());
  object->layer = engine::layers::number("Minimap");
  object->localPosition(walls.object().localPosition());
  auto& drawn = object->add<Tilemap>();
  // Starts at 1, because row and column 0 lie behind the closed edge.
  for (int y = 1; y < map.SizeY(); ++y)
    for (int x = 1; x < map.SizeX(); ++x) drawn.set({x, y}, minimapTileAt(map, {x, y}));
  return &drawn;
}

// Makes the layer affect creatures that walk on it.
void addSurface(SceneObject& layer, const QuarrydeepMap::LayerData& data) {
  // A trigger, so that creatures are noticed by the layer without being stopped by it.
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

// Reset when a map starts, because the last raid may have left the tower's mode or angry traders.
constexpr const char* keysOfRaids[] = {keys::ObsidianTowerMode, keys::oldCurDeep, keys::Endless,
                                       keys::tragerAngry, keys::trapperAngry};

// Returns the keys of values that are restored at the end of a map. They include the chosen hero,
// his statistics, and things that people only say once.
std::vector<std::string> keysOfAMap() {
  // These have to be in the list because created sets them to 0, which must not outlast the map.
  std::vector<std::string> all(std::begin(keysOfRaids), std::end(keysOfRaids));
  all.emplace_back(keys::curChar);
  for (const auto& word :
       engine::resources::find<SavingData>(SavingData::resource)->dialogueVariables)
    all.push_back(word->GetVariableID());
  for (const auto& hero : engine::enumTable<CharacterClasses>().members)
    std::ranges::move(CharacterStatisticDatabase::keysOfRaid(CharacterClasses(hero.value)),
                      std::back_inserter(all));
  return all;
}

}  // namespace

Ref<CustomMapManager> CustomMapManager::Current() { return current; }

void CustomMapManager::created() {
  // A value of 0 means a test, for which no keys are listed. Otherwise the keys from keysOfAMap
  // are handed over.
  const bool isTest = FileBasedPrefs::GetInt(keys::Editor_FromGameBrowser) == 0;
  engine::store::beginRehearsal(isTest ? std::vector<std::string>() : keysOfAMap());
  // Comes after beginRehearsal, so that the zeros belong to the rehearsal and the earlier values
  // can return when it ends.
  for (const char* key : keysOfRaids) FileBasedPrefs::SetInt(key, 0);
}

void CustomMapManager::started() {
  QD_MapRuntimeSettingsContext::Clear();
  tilemap_Floor.clear();
  // Sorted before loading, as loadTiles may use this list as the palette and RedrawMap gets its
  // first tile.
  std::ranges::stable_sort(allTiles, {}, [](const auto& tile) { return tile->index; });
  LoadCustomMap(FileBasedPrefs::GetString(keys::customMapDATA, ""));
}

void CustomMapManager::destroyed() {
  // Both values are read before the rehearsal ends and written again afterwards. The next scene
  // may be another custom map, or this one after RestartMap, and its created and started methods
  // read them.
  const std::string next = FileBasedPrefs::GetString(keys::customMapDATA, "");
  const int begunFrom = FileBasedPrefs::GetInt(keys::Editor_FromGameBrowser);
  engine::store::endRehearsal();
  FileBasedPrefs::SetString(keys::customMapDATA, next);
  FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, begunFrom);
  QD_CustomMapClassSelectionMenu::ReleaseBlockingOverlayIfAny();
  QD_CustomMapModalUiPause::ForceRestoreActive();
  // Another manager may have become the current one by now. The context, rules and objectives
  // would then be its own, and clearing them here would break the map that is running.
  if (current != this) return;
  current = {};
  QD_MapRuntimeSettingsContext::Clear();
  QD_CustomMapRulesRuntimeState::Reset();
  QD_ScenarioObjectiveTracker::ResetForExitFromCustomMap();
}

void CustomMapManager::RestartMap() {
  const auto hero = soleHero();
  // The old hero is removed before the scene loads again, because InstantiateCharacter will create
  // a new one there.
  if (hero) engine::destroy(Ref<SceneObject>(&hero->object()));
  Fading::LoadScene("CUSTOM_MAP", true, false, false);
}

// --- The map ---

void CustomMapManager::LoadCustomMapFromFile(const std::string& path) {
  // A file that cannot be read is passed on as empty text, so it takes the same way through
  // parsing and refusal as a bad map.
  LoadCustomMap(engine::files::read(path).value_or(""));
}

void CustomMapManager::LoadCustomMap(const std::string& mapJSON) {
  // The old map is withdrawn first. If the new one is refused, nothing can go on using this
  // manager as the current one.
  if (current == this) current = {};
  QD_MapRuntimeSettingsContext::Clear();
  std::shared_ptr<QDMapFile> file;
  if (std::string error; !QDMapFileSerialization::TryDeserializeFromJson(mapJSON, file, error))
    return refuse(error, "customMapDATA / .qdm v2: ");
  CurrentMap = QDMapFileSerialization::LoadQuarrydeepMapFromQdmFile(file.get(), mapJSON);
  if (!CurrentMap) return refuse("Не удалось построить QuarrydeepMap из валидного .qdm JSON.");
  const QDMapManifest manifest = file->manifest ? *file->manifest : QDMapManifest();
  mapId = manifest.mapId.value_or("");
  // Needs mapId, which is why that is set first. The text is translated before the tags are
  // removed, so tags in a translation disappear as well.
  title = engine::plainText(QD_ScenarioLogicFormatting::withoutTags(
      translatedMapText(manifest.title.value_or(""), mapId)));
  // The context is bound before any layer is made, and GenerateShadow_Delay later takes the
  // ambient light from it.
  QD_MapRuntimeSettingsContext::Bind(CurrentMap);
  QD_CustomMapRulesRuntimeState::Reset();
  current = this;
  if (!loadTiles())
    return engine::log::error(
        "[CustomMapManager] Нет палитры тайлов: укажи tilesDatabase (предпочтительно) или legacy "
        "allTiles.");
  // The layers have to exist before RedrawMap fills them. They are added in the order of
  // layersData, so the first entry is the lowest floor, on which openWall relies.
  for (int i = 0; i < CurrentMap->LayersCountCurrent(); ++i)
    tilemap_Floor.push_back(makeFloorLayer(i));
  CurrentMap->RedrawMap(tilemap_Walls, tilemap_Floor,
                        allTiles.empty() ? Ref<InEditor_Tile>() : allTiles[0]);
  const engine::Int2 size{CurrentMap->SizeX(), CurrentMap->SizeY()};
  // Copies wall tiles that RedrawMap has just set, so it cannot run earlier.
  continueWalls(*tilemap_Walls, size);
  closeEdge(*tilemap_Walls, size);
  minimap_ = drawMinimap(*CurrentMap, *tilemap_Walls);
  CurrentMap->GenerateShadows(shadowsTiles, shadowTilePrefab);
  // Both routines only start here. The level is not complete when this method returns: shadows
  // wait for physics and the hero for the choice of a class.
  start(GenerateShadow_Delay());
  start(SpawnPlayerAndFinishMapLoad());
}

// Tells the player why the map cannot be played, then leaves.
void CustomMapManager::refuse(const std::string& message, const char* source) {
  // The log gets the source and the untranslated message, whereas the popup shows the message in
  // the player's language.
  engine::log::error(std::string("[CustomMapManager] ") + source + message);
  const auto popup = PopupEventsManager::Instance();
  if (!popup) return;
  popup->ShowPopup("UI/Maps/Unreadable", engine::plainText(inPlayersLanguage(message)),
                   "UI/ResultLines/GoHome");
  // The popup is a parameter and not a capture. A coroutine keeps copies of its parameters, but
  // captures live in this temporary lambda, which is gone at the end of the statement while the
  // routine is still waiting.
  start([](Ref<PopupEventsManager> popup) -> engine::Routine {
    while (popup && popup->IsActive()) co_await engine::nextFrame();
    if (GameManager::Instance) GameManager::Instance->ButtonLeave();
  }(popup));
}

bool CustomMapManager::loadTiles() {
  // The database comes first; the older list of tiles is used only if the database yields nothing.
  if (const auto palette = paletteOf(tilesDatabase); !palette.empty())
    CurrentMap->LoadMapFromWrapper(palette);
  else if (!allTiles.empty())
    CurrentMap->LoadMapFromWrapper(allTiles);
  else
    return false;
  return true;
}

// The origin is right for all layers, as cells are centred on integer coordinates.
Ref<Tilemap> CustomMapManager::makeFloorLayer(int index) {
  const QuarrydeepMap::LayerData& data = *CurrentMap->layersData.at(std::size_t(index));
  const auto parent = tilemap_Walls->object().parent();
  if (!data.canMove && !gridController)
    engine::log::error(
        "[CustomMapManager] gridController не задан — нужен префаб movement obstacles для слоя без "
        "canMove.");
  // Without a gridController, a layer that should block movement is logged as an error and then
  // made as an ordinary floor, so the map still loads.
  const bool isObstacle = !data.canMove && gridController;
  const Ref<Tilemap> map = isObstacle ? gridController->InstantiateMovementObstacleLayer(parent)
                                      : engine::spawn(tilemap_FloorPrefab, parent)->get<Tilemap>();
  map->object().name = "TileMap_Floor [" + std::to_string(index) + "]: " + data.layerID;
  // Each further layer lies half a unit lower on the z axis: 1, 0.5, 0, -0.5 and so on.
  map->object().localPosition({0, 0, 1 - 0.5f * float(index)});
  map->order = data.layerIndex;
  // Plain ground at normal speed has no effect on walkers, so it gets no trigger.
  if (data.layerType != FloorSurfaceTypes::Ground || data.speedModifier != 1)
    addSurface(map->object(), data);
  if (data.layerType == FloorSurfaceTypes::Water) {
    if (appearance_water) addWater(*map, *appearance_water);
    // Replaces the order set above, so water is drawn on the Environment layer at 100 whatever its
    // place among the floors.
    map->sortingLayer = engine::SortingLayer::Environment;
    map->order = 100;
  }
  return map;
}

// Waits until physics has calculated the outlines of walls. Some maps have no walls.
engine::Routine CustomMapManager::GenerateShadow_Delay() {
  const auto walls = tilemap_Walls->object().get<engine::CompositeCollider>();
  // Waits at least one step even if outlines exist. After openWall they still describe the old
  // walls until physics has run again. The second condition ends the wait on maps without walls,
  // whose outlines would stay empty forever.
  do co_await engine::nextPhysicsStep();
  while (walls->paths().empty() && tilemap_Walls->usedCells().size.x > 0);
  const auto* context = QD_MapRuntimeSettingsContext::Current();
  CurrentMap->GenerateShadowPolygons(
      tilemap_Walls, shadowsColliders,
      context ? context->GetRuntimeAmbientLightColor()
              : QD_MapRuntimeEnvironmentLighting::ResolveRuntimeAmbientColor(CurrentMap.get()));
  const auto run = GameManager::Instance;
  if (run && run->WG)
    run->WG->GenerateCustomGrid(3, 3, CurrentMap->SizeX() + 3, CurrentMap->SizeY() + 3);
  co_await engine::nextPhysicsStep();
  if (run)
    for (const auto& monster : std::vector(run->mobsAI))
      if (monster) monster->OverlapTargets(false);
}

// Uses the ground next to the wall if the author has drawn none below it.
void CustomMapManager::openWall(engine::Int2 cell) {
  if (!CurrentMap->MapLayers[0].contains(cell.x, cell.y)) return;
  // The wall has to leave the map's data first, because the shadows and minimapTileAt below work
  // from that data, and the latter returns nothing for a wall.
  CurrentMap->MapLayers[0](cell.x, cell.y) = nullptr;
  CurrentMap->GenerateShadowsAround({cell}, shadowsTiles, shadowTilePrefab);
  start(GenerateShadow_Delay());
  minimap_->set(cell, minimapTileAt(*CurrentMap, cell));
  // If any floor layer already has a tile here, opening the wall was enough. The check for an
  // empty list protects the access to the first layer below.
  if (tilemap_Floor.empty() ||
      std::ranges::any_of(tilemap_Floor, [&](const auto& layer) { return layer->has(cell); }))
    return;
  // Looks right, left, up and down, and takes the first neighbour that has a tile on the lowest
  // floor. If none has one, the cell stays without ground.
  for (const engine::Int2 step : {engine::Int2{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
    if (!tilemap_Floor[0]->has(cell + step)) continue;
    // The minimap is copied from the neighbour too, since the new ground is put into the tilemap
    // and not into the map's data, where minimapTileAt would look for it.
    minimap_->set(cell, minimap_->get(cell + step));
    return tilemap_Floor[0]->set(cell, tilemap_Floor[0]->get(cell + step));
  }
}

// --- Hero and content ---

engine::Routine CustomMapManager::SpawnPlayerAndFinishMapLoad() {
  // Everything below waits for this, as InstantiateCharacter needs the resolved prefab index.
  co_await QD_MapRuntimeStartCharacter::RunStartSequenceCoroutine(
      this, characters, [this](const auto& result) { _resolvedStartCharacter = result; });
  for (const int hero : localClasses()) RaidSessionTracker::MarkNewRaidPending(hero);
  InstantiateCharacter();
  // Gets the map before LoadCreatures reads it. Any change it makes to the map's creatures would
  // come too late afterwards.
  leaveOutCrowds(*CurrentMap);
  CurrentMap->LoadObjects(false);
  CurrentMap->LoadCreatures(false);
  CurrentMap->LoadPrefabs(false);
  ApplySpawnZoneRuntimeColliderState();
  // Connections are loaded once objects, creatures and prefabs exist, so that both ends can be
  // found. The scenario follows last for the same reason.
  CurrentMap->connectionsData.LoadConnections();
  InitializeScenarioRuntime();
}

void CustomMapManager::InitializeScenarioRuntime() {
  // A runtime that is already on this object is reused, and one is added only if there is none.
  if (!scenarioRuntime) scenarioRuntime = get<QD_ScenarioRuntime>();
  if (!scenarioRuntime) scenarioRuntime = &object().add<QD_ScenarioRuntime>();
  // The debug sink is connected before Initialize, so that events from the scenario's first
  // moments reach it.
  connectDebugConsole();
  EnsureScenarioCustomMenuController(scenarioRuntime);
  scenarioRuntime->Initialize(CurrentMap);
  // A map without triggers has no script that could end it, so the run is told to clear the floor
  // by itself. A scenario that failed to initialize counts as having none.
  const bool isScripted =
      scenarioRuntime->IsScenarioInitialized() && !CurrentMap->scenarioData.triggers.empty();
  if (!isScripted && GameManager::Instance) GameManager::Instance->autoClearFloor = true;
  QD_MapTestModeDebugRuntime::ApplyFromMap(CurrentMap.get(), this, scenarioRuntime);
}

// For the author, who can turn it off.
void CustomMapManager::connectDebugConsole() {
  using Debug = QD_MapTestModeDebugRuntime;
  constexpr const char* root = "QD_ScenarioDebugRoot";
  // A session may remain from an earlier load on the same manager. It is removed first, so that
  // there is at most one.
  if (const auto old = object().child(root)) engine::destroy(old);
  if (!Debug::ShouldEnableDebugConsole(Debug::Resolve(CurrentMap.get()),
                                       _enableRuntimeScenarioDebugConsole)) {
    // The runtime may still hold the session destroyed above as its sink, so the sink is emptied
    // even if the console stays off.
    scenarioRuntime->SetDebugSink({});
    return ApplyScenarioDebugConsoleEnabled(false);
  }
  auto& session = engine::createObject(root, &object())->add<QD_ScenarioDebugSession>();
  session.BindRuntime(scenarioRuntime);
  // The sink is set before the check for a console, so events are also collected by the session
  // when there is nothing to show them.
  scenarioRuntime->SetDebugSink(&session);
  if (!_scenarioDebugConsoleSceneInstance)
    return engine::log::warning(
        "[CustomMapManager] Scenario Debug Console: не назначен ни объект со сцены "
        "(_scenarioDebugConsoleSceneInstance), ни префаб (_scenarioDebugConsolePrefab). "
        "Session/sink будут без UI.");
  _scenarioDebugConsoleSceneInstance->object().setActive(true);
  _scenarioDebugConsoleSceneInstance->Bind(&session, scenarioRuntime);
}

void CustomMapManager::ApplyScenarioDebugConsoleEnabled(bool enabled) {
  if (_scenarioDebugConsoleSceneInstance)
    _scenarioDebugConsoleSceneInstance->SetTestModeEnabled(enabled);
}

void CustomMapManager::ApplyScenarioDebugConsoleFromMapSettings(const QD_MapDebugSettings* debug) {
  const bool enabled = QD_MapTestModeDebugRuntime::ShouldEnableDebugConsole(
      debug, _enableRuntimeScenarioDebugConsole);
  ApplyScenarioDebugConsoleEnabled(enabled);
  // The settings may be missing although the console is enabled, so they are checked before being
  // passed on by reference.
  if (debug && enabled && _scenarioDebugConsoleSceneInstance)
    _scenarioDebugConsoleSceneInstance->ApplyTestModeDebugOptions(*debug);
}

void CustomMapManager::ApplyTestModeZoneOverlays(const QD_MapDebugSettings* debug) {
  QD_MapTestModeDebugRuntime::ApplyZoneOverlayVisibility(debug);
}

void CustomMapManager::NotifyUsableObjectInteracted(const std::string& objectUniqueId) {
  // Objects without an identifier cannot be named in a scenario and are not reported.
  if (scenarioRuntime && !objectUniqueId.empty())
    scenarioRuntime->ReportObjectInteracted(objectUniqueId);
}

void CustomMapManager::NotifyPlayerRespawned(
    const Ref<Character>& character,
    const QD_CustomMapRulesRespawnEventValues::Snapshot& snapshot) {
  if (scenarioRuntime) scenarioRuntime->ReportPlayerRespawned(character, snapshot);
}

void CustomMapManager::ApplySpawnZoneRuntimeColliderState() {
  // Inactive zones are included, because one that is switched on later needs the right collider
  // state as well.
  for (const auto& zone : engine::findAll<QD_ScenarioZone>(SceneObject::Inactive::Include))
    zone->ApplyRuntimeTriggerColliderState();
}

void CustomMapManager::InstantiateCharacter() {
  // Runs on every way out of this method. Without it, the early return for an invalid prefab would
  // leave the overlay of the class menu over the screen.
  const engine::OnExit uncover([this] { start(DismissClassSelectionOverlayAfterDelay()); });
  float angle = 0;
  const Vec2 at = CurrentPlayerSpawnPosition = GetSafeSpawnPosition(angle);
  if (const auto floor = GenerationManager::Instance; floor && floor->GEN) floor->GEN->charPos = at;
  // A negative index becomes a huge number in this cast, so the single comparison with the size
  // rejects it too.
  const auto chosen = std::size_t(_resolvedStartCharacter.PrefabIndex);
  if (chosen >= characters.size() || !characters[chosen])
    return engine::log::error(
        "[CustomMapManager] Invalid character prefab index after start settings resolve.");
  const auto hero = engine::spawn(characters[chosen], {engine::Vec3(at), angle});
  // The character is initialized before the run gets to know it.
  hero->get<Character>()->Init();
  const auto run = GameManager::Instance;
  if (run) {
    run->RegisterPlayer(hero);
    // Adds the character only if registering has not already led to a hero.
    if (!hasHero()) run->Player_Add(hero->get<Character>());
  }
  if (CameraController::Instance) CameraController::Instance->HardUpdatePosition(at);
}

engine::Routine CustomMapManager::DismissClassSelectionOverlayAfterDelay() {
  // Counts real time, so the overlay also disappears while the game is paused or slowed down.
  co_await engine::realSeconds(ClassSelectionOverlayDismissDelay);
  co_await engine::frameEnd();
  QD_CustomMapClassSelectionMenu::DismissBlockingOverlayAfterPlayerSpawn();
}

Vec2 CustomMapManager::GetSafeSpawnPosition(float& spawnRotation) const {
  spawnRotation = 0;
  if (!CurrentMap) return {};
  // Holds indices into SpawnPosition, not positions, so that the matching rotation can be looked
  // up.
  std::vector<int> valid;
  QuarrydeepMap::CollectValidPlayerSpawnIndices(CurrentMap.get(), valid);
  if (!valid.empty()) {
    const auto index = std::size_t(engine::random().pick(valid));
    // The list of rotations may be shorter than that of positions; the angle then stays 0.
    if (index < CurrentMap->SpawnRotation.size()) spawnRotation = CurrentMap->SpawnRotation[index];
    const Vec2 start = CurrentMap->SpawnPosition[index];
    // Rounds to the nearest integer because cells are centred there: 4.6 belongs to cell 5. A
    // point inside a wall is handed to onGround for another position.
    const bool isInWall = bool(
        CurrentMap->GetQdTile(engine::toIntNearest(start.x), engine::toIntNearest(start.y), 0));
    return isInWall ? QD_ScenarioRuntime::onGround(CurrentMap.get(), start) : start;
  }
  engine::log::warning(std::string("[CustomMapManager] ") +
                       (CurrentMap->SpawnPosition.empty()
                            ? "Spawn points list is empty."
                            : "No valid player spawn points inside map bounds.") +
                       " Fallback to map center.");
  // The middle in cells: a map of 30 by 20 gives (15, 10), with the angle still 0.
  return Vec2{float(CurrentMap->SizeX()), float(CurrentMap->SizeY())} * 0.5f;
}

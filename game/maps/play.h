#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/maps/play/start_hero.h"
#include "game/scenario/model/context.h"

class GridController;
class InEditor_Tile;
class QD_ScenarioCustomMenuController;
class QD_ScenarioDebugConsoleUI;
class QD_ScenarioRuntime;
class QuarrydeepMap;
class TilemapTrigger_CustomAppearance;
class TilesDatabase;

struct QD_MapDebugSettings;

// Creates and runs the map that the player has chosen.
class CustomMapManager : public engine::Component {
 public:
  // In real seconds after the hero has appeared.
  static constexpr float ClassSelectionOverlayDismissDelay = 0.3f;
  static constexpr int createdOrder = 1;  // before anything is read or stored for the map
  // Hero and content are created after everything else in the scene has started.
  static constexpr int startedOrder = 10;

  engine::Ref<GridController> gridController;  // has the template for layers that cannot be entered
  engine::Ref<engine::SceneObject> tilemap_FloorPrefab;
  std::vector<engine::Ref<engine::Tilemap>> tilemap_Floor;  // one per floor layer
  engine::Ref<engine::Tilemap> tilemap_Walls;
  engine::Ref<engine::SceneObject> shadowsColliders;
  engine::Ref<engine::SceneObject> shadowsTiles;
  engine::Ref<engine::SceneObject> shadowTilePrefab;
  std::vector<engine::Ref<engine::SceneObject>> characters;  // one per class
  engine::Ref<TilesDatabase> tilesDatabase;
  std::vector<engine::Ref<InEditor_Tile>> allTiles;  // used if the database is empty
  engine::Ref<TilemapTrigger_CustomAppearance> appearance_water;
  engine::Ref<engine::SceneObject> _scenarioUiCanvasRoot;  // parent of menus on the map
  engine::Ref<engine::SceneObject> _scenarioCustomMenuPanelPrefab, _scenarioCustomMenuButtonPrefab;
  bool _enableRuntimeScenarioDebugConsole = true;  // if the map has no setting for it
  engine::Ref<QD_ScenarioDebugConsoleUI> _scenarioDebugConsoleSceneInstance;

  std::shared_ptr<QuarrydeepMap> CurrentMap;
  std::string title;  // without colours; may be empty
  std::string mapId;
  engine::Ref<QD_ScenarioRuntime> scenarioRuntime;  // empty: created on this object
  engine::Vec2 CurrentPlayerSpawnPosition;          // also the place for respawning

  static engine::Ref<CustomMapManager> Current();  // empty if no map is being played

  void created() override;
  void started() override;
  void destroyed() override;

  void LoadCustomMap(const std::string& mapJSON);
  void LoadCustomMapFromFile(const std::string& path);
  void RestartMap();  // starts it from scratch
  engine::Vec2 GetSafeSpawnPosition(float& spawnRotation) const;
  void InstantiateCharacter();
  void openWall(engine::Int2 cell);  // called when a wall has been destroyed
  void ApplySpawnZoneRuntimeColliderState();
  void InitializeScenarioRuntime();
  void ApplyTestModeZoneOverlays(const QD_MapDebugSettings* debug);
  void ApplyScenarioDebugConsoleEnabled(bool enabled);
  void ApplyScenarioDebugConsoleFromMapSettings(const QD_MapDebugSettings* debug);  // may be null

  // Menus on the map (menu_place.cpp)
  engine::Ref<engine::SceneObject> ResolveScenarioUiParent();
  static engine::Ref<engine::SceneObject> ResolveScenarioUiParentStatic();  // empty without a map
  static void AttachToScenarioUiParent(const engine::Ref<engine::SceneObject>& target,
                                       const engine::Ref<engine::SceneObject>& uiParent);
  static engine::Ref<QD_ScenarioCustomMenuController> FindScenarioCustomMenuController(
      const engine::Ref<engine::SceneObject>& uiParent);
  void EnsureScenarioCustomMenuController(const engine::Ref<QD_ScenarioRuntime>& runtime);

  // For the scenario
  void NotifyUsableObjectInteracted(const std::string& objectUniqueId);
  void NotifyPlayerRespawned(const engine::Ref<Character>& character,
                             const QD_CustomMapRulesRespawnEventValues::Snapshot& snapshot);

 private:
  void refuse(const std::string& message, const char* source = "");
  void connectDebugConsole();
  bool loadTiles();
  engine::Ref<engine::Tilemap> makeFloorLayer(int index);
  engine::Routine GenerateShadow_Delay();
  engine::Routine SpawnPlayerAndFinishMapLoad();
  engine::Routine DismissClassSelectionOverlayAfterDelay();

  QD_MapRuntimeStartCharacter::ResolveResult _resolvedStartCharacter;
  engine::Ref<engine::Tilemap> minimap_;
};

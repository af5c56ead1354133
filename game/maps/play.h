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

// Builds the map that a player has chosen, and runs it.
class CustomMapManager : public engine::Component {
 public:
  // In real seconds, from the hero's appearance on.
  static constexpr float ClassSelectionOverlayDismissDelay = 0.3f;
  static constexpr int createdOrder = 1;  // before anything is read or stored for the map
  // Hero and content come when everything else in the scene has started.
  static constexpr int startedOrder = 10;

  engine::Ref<GridController> gridController;  // has the layer of what nobody can enter
  engine::Ref<engine::SceneObject> tilemap_FloorPrefab;
  std::vector<engine::Ref<engine::Tilemap>> tilemap_Floor;  // one for each floor layer
  engine::Ref<engine::Tilemap> tilemap_Walls;
  engine::Ref<engine::SceneObject> shadowsColliders;
  engine::Ref<engine::SceneObject> shadowsTiles;
  engine::Ref<engine::SceneObject> shadowTilePrefab;
  std::vector<engine::Ref<engine::SceneObject>> characters;  // one for each class
  engine::Ref<TilesDatabase> tilesDatabase;
  std::vector<engine::Ref<InEditor_Tile>> allTiles;  // in place of an empty database
  engine::Ref<TilemapTrigger_CustomAppearance> appearance_water;
  engine::Ref<engine::SceneObject> _scenarioUiCanvasRoot;  // of menus over the map
  engine::Ref<engine::SceneObject> _scenarioCustomMenuPanelPrefab, _scenarioCustomMenuButtonPrefab;
  bool _enableRuntimeScenarioDebugConsole = true;  // for a map that does not tell
  engine::Ref<QD_ScenarioDebugConsoleUI> _scenarioDebugConsoleSceneInstance;

  std::shared_ptr<QuarrydeepMap> CurrentMap;
  std::string title;  // without its author's colours; empty: none
  std::string mapId;
  engine::Ref<QD_ScenarioRuntime> scenarioRuntime;  // none: a new one on this object
  engine::Vec2 CurrentPlayerSpawnPosition;          // where he also comes back to life

  static engine::Ref<CustomMapManager> Current();  // none: no map is played

  void created() override;
  void started() override;
  void destroyed() override;

  void LoadCustomMap(const std::string& mapJSON);
  void LoadCustomMapFromFile(const std::string& path);
  void RestartMap();  // from nothing
  engine::Vec2 GetSafeSpawnPosition(float& spawnRotation) const;
  void InstantiateCharacter();
  void openWall(engine::Int2 cell);  // it has fallen
  void ApplySpawnZoneRuntimeColliderState();
  void InitializeScenarioRuntime();
  void ApplyTestModeZoneOverlays(const QD_MapDebugSettings* debug);
  void ApplyScenarioDebugConsoleEnabled(bool enabled);
  void ApplyScenarioDebugConsoleFromMapSettings(const QD_MapDebugSettings* debug);  // or none

  // Menus over the map (menu_place.cpp)
  engine::Ref<engine::SceneObject> ResolveScenarioUiParent();
  static engine::Ref<engine::SceneObject> ResolveScenarioUiParentStatic();  // none: no map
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

#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "game/combat/kinds.h"
#include "game/dungeon/floor/grid.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/maps/lists/prefabs.h"
#include "game/maps/model/floor_layer.h"
#include "game/persistence/records.h"
#include "game/scenario/model/records.h"

class InEditor_Tile;
class UniqueObjOnScene;

// A row of a tile layer in a file: indices in the palette, or -1 for an empty cell.
struct MapData {
  std::vector<int> indexes;
};

// The rows of a tile layer, bottom first.
class MapDataList {
 public:
  std::vector<MapData> mapDatas;

  void Add(MapData row) { mapDatas.push_back(std::move(row)); }
  const MapData& Get(int index) const { return mapDatas.at(std::size_t(index)); }
  int Count() const { return int(mapDatas.size()); }
};

// A map made by a player, with tiles, objects, creatures and a scenario. Used by the editor and for
// playing. The saved rows and records are those of the file.
//
// Tile layer 0 contains walls; layer k is the floor described by layersData[k - 1]. Row 0 and
// column 0 are always empty.
class QuarrydeepMap {
 public:
  using TileRef = std::shared_ptr<const QD_Tile>;  // null: empty cell
  using TileGrid = Grid<TileRef>;
  using Cells = std::vector<engine::Int2>;
  using Tilemaps = std::vector<engine::Ref<engine::Tilemap>>;
  // A tile replaced by a brush stroke, for undo.
  using LegacyTile = engine::Ref<InEditor_Tile>;
  using Snapshot = std::vector<LegacyTile>;

  static constexpr int Borders = 3;
  static constexpr int extraCells = 2 * Borders + 1;  // difference between grid and map
  static constexpr int topmostLayer = 100;
  // Returns the map's size as seen by authors and players.
  static int cellsInside(int cellsOfGrid) { return std::max(cellsOfGrid, extraCells) - extraCells; }

  using LayerData = FloorLayer;

  // Links between objects, by id: teleports, doors and their keys, owners of containers.
  struct ConnectionsData {
    struct Connection {
      std::string obj_1;
      std::string obj_2;
      bool two_way = false;
    };
    std::vector<Connection> connections;
    std::vector<Connection> unknown;  // one of the objects does not exist in this version

    void PrepareToSave();
    void LoadConnections(const std::set<std::string>& unknownIds = {});
    static engine::Ref<UniqueObjOnScene> GetObject(
        const std::vector<engine::Ref<UniqueObjOnScene>>& allObjects, const std::string& uniqueID);
  };

  std::vector<TileGrid> MapLayers;
  std::vector<MapDataList> mapWrapper;  // saved rows of the layers above
  std::vector<DungObject> savingObjects;
  std::vector<DungMob> savingMobs;  // placed creatures
  PrefabsData prefabsData;
  ConnectionsData connectionsData;
  QD_ScenarioData scenarioData;

  // Content that this version does not know. The editor writes it back unchanged. Unknown tiles
  // stay in their cells without a picture.
  struct UnknownContent {
    std::vector<DungObject> objects;
    std::vector<DungMob> creatures;
    std::vector<ObjectData> prefabs;
    int tiles = 0;

    int count() const;
    std::set<std::string> ids() const;
  };
  UnknownContent unknown;

  // Start positions of players. The lists have the same order.
  std::vector<engine::Vec2> SpawnPosition;
  std::vector<float> SpawnRotation;
  std::vector<bool> SpawnRandom;

  QD_List<LayerData> layersData;
  bool EditorSessionDirty = false;  // not read: the editor compares the map with what was saved
  std::map<int, engine::Ref<engine::SceneObject>> _shadowsDictionary;  // by cell

  QuarrydeepMap() = default;
  // Creates a map of this size, without the border. Tiles may be empty.
  QuarrydeepMap(int sizeX, int sizeY, const TileRef& floorTile, const TileRef& borderWallTile);
  QuarrydeepMap(int sizeX, int sizeY, const LegacyTile& defaultTiles,
                const LegacyTile& defaultWalls);

  // --- Size and layers (map_model.cpp) ---

  int SizeX() const { return MapLayers.empty() ? 0 : MapLayers[0].width(); }
  int SizeY() const { return MapLayers.empty() ? 0 : MapLayers[0].height(); }
  bool isInitialized() const { return SizeX() >= 1 && SizeY() >= 1; }
  int LayersCountCurrent() const { return int(layersData.size()); }
  void MarkEditorSessionDirty() { EditorSessionDirty = true; }
  void AddLayer(int sizeX, int sizeY);
  void AddLayer();
  void AddLayerData();
  bool ModifyLayerIndex(const std::shared_ptr<LayerData>& layer, bool up);
  void RemoveLayer(const std::shared_ptr<LayerData>& layer);

  // --- Cells (map_tiles.cpp) ---

  bool CheckPoint(int x, int y, int layer, bool useBorder, int borderMod) const;
  bool IsMapBorderZone(int x, int y) const;
  bool ShouldPreserveWallWhenDrawingFloor(int x, int y) const { return IsMapBorderZone(x, y); }
  void FillNewMapFromPalette(const TileRef& floorTile, const TileRef& borderWallTile);
  void FillNewMapLayerInterior(int layerIndex, const TileRef& tile, bool skipBorderZone);
  void FillNewMapBorderWalls(const TileRef& wallTile);
  void FillBaseFloor(int x, int y, int sizeX, int sizeY, int layerIndex, const TileRef& tile);
  static TileRef ConvertToQdTile(const LegacyTile& source);
  static LegacyTile ConvertToLegacyTile(const TileRef& source);

  // `layer_index` is the current floor layer, from 0. An empty tile erases.
  void ResolveEditorDrawLayer(const TileRef& sourceTile, int layer_index, bool& drawWalls,
                              int& resolvedLayer, bool& isErasing) const;
  bool CanDrawEditorTileAt(int x, int y, int layer, bool drawWalls) const;
  void DrawOnMap(const TileRef& tile, int posX, int posY, int layer_index);
  // For undo, the last two get an entry per tile layer: its previous tile, and whether the layer
  // was changed at all.
  void DrawOnMap(const LegacyTile& tile, int posX, int posY, int layer_index,
                 Snapshot& prevTilesInPoint, std::vector<bool>& layerSnapshotTaken);
  bool TryClearWallWhenDrawingFloor(int posX, int posY, int layer_index,
                                    Snapshot* prevTilesInPoint = nullptr,
                                    std::vector<bool>* layerSnapshotTaken = nullptr);
  LegacyTile GetTile(int x, int y, int layer) const;
  LegacyTile GetTile(int x, int y, bool wall, int& resultLayer) const;
  TileRef GetQdTile(int x, int y, int layer) const;

  // --- The scene (map_drawing.cpp) ---

  // Needs one tilemap per floor layer.
  void RedrawMap(const engine::Ref<engine::Tilemap>& tilemap_Walls, const Tilemaps& tilemap_Floor,
                 const LegacyTile& defaultFloorTile);
  // Faster, as it only redraws these cells. Cells outside the map are ignored.
  void RedrawCells(const engine::Ref<engine::Tilemap>& tilemap_Walls, const Tilemaps& tilemap_Floor,
                   const Cells& cells);
  void GenerateShadowPolygons(const engine::Ref<engine::Tilemap>& tilemap_Walls,
                              const engine::Ref<engine::SceneObject>& shadowsContainer,
                              engine::Colour customLightColor);
  void GenerateShadows(const engine::Ref<engine::SceneObject>& shadowsRoot,
                       const engine::Ref<engine::SceneObject>& shadowTemplate);
  void GenerateShadowsAround(const Cells& cells,
                             const engine::Ref<engine::SceneObject>& shadowsRoot,
                             const engine::Ref<engine::SceneObject>& shadowTemplate);
  void RemoveShadows();

  // --- From saved content to the scene (content_load.cpp) ---

  // If the palette is empty, the editor's is used.
  void LoadMapFromWrapper(const std::vector<TileRef>& tilePalette);
  void LoadMapFromWrapper(const std::vector<LegacyTile>& legacyTilePalette);
  static engine::Ref<engine::SceneObject> InstantiateObject(const DungObject& record);
  void LoadObjects(bool inEditor);
  void LoadCreatures(bool inEditor);
  static void ApplyCreatureGuaranteedLootSaveData(const engine::Ref<engine::SceneObject>& root,
                                                  const DungMob& record, bool inEditor);
  void LoadPrefabs(bool isEditor);
  void LoadSpawnPositions();
  static bool IsPlayerSpawnPoint(const QuarrydeepMap* map, int index);
  // Returns the fixed start if it is inside the map, or else all random ones there.
  static void CollectValidPlayerSpawnIndices(const QuarrydeepMap* map, std::vector<int>& indices);

  // --- From the editor's scene to saved content (content_save.cpp) ---

  void PrepareToSaveMap();
  void PrepareToSaveObjects();
  void ReportDuplicateScenarioObjectIds() const;
  void PrepareToSaveSpawnPositions();
  void PrepareToSaveNormalizeObjects();

 private:
  static constexpr int floorsOfNewMap = 3;

  void renumberLayers();
  Cells drawableCells() const;
  bool isDrawable(engine::Int2 cell) const;
  void redrawWalls(engine::Tilemap& map, const Cells& cells);
  void redrawFloor(engine::Tilemap& map, const std::vector<const TileGrid*>& layers,
                   const Cells& cells) const;
  void updateShadow(engine::Int2 at, const engine::Ref<engine::SceneObject>& shadowsRoot,
                    const engine::Ref<engine::SceneObject>& shadowTemplate);
  bool needsShadow(int x, int y) const;
  void draw(const TileRef& tile, int x, int y, int floor, Snapshot* before,
            std::vector<bool>* taken);
  void replace(int layer, int x, int y, const TileRef& tile, Snapshot* before,
               std::vector<bool>* taken);
};

/*
 * Builds new maps and keeps their list of floor layers in step with their tile grids. MapLayers
 * has one grid more than layersData has entries, because the walls come first, so each change to a
 * floor at index i must also reach grid i + 1. New maps are created empty at full grid size and
 * then filled. After layers are moved or removed, their indices are counted again.
 */
#include "game/maps/model/map_model.h"

#include <utility>

#include "engine/core/types/type.h"
#include "game/editor/core/editor_log.h"
#include "game/editor/core/editor_tile.h"

RECORD(QuarrydeepMap::ConnectionsData::Connection, obj_1, obj_2, two_way)
RECORD(QuarrydeepMap::ConnectionsData, connections)

// --- New maps ---

QuarrydeepMap::QuarrydeepMap(int sizeX, int sizeY, const TileRef& floorTile,
                             const TileRef& borderWallTile) {
  // Sizes are given without the border: a map of 30 by 20 gets grids of 37 by 27.
  MapLayers.emplace_back(sizeX + extraCells, sizeY + extraCells);
  for (int floor = 0; floor < floorsOfNewMap; ++floor) AddLayer(sizeX, sizeY);
  FillNewMapFromPalette(floorTile, borderWallTile);
}

QuarrydeepMap::QuarrydeepMap(int sizeX, int sizeY, const LegacyTile& defaultTiles,
                             const LegacyTile& defaultWalls)
    : QuarrydeepMap(sizeX, sizeY, TileRef(), TileRef()) {
  // A wall as the default tile fills layer 0, and no border is added. Any other tile fills the
  // first floor, with a border of the given walls or else the floor's corresponding wall.
  const bool isWall = defaultTiles && defaultTiles->GetTileType() == TilesType::Walls;
  FillBaseFloor(0, 0, SizeX(), SizeY(), isWall ? 0 : 1, ConvertToQdTile(defaultTiles));
  LegacyTile walls = defaultWalls;
  if (const auto floor = engine::as<InEditor_TileFloor>(defaultTiles); floor && !walls)
    walls = floor->correspondingWall;
  if (!isWall && walls) FillNewMapBorderWalls(ConvertToQdTile(walls));
}

// --- Layers ---

void FloorLayer::UpdateIndex(int index) {
  layerIndex = index;
  layerID = "Layer [" + std::to_string(index) + "]" + (index == 0 ? " - Base" : "");
}

void QuarrydeepMap::AddLayerData() {
  const auto layer = std::make_shared<LayerData>();
  // The index is taken before the push, so it equals the layer's place in the list.
  layer->UpdateIndex(LayersCountCurrent());
  layersData.push_back(layer);
}

void QuarrydeepMap::AddLayer(int sizeX, int sizeY) {
  AddLayerData();
  MapLayers.emplace_back(sizeX + extraCells, sizeY + extraCells);
}

void QuarrydeepMap::AddLayer() {
  if (SizeX() == 0) return QD_Editor::LogWarning("ERROR adding layer for current map!");
  // The other overload adds extraCells again: 37 becomes 30 here and 37 there.
  AddLayer(SizeX() - extraCells, SizeY() - extraCells);
}

bool QuarrydeepMap::ModifyLayerIndex(const std::shared_ptr<LayerData>& layer, bool up) {
  const auto found = std::ranges::find(layersData, layer);
  if (found == layersData.end()) return false;
  const auto place = found - layersData.begin();
  // Up means towards index 0. The first layer cannot go up, nor the last one down.
  const auto target = up ? place - 1 : place + 1;
  if (target < 0 || target >= LayersCountCurrent()) return false;
  std::swap(layersData[std::size_t(place)], layersData[std::size_t(target)]);
  std::swap(MapLayers.at(std::size_t(place) + 1), MapLayers.at(std::size_t(target) + 1));
  renumberLayers();
  return true;
}

void QuarrydeepMap::RemoveLayer(const std::shared_ptr<LayerData>& layer) {
  const auto found = std::ranges::find(layersData, layer);
  if (found == layersData.end()) return;
  // Computed before the erase, which invalidates `found`.
  const auto grid = found - layersData.begin() + 1;
  layersData.erase(found);
  if (grid < std::ssize(MapLayers)) MapLayers.erase(MapLayers.begin() + grid);
  renumberLayers();
}

// Only changes the order. Layers keep their names, even if these contain a number.
void QuarrydeepMap::renumberLayers() {
  for (int i = 0; i < LayersCountCurrent(); ++i) layersData[std::size_t(i)]->layerIndex = i;
}

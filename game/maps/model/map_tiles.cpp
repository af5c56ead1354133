// QuarrydeepMap: reading and changing cells.
#include <algorithm>

#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_tile.h"
#include "game/maps/model/is_wall.h"
#include "game/maps/model/map_model.h"

using engine::Ref;

// Layers run from 0 to LayersCountCurrent() inclusive, as the walls come before the floors. The
// comparisons are strict, so row and column 0 are outside even without a margin.
bool QuarrydeepMap::CheckPoint(int x, int y, int layer, bool useBorder, int borderMod) const {
  if (!isInitialized() || layer < 0 || layer > LayersCountCurrent()) return false;
  // The margin can't fall below 0, so without the border a borderMod of -1 allows the same cells
  // as 0. In a map 10 wide with Borders = 2, x may be 1 to 9 without the border and 3 to 7 with
  // it.
  const int margin = std::max(0, borderMod + (useBorder ? Borders : 0));
  return x > margin && y > margin && x < SizeX() - margin && y < SizeY() - margin;
}

// Row and column 0 don't belong to the zone. With a width of 10 and Borders = 2, it has the
// columns 1, 2, 8 and 9, which leaves 3 to 7 as the interior.
bool QuarrydeepMap::IsMapBorderZone(int x, int y) const {
  if (x < 1 || y < 1 || x >= SizeX() || y >= SizeY()) return false;
  return x <= Borders || y <= Borders || x >= SizeX() - Borders || y >= SizeY() - Borders;
}

// --- Filling a new map ---

void QuarrydeepMap::FillNewMapFromPalette(const TileRef& floorTile, const TileRef& borderWallTile) {
  // Walls belong in layer 0 and the lowest floor in layer 1, so the tile's kind decides.
  if (floorTile) FillNewMapLayerInterior(isWall(floorTile) ? 0 : 1, floorTile, false);
  if (!isWall(borderWallTile)) return;
  // The two calls complement each other: the first skips the border zone, the second fills only
  // that. Together they wall up each cell from 1 to size - 2 in both directions, over a wall that
  // was given as the floor tile too.
  FillNewMapLayerInterior(0, borderWallTile, true);
  FillNewMapBorderWalls(borderWallTile);
}

// Does nothing for a lacking tile or layer. The last row and column are left out: a width of 10
// gives columns 1 to 8.
void QuarrydeepMap::FillNewMapLayerInterior(int layerIndex, const TileRef& tile,
                                            bool skipBorderZone) {
  if (!tile || layerIndex < 0 || layerIndex >= std::ssize(MapLayers)) return;
  for (int y = 1; y <= SizeY() - 2; ++y)
    for (int x = 1; x <= SizeX() - 2; ++x)
      if (!skipBorderZone || !IsMapBorderZone(x, y))
        MapLayers[std::size_t(layerIndex)](x, y) = tile;
}

// Unlike the interior, this goes up to the last row and column, as they can belong to the border
// zone.
void QuarrydeepMap::FillNewMapBorderWalls(const TileRef& wallTile) {
  if (!wallTile || MapLayers.empty()) return;
  for (int y = 1; y < SizeY(); ++y)
    for (int x = 1; x < SizeX(); ++x)
      if (IsMapBorderZone(x, y)) MapLayers[0](x, y) = wallTile;
}

void QuarrydeepMap::FillBaseFloor(int x, int y, int sizeX, int sizeY, int layerIndex,
                                  const TileRef& tile) {
  // Throws if there is no such layer, since CheckPoint below is asked about layer 0 and tests only
  // the position. The rectangle may reach beyond the map: x = -2 with sizeX = 5 fills only columns
  // 1 and 2.
  TileGrid& layer = MapLayers.at(std::size_t(layerIndex));
  for (int row = y; row < y + sizeY; ++row)
    for (int column = x; column < x + sizeX; ++column)
      if (CheckPoint(column, row, 0, false, 0)) layer(column, row) = tile;
}

// --- The editor's own tiles ---

QuarrydeepMap::TileRef QuarrydeepMap::ConvertToQdTile(const LegacyTile& source) {
  if (!source) return {};
  using Type = QD_Tile::QD_TileType;
  // Each call makes a new tile, so two results for the same source are different objects.
  const auto tile = std::make_shared<QD_Tile>();
  const TilesType kind = source->GetTileType();
  tile->index = std::uint8_t(source->index);
  tile->tile = source->_tile;
  tile->CustomIcon = source->CustomIcon;
  // Kinds other than walls and overlays become floors.
  tile->type = kind == TilesType::Walls     ? Type::wall
               : kind == TilesType::Overlay ? Type::topFloor
                                            : Type::floorLayer;
  return tile;
}

QuarrydeepMap::LegacyTile QuarrydeepMap::ConvertToLegacyTile(const TileRef& source) {
  return InEditor_Manager::CreateLegacyTileFromQdTile(source);
}

// --- Drawing ---

void QuarrydeepMap::ResolveEditorDrawLayer(const TileRef& sourceTile, int layer_index,
                                           bool& drawWalls, int& resolvedLayer,
                                           bool& isErasing) const {
  // A null tile means erasing. It can't tell what is to be erased, so the editor's mode chooses
  // between wall and floor, and the editor's selected layer replaces layer_index. Without an
  // editor, the floor at layer_index is erased.
  const auto editor = InEditor_Manager::Instance;
  isErasing = !sourceTile;
  drawWalls = isErasing ? editor && editor->GetTilesMod() == TilesType::Walls : isWall(sourceTile);
  const int floor = isErasing && editor ? editor->TileLayerIndex() : layer_index;
  // Floors are numbered from 0 but stored above the walls: floor 0 is layer 1.
  resolvedLayer = drawWalls ? 0 : floor + 1;
}

bool QuarrydeepMap::CanDrawEditorTileAt(int x, int y, int layer, bool drawWalls) const {
  return CheckPoint(x, y, layer, false, drawWalls ? -1 : 0);
}

void QuarrydeepMap::DrawOnMap(const TileRef& tile, int posX, int posY, int layer_index) {
  draw(tile, posX, posY, layer_index, nullptr, nullptr);
}

void QuarrydeepMap::DrawOnMap(const LegacyTile& tile, int posX, int posY, int layer_index,
                              Snapshot& prevTilesInPoint, std::vector<bool>& layerSnapshotTaken) {
  // Both lists get one entry per layer, even if the position is then refused. The flags are needed
  // because a null tile in the snapshot may mean an empty cell or an untouched layer.
  prevTilesInPoint.assign(MapLayers.size(), {});
  layerSnapshotTaken.assign(MapLayers.size(), false);
  draw(ConvertToQdTile(tile), posX, posY, layer_index, &prevTilesInPoint, &layerSnapshotTaken);
}

// Each layer is replaced at most once per call: first the target, then those above it, then the
// walls if the target is a floor. So the snapshot holds the tiles from before the stroke.
void QuarrydeepMap::draw(const TileRef& tile, int x, int y, int floor, Snapshot* before,
                         std::vector<bool>* taken) {
  bool drawWalls = false, isErasing = false;
  int layer = 0;
  ResolveEditorDrawLayer(tile, floor, drawWalls, layer, isErasing);
  if (!CanDrawEditorTileAt(x, y, layer, drawWalls)) return;
  replace(layer, x, y, tile, before, taken);
  // Erasing affects only its own layer.
  if (isErasing) return;
  const auto editor = InEditor_Manager::Instance;
  // A wall is in layer 0, so with this option it clears all floors at its position.
  if (editor && editor->isDrawOverOtherLayers())
    for (int above = layer + 1; above <= LayersCountCurrent(); ++above)
      replace(above, x, y, {}, before, taken);
  TryClearWallWhenDrawingFloor(x, y, layer, before, taken);
}

void QuarrydeepMap::replace(int layer, int x, int y, const TileRef& tile, Snapshot* before,
                            std::vector<bool>* taken) {
  TileRef& cell = MapLayers.at(std::size_t(layer))(x, y);
  // Must come before the assignment below, which drops the old tile from the cell.
  if (before) before->at(std::size_t(layer)) = ConvertToLegacyTile(cell);
  if (taken) taken->at(std::size_t(layer)) = true;
  cell = tile;
}

// Layer 0 is refused, or a wall just drawn would be removed again. The result is true even if
// there was no wall to clear.
bool QuarrydeepMap::TryClearWallWhenDrawingFloor(int posX, int posY, int layer_index,
                                                 Snapshot* prevTilesInPoint,
                                                 std::vector<bool>* layerSnapshotTaken) {
  const auto editor = InEditor_Manager::Instance;
  if (!editor || !editor->isDrawOverWalls() || layer_index <= 0 ||
      ShouldPreserveWallWhenDrawingFloor(posX, posY))
    return false;
  replace(0, posX, posY, {}, prevTilesInPoint, layerSnapshotTaken);
  return true;
}

// --- Reading ---

QuarrydeepMap::TileRef QuarrydeepMap::GetQdTile(int x, int y, int layer) const {
  // A given layer is read alone, and a position or layer outside the map gives null.
  if (layer != topmostLayer) {
    if (layer < 0 || layer >= std::ssize(MapLayers)) return {};
    const TileGrid& grid = MapLayers[std::size_t(layer)];
    return grid.contains(x, y) ? grid(x, y) : TileRef();
  }
  // From the top down, so a wall is found only where all floors are empty.
  for (auto grid = MapLayers.rbegin(); grid != MapLayers.rend(); ++grid)
    if (grid->contains(x, y) && (*grid)(x, y)) return (*grid)(x, y);
  return {};
}

QuarrydeepMap::LegacyTile QuarrydeepMap::GetTile(int x, int y, int layer) const {
  return ConvertToLegacyTile(GetQdTile(x, y, layer));
}

// The search covers all layers. The wall flag only chooses the layer that must contain the
// position and the number reported if nothing is found.
QuarrydeepMap::LegacyTile QuarrydeepMap::GetTile(int x, int y, bool wall, int& resultLayer) const {
  resultLayer = wall ? 0 : 1;
  if (resultLayer >= std::ssize(MapLayers) || !MapLayers[std::size_t(resultLayer)].contains(x, y))
    return {};
  // May begin above the last grid, as GetQdTile returns null there.
  for (int layer = LayersCountCurrent(); layer >= 0; --layer)
    if (const TileRef tile = GetQdTile(x, y, layer)) {
      resultLayer = layer;
      return ConvertToLegacyTile(tile);
    }
  return {};
}

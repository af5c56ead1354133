// QuarrydeepMap: converts its grids to rows of numbers, as in files.
#include <algorithm>
#include <array>

#include "engine/core/log.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_tile.h"
#include "game/maps/model/map_model.h"

namespace {

using TileRef = QuarrydeepMap::TileRef;

// Written for a cell without a tile. Loading skips all negative numbers, so such a cell comes back
// empty.
constexpr int emptyCell = -1;

// Returns the tiles by index. If several have the same index, the first is used.
std::array<TileRef, 256> byIndex(const std::vector<TileRef>& palette) {
  std::array<TileRef, 256> tiles;
  for (const TileRef& tile : palette) {
    // Palettes may contain null entries. They take no slot.
    if (!tile) continue;
    if (tiles[tile->index])
      engine::log::warning("[QuarrydeepMap] Дубликат tile.index=" + std::to_string(tile->index) +
                           " в палитре. Будет использован первый тайл.");
    else
      tiles[tile->index] = tile;
  }
  return tiles;
}

// Logs the first cells with unknown tiles, and only the number of the others. There may be
// millions.
class UnknownTiles {
 public:
  // The count rises before the check, so it includes the cells that aren't logged. With 25 unknown
  // cells, 20 get a line each and the destructor reports the other 5.
  void add(int index, std::size_t layer, int x, int y) {
    if (++count_ > mostTold) return;
    engine::log::warning("[QuarrydeepMap] Не найден тайл с index=" + std::to_string(index) +
                         " в палитре, слой " + std::to_string(layer) + " (" + std::to_string(x) +
                         "," + std::to_string(y) + "). Ячейка оставлена пустой.");
  }
  int count() const { return count_; }
  ~UnknownTiles() {
    if (count_ > mostTold)
      engine::log::warning("[QuarrydeepMap] Ещё ячеек с неизвестными тайлами: " +
                           std::to_string(count_ - mostTold) + ".");
  }

 private:
  static constexpr int mostTold = 20;
  int count_ = 0;
};

// Creates an invisible tile that keeps an unknown index in its cell.
TileRef placeholder(int index, bool isWall) {
  QD_Tile tile;
  // The cast keeps only the low 8 bits, so callers must pass an index below 256: 300 would turn
  // into 44.
  tile.index = std::uint8_t(index);
  tile.type = isWall ? QD_Tile::QD_TileType::wall : QD_Tile::QD_TileType::floorLayer;
  return std::make_shared<const QD_Tile>(tile);
}

}  // namespace

void QuarrydeepMap::LoadMapFromWrapper(const std::vector<TileRef>& tilePalette) {
  // An empty argument stands for the editor's palette, if there is an editor.
  const auto editor = InEditor_Manager::Instance;
  const auto& palette = tilePalette.empty() && editor ? editor->GetAllQdTiles() : tilePalette;
  if (palette.empty())
    return engine::log::error(
        "[QuarrydeepMap] LoadMapFromWrapper: нет палитры QD-тайлов (передай список из "
        "TilesDatabase или открой карту в редакторе).");
  // Without rows, the present layers stay as they are.
  if (mapWrapper.empty()) return;

  while (LayersCountCurrent() < std::ssize(mapWrapper) - 1) AddLayerData();
  // Row list 0 holds the walls and sets the size for all layers: its number of rows is the height,
  // the length of its first row the width.
  const MapDataList& walls = mapWrapper[0];
  const int width = walls.Count() ? int(walls.Get(0).indexes.size()) : 0;
  // One grid more than there are floors, for the walls. The loop above has made sure that each row
  // list has its grid: 4 lists need at least 3 floors. All cells start empty, so nothing remains
  // of an earlier map.
  MapLayers.assign(std::size_t(LayersCountCurrent()) + 1, TileGrid(width, walls.Count()));

  const auto tiles = byIndex(palette);
  // An empty argument gets this far only with an editor's palette, so here it means that the map
  // is being edited.
  const bool isEdited = tilePalette.empty();
  UnknownTiles lacking;
  for (std::size_t layer = 0; layer < mapWrapper.size(); ++layer)
    for (int y = 0; y < SizeY(); ++y)
      for (int x = 0; x < SizeX(); ++x)
        if (const int index = mapWrapper[layer].Get(y).indexes.at(std::size_t(x)); index >= 0) {
          TileRef& cell = MapLayers[layer](x, y);
          // A larger index has no slot. Its cell stays empty and counts as unknown.
          if (index < int(tiles.size())) cell = tiles[std::size_t(index)];
          if (cell) continue;
          lacking.add(index, layer, x, y);
          // PrepareToSaveMap writes the placeholder's index back, so editing and saving a map
          // doesn't wipe cells whose tiles the palette lacks. Walls are those of layer 0.
          if (isEdited && index < int(tiles.size())) cell = placeholder(index, layer == 0);
        }
  // Counts cells, not different indexes: one lacking tile in 500 cells gives 500.
  unknown.tiles = lacking.count();
}

void QuarrydeepMap::LoadMapFromWrapper(const std::vector<LegacyTile>& legacyTilePalette) {
  std::vector<TileRef> palette;
  for (const LegacyTile& tile : legacyTilePalette)
    palette.push_back(tile ? ConvertToQdTile(tile) : std::make_shared<QD_Tile>());
  // An empty legacy list stays empty here, so the editor's palette is used then too.
  LoadMapFromWrapper(palette);
}

// The reverse of loading. The old rows go first, so without layers the wrapper ends up empty
// rather than outdated.
void QuarrydeepMap::PrepareToSaveMap() {
  mapWrapper.clear();
  if (MapLayers.empty())
    return engine::log::warning(
        "[QuarrydeepMap] PrepareToSaveMap: MapLayers не готов — сетка для .qdm будет пустой. "
        "Загрузите карту заново через LoadMapFromWrapper.");
  const std::size_t wanted = std::size_t(LayersCountCurrent()) + 1;
  if (MapLayers.size() < wanted)
    engine::log::warning(
        "[QuarrydeepMap] PrepareToSaveMap: MapLayers.Count < LayersCountCurrent+1 — сохранится "
        "только имеющееся число слоёв без падения редактора.");
  // The smaller number prevents reading past the grids: if 4 layers are wanted and 3 exist, 3 are
  // written.
  for (std::size_t layer = 0; layer < std::min(wanted, MapLayers.size()); ++layer) {
    MapDataList& rows = mapWrapper.emplace_back();
    for (int y = 0; y < SizeY(); ++y) {
      MapData row;
      for (int x = 0; x < SizeX(); ++x) {
        const TileRef& tile = MapLayers[layer](x, y);
        row.indexes.push_back(tile ? tile->index : emptyCell);
      }
      rows.Add(std::move(row));
    }
  }
}

#include "game/persistence/floor_cells.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/render/tilemap.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/traps/surfaces.h"
#include "game/persistence/records.h"

using c::TileTypes;
using engine::Int2, engine::Ref, engine::Tile, engine::Tilemap;

namespace {

// --- Equal cells in a row: of which kind, and how many ---

template <class KindAt>
std::vector<int> encodeRuns(const Floor& floor, KindAt kindAt) {
  std::vector<int> runs;
  for (int x = 0; x < floor.GetWidth(); ++x)
    for (int y = 0; y < floor.GetHeight(); ++y) {
      const int kind = kindAt(Int2{x, y});
      if (runs.empty() || runs[runs.size() - 2] != kind) runs.insert(runs.end(), {kind, 0});
      ++runs.back();
    }
  return runs;
}

// Ignores entries of a damaged save that do not fit.
template <class Set>
void decodeRuns(const std::vector<int>& runs, const Floor& floor, int kinds, Set set) {
  const int height = floor.GetHeight(), cells = floor.GetWidth() * height;
  for (std::size_t run = 0, cell = 0; run + 1 < runs.size(); run += 2)
    for (int left = runs[run + 1]; left > 0 && int(cell) < cells; --left, ++cell)
      if (runs[run] >= 0 && runs[run] < kinds)
        set(Int2{int(cell) / height, int(cell) % height}, runs[run]);
}

// --- Layers, in the order of saves; water comes last, if there is any ---

std::vector<Ref<Tilemap>> layersOf(const Generation& floor, bool hasWater) {
  GridController& grid = *floor.gridController;
  std::vector<Ref<Tilemap>> layers{floor.tilemap_Floor,           floor.tilemap_Minimap,
                                   grid.tilemap_minimapOverlay(), grid.tilemap_floorOverlay(),
                                   grid.tilemap_speedModifier(),  grid.tilemap_wallsOverlay()};
  if (hasWater) layers.push_back(grid.tilemap_waterLayer());
  return layers;
}

DungLayer recordOf(const Tilemap& layer, const Floor& floor) {
  DungLayer record;
  record.runs = encodeRuns(floor, [&](Int2 cell) {
    const auto tile = layer.get(cell);
    const std::string name = tile ? tile->name : "";
    const auto known = std::ranges::find(record.tiles, name);
    const int kind = int(known - record.tiles.begin());
    if (known == record.tiles.end()) record.tiles.push_back(name);
    return kind;
  });
  return record;
}

void repaint(Tilemap& layer, const DungLayer& record, const Floor& floor) {
  std::vector<Ref<Tile>> tiles;
  for (const std::string& name : record.tiles)
    tiles.push_back(name.empty() ? nullptr : engine::resources::find<Tile>(name));
  decodeRuns(record.runs, floor, int(tiles.size()), [&](Int2 cell, int kind) {
    const auto& tile = tiles[std::size_t(kind)];
    // Skips tiles that no longer exist.
    if (tile || record.tiles[std::size_t(kind)].empty()) layer.set(cell, tile);
  });
}

int surfaceOf(const Generation& floor) {
  const auto layer = floor.gridController->tilemap_speedModifier();
  const auto speed = layer->object().get<TilemapTrigger_CustomMoveSpeed>();
  return speed ? int(speed->surfaceType) : 0;
}

}  // namespace

void saveCells(const Generation& generator, Dung& record) {
  const Floor &floor = *generator.floor, built = floor.beforeDigging();
  record.cells = encodeRuns(floor, [&](Int2 at) { return int(floor.map(at.x, at.y)); });
  record.builtCells = encodeRuns(built, [&](Int2 at) { return int(built.map(at.x, at.y)); });
  for (const auto& layer : layersOf(generator, generator.gridController->HasWaterLayer()))
    record.ground.push_back(recordOf(*layer, floor));
  record.surface = surfaceOf(generator);
}

void restoreCells(Floor& floor, const Dung& record) {
  constexpr int kinds = int(TileTypes::hidden) + 1;
  decodeRuns(record.cells, floor, kinds, [&](Int2 at, int kind) {
    TileTypes& cell = floor.map(at.x, at.y);
    const bool isLaid = cell == TileTypes::floor;  // a damaged save must not lock the heroes in
    if (isLaid == (TileTypes(kind) == TileTypes::floor)) cell = TileTypes(kind);
  });
  decodeRuns(record.builtCells, floor, kinds,
             [&](Int2 at, int kind) { floor.asBuilt(at.x, at.y) = TileTypes(kind); });
}

void restoreGround(Generation& generator, const Dung& record) {
  // Snow may have come or melted since then. In that case, the ground is painted again.
  if (record.ground.empty() || record.surface != surfaceOf(generator)) return;
  constexpr std::size_t layersOfDryFloors = 6;
  const auto layers = layersOf(generator, record.ground.size() > layersOfDryFloors);
  for (std::size_t i = 0; i < std::min(record.ground.size(), layers.size()); ++i)
    repaint(*layers[i], record.ground[i], *generator.floor);
  generator.isDry = true;
}

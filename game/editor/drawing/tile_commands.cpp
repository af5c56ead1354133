/*
 * Carries out the tile-changing steps of the editor and records what they changed, so that they
 * can be undone and redone. An Execute method alters the map, and note compares a cell before and
 * after, adding a Change for a layer that differs. Undo and Redo write the recorded tiles straight
 * into the layers of the map instead of drawing again. The isDone flag keeps them from running
 * twice in a row, and show redraws the recorded cells. Grid 0 holds the walls, grid n the floor
 * layer layersData[n - 1].
 */
#include "game/editor/drawing/tile_commands.h"

#include <algorithm>
#include <deque>

#include "engine/core/log.h"
#include "engine/render/tilemap.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/open_map.h"
#include "game/maps/model/is_wall.h"
#include "game/maps/model/map_model.h"

using engine::Int2;

namespace {

using TileRef = TileCommand::TileRef;

// Two empty cells are equal, and an empty cell differs from any tile. Tiles are compared by
// content, so two objects that describe the same tile count as no change.
bool AreEqualTiles(const TileRef& a, const TileRef& b) {
  if (!a || !b) return !a && !b;
  return a->index == b->index && a->tile == b->tile && a->GetTileType() == b->GetTileType();
}

// Returns the grid of a floor layer, or 0 for the walls, or -1 if the layer was removed.
int gridOf(const QuarrydeepMap& map, const std::shared_ptr<FloorLayer>& floor) {
  if (!floor) return 0;
  // Searching by pointer finds the layer even if others were inserted or removed before it. The
  // second entry of layersData gives 2.
  const auto found = std::ranges::find(map.layersData, floor);
  return found == map.layersData.end() ? -1 : int(found - map.layersData.begin()) + 1;
}

std::string text(int number) { return std::to_string(number); }

}  // namespace

// --- Shared by all steps ---

void TileCommand::drawInPoint(QuarrydeepMap& map, Int2 cell, const TileRef& tile) {
  if (changedCells.contains(cell)) return;
  // The cell is read on all grids before drawing and compared on all of them afterwards, so a
  // change on a layer other than the chosen one is recorded too.
  std::vector<TileRef> before;
  for (int grid = 0; grid <= map.LayersCountCurrent(); ++grid)
    before.push_back(map.GetQdTile(cell.x, cell.y, grid));
  map.DrawOnMap(tile, cell.x, cell.y, InEditor_Manager::Instance->TileLayerIndex());
  for (int grid = 0; grid < std::ssize(before); ++grid)
    note(map, cell, grid, std::move(before[std::size_t(grid)]));
}

void TileCommand::note(const QuarrydeepMap& map, Int2 cell, int grid, TileRef before) {
  TileRef after = map.GetQdTile(cell.x, cell.y, grid);
  // A cell without a change stays out of changedCells, so the same step may still draw there
  // later.
  if (AreEqualTiles(before, after)) return;
  const auto floor = grid == 0 ? nullptr : map.layersData.at(std::size_t(grid) - 1);
  changes.push_back({cell, floor, std::move(before), std::move(after)});
  changedCells.insert(cell);
}

void TileCommand::show(std::size_t first) const {
  Cells cells;
  bool wallsChanged = false;
  for (std::size_t i = first; i < changes.size(); ++i) {
    cells.push_back(changes[i].cell);
    wallsChanged |= !changes[i].floor;
  }
  InEditor_Manager::Instance->RedrawCells(cells);
  const auto system = InEditor_System::Instance;
  // Shadows depend on the walls, so a step that changed only floors skips this.
  if (wallsChanged && system) system->ScheduleGenerateShadowAfterUpdateCC();
}

void TileCommand::write(TileRef Change::*state) {
  const auto map = openMap();
  if (!map) return;
  for (const Change& change : changes) {
    const int grid = gridOf(*map, change.floor);
    // Skips layers that were removed since the step was recorded, and cells outside the present
    // bounds of the layer.
    if (grid >= 0 && map->MapLayers.at(std::size_t(grid)).contains(change.cell.x, change.cell.y))
      map->MapLayers[std::size_t(grid)](change.cell.x, change.cell.y) = change.*state;
  }
  show();
}

void TileCommand::Undo() {
  if (!isDone()) return;
  write(&Change::before);
  isDone(false);
}

void TileCommand::Redo() {
  if (isDone()) return;
  write(&Change::after);
  isDone(true);
}

// --- Strokes and fills ---

Command_DrawTile::Command_DrawTile(Int2 drawPosition, int drawRadius, TileRef newTileData)
    : _drawPosition(drawPosition), _drawRadius(drawRadius), _newTileData(std::move(newTileData)) {}

void Command_DrawTile::UpdateData(Int2 drawPosition, int drawRadius) {
  _drawPosition = drawPosition;
  // The radius also holds the mode, so a fill must keep its value whatever radius the mouse
  // handling passes.
  if (_drawRadius != fill) _drawRadius = drawRadius;
}

void Command_DrawTile::Execute() {
  const auto map = openMap();
  if (!map) return;
  // A stroke runs Execute once per position and adds to the same records. With 12 changes known,
  // show(12) redraws only what this run added.
  const std::size_t known = changes.size();
  _drawRadius == fill ? FillFunction(*map) : drawBrush(*map);
  show(known);
  isDone(true);
}

void Command_DrawTile::drawBrush(QuarrydeepMap& map) {
  _drawRadius = std::max(_drawRadius, 1);
  const auto& footprint = InEditor_Manager::Instance->allBrushPos;
  // The first radius * radius entries of allBrushPos must form the square: 1 entry for radius 1, 9
  // for radius 3. If the table is shorter, at() throws.
  for (int i = 0; i < _drawRadius * _drawRadius; ++i)
    drawInPoint(map, _drawPosition + footprint.at(std::size_t(i)), _newTileData);
}

void Command_DrawTile::FillFunction(QuarrydeepMap& map) {
  engine::log::info("TRY FILL!");
  const bool wall = isWall(_newTileData);
  const auto seen = [&](Int2 cell) {
    return map.GetQdTile(cell.x, cell.y, wall ? 0 : QuarrydeepMap::topmostLayer);
  };
  // There is floor below rock too, so filling a room could otherwise remove all walls.
  const bool staysOnItsSide = !wall && InEditor_Manager::Instance->isDrawOverWalls();
  const auto hasWall = [&](Int2 cell) { return bool(map.GetQdTile(cell.x, cell.y, 0)); };
  // Read before anything is drawn, since the first drawn cell replaces the very tile that the
  // others are compared with.
  const TileRef target = seen(_drawPosition);
  const bool beginsInRock = hasWall(_drawPosition);
  int layer = 0;
  if (!wall) map.GetTile(_drawPosition.x, _drawPosition.y, false, layer);
  engine::log::info("tile in [" + text(_drawPosition.x) + ":" + text(_drawPosition.y) + ":" +
                    text(layer) + "] is null: " + (target ? "False" : "True") +
                    "; new tile is wall: " + (wall ? "True" : "False"));
  std::deque<Int2> waiting{_drawPosition};
  std::set<Int2> visited;
  // Breadth-first, so cells are handled by growing number of steps from the start and the limit
  // cuts off the farthest. Rejected cells do not count towards it. A continue still removes the
  // cell, because pop_front is the increment of the loop.
  for (int drawn = 0; !waiting.empty() && drawn < mostFilledCells; waiting.pop_front()) {
    const Int2 cell = waiting.front();
    // Up to four neighbours can queue the same cell, and the insert lets only the first through.
    // This also ends a fill with the tile that is already there, where drawn cells go on matching
    // the target.
    if (!visited.insert(cell).second || !map.CanDrawEditorTileAt(cell.x, cell.y, layer, wall) ||
        !AreEqualTiles(seen(cell), target) || (staysOnItsSide && hasWall(cell) != beginsInRock))
      continue;
    drawInPoint(map, cell, _newTileData);
    ++drawn;
    for (const Int2 step : {Int2{1, 0}, Int2{-1, 0}, Int2{0, 1}, Int2{0, -1}})
      waiting.push_back(cell + step);
  }
}

std::string Command_DrawTile::label() const {
  // Counts records, so a cell changed on two layers counts twice.
  return "<Draw tiles (x" + text(int(changes.size())) + ")>  -  " + text(_drawPosition.x) + ":" +
         text(_drawPosition.y) + " (Темница - пол)";
}

// --- Selected cells ---

Command_EraseTilesSelection::Command_EraseTilesSelection(const Cells& positions)
    : cells(positions.begin(), positions.end()) {}

void Command_EraseTilesSelection::Execute() {
  const auto map = openMap();
  if (isDone() || !map) return;
  // The empty braces make a null tile, which erases. As cells is a set, a position passed twice is
  // handled and counted once.
  for (const Int2 cell : cells) drawInPoint(*map, cell, {});
  show();
  isDone(true);
}

std::string Command_EraseTilesSelection::label() const {
  return "<Erase tiles (selection)>  -  " + text(int(cells.size())) + " cell(s)";
}

void Command_MoveTileset::Execute() {
  const auto map = openMap();
  if (isDone() || !map) return;
  // Set before the shift is tested, so a move by zero counts as done and leaves no records.
  isDone(true);
  if (_shift == Int2{}) return;
  for (int grid = 0; grid <= map->LayersCountCurrent(); ++grid) moveLayer(*map, grid);
  show();
  InEditor_Manager::Instance->ShiftTilesSelection(_shift);
}

// Tiles that would leave the map are not moved.
void Command_MoveTileset::moveLayer(QuarrydeepMap& map, int grid) {
  auto& tiles = map.MapLayers.at(std::size_t(grid));
  // A full copy, because sources and targets can overlap. Moving (1,0) and (2,0) by (1,0) first
  // empties both, then writes the old (1,0) to (2,0) and the old (2,0) to (3,0). Without the copy
  // both tiles would be gone by then.
  const auto before = tiles;
  const auto moves = [&](Int2 cell) {
    const Int2 to = cell + _shift;
    return tiles.contains(cell.x, cell.y) && tiles.contains(to.x, to.y);
  };
  std::set<Int2> touched;
  for (const Int2 cell : targetPoints)
    if (moves(cell)) tiles(cell.x, cell.y) = nullptr;
  for (const Int2 cell : targetPoints) {
    if (!moves(cell)) continue;
    const Int2 to = cell + _shift;
    // Empty source cells move as well and so clear their target.
    tiles(to.x, to.y) = before(cell.x, cell.y);
    touched.insert({cell, to});
  }
  // The set names a cell once even if it was both source and target, so it gets one record per
  // layer, from its original tile to its final one.
  for (const Int2 cell : touched) note(map, cell, grid, before(cell.x, cell.y));
}

std::string Command_MoveTileset::label() const {
  return "<Move tiles>  -  " + text(PointsCount()) + " tile(s) shifted by (" + text(_shift.x) +
         ", " + text(_shift.y) + ") points";
}

// InEditor_Manager: selecting and moving cells.
#include <algorithm>
#include <array>

#include "engine/render/renderer.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/drawing/selection_box.h"
#include "game/editor/drawing/tile_commands.h"
#include "game/foundation/cell_at.h"
#include "game/foundation/lists.h"
#include "game/maps/model/map_model.h"

using engine::Int2;
using engine::Ref;
using engine::Vec2;

// --- Selecting ---

void InEditor_Manager::SelectTilesZone(Vec2 start, Vec2 end) {
  // The drag may run in any direction: (5,2) to (3,4) becomes min (3,2) and max (5,4), which
  // selects 9 cells. The former selection is replaced.
  const Int2 a = cellAt(start), b = cellAt(end);
  selectedTiles =
      GetTiles({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)});
}

// Both corners are included, so equal corners give one cell. If min exceeds max on either axis,
// the result is empty.
InEditor_Manager::Cells InEditor_Manager::GetTiles(Int2 min, Int2 max) {
  Cells cells;
  for (int x = min.x; x <= max.x; ++x)
    for (int y = min.y; y <= max.y; ++y) cells.push_back({x, y});
  return cells;
}

void InEditor_Manager::toggleSelected(Int2 cell) {
  // std::erase returns how many entries it removed, so the cell is added only if it was not
  // selected.
  if (std::erase(selectedTiles, cell) == 0) selectedTiles.push_back(cell);
}

// Without cells the three results are (0,0), which looks like a real cell, so callers must test
// for an empty list if that matters. The centre is rounded towards zero: columns 2 to 5 give 3.
void InEditor_Manager::FindCenterAndCorners(const Cells& cells, Int2& min, Int2& max,
                                            Int2& center) {
  min = max = center = {};
  if (cells.empty()) return;
  min = max = cells.front();
  for (const Int2 cell : cells) {
    min = {std::min(min.x, cell.x), std::min(min.y, cell.y)};
    max = {std::max(max.x, cell.x), std::max(max.y, cell.y)};
  }
  center = {(min.x + max.x) / 2, (min.y + max.y) / 2};
}

void InEditor_Manager::UpdateAxis_Tiles() {
  setAllActive(std::array{RotateAxis, ScaleAxis}, false);
  const bool any = !selectedTiles.empty();
  MoveAxis->setActive(any);
  selectionBox->object().setActive(any);
  if (!any) return;
  Int2 min, max, center;
  FindCenterAndCorners(selectedTiles, min, max, center);
  selectionBox->SetLocalVariables(min, max);
  selectionBox->DrawSelectionBox(min, max);
  const Int2 span = max - min;
  // The span is one less than the number of cells per side. A selection of 9 by 5 cells has the
  // span (8,4), half the sum is 6, and the scale becomes 3. A single cell gives 0, which is raised
  // to 2.
  MoveAxis->localScale(std::clamp(float((span.x + span.y) / 2) * 0.5f, 2.f, 5.f));
  MoveAxis->position({float(center.x), float(center.y), -5});
}

// Command_MoveTileset calls this after moving the tiles, so that the selection stays on them.
void InEditor_Manager::ShiftTilesSelection(Int2 shift) {
  for (Int2& cell : selectedTiles) cell = cell + shift;
  Int2 min, max, center;
  FindCenterAndCorners(selectedTiles, min, max, center);
  selectionBox->DrawSelectionBox(min, max);
}

void InEditor_Manager::ResetTilesSelection() {
  selectedTiles.clear();
  selectionBox->object().setActive(false);
  // An unfinished move ends here too, and the cells it had lifted are redrawn.
  EndTileMovePreview();
}

void InEditor_Manager::EraseSelectedTilesAsEraser() {
  if (selectedTiles.empty() || !CurrentMap) return;
  // The command copies the cells into a set of its own, so the selection can be cleared right
  // afterwards.
  Command_Push(std::make_unique<Command_EraseTilesSelection>(selectedTiles));
  ResetTilesSelection();
}

// --- Preview of a move: the tiles are removed, and copies follow the mouse ---

bool InEditor_Manager::IsMapPointValid(int x, int y, int grid) const {
  return CurrentMap && grid >= 0 && grid < std::ssize(CurrentMap->MapLayers) &&
         CurrentMap->MapLayers[std::size_t(grid)].contains(x, y);
}

Ref<engine::Tilemap> InEditor_Manager::GetTilemapByLayerIndex(int grid, bool preview) const {
  // Grid 0 means the walls, so grid 3 is floors[2]. An unknown grid gives an empty reference,
  // which callers have to test.
  if (grid == 0) return preview ? tilemap_MovePreviewWalls : tilemap_Walls;
  const auto& floors = preview ? tilemap_MovePreviewFloor : tilemap_Floor;
  const bool known = grid > 0 && grid <= std::ssize(floors);
  return known ? floors[std::size_t(grid) - 1] : Ref<engine::Tilemap>();
}

// Only the displayed tilemaps lose their tiles here. The map model stays unchanged until a command
// moves them.
void InEditor_Manager::BeginTileMovePreview() {
  liftedTiles.clear();
  if (selectedTiles.empty() || !CurrentMap) return;
  // Has to come first, because the next two calls skip preview tilemaps that do not exist yet.
  EnsureMovePreviewTilemaps();
  ClearMovePreviewTilemaps();
  SetMovePreviewTilemapsActive(true);
  for (int grid = 0; grid < std::ssize(CurrentMap->MapLayers); ++grid) {
    const auto shown = GetTilemapByLayerIndex(grid, false);
    if (!shown) continue;
    for (const Int2 cell : selectedTiles) {
      if (!IsMapPointValid(cell.x, cell.y, grid)) continue;
      // Empty cells are listed too, with a null tile that UpdateTileMovePreview passes over.
      liftedTiles.push_back({cell, grid, CurrentMap->GetQdTile(cell.x, cell.y, grid)});
      shown->set(cell, {});
    }
  }
}

void InEditor_Manager::UpdateTileMovePreview(Int2 shift) {
  ClearMovePreviewTilemaps();
  for (const LiftedTile& lifted : liftedTiles) {
    const Int2 to = lifted.cell + shift;
    const auto preview = GetTilemapByLayerIndex(lifted.grid, true);
    if (preview && lifted.tile && IsMapPointValid(to.x, to.y, lifted.grid))
      preview->set(to, lifted.tile->tile);
  }
}

void InEditor_Manager::EndTileMovePreview() {
  // ResetTilesSelection calls this without knowing whether a preview ever began, so nothing is
  // done if no tile is lifted and no preview tilemap was made.
  if (liftedTiles.empty() && !tilemap_MovePreviewWalls) return;
  ClearMovePreviewTilemaps();
  SetMovePreviewTilemapsActive(false);
  Cells cells;
  // Collected before the list is cleared. A cell lifted on several layers appears once for each.
  for (const LiftedTile& lifted : liftedTiles) cells.push_back(lifted.cell);
  liftedTiles.clear();
  RedrawCells(cells);
}

// --- Tilemaps of the preview ---

static Ref<engine::Tilemap> emptyCopyOf(const Ref<engine::Tilemap>& shown,
                                        const std::string& name) {
  // Copying the whole object takes over its settings, but also its tiles, hence clearAll below.
  const auto copy =
      engine::spawn(Ref<engine::SceneObject>(&shown->object()), shown->object().parent());
  copy->name = name;
  copy->setActive(false);
  const auto tiles = copy->get<engine::Tilemap>();
  tiles->clearAll();
  tiles->colour = {1, 1, 1, 0.6f};
  // Relative to the original, so the copies keep the drawing order that the layers have among
  // themselves.
  tiles->order = shown->order + 100;
  return tiles;
}

void InEditor_Manager::EnsureMovePreviewTilemaps() {
  if (!tilemap_MovePreviewWalls)
    tilemap_MovePreviewWalls = emptyCopyOf(tilemap_Walls, "TileMap_MovePreview_Walls");
  // Starts at the number of copies made so far, so later calls add only the missing ones and copy
  // i stays paired with tilemap_Floor[i].
  for (std::size_t i = tilemap_MovePreviewFloor.size(); i < tilemap_Floor.size(); ++i)
    tilemap_MovePreviewFloor.push_back(
        emptyCopyOf(tilemap_Floor[i], "TileMap_MovePreview_Floor [" + std::to_string(i) + "]"));
}

void InEditor_Manager::ClearMovePreviewTilemaps() {
  if (tilemap_MovePreviewWalls) tilemap_MovePreviewWalls->clearAll();
  for (const auto& floor : tilemap_MovePreviewFloor) floor->clearAll();
}

void InEditor_Manager::SetMovePreviewTilemapsActive(bool active) {
  if (tilemap_MovePreviewWalls) tilemap_MovePreviewWalls->object().setActive(active);
  for (const auto& floor : tilemap_MovePreviewFloor) floor->object().setActive(active);
}

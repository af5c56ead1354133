// InEditor_Manager: drawing tiles, and the tilemaps that show them.
#include <algorithm>

#include "engine/render/renderer.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/object_setup.h"
#include "game/foundation/prefs.h"
#include "game/maps/model/map_model.h"

using engine::Int2;
using engine::Ref;

namespace {

constexpr char drawOverWallsKey[] = "editor_drawOverWalls",
               drawOverOtherLayersKey[] = "editor_drawOverOtherLayers";

void tint(engine::SceneObject& brush, engine::Colour colour) {
  for (const auto& sprite : brush.getAllInChildren<engine::Sprite>()) {
    const auto& part = sprite->object();
    if (part.tag != InEditor_MapObjectEditorSetup::OtherLightSpriteTag &&
        part.name != "_lightSprite" && part.name != "AttackTrail")
      sprite->colour = colour;
  }
}

}  // namespace

// --- Rules of drawing ---

void InEditor_Manager::restoreToggles() {
  tgl_drawOverWalls->setSilent(FileBasedPrefs::GetInt(drawOverWallsKey, 1) == 1);
  tgl_drawOverOtherLayers->setSilent(FileBasedPrefs::GetInt(drawOverOtherLayersKey, 1) == 1);
}

bool InEditor_Manager::isDrawOverOtherLayers() const {
  return tgl_drawOverOtherLayers && tgl_drawOverOtherLayers->value();
}

bool InEditor_Manager::isDrawOverWalls() const {
  return tgl_drawOverWalls && tgl_drawOverWalls->value();
}

void InEditor_Manager::Toggle_DrawOverOtherLayers() {
  FileBasedPrefs::SetInt(drawOverOtherLayersKey, isDrawOverOtherLayers());
}

void InEditor_Manager::Toggle_DrawOverWalls() {
  FileBasedPrefs::SetInt(drawOverWallsKey, isDrawOverWalls());
}

bool InEditor_Manager::IsTileDrawModeActive() const {
  return _currentTab == Tabs::Tiles && DrawedTile && _currentBrushSize != BrushSizes::_disabled;
}

// --- Brush ---

// Starts with the cells of squares with 1, 4, 9 and 16 cells.
void InEditor_Manager::InitializeAllBrushPos() {
  allBrushPos = {{0, 0},  {1, 0},  {0, 1}, {1, 1}, {-1, 0}, {0, -1}, {-1, -1}, {1, -1},
                 {-1, 1}, {-1, 2}, {0, 2}, {1, 2}, {2, 2},  {2, 1},  {2, 0},   {2, -1}};
}

int InEditor_Manager::brushWidth() const { return std::max(1, int(_currentBrushSize) + 1); }
int InEditor_Manager::GetBrushPosCount() const { return brushWidth() * brushWidth(); }

void InEditor_Manager::UpdateBrush(float customRotation) {
  if (!brushParent) {
    if (tilemap_Floor.empty()) return;
    brushParent = engine::createObject("BrushParent", tilemap_Floor.front()->object().parent());
  }
  if (_currentTab != Tabs::Tiles) return showThingOnBrush(customRotation);
  const int count = GetBrushPosCount();
  DestroyChildsAfter(brushParent, count);
  for (int i = 0; i < count; ++i) {
    if (i >= brushParent->childCount()) engine::spawn(brushPrefab, brushParent);
    brushParent->child(i)->localPosition(
        engine::Vec3(engine::Vec2(allBrushPos.at(std::size_t(i)))));
  }
}

void InEditor_Manager::UpdateBrushPosition(engine::Vec2 position, bool checkColls) {
  brushParent->position(engine::Vec3(position));
  const bool walls = DrawedTile && DrawedTile->GetTileType() == TilesType::Walls;
  const int grid = walls ? 0 : _tileFloorLayer + 1;
  for (engine::SceneObject* part : brushParent->children()) {
    const engine::Vec2 at = part->position();
    const bool fits = CurrentMap &&
                      CurrentMap->CanDrawEditorTileAt(int(at.x), int(at.y), grid, walls) &&
                      !(checkColls && (!isInside(at) || CheckColls(position, part)));
    tint(*part, fits ? engine::Colour{1, 1, 1, 0.5f} : engine::Colour{1, 0, 0, 0.5f});
  }
}

void InEditor_Manager::DrawWithBrush(Int2 cell) {
  if (!CurrentMap) return;
  Cells drawn;
  for (int i = 0; i < GetBrushPosCount(); ++i) {
    drawn.push_back(cell + allBrushPos.at(std::size_t(i)));
    CurrentMap->DrawOnMap(DrawedTile, drawn.back().x, drawn.back().y, _tileFloorLayer);
  }
  RedrawCells(drawn);
}

// --- Eyedropper ---

void InEditor_Manager::PickTile(Int2 cell) {
  if (!CurrentMap) return;
  // Picks what is visible there: the wall, or else the topmost floor layer that is not hidden.
  const auto isSeen = [&](int grid) {
    const auto shown = GetTilemapByLayerIndex(grid, false);
    return shown && shown->object().isActive() && CurrentMap->GetQdTile(cell.x, cell.y, grid);
  };
  int grid = isSeen(0) ? 0 : CurrentMap->LayersCountCurrent();
  while (grid > 0 && !isSeen(grid)) --grid;
  const TileRef found = CurrentMap->GetQdTile(cell.x, cell.y, grid);
  if (!found) return;
  if (grid > 0 && grid - 1 != _tileFloorLayer) ChangeTileFloorLayer(grid - 1);
  if (found->GetTileType() != _tilesMod) ChangeTilesMod(int(found->GetTileType()));
  start(selectTileAgain(found));
}

// Waits for the next frame, when the palette has its new buttons.
engine::Routine InEditor_Manager::selectTileAgain(TileRef tile) {
  co_await engine::nextFrame();
  for (int i = 0; i < std::ssize(sortedList); ++i) {
    if (DrawedTile && DrawedTile->tile == tile->tile) co_return;
    if (sortedList[std::size_t(i)]->tile == tile->tile) SelectTile(i, false);
  }
}

// --- Showing the map ---

void InEditor_Manager::RedrawMap() {
  if (!CurrentMap) return;
  tilemap_Walls->clearAll();  // the previous map may have been larger
  for (const auto& floor : tilemap_Floor) floor->clearAll();
  CurrentMap->RedrawMap(tilemap_Walls, tilemap_Floor, {});
}

void InEditor_Manager::RedrawCells(const Cells& cells) {
  if (cells.empty()) return;
  CurrentMap->RedrawCells(tilemap_Walls, tilemap_Floor, cells);
  const auto system = InEditor_System::Instance;
  if (system && system->autoupdateShadows)
    CurrentMap->GenerateShadowsAround(cells, shadowsParent, shadowPrefab);
}

// QuarrydeepMap: draws tiles and shadows in the scene.
#include <algorithm>

#include "engine/core/log.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/tilemap.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/editor/view/editor_camera.h"
#include "game/maps/model/is_wall.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play/lighting.h"

using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Tilemap;

// --- Tiles ---

void QuarrydeepMap::RedrawMap(const Ref<Tilemap>& tilemap_Walls, const Tilemaps& tilemap_Floor,
                              const LegacyTile&) {
  // Too few floor tilemaps are reported but do not stop the drawing: RedrawCells draws the layers
  // that have one. Surplus tilemaps are ignored.
  const int layers = LayersCountCurrent(), given = int(tilemap_Floor.size());
  if (given < layers)
    engine::log::error("[QuarrydeepMap] RedrawMap: ожидалось " + std::to_string(layers) +
                       " Tilemap пола для " + std::to_string(layers) +
                       " слоя(ёв) layersData (стены отдельно), получено " + std::to_string(given) +
                       ". Часть слоёв не будет отрисована.");
  if (isInitialized()) RedrawCells(tilemap_Walls, tilemap_Floor, drawableCells());
}

void QuarrydeepMap::RedrawCells(const Ref<Tilemap>& tilemap_Walls, const Tilemaps& tilemap_Floor,
                                const Cells& cells) {
  // The wall tilemap is needed even if only floor cells changed, as it is used without a null
  // check. A floor tilemap may be null; its layer is then skipped.
  redrawWalls(*tilemap_Walls, cells);
  const int floors = std::min(LayersCountCurrent(), int(tilemap_Floor.size()));
  for (int i = 0; i < floors; ++i) {
    const auto& map = tilemap_Floor[std::size_t(i)];
    if (!map || std::find(tilemap_Floor.begin(), tilemap_Floor.begin() + i, map) !=
                    tilemap_Floor.begin() + i)
      continue;  // already drawn with the first layer of this tilemap
    // Collects all layers that share this tilemap, to draw them in one pass. With tilemaps A, B,
    // A, the first turn draws grids 1 and 3 on A, the second draws grid 2 on B, and the third is
    // skipped. Separate passes would let the empty cells of grid 3 wipe out the tiles of grid 1.
    std::vector<const TileGrid*> shown;
    for (int k = i; k < floors; ++k)
      if (tilemap_Floor[std::size_t(k)] == map) shown.push_back(&MapLayers.at(std::size_t(k) + 1));
    redrawFloor(*map, shown, cells);
  }
}

QuarrydeepMap::Cells QuarrydeepMap::drawableCells() const {
  Cells cells;
  for (int y = 1; y < SizeY(); ++y)
    for (int x = 1; x < SizeX(); ++x) cells.push_back({x, y});
  return cells;
}

// Must accept the same range as drawableCells. Callers of RedrawCells may pass any cell, and this
// check keeps the grids from being read outside their bounds.
bool QuarrydeepMap::isDrawable(Int2 cell) const {
  return cell.x >= 1 && cell.y >= 1 && cell.x < SizeX() && cell.y < SizeY();
}

void QuarrydeepMap::redrawWalls(Tilemap& map, const Cells& cells) {
  for (const Int2 cell : cells) {
    if (!isDrawable(cell)) continue;
    TileRef& tile = MapLayers[0](cell.x, cell.y);
    // This changes the map and not just the picture: `tile` refers to the cell in MapLayers, so
    // anything but a wall is removed from layer 0.
    if (!isWall(tile)) tile = nullptr;
    map.set(cell, tile ? tile->tile : nullptr);
  }
}

// If layers share a tilemap, the last one with a tile in the cell is visible.
void QuarrydeepMap::redrawFloor(Tilemap& map, const std::vector<const TileGrid*>& layers,
                                const Cells& cells) const {
  for (const Int2 cell : cells) {
    if (!isDrawable(cell)) continue;
    // Stays null if no layer has a floor tile here, which clears the cell. A tile without a
    // picture also sets it to null and so hides the layers before it.
    Ref<engine::Tile> top;
    for (const TileGrid* layer : layers)
      if (const TileRef& tile = (*layer)(cell.x, cell.y); tile && !isWall(tile)) top = tile->tile;
    map.set(cell, top);
  }
}

// --- Shadows ---

void QuarrydeepMap::GenerateShadowPolygons(const Ref<Tilemap>& tilemap_Walls,
                                           const Ref<SceneObject>& shadowsContainer,
                                           engine::Colour customLightColor) {
  const auto walls = tilemap_Walls->object().get<engine::CompositeCollider>();
  // The outlines are read right after the rebuild so that they match the walls as they are now.
  // Draw the walls before calling this method.
  walls->rebuild();
  const auto paths = walls->paths();
  shadowsContainer->position(tilemap_Walls->object().position());
  engine::destroyChildren(*shadowsContainer, int(paths.size()));
  for (int i = 0; i < int(paths.size()); ++i) {
    // Child i is reused for outline i, and created only if missing. Reused children must already
    // have a ShadowCaster, as it is used below without a check.
    auto child =
        i < shadowsContainer->childCount() ? shadowsContainer->child(i) : Ref<SceneObject>();
    if (!child) {
      child = engine::createObject("child " + std::to_string(i), shadowsContainer);
      child->add<engine::ShadowCaster>();
    }
    auto outline = paths[std::size_t(i)];
    // The outlines lack the collider's offset: with an offset of (0.5, 0), a corner at (2, 3)
    // moves to (2.5, 3).
    for (engine::Vec2& corner : outline) corner += walls->offset();
    child->get<engine::ShadowCaster>()->shapes({std::move(outline)});
  }
  QD_MapRuntimeEnvironmentLighting::TryApplyRuntimeAmbient(customLightColor);
}

// Whether the cell is a wall next to open ground.
bool QuarrydeepMap::needsShadow(int x, int y) const {
  if (!MapLayers[0](x, y)) return false;
  // The loop includes the cell itself, which never counts because it is not empty. CheckPoint
  // comes first, so the grid is read only at neighbours that it accepts.
  for (int nextY = y - 1; nextY <= y + 1; ++nextY)
    for (int nextX = x - 1; nextX <= x + 1; ++nextX)
      if (CheckPoint(nextX, nextY, 0, true, -2) && !MapLayers[0](nextX, nextY)) return true;
  return false;
}

void QuarrydeepMap::GenerateShadows(const Ref<SceneObject>& shadowsRoot,
                                    const Ref<SceneObject>& shadowTemplate) {
  for (int y = 0; y < SizeY(); ++y)
    for (int x = 0; x < SizeX(); ++x) updateShadow({x, y}, shadowsRoot, shadowTemplate);
}

void QuarrydeepMap::GenerateShadowsAround(const Cells& cells, const Ref<SceneObject>& shadowsRoot,
                                          const Ref<SceneObject>& shadowTemplate) {
  // A changed wall can also give its neighbours a shadow or take it away, so one cell leads to up
  // to nine updates. Cells visited twice do no harm, since updateShadow only acts on a difference.
  for (const Int2 cell : cells)
    for (int y = cell.y - 1; y <= cell.y + 1; ++y)
      for (int x = cell.x - 1; x <= cell.x + 1; ++x)
        if (MapLayers[0].contains(x, y)) updateShadow({x, y}, shadowsRoot, shadowTemplate);
}

void QuarrydeepMap::updateShadow(Int2 at, const Ref<SceneObject>& shadowsRoot,
                                 const Ref<SceneObject>& shadowTemplate) {
  // The key depends on the width: in a grid 20 wide, cell (3, 2) is 43. Shadows must be removed
  // before the width changes, or their keys would stand for other cells.
  const int cell = at.y * SizeX() + at.x;
  const auto known = _shadowsDictionary.find(cell);
  if (!needsShadow(at.x, at.y)) {
    if (known == _shadowsDictionary.end()) return;
    engine::destroy(known->second);
    _shadowsDictionary.erase(known);
  } else if (known == _shadowsDictionary.end()) {
    _shadowsDictionary[cell] =
        engine::spawn(shadowTemplate, {{float(at.x), float(at.y), 0}}, shadowsRoot);
  }
}

void QuarrydeepMap::RemoveShadows() {
  for (const auto& [cell, shadow] : _shadowsDictionary) engine::destroy(shadow);
  // Entries left behind would make updateShadow believe that the shadows still exist, and it would
  // not spawn them again.
  _shadowsDictionary.clear();
}

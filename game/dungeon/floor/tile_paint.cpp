/*
 * Turns the cell grid into what is drawn and walked on: wall, floor and minimap tiles, wall
 * objects, overlays, litter and lights. FinilizeFloor handles dead ends, closes the map with
 * walls, keeps a copy and calls BuildFloor, which passes each cell to CreateTile and then adds
 * litter and lights. Overlay tiles go through DrawTile, which can also record them in
 * customTilesList. Minimap tiles on hidden or breakable cells are set aside in
 * tilesUnderWallsCache, and CreateTile uses them once the cell becomes floor.
 */
#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/types/enums.h"
#include "engine/net/session.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/furnishing/corner_light.h"
#include "game/dungeon/furnishing/floor_lights.h"
#include "game/dungeon/furnishing/floor_litter.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/zones.h"
#include "game/monsters/saveable.h"
#include "game/net/static_objects.h"

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using Type = QD_Tile::QD_TileType;

namespace {

bool isListed(const std::vector<PaintedTile>& list, int x, int y, int index) {
  return std::ranges::any_of(
      list, [&](const PaintedTile& t) { return t.x == x && t.y == y && t.z == index; });
}

Ref<engine::Tilemap> layerOf(Generation& generator, Type type) {
  switch (type) {
    case Type::floorLayer:
      return generator.tilemap_Floor;
    case Type::topFloor:
      return generator.gridController->tilemap_floorOverlay();
    case Type::speedModifier:
      return generator.gridController->tilemap_speedModifier();
    case Type::movementObstacle:
      return generator.gridController->tilemap_movementObstacles();
    case Type::water:
      return generator.gridController->tilemap_waterLayer();
    case Type::wall:
      return generator.tilemap_Walls;
  }
  // Reached only by a value outside the enum; DrawTile then skips the layer.
  return {};
}

void markPassable(int x, int y) {
  const auto run = GameManager::Instance;
  if (!run) return;
  if (!run->WG) run->WG = run->get<WorldGrid>();
  if (!run->WG) return;
  auto& map = run->WG->passageMap;
  // The last column and row are left out: in a map 50 wide, x may be 0 to 48.
  if (x >= 0 && y >= 0 && x < map.width() - 1 && y < map.height() - 1) map(x, y) = true;
}

// Removes a secret room's water and the like from the minimap until the walls are broken.
void keepOffMinimap(Generation& generator, Int2 cell) {
  if (!generator.floor || !generator.gridController ||
      !generator.gridController->minimapOverlayTemplate ||
      !(generator.floor->TileEquals(cell.x, cell.y, TileTypes::hidden) ||
        generator.floor->TileEquals(cell.x, cell.y, TileTypes::destr)))
    return;
  const auto overlay = generator.gridController->tilemap_minimapOverlay();
  const auto tile = overlay->get(cell);
  // Returning here keeps a tile stored earlier. CreateTile may call this again for a cell that
  // DrawTile has already cleared, and the stored tile must survive that.
  if (!tile) return;
  // The plain wall tile is removed but not stored, or CreateTile would show a wall on the minimap
  // after the cell is opened.
  if (tile != generator.wallsMinimap) generator.tilesUnderWallsCache[cell] = tile;
  overlay->set(cell, {});
}

}  // namespace

void Generation::DrawTile(int x, int y, const QD_Tile& tileData, bool useEffect,
                          bool addToCustomTilesList) {
  // An exception is logged and ends this tile only, so the caller can go on with the next; steps
  // already done are not undone.
  try {
    if (tileData.type == Type::movementObstacle) occupy({x, y});
    if (auto layer = layerOf(*this, tileData.type)) layer->set({x, y}, tileData.tile);
    if (litter) litter->clear({x, y});
    if (addToCustomTilesList && !isListed(floor->customTilesList, x, y, tileData.index))
      floor->customTilesList.push_back({x, y, tileData.index});
    const bool poison = tileData.effect == QD_Tile::TileEffect::Poison;
    if (useEffect && poison) gridController->tilemap_poisonZone()->set({x, y}, GetTile_Floor());
    // On a floor cell the overlay is set even if minimapTile is empty, which erases the mark of an
    // earlier tile. On other cells, a tile that is poisonous or has no minimapTile leaves the
    // overlay alone.
    if ((tileData.minimapTile && !poison) || (floor && floor->TileEquals(x, y, TileTypes::floor)))
      gridController->tilemap_minimapOverlay()->set({x, y}, tileData.minimapTile);
    // Has to follow the line above, since it takes away the mark that was just set if the cell is
    // hidden or breakable.
    keepOffMinimap(*this, {x, y});
  } catch (const std::exception& e) {
    engine::log::error(
        fmt::format("<color=red>[ERROR in DrawTile ({}:{} tileData: {}, useEffect: {}, "
                    "addToCustomTilesList: {})]:</color> {}",
                    x, y, tileData.index, useEffect ? "True" : "False",
                    addToCustomTilesList ? "True" : "False", e.what()),
        this);
  }
}

void Generation::DrawTile(int x, int y, Ref<QD_Tile_Asset> tileData, bool useEffect,
                          bool addToCustomTilesList) {
  // Must precede the drawing, or it would erase the new tile as well.
  if (tileData->removeOtherLayers) ClearOverlayLayersAt(x, y);
  DrawTile(x, y, tileData->GetData(), useEffect, addToCustomTilesList);
  // Only noted here, because CreateTile gives every floor cell a floor tile and would undo an
  // earlier removal. ApplyRemoveTiles clears the listed cells.
  if (tileData->forceRemoveFloor) removeTiles_floor.push_back({x, y});
  if (tileData->type != Type::movementObstacle) return;
  occupy({x, y});
  ignoreDecorationsList.push_back({x, y});
}

// Poison, movement obstacles and the minimap are left as they are. A layer that does not exist yet
// is created by its accessor.
void Generation::ClearOverlayLayersAt(int x, int y) {
  gridController->tilemap_floorOverlay()->set({x, y}, {});
  gridController->tilemap_speedModifier()->set({x, y}, {});
  gridController->tilemap_waterLayer()->set({x, y}, {});
}

void Generation::DrawManualRoomCustomOverlayTiles(Room& room) {
  const PalaceRoom* model = room.manualRoom.get();
  if (!model) return;
  for (const auto& [x, y, z] : model->customOverlayTiles) {
    // z is an index into this room's own overlayTiles, not into the registry; entries out of range
    // are skipped.
    if (z < 0 || z >= int(model->overlayTiles.size())) continue;
    // Tiles may lie beyond the room's size. They are still drawn, but without their poison effect.
    const bool inside = x >= 0 && y >= 0 && x < model->sizeX && y < model->sizeY;
    // Positions are relative to the room's corner: with x1 20 and y1 10, the entry (3, 4) is drawn
    // at (23, 14).
    DrawTile(room.x1 + x, room.y1 + y, model->overlayTiles[std::size_t(z)], inside, true);
  }
}

void Generation::ApplyManualRoomCustomOverlayTilesForAllRooms() {
  for (auto& room : rooms) DrawManualRoomCustomOverlayTiles(*room);
  for (auto& room : secretRoomsArray) DrawManualRoomCustomOverlayTiles(*room);
}

void Generation::ApplyRemoveTiles() {
  // The list is not emptied, so a call after a redraw clears the same cells again.
  for (Int2 cell : removeTiles_floor) tilemap_Floor->set(cell, {});
}

bool Generation::IsReservedManualOverlayCell(int x, int y) const {
  auto reserves = [&](const auto& room) {
    return room->manualRoom &&
           std::ranges::any_of(room->manualRoom->customOverlayTiles, [&](const PaintedTile& t) {
             return x == room->x1 + t.x && y == room->y1 + t.y;
           });
  };
  return std::ranges::any_of(rooms, reserves) || std::ranges::any_of(secretRoomsArray, reserves);
}

// --- The whole floor ---

// Adds litter and lights as if nothing had been dug, so that a restored floor looks the same.
static void addLightsAndLitter(Generation& generator, const Floor& now) {
  const Floor built = now.beforeDigging();
  // True for a cell that is floor now but was something else when the floor was finished, such as
  // a broken wall.
  const auto isDug = [&](Int2 cell) {
    return now.TileEquals(cell.x, cell.y, TileTypes::floor) &&
           !built.TileEquals(cell.x, cell.y, TileTypes::floor);
  };
  auto lights = lightsOf(built);
  if (const auto litter = generator.litter) {
    litter->scatter(built, lights);
    for (int x = 0; x < now.GetWidth(); ++x)
      for (int y = 0; y < now.GetHeight(); ++y)
        if (isDug({x, y})) litter->clear({x, y});
  }
  // Lights are filtered only after scatter has had the full list; with a shorter one, the litter
  // could differ from that of the undamaged floor.
  std::erase_if(lights, [&](const FloorLight& light) { return isDug(light.cell); });
  generator.PlaceLights(lights);
}

void Generation::BuildFloor(Floor& source, bool destroyOld) {
  constexpr int margin = 5;  // cells of rock outside the grid
  if (destroyOld)
    while (object().childCount() > 0) engine::destroy(object().child(0));
  availableTiles.clear();
  nonWallTiles.clear();
  auto isOpen = [&](int x, int y) { return source.TileEqualsOrHidden(x, y, TileTypes::floor); };
  // True if the cell and all eight around it are open, so nothing in nonWallTiles touches a wall,
  // even diagonally.
  auto isWide = [&](int x, int y) {
    for (int i = x - 1; i <= x + 1; ++i)
      for (int j = y - 1; j <= y + 1; ++j)
        if (!isOpen(i, j)) return false;
    return true;
  };
  // Starts below zero to cover the margin: for width 50, x runs from -5 to 54. GetTile reads these
  // outer cells as empty.
  for (int x = -margin; x < source.GetWidth() + margin; ++x)
    for (int y = -margin; y < source.GetHeight() + margin; ++y) {
      const TileTypes kind = source.GetTile(x, y);
      if (isOpen(x, y) && !unreachableFloorTiles.contains({x, y})) {
        // Hidden cells are open too, but only true floor becomes available; a hidden cell can
        // still enter nonWallTiles.
        if (kind == TileTypes::floor) availableTiles.push_back({x, y});
        if (isWide(x, y)) nonWallTiles.push_back({x, y});
      }
      CreateTile(x, y, kind);
    }
  // Comes last because CreateTile clears the litter from each floor cell it makes.
  addLightsAndLitter(*this, source);
}

void Generation::PlaceLights(const std::vector<FloorLight>& lights) {
  using Kind = FloorLight::Kind;
  for (const FloorLight& light : lights) {
    const auto& model = light.kind == Kind::Torch     ? wallLight
                        : light.kind == Kind::Brazier ? pillarLight
                                                      : cornerLight;
    // A kind of light without a template is left out, and its cell is not occupied.
    if (!model) continue;
    const auto placed = engine::spawn(model, {light.position}, Ref<SceneObject>(&object()));
    // Lights are neither saved nor shared: each game creates them again with the floor.
    if (const auto saving = placed->get<SavingObject>()) placed->remove(*saving);
    if (const auto shared = placed->get<StaticNetworkObject>()) placed->remove(*shared);
    if (light.kind == Kind::Candles) {
      placed->add<CornerLight>();
      occupy(light.cell);
    } else {  // removed when the wall breaks
      TryAddObjectToPosCache(light.cell, placed);
    }
  }
  // A guest receives dark zones before the floor, so the new lamps in them are put out now.
  for (const auto& dark : engine::findAll<HiddenZoneTrigger>()) dark->putOutLamps();
}

void Generation::CreateTile(int x, int y, TileTypes type) {
  const Int2 cell{x, y};
  if (type == TileTypes::empty) {
    if (generateBackground) tilemap_Walls->set(cell, GetTile_Walls());
    tilemap_Minimap->set(cell, bgMinimap);
    return;
  }
  if (type == TileTypes::floor) {
    // Looks for a minimap tile set aside while the cell was hidden or breakable; without one, the
    // plain floor mark is used.
    const auto cached = tilesUnderWallsCache.find(cell);
    // The cell may have been a wall until now, so its wall tile has to go.
    tilemap_Walls->set(cell, {});
    tilemap_Floor->set(cell, GetTile_Floor());
    tilemap_Minimap->set(cell,
                         cached == tilesUnderWallsCache.end() ? floorMinimap : cached->second);
    markPassable(x, y);
    if (litter) litter->clear(cell);
    return;
  }
  tilemap_Walls->set(cell, GetTile_Walls());
  if (generateFloorUnderWalls) tilemap_Floor->set(cell, GetTile_Floor());
  // A hidden cell looks like solid rock on the minimap, so a secret room does not show.
  tilemap_Minimap->set(cell, type == TileTypes::hidden ? bgMinimap : wallsMinimap);
  keepOffMinimap(*this, cell);
  const bool facesFloor = floor->HasLineNeighbour(x, y, TileTypes::floor);
  if (type != TileTypes::destr && (x < 1 || y < 1))
    engine::log::info(
        fmt::format("HasLineNeighbour [{}x{}]: {}", x, y, facesFloor ? "True" : "False"));
  // Only walls with floor on one of their four sides get an object. A breakable wall also gets one
  // if it faces a hidden cell, while a solid wall beside hidden cells alone gets none.
  if (facesFloor || (type == TileTypes::destr && floor->HasLineNeighbour(x, y, TileTypes::hidden)))
    AddWallObject(x, y, type);
}

void Generation::AddWallObject(int x, int y, TileTypes type) {
  engine::Vec3 rotation;
  const auto model = GetShadowTemplate(x, y, true, rotation);
  if (!model) return;
  const auto wall = engine::spawn(model, {engine::Vec2(Int2{x, y}), rotation.z});
  // A shared wall keeps its parent and name. It is not made a child here, and the clearing in
  // BuildFloor goes through the children only.
  if (!engine::net::isShared(*wall)) {
    wall->setParent(&object());
    wall->name = fmt::format("{} ({},{})", engine::enumName(type), x, y);
  }
  AddShadowsData(x, y, wall);
}

void Generation::FinilizeFloor() {
  if (wasFinilized) return;
  CheckDeadEnds();
  floor->NormalizeMap(allWallsDestroyable);
  // Taken after NormalizeMap so that the copy includes the walls; beforeDigging returns this state
  // later.
  floor->asBuilt = floor->map;
  BuildFloor(*floor, true);
  // Set last, so if a step above throws, the next call runs them all again.
  wasFinilized = true;
}

void Generation::CheckDeadEnds() {
  for (auto& room : rooms) CreateDeadEndChestFunction(*room, false);
  for (auto& room : secretRoomsArray) CreateDeadEndChestFunction(*room, true);
}

void Generation::GenerateGradientBorders(engine::Vec2 minPos, engine::Vec2, engine::Vec2 size) {
  if (!wallBorderTemplate) return;
  // Only minPos.x is read, so the margin is taken to be the same on both axes. With minPos (-5,
  // -5) and size (60, 40), m is 5 and the strips stand at (-4, 18), (28, 43), (63, 20) and (28,
  // -4), with lengths 20, 30, 20 and 30.
  const float m = std::abs(minPos.x), hx = size.x / 2, hy = size.y / 2;
  const struct {
    engine::Vec2 place;
    float angle, length;
  } strips[] = {{{1 - m, hy - 2}, 0, hy},
                {{hx - 2, m + size.y - 2}, -90, hx},
                {{m + size.x - 2, hy}, 180, hy},
                {{hx - 2, 1 - m}, 90, hx}};
  for (const auto& [place, angle, length] : strips)
    engine::spawn(wallBorderTemplate, {{place.x, place.y, 1}, angle})->localScale({1.1f, length});
}

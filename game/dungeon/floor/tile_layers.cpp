/*
 * Creates the overlay tilemaps on demand, looks up paintable tiles in the registry, and works out
 * the land of the run to retile or tint objects to match. The land comes from a given name, then
 * the stored current location, then the previous one, and finally the crypt. Both location
 * components do their work when started: Init stores the land, and Replace or UpdateColor then
 * reads it to pick a value through valueForLand. Shadows are placed by the gaps in the tilemap, so
 * they depend on when it is filled.
 */
#include "game/dungeon/floor/tile_layers.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/places.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"

COMPONENT(GridController, floorOverlayTemplate, movementObstaclesTemplate, speedModifierTemplate,
          poisonZoneTemplate, waterLayerTemplate, minimapOverlayTemplate, wallsOverlayTemplate)
RECORD(QD_Tile, tile, type, CustomIcon, effect, minimapTile, index)
ASSET(QD_Tile_Asset, tile, type, effect, minimapTile, forceRemoveFloor, removeOtherLayers, index,
      iconPreivew)
ASSET(TilesDatabase, tilesDatabase)
COMPONENT(AutoLocationTilemap, tile_catacombs, tile_crypt, tile_prison, tile_tomb, tile_waterDung,
          tile_borderlands, tile_grotto, addFromTilemap, collapseWallsAndBG, createShadows,
          shadowsTemplate, shadowsPosOffset, location, next)
COMPONENT(AutoLocationColor, color_Catacombs, color_Crypt, color_Prison, color_Tomb, color_Garden,
          color_Borderlands, color_DirtDung, location, next)

using c::MapTypes;
using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Tile;
using engine::Tilemap;

Ref<TilesDatabase> TilesDatabase::_instance;

// --- Layers ---

Ref<Tilemap> GridController::layer(Ref<Tilemap>& made, Ref<SceneObject> model) {
  // The cache is passed by reference, so the first call fills the member itself and later ones
  // reuse it. Asking for a layer therefore creates it; HasWaterLayer and HasMovementObstaclesLayer
  // test the cache without doing so.
  if (!made) made = engine::spawn(model, &object())->getInChildren<Tilemap>();
  return made;
}

Ref<Tilemap> GridController::tilemap_floorOverlay() {
  return layer(floorOverlay, floorOverlayTemplate);
}
Ref<Tilemap> GridController::tilemap_movementObstacles() {
  return layer(movementObstacles, movementObstaclesTemplate);
}
Ref<Tilemap> GridController::tilemap_speedModifier() {
  return layer(speedModifier, speedModifierTemplate);
}
Ref<Tilemap> GridController::tilemap_poisonZone() { return layer(poisonZone, poisonZoneTemplate); }
Ref<Tilemap> GridController::tilemap_waterLayer() { return layer(waterLayer, waterLayerTemplate); }
Ref<Tilemap> GridController::tilemap_minimapOverlay() {
  return layer(minimapOverlay, minimapOverlayTemplate);
}
Ref<Tilemap> GridController::tilemap_wallsOverlay() {
  return layer(wallsOverlay, wallsOverlayTemplate);
}
Ref<Tilemap> GridController::InstantiateMovementObstacleLayer(Ref<SceneObject>) {
  return tilemap_movementObstacles();
}

// --- Registry ---

Ref<engine::Picture> QD_Tile::GetTileIcon() const {
  if (CustomIcon) return CustomIcon;
  return tile ? tile->icon() : Ref<engine::Picture>();
}

TilesType QD_Tile::GetTileType() const {
  if (type == QD_TileType::floorLayer) return TilesType::Floor;
  // All kinds besides floorLayer and wall count as overlays, water and movementObstacle included.
  return type == QD_TileType::wall ? TilesType::Walls : TilesType::Overlay;
}

// CustomIcon has no counterpart in the asset and stays empty, so GetTileIcon falls back to the
// tile's own icon.
QD_Tile QD_Tile_Asset::GetData() const {
  QD_Tile data;
  data.tile = tile;
  data.type = type;
  data.effect = effect;
  data.minimapTile = minimapTile;
  data.index = index;
  return data;
}

void QD_Tile_Asset::SetData(const QD_Tile& data) {
  tile = data.tile;
  type = data.type;
  effect = data.effect;
  minimapTile = data.minimapTile;
  index = data.index;
}

Ref<TilesDatabase> TilesDatabase::Instance() {
  // A failed search leaves _instance empty, so the next call searches again.
  if (!_instance) _instance = engine::resources::find<TilesDatabase>("TilesDatabase");
  return _instance;
}

const QD_Tile* TilesDatabase::FindTile(int index) const {
  if (index >= 0 && index < int(tilesDatabase.size())) return &tilesDatabase[std::size_t(index)];
  // Shared by all calls, so each unknown index is logged once: 500 cells with the same missing
  // tile give one warning.
  static std::set<int> known;
  if (known.insert(index).second)
    engine::log::warning("There is no tile " + std::to_string(index) + " in the registry", this);
  return nullptr;
}

const std::vector<QD_Tile>& TilesDatabaseExtensions::GetTilesList(Ref<TilesDatabase> registry) {
  // Static, because the function returns a reference that must outlive the call.
  static const std::vector<QD_Tile> none;
  return registry ? registry->tilesDatabase : none;
}

// --- Locations ---

namespace {

std::string previousLocation() { return FileBasedPrefs::GetString(keys::prevLocation, ""); }

}  // namespace

// Returns a separate list, column by column, so a caller may change the map while walking it, as
// Replace does.
std::vector<Int2> cellsOf(const Tilemap& map) {
  std::vector<Int2> cells;
  const auto [min, size] = map.usedCells();
  for (int x = min.x; x < min.x + size.x; ++x)
    for (int y = min.y; y < min.y + size.y; ++y)
      if (map.has({x, y})) cells.push_back({x, y});
  return cells;
}

std::optional<MapTypes> landOfScene(const std::string& scene) {
  // A name without the prefix is refused before the lookup, even if WorldPlace knows it.
  const WorldPlace* place = scene.starts_with("floor_") ? WorldPlace::find(scene) : nullptr;
  return place ? std::optional(place->map) : std::nullopt;
}

MapTypes landOfArt(MapTypes land) {
  const WorldPlace* place = WorldPlace::find(land);
  // Follows one step only: if one land borrows from a second that itself borrows from a third, the
  // result is the second. An unknown land is returned unchanged.
  return place ? place->borrowsFrom.value_or(land) : land;
}

MapTypes findLand(std::string& next, int& fails) {
  // The caller owns next and fails, so failures add up across calls, and once there are three the
  // crypt is returned without another lookup. If next is unknown, the first round fails on it, the
  // second and third try the previous location, and then the crypt is used. On success, next holds
  // the name that matched.
  for (; fails < 3; ++fails) {
    if (next.empty()) next = FileBasedPrefs::GetString(keys::loc, "");
    if (next.empty()) next = previousLocation();
    if (const auto land = landOfScene(next)) return *land;
    next = previousLocation();
  }
  return MapTypes::CRYPT;
}

MapTypes AutoLocationTilemap::GetLocation(const std::string& next) {
  std::string name = next.empty() ? FileBasedPrefs::GetString(keys::loc, "") : next;
  const std::string previous = previousLocation();
  if (name.empty()) name = previous;
  if (const WorldPlace* place = WorldPlace::find(name)) return place->map;
  // Reached when the name is unknown; the previous location gets its own chance before the crypt.
  const WorldPlace* before = WorldPlace::find(previous);
  return before ? before->map : MapTypes::CRYPT;
}

MapTypes AutoLocationTilemap::GetLocationWithBossID(bool endlessMode) {
  const GameManager* run = GameManager::Instance.get();
  // In a boss arena the hall decides, not the stored name. boss is read here without a test, so a
  // place found by ofHall must have one.
  if (!endlessMode && run && run->locationType == LocationTypes::bossArena)
    if (const WorldPlace* place = WorldPlace::ofHall(run->location)) return place->boss->map;
  std::string name = FileBasedPrefs::GetString(keys::loc, "");
  const std::string previous = previousLocation();
  if (name.empty()) name = previous;
  if (const WorldPlace* place = WorldPlace::find(name))
    return place->boss && name == place->boss->scene() ? place->boss->map : place->map;
  // If the previous location is the same unknown name, looking it up again would fail too.
  return previous.empty() || previous == name ? MapTypes::CRYPT : GetLocation(previous);
}

void AutoLocationTilemap::started() { Init(); }

void AutoLocationTilemap::Init() {
  location = GetLocation(next);
  Replace();
}

void AutoLocationTilemap::Replace() {
  auto own = get<Tilemap>();
  // Values are matched by position, in the order used by valueForLand, where prison comes before
  // crypt, unlike in the fields. A land outside that order gives no tile.
  const Ref<Tile> tile =
      valueForLand<Ref<Tile>>(location,
                              {tile_catacombs, tile_prison, tile_crypt, tile_tomb, tile_waterDung,
                               tile_borderlands, tile_grotto},
                              {});
  // With no tile for the land, the map keeps its tiles at order -1 and gets neither shadows nor
  // the merged cells.
  if (!tile) {
    own->order = -1;
    return;
  }
  for (Int2 cell : cellsOf(*own)) own->set(cell, tile);
  // Must come before the merge: cells from addFromTilemap could fill gaps, and the walls beside
  // them would then get no shadow.
  GenerateShadowsLayer();
  if (collapseWallsAndBG && addFromTilemap)
    for (Int2 cell : cellsOf(*addFromTilemap)) own->set(cell, tile);
}

void AutoLocationTilemap::GenerateShadowsLayer() {
  if (!shadowsTemplate || !createShadows) return;
  auto manager = GenerationManager::Instance ? GenerationManager::Instance
                                             : engine::findFirst<GenerationManager>();
  auto generator = manager ? manager->get<Generation>() : Ref<Generation>();
  if (generator && generator->storeDestrData) {
    generator->objectsOnWallCache.emplace();
    generator->destroyableWallsCache.emplace();
  }
  const Tilemap& map = *get<Tilemap>();
  const auto [min, size] = map.usedCells();
  // Only holes inside the used rectangle count. A full 3 by 3 block gets no shadows; without its
  // middle cell, all eight others get one.
  auto isGap = [&](int x, int y) {
    return x >= min.x && y >= min.y && x < min.x + size.x && y < min.y + size.y && !map.has({x, y});
  };
  for (Int2 cell : cellsOf(map)) {
    bool atGap = false;
    for (int x = cell.x - 1; x <= cell.x + 1; ++x)
      for (int y = cell.y - 1; y <= cell.y + 1; ++y) atGap |= isGap(x, y);
    if (!atGap) continue;
    auto shadow = engine::spawn(shadowsTemplate, {engine::Vec2(cell) + shadowsPosOffset},
                                Ref<SceneObject>(&object()));
    if (generator) generator->TryAddObjectToPosCache(cell, shadow);
  }
}

void AutoLocationColor::started() { Init(); }

void AutoLocationColor::Init() {
  location = AutoLocationTilemap::GetLocation(next);
  UpdateColor();
}

void AutoLocationColor::UpdateColor() {
  // The order must match valueForLand here too; a land outside it gives the default colour.
  const engine::Colour colour =
      valueForLand<engine::Colour>(location,
                                   {color_Catacombs, color_Prison, color_Crypt, color_Tomb,
                                    color_Garden, color_Borderlands, color_DirtDung},
                                   {});
  // The sprite comes first: if the object has one, a tilemap beside it is not tinted.
  if (auto sprite = get<engine::Sprite>())
    sprite->colour = colour;
  else if (auto tilemap = get<Tilemap>())
    tilemap->colour = colour;
}

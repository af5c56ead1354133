#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "game/foundation/constants.h"

// The tilemaps above the floor. Each is created on its first use.
class GridController : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> floorOverlayTemplate;
  engine::Ref<engine::SceneObject> movementObstaclesTemplate;
  engine::Ref<engine::SceneObject> speedModifierTemplate;
  engine::Ref<engine::SceneObject> poisonZoneTemplate;
  engine::Ref<engine::SceneObject> waterLayerTemplate;
  engine::Ref<engine::SceneObject> minimapOverlayTemplate;
  engine::Ref<engine::SceneObject> wallsOverlayTemplate;

  engine::Ref<engine::Tilemap> tilemap_floorOverlay();
  engine::Ref<engine::Tilemap> tilemap_movementObstacles();
  engine::Ref<engine::Tilemap> tilemap_speedModifier();
  engine::Ref<engine::Tilemap> tilemap_poisonZone();
  engine::Ref<engine::Tilemap> tilemap_waterLayer();
  engine::Ref<engine::Tilemap> tilemap_minimapOverlay();
  engine::Ref<engine::Tilemap> tilemap_wallsOverlay();
  bool HasMovementObstaclesLayer() const { return static_cast<bool>(movementObstacles); }
  bool HasWaterLayer() const { return static_cast<bool>(waterLayer); }
  engine::Ref<engine::Tilemap> InstantiateMovementObstacleLayer(
      engine::Ref<engine::SceneObject> parent);

 private:
  // Caches
  engine::Ref<engine::Tilemap> floorOverlay;
  engine::Ref<engine::Tilemap> movementObstacles;
  engine::Ref<engine::Tilemap> speedModifier;
  engine::Ref<engine::Tilemap> poisonZone;
  engine::Ref<engine::Tilemap> waterLayer;
  engine::Ref<engine::Tilemap> minimapOverlay;
  engine::Ref<engine::Tilemap> wallsOverlay;

  engine::Ref<engine::Tilemap> layer(engine::Ref<engine::Tilemap>& made,
                                     engine::Ref<engine::SceneObject> model);
};

// The editor's kinds of tiles.
ENUM(TilesType, Floor = 0, Overlay = 1, Walls = 2)

// A tile for painting floors and maps.
struct QD_Tile {
  NESTED_ENUM(QD_TileType, floorLayer = 0, topFloor = 1, speedModifier = 2, movementObstacle = 3,
              water = 4, wall = 100)
  NESTED_ENUM(TileEffect, _none = 0, Poison = 1)

  engine::Ref<engine::Tile> tile;
  QD_TileType type = QD_TileType::topFloor;  // the layer that it belongs to
  engine::Ref<engine::Picture> CustomIcon;
  TileEffect effect = TileEffect::_none;
  engine::Ref<engine::Tile> minimapTile;
  std::uint8_t index = 0;  // its place in the registry, stored in saves and maps

  void SetIndex(std::uint8_t value) { index = value; }
  engine::Ref<engine::Picture> GetTileIcon() const;
  TilesType GetTileType() const;
};

// A QD_Tile as an asset, for room templates.
class QD_Tile_Asset : public engine::Asset {
 public:
  engine::Ref<engine::Tile> tile;
  QD_Tile::QD_TileType type = QD_Tile::QD_TileType::topFloor;
  QD_Tile::TileEffect effect = QD_Tile::TileEffect::_none;
  engine::Ref<engine::Tile> minimapTile;
  bool forceRemoveFloor = false;  // removes the floor below it
  bool removeOtherLayers = false;
  std::uint8_t index = 0;
  engine::Ref<engine::Picture> iconPreivew;  // not read

  QD_Tile GetData() const;
  void SetData(const QD_Tile& data);
};

// All tiles. Saves store positions in this list, so tiles may only be appended.
class TilesDatabase : public engine::Asset {
 public:
  std::vector<QD_Tile> tilesDatabase;

  static engine::Ref<TilesDatabase> Instance();
  const QD_Tile& GetTile(int index) const { return tilesDatabase.at(std::size_t(index)); }
  // For indexes from saves and other games. If the tile is unknown, logs a warning, returns null.
  const QD_Tile* FindTile(int index) const;
  const std::vector<QD_Tile>& GetTilesList() const { return tilesDatabase; }

 private:
  static engine::Ref<TilesDatabase> _instance;
};

class TilesDatabaseExtensions {
 public:
  // Returns an empty list if there is no registry.
  static const std::vector<QD_Tile>& GetTilesList(engine::Ref<TilesDatabase> registry);
};

std::vector<engine::Int2> cellsOf(const engine::Tilemap& map);  // cells with a tile

// Returns the land of a floor's or boss's scene, or nothing for any other name.
std::optional<c::MapTypes> landOfScene(const std::string& scene);
// Returns the land of `next`, the run, or the previous location; after three fails, the crypt.
c::MapTypes findLand(std::string& next, int& fails);

// Returns the land whose art is used there. Some lands borrow that of another.
c::MapTypes landOfArt(c::MapTypes land);

// Chooses by land. `values` are for catacombs, prison, crypt, tomb, garden, borderlands and grotto.
template <class Value>
Value valueForLand(c::MapTypes land, const std::array<Value, 7>& values, Value other = {}) {
  using enum c::MapTypes;
  constexpr c::MapTypes order[] = {CATACOMBS, PRISON, CRYPT, TOMB, WATERDUNG, RUINs, DIRT_DUNG};
  const auto found = std::ranges::find(order, landOfArt(land));
  return found == std::end(order) ? other : values[std::size_t(found - order)];
}

// Replaces the tiles of its tilemap by those of the location.
class AutoLocationTilemap : public engine::Component {
 public:
  engine::Ref<engine::Tile> tile_catacombs;
  engine::Ref<engine::Tile> tile_crypt;
  engine::Ref<engine::Tile> tile_prison;
  engine::Ref<engine::Tile> tile_tomb;
  engine::Ref<engine::Tile> tile_waterDung;
  engine::Ref<engine::Tile> tile_borderlands;
  engine::Ref<engine::Tile> tile_grotto;
  engine::Ref<engine::Tilemap> addFromTilemap;
  bool collapseWallsAndBG = true;
  bool createShadows = true;
  engine::Ref<engine::SceneObject> shadowsTemplate;
  engine::Vec2 shadowsPosOffset;
  c::MapTypes location = c::MapTypes::CATACOMBS;
  std::string next;  // name of a location; empty: the current one

  void started() override;
  void Init();
  void Replace();
  void GenerateShadowsLayer();
  static c::MapTypes GetLocation(const std::string& next);
  static c::MapTypes GetLocationWithBossID(bool endlessMode);
};

// Tints its sprite or tilemap by location.
class AutoLocationColor : public engine::Component {
 public:
  engine::Colour color_Catacombs;
  engine::Colour color_Crypt;
  engine::Colour color_Prison;
  engine::Colour color_Tomb;
  engine::Colour color_Garden;
  engine::Colour color_Borderlands;
  engine::Colour color_DirtDung;
  c::MapTypes location = c::MapTypes::CATACOMBS;
  std::string next;

  void started() override;
  void Init();
  void UpdateColor();
};

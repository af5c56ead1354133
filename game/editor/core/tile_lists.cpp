// InEditor_Manager: lists of tiles for palettes and new maps.
#include <algorithm>

#include "engine/render/tilemap.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_tile.h"

using engine::Ref;

namespace {

using Tiles = InEditor_Manager::Tiles;

// Returns either the walls or everything else, in the original order. Without walls, the result
// includes overlays as well as floors.
Tiles chosen(const Tiles& tiles, bool walls) {
  Tiles found;
  std::ranges::copy_if(tiles, std::back_inserter(found), [=](const auto& tile) {
    return (tile->GetTileType() == TilesType::Walls) == walls;
  });
  return found;
}

// Returns null for an empty list, which callers pass on.
InEditor_Manager::TileRef firstOf(const Tiles& tiles) {
  return tiles.empty() ? nullptr : tiles.front();
}

}  // namespace

// Takes a position in _tilesList, which need not equal the tile's own `index`. Returns null
// outside the list.
InEditor_Manager::TileRef InEditor_Manager::GetQdTileByIndex(int place) const {
  const bool known = place >= 0 && place < std::ssize(_tilesList);
  return known ? _tilesList[std::size_t(place)] : nullptr;
}

Tiles InEditor_Manager::GetQdTilesForNewMapFill() const { return _tilesList; }
Tiles InEditor_Manager::GetQdTilesForNewMapFloorFill() const { return chosen(_tilesList, false); }
Tiles InEditor_Manager::GetQdTilesForNewMapWallFill() const { return chosen(_tilesList, true); }

// Compares the tiles' numbers instead of their addresses, so another object with the same number
// is found too. If a number occurs twice, the first position is returned. Null and unknown tiles
// give -1.
int InEditor_Manager::GetPaletteOrdinalForQdTile(const TileRef& tile) const {
  if (!tile) return -1;
  const auto found = std::ranges::find_if(
      _tilesList, [&](const TileRef& other) { return other->index == tile->index; });
  return found == _tilesList.end() ? -1 : int(found - _tilesList.begin());
}

InEditor_Manager::TileRef InEditor_Manager::GetDefaultFillQdTileForNewMapFloor() const {
  return firstOf(GetQdTilesForNewMapFloorFill());
}

InEditor_Manager::TileRef InEditor_Manager::GetDefaultFillQdTileForNewMapWall() const {
  return firstOf(GetQdTilesForNewMapWallFill());
}

// Prefers the first tile that is not a wall. A wall is returned only if there is nothing else, and
// null only if the list is empty.
InEditor_Manager::TileRef InEditor_Manager::GetDefaultFillQdTileForNewMap() const {
  const TileRef floor = GetDefaultFillQdTileForNewMapFloor();
  return floor ? floor : firstOf(_tilesList);
}

// Makes a new asset on each call, so two results for the same source are different objects and
// must not be compared by address. Returns null for null.
Ref<InEditor_Tile> InEditor_Manager::CreateLegacyTileFromQdTile(const TileRef& source) {
  if (!source) return {};
  Ref<InEditor_Tile> tile;
  if (source->GetTileType() == TilesType::Walls) {
    tile = engine::makeAsset<InEditor_TileWall>();
  } else {
    const auto floor = engine::makeAsset<InEditor_TileFloor>();
    // Overlays have no class of their own: they are floors with this flag.
    floor->overlayType = source->GetTileType() == TilesType::Overlay;
    tile = floor;
  }
  tile->index = source->index;
  tile->_tile = source->tile;
  tile->CustomIcon = source->CustomIcon;
  // A source without an engine tile is named after its number, such as LegacyTile_7.
  tile->name = source->tile ? source->tile->name : "LegacyTile_" + std::to_string(source->index);
  return tile;
}

// An unknown position gives null, which passes through the conversion.
Ref<InEditor_Tile> InEditor_Manager::GetLegacyTileByIndex(int place) const {
  return CreateLegacyTileFromQdTile(GetQdTileByIndex(place));
}

Ref<InEditor_Tile> InEditor_Manager::GetDefaultLegacyFloorTile() const {
  return CreateLegacyTileFromQdTile(GetDefaultFillQdTileForNewMap());
}

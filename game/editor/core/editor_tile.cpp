#include "game/editor/core/editor_tile.h"

#include "engine/core/types/type.h"
#include "engine/render/tilemap.h"

ASSET(InEditor_Tile, index, _tile, CustomIcon)
ASSET(InEditor_TileWall, _backgroundTile)
ASSET(InEditor_TileFloor, overlayType, _overrideLayerTile, correspondingWall)

engine::Ref<engine::Picture> InEditor_Tile::GetTileIcon() const {
  if (CustomIcon) return CustomIcon;
  return _tile ? _tile->icon() : engine::Ref<engine::Picture>();
}

#pragma once

#include "engine/core/asset.h"
#include "game/dungeon/floor/tile_layers.h"

// Tiles in the editor's palettes and history.
class InEditor_Tile : public engine::Asset {
 public:
  int index = 0;  // in the palette
  engine::Ref<engine::Tile> _tile;
  engine::Ref<engine::Picture> CustomIcon;  // empty: the tile's own

  virtual TilesType GetTileType() const { return TilesType::Floor; }
  engine::Ref<engine::Picture> GetTileIcon() const;
};

class InEditor_TileWall : public InEditor_Tile {
 public:
  engine::Ref<engine::Tile> _backgroundTile;  // not read

  TilesType GetTileType() const override { return TilesType::Walls; }
};

class InEditor_TileFloor : public InEditor_Tile {
 public:
  bool overlayType = false;
  engine::Ref<engine::Tile> _overrideLayerTile;  // not read
  engine::Ref<InEditor_TileWall> correspondingWall;

  TilesType GetTileType() const override {
    return overlayType ? TilesType::Overlay : TilesType::Floor;
  }
};

#pragma once

#include <memory>

#include "game/dungeon/floor/tile_layers.h"

// Empty cells have no tile.
inline bool isWall(const std::shared_ptr<const QD_Tile>& tile) {
  return tile && tile->GetTileType() == TilesType::Walls;
}

#pragma once

#include <memory>

#include "game/dungeon/floor/tile_layers.h"

// Returns false for empty cells.
inline bool isWall(const std::shared_ptr<const QD_Tile>& tile) {
  return tile && tile->GetTileType() == TilesType::Walls;
}

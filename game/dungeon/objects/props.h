#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/floor/tile_layers.h"

// Lays tiles over water or obstacles that creatures can walk on.
class ObjectBridge : public engine::Component {
 public:
  engine::Int2 leftBottom;  // of its cells, seen from its own
  engine::Int2 rightTop;    // exclusive
  engine::Ref<engine::Tile> replaceTile;
  engine::Ref<engine::Tile> replaceTile_minimap;
  QD_Tile::QD_TileType targetLayer = QD_Tile::QD_TileType::movementObstacle;
  QD_Tile::TileEffect targetLayerEffect = QD_Tile::TileEffect::_none;  // not read

  void started() override;
  std::vector<engine::Int2> GetBridgeTiles(bool& isRotated) const;
  static bool IsRotated90DegreesZ(float angleZ);
};

// Spins what flies.
class AutoRotateObject : public engine::Component {
 public:
  float speed = 45;  // degrees in a physics step

  void physicsStep() override;
};

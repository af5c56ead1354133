#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// Saves the animated tiles of a tilemap as a PNG file in the data folder, frames side by side.
class ContextAwareAnimatedTilemapBaker : public engine::Component {
 public:
  engine::Ref<engine::Tilemap> tilemap;
  int pixelsPerUnit = 16;  // per cell
  int animationFrames = 4;
  std::string textureName = "ContextAwareAnimatedTilemap";  // file name without extension

  void BakeAnimatedTilemap();
};

// Saves several tilemaps as one picture.
class TilemapToSprite : public engine::Component {
 public:
  struct Bounds {
    engine::Int2 position, size;
  };

  std::vector<engine::Ref<engine::Tilemap>> tilemaps;  // bottom to top
  int pixelsPerUnit = 24;
  std::string textureName = "TilemapFullBake";

  void BakeTilemaps();
  static Bounds GetCombinedBounds(const std::vector<engine::Ref<engine::Tilemap>>& maps);
  static Bounds EncapsulateBounds(const Bounds& a, const Bounds& b);
};

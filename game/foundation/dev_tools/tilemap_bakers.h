#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// Bakes what is painted on a tilemap into a strip of frames, side by side: a PNG file in the data
// folder.
class ContextAwareAnimatedTilemapBaker : public engine::Component {
 public:
  engine::Ref<engine::Tilemap> tilemap;
  int pixelsPerUnit = 16;  // of a cell's side
  int animationFrames = 4;
  std::string textureName = "ContextAwareAnimatedTilemap";  // the file's, without its ending

  void BakeAnimatedTilemap();
};

// Bakes several tilemaps into one picture.
class TilemapToSprite : public engine::Component {
 public:
  struct Bounds {
    engine::Int2 position, size;
  };

  std::vector<engine::Ref<engine::Tilemap>> tilemaps;  // the lowest first
  int pixelsPerUnit = 24;
  std::string textureName = "TilemapFullBake";

  void BakeTilemaps();
  static Bounds GetCombinedBounds(const std::vector<engine::Ref<engine::Tilemap>>& maps);
  static Bounds EncapsulateBounds(const Bounds& a, const Bounds& b);
};

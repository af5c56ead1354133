#pragma once

#include "engine/core/asset.h"
#include "engine/render/renderer.h"

namespace engine {

// What can lie on a cell. Kinds differ in which picture a cell shows.
class Tile : public Asset {
 public:
  NESTED_ENUM(Kind, Plain, Random, Sheet, Neighbours)
  Kind kind = Kind::Plain;
  std::vector<Ref<Picture>> pictures;  // Plain: one; Random: any; Neighbours: by the 16 cases
  std::string sheet;                   // Sheet: a seamless sheet of 8 × 8 cells, with relief
  Colour colour;

  Ref<Picture> icon() const;
};

// Cells with tiles; cell (x, y) is centred on world (x, y) when its object stands at (0, 0).
class Tilemap : public Renderer {
 public:
  Colour colour;

  void set(Int2 cell, Ref<Tile> tile);  // none clears
  Ref<Tile> get(Int2 cell) const;
  bool has(Int2 cell) const;
  void clearAll();
  // The smallest box of cells that holds all tiles.
  struct Cells {
    Int2 min, size;
  };
  Cells usedCells() const;
  void copyFrom(const Tilemap& other);  // tiles and settings
  std::uint32_t version() const { return version_; }

  Rect bounds() const override;

 private:
  friend struct Drawing;
  Int2 corner_, size_;
  std::vector<Ref<Tile>> tiles_;
  std::uint32_t version_ = 0;
};

}  // namespace engine

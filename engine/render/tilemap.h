#pragma once

#include "engine/core/asset.h"
#include "engine/render/renderer.h"

namespace engine {

struct CellGrid;

// The look of a kind of place: its stone, light and fire.
class Land : public Asset {
 public:
  std::string sheets;  // prefix of the pictures "art/…_floor", "_top", "_face" and "_cap"
  Colour ambient, fire;
};

// Something that can be placed on a cell.
class Tile : public Asset {
 public:
  NESTED_ENUM(
      Kind,
      Plain,       // a single picture
      Random,      // a random one of the pictures
      Neighbours,  // one of 16, by neighbours with this tile: north 1, east 2, south 4, west 8
      Animated,    // all pictures in turn
      Floor,       // a seamless sheet; from here on, all are ground with relief
      Wall,        // with faces, cap stones and a shadow, depending on its neighbours
      Water,       // in a basin
      Shallows,    // transparent water on a floor
      Snow)        // drifts on a floor; alpha: how much they hide
  Kind kind = Kind::Plain;
  std::vector<Ref<Picture>> pictures;
  Ref<Land> land;     // for floors, walls and water
  std::string sheet;  // replaces the land's floor: "camp_grass"
  Colour colour;
  bool isFlat = false;  // can be covered by snow, unlike grass and leaves

  Ref<Picture> icon() const;
  bool isGround() const { return kind >= Kind::Floor; }
};

// Cells with tiles. Cell (x, y) is centred on (x, y) in the world if the object is at (0, 0). The
// ground of all tilemaps is combined: walls in one stand on the floor of another. Pictures in the
// sorting layer Default lie on the floor, and are hidden by walls and basins.
class Tilemap : public Renderer {
 public:
  Colour colour;

  void set(Int2 cell, Ref<Tile> tile);  // empty: clears the cell
  Ref<Tile> get(Int2 cell) const;
  bool has(Int2 cell) const;
  // Returns what is visible on a cell. For ground, this is only the stone, without edges and
  // shadows, and empty for water. `frame` selects the picture of animated tiles.
  Ref<Picture> picture(Int2 cell, int frame = 0) const;
  void clearAll();
  // The smallest area that contains all tiles.
  struct Cells {
    Int2 min, size;
  };
  Cells usedCells() const;
  // Returns the cells with tiles, in local coordinates shifted by half a cell; see physics/cells.h.
  CellGrid filled() const;
  std::uint32_t version() const { return version_; }

  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
  std::uint64_t paintVersion() const override;
  void enabled() override;
  void disabled() override;

 private:
  friend struct Drawing;
  friend class Ground;
  bool liesOnGround() const;
  bool isPainted(const Tile& tile) const;
  void makeRoom(Int2 cell);
  void noteChange(Int2 low, Int2 high);
  std::size_t pictureAt(const Tile& tile, Int2 cell, int frame) const;

  // Saved in this form: by rows, bottom first. Each cell is an index into `kinds_` plus one, or 0.
  Int2 corner_, size_;
  std::vector<Ref<Tile>> kinds_;
  std::vector<int> cells_;
  std::uint32_t version_ = 0;
  struct Area {
    Int2 low, high;  // `high` is excluded
  } changed_;        // since the ground was last built
};

}  // namespace engine

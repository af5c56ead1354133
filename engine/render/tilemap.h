#pragma once

#include "engine/core/asset.h"
#include "engine/render/renderer.h"

namespace engine {

struct CellGrid;

// The looks of a kind of place: its stone, its light and its fire.
class Land : public Asset {
 public:
  std::string sheets;  // pictures "art/" + this + "_floor", "_top", "_face" and "_cap"
  Colour ambient, fire;
};

// What can lie on a cell.
class Tile : public Asset {
 public:
  NESTED_ENUM(
      Kind,
      Plain,       // one picture
      Random,      // any of the pictures
      Neighbours,  // one of 16, by where the same tile lies: north 1, east 2, south 4, west 8
      Animated,    // all pictures, one after the other
      Floor,       // the rest is the ground, with relief: a seamless sheet
      Wall,        // with faces, cap stones and a dark foot, by what lies around it
      Water,       // in a basin
      Shallows,    // water over a floor, which shows through
      Snow)        // the same in drifts; alpha: how much it hides
  Kind kind = Kind::Plain;
  std::vector<Ref<Picture>> pictures;
  Ref<Land> land;     // of floor, walls and water
  std::string sheet;  // another one for a floor: "camp_grass"
  Colour colour;
  bool isFlat = false;  // snow covers it; grass and leaves look out

  Ref<Picture> icon() const;
  bool isGround() const { return kind >= Kind::Floor; }
};

// Cells with tiles; cell (x, y) is centred on world (x, y) when its object stands at (0, 0). The
// ground of all tilemaps belongs together: walls in one of them stand on the floor of another.
// Pictures of the sorting layer Default lie on the floor, where walls and basins hide them.
class Tilemap : public Renderer {
 public:
  Colour colour;

  void set(Int2 cell, Ref<Tile> tile);  // none clears
  Ref<Tile> get(Int2 cell) const;
  bool has(Int2 cell) const;
  // What is seen there; of the ground only its stone, without edges and shades. None: nothing, as
  // of water. frame: which one, if it is animated.
  Ref<Picture> picture(Int2 cell, int frame = 0) const;
  void clearAll();
  // The smallest box of cells that holds all tiles.
  struct Cells {
    Int2 min, size;
  };
  Cells usedCells() const;
  // Where there are tiles, in the object's own axes moved by half a cell: see physics/cells.h.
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

  // Saved like this: rows from below, each an index into `kinds_` plus one.
  Int2 corner_, size_;
  std::vector<Ref<Tile>> kinds_;
  std::vector<int> cells_;
  std::uint32_t version_ = 0;
  struct Area {
    Int2 low, high;  // without the end; none: nothing
  } changed_;        // since the ground was laid
};

}  // namespace engine

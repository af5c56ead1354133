#pragma once

#include "engine/render/drawing.h"
#include "engine/render/kept_ground.h"
#include "engine/render/tilemap.h"

namespace engine {

// The ground of all tilemaps combined: floors, walls with faces and cap stones, and basins of
// water. It is built as quads, and after a change to a tilemap only around the changed rows. For
// each camera, a painting of the visible part is kept.
class Ground {
 public:
  static Ground& instance() {
    static auto* ground = new Ground;
    return *ground;
  }

  void update();
  void prepare(const CameraView& camera, const Rect& seen);
  bool isSeen() const { return isSeen_; }
  bool fills(const Rect& seen) const;
  bool hides(Int2 at, int order, bool isFlat) const {
    const Cell& cell = this->at(at.x - corner_.x, at.y - corner_.y);
    return cell.kind > Kind::Floor || cell.order > order || (isFlat && cell.isSnowy());
  }
  void draw(const View& view, const CameraView& camera, const Rect& seen);
  void forget() {
    versions_.clear();
    cells_.clear();
    size_ = {};
    isSeen_ = false;
  }

 private:
  static constexpr int footTexels = 8;  // per cell

  enum class Kind : std::uint8_t { None, Floor, Water, Wall };
  struct Cover {  // on a floor, which shows through
    std::optional<Colour32> colour;
    int order = INT_MIN;
  };
  struct Cell {
    Kind kind = Kind::None;
    const Tile* tile = nullptr;
    int order = INT_MIN;
    Colour32 tint;
    Cover shallows, snow;

    bool isWet() const { return shallows.colour && shallows.order >= order; }
    bool isSnowy() const { return snow.colour && snow.order >= order && !isWet(); }
    // Walls cover all floors. Of floors and basins, the one with the higher order is visible.
    bool isCoveredBy(Kind other, int otherOrder) const {
      if (kind == Kind::Wall || other == Kind::Wall)
        return other > kind || (other == kind && otherOrder >= order);
      return otherOrder > order || (otherOrder == order && other >= kind);
    }
  };

  using Corners = std::array<Batch::Vertex, 4>;
  // In drawing order. All are opaque except Shallows, Shade and PostInk.
  enum Course { Water, Rock, Stone, Snow, Shallows, Shade, Cap, PostInk, Post, courseCount };
  // The quads of one page, by rows of cells, bottom first.
  struct Sheetful {
    struct Row {
      std::vector<Corners> quads;
      std::vector<int> first;  // index of each cell's first quad, and the end
    };
    int page;
    std::vector<Row> rows;
  };

  // Builds the quads. Positions in a cell are measured from its upper left corner, with y down.
  struct Mason;

  const Cell& at(int x, int y) const {
    static const Cell none;
    bool inside = x >= 0 && y >= 0 && x < size_.x && y < size_.y;
    return inside ? cells_[std::size_t(y * size_.x + x)] : none;
  }
  bool isWall(int x, int y) const { return at(x, y).kind == Kind::Wall; }
  bool isOpen(int x, int y) const {
    Kind k = at(x, y).kind;
    return k == Kind::Floor || k == Kind::Water;
  }
  bool showsFace(int x, int y) const { return isWall(x, y) && isOpen(x, y - 1); }

  // A range of rows of cells; `end` is excluded.
  struct Rows {
    int begin, end;
  };
  void measure(const std::vector<Tilemap*>& maps);
  using Versions = std::vector<std::pair<int, std::uint64_t>>;  // by id of the tilemap
  // Returns the rows that have changed since these versions, or an empty range if everything has.
  Rows changedRows(const std::vector<Tilemap*>& maps, const Versions& before) const;
  void gather(const std::vector<Tilemap*>& maps, Rows rows);
  void lay(Rows rows);
  void buildFootMap(Rows rows);
  void uploadFootMap();
  // A range of cells; `right` and `top` are excluded.
  struct Cells {
    int left, right, bottom, top;
  };
  // Returns the cells in an area of the world, and `more` on each side.
  Cells cellsIn(const Rect& area, int more) const;
  void copySeen(Course course, const Rect& seen, Batch& batch) const;
  void paint(const CameraView& camera, const Rect& part, Vec2 pixels, const FootMap& foot);
  KeptGround& keptBy(const CameraView& camera);

  Versions versions_;
  std::uint64_t laid_ = 0;  // number of times that it was built
  LayerMask layers_;
  Int2 corner_, size_;
  std::vector<Cell> cells_;  // by rows, bottom first
  std::array<std::vector<Sheetful>, courseCount> courses_;
  bool isSeen_ = false;                                            // by the current camera
  std::vector<std::pair<int, std::unique_ptr<KeptGround>>> kept_;  // by id of the camera
  std::vector<std::uint8_t> foot_;
  unsigned footTexture_ = 0;
  Int2 footSize_;       // size of the texture, in cells
  Rows newFoot_{0, 0};  // not in the texture yet
};

}  // namespace engine

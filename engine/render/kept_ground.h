#pragma once

#include <functional>

#include "engine/render/drawing.h"
#include "engine/render/gl.h"

namespace engine {

// The ground as a camera sees it, but without light. It is painted once, so that a frame has only
// to light it: when the camera moves, only the new edges are painted. Textures repeat, and a pixel
// of the world keeps its place in them. While the camera zooms, the painting is stretched a little.
class KeptGround {
 public:
  // Paints a part of the world, in so many pixels, onto the target that is bound.
  using Paint = std::function<void(const Rect& part, Vec2 pixels)>;
  // Whatever changes the ground changes the version.
  void cover(const Rect& seen, Vec2 pixels, std::uint64_t version, const Paint& paint);

  unsigned stone() const { return stone_.texture(); }
  unsigned relief() const { return relief_.texture(); }
  unsigned rise() const { return rise_.texture(); }
  const Placing& place() const { return place_; }  // from the world to the textures

 private:
  struct Area {  // pixels of the world
    Int2 low, high;
  };
  void makeRoom(Int2 size);
  void smooth(bool on);
  void paintArea(const Area& area, const Paint& paint);

  gl::Target stone_, relief_;
  gl::Target rise_;   // plants and edges of walls, which shallow water does not cover
  unsigned all_ = 0;  // frame buffer
  Int2 size_;
  bool isSmooth_ = false;
  float scale_ = 0;   // pixels of a cell
  float asked_ = 0;   // the same, on the target
  int stillFor_ = 0;  // frames without a zoom
  std::uint64_t version_ = 0;
  Area painted_;
  Placing place_;
};

}  // namespace engine

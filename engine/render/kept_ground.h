#pragma once

#include <functional>

#include "engine/render/drawing.h"
#include "engine/render/gl.h"

namespace engine {

// A painting of the ground as a camera sees it, without light, to which each frame adds the light.
// When the camera moves, only the new edges are painted: the textures wrap around, and each point
// of the world keeps its pixel. While the camera zooms, the painting is slightly stretched.
class KeptGround {
 public:
  // Paints a part of the world on the bound target, at this size in pixels.
  using Paint = std::function<void(const Rect& part, Vec2 pixels)>;
  // Paints what is missing. The version must change whenever the ground does.
  void cover(const Rect& seen, Vec2 pixels, std::uint64_t version, const Paint& paint);

  unsigned stone() const { return stone_.texture(); }
  unsigned relief() const { return relief_.texture(); }
  unsigned rise() const { return rise_.texture(); }
  const Placing& place() const { return place_; }  // from the world to the textures

 private:
  struct Area {  // in pixels, counted from the world's origin
    Int2 low, high;
  };
  void makeRoom(Int2 size);
  void smooth(bool on);
  void paintArea(const Area& area, const Paint& paint);

  gl::Target stone_, relief_;
  gl::Target rise_;   // plants and edges of walls, which stick out of shallow water
  unsigned all_ = 0;  // frame buffer
  Int2 size_;
  bool isSmooth_ = false;
  float scale_ = 0;   // pixels per cell
  float asked_ = 0;   // pixels per cell on the target
  int stillFor_ = 0;  // frames since the last zoom
  std::uint64_t version_ = 0;
  Area painted_;
  Placing place_;
};

}  // namespace engine

#pragma once

#include "engine/render/renderer.h"

namespace engine {

// Triangles of a single colour, in local coordinates. The shader of a material can add a pattern.
class Mesh : public Renderer {
 public:
  Colour colour;
  std::vector<Vec3> vertices;  // z is ignored
  std::vector<Vec2> uv;        // one for each vertex
  std::vector<int> triangles;  // three vertices each

  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

}  // namespace engine

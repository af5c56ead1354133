#pragma once

#include "engine/render/renderer.h"

namespace engine {

// Triangles of one colour, in the axes of their object. A material's shader gives them a pattern.
class Mesh : public Renderer {
 public:
  Colour colour;
  std::vector<Vec3> vertices;  // seen from above: z does not count
  std::vector<Vec2> uv;        // one for each vertex
  std::vector<int> triangles;  // three vertices each

  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

}  // namespace engine

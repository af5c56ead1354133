/*
 * Measures a mesh and hands its triangles to a batch, in both cases by taking the local vertices
 * through the object's world transform.
 */
#include "engine/render/mesh.h"

#include "engine/core/types/type.h"
#include "engine/render/batch.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::Mesh, colour)

namespace engine {

Rect Mesh::bounds() const {
  const Affine& world = object().toWorld();
  // Without vertices the result is an empty rectangle at world.shift.
  Vec2 low = vertices.empty() ? world.shift : world.point(vertices[0]), high = low;
  for (const Vec3& vertex : vertices) {
    const Vec2 at = world.point(vertex);
    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
  }
  return Rect::between(low, high);
}

void Mesh::draw(Batch& batch, const Look&) {
  const Affine& world = object().toWorld();
  const auto corner = [&](std::size_t index) {
    const auto vertex = std::size_t(triangles[index]);
    return Batch::Corner{world.point(vertices.at(vertex)), uv.at(vertex), colour};
  };
  // The third corner is given twice, which folds the quad into a triangle. One or two leftover
  // indices are skipped.
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
    batch.quad({corner(i), corner(i + 1), corner(i + 2), corner(i + 2)});
}

}  // namespace engine

/*
 * Looks up the opacity of a picture in its atlas page, and keeps a material's shader values in two
 * parallel lists, where a number is stored as a colour.
 */
#include "engine/render/picture.h"

#include "engine/core/types/type.h"
#include "engine/render/textures/pages.h"

ASSET(engine::Picture)
ASSET(engine::Material, shader, blend, lit, names_, values_)

namespace engine {

float Picture::alphaAt(Vec2 point) const {
  Vec2 share{(point.x - drawn.x) / drawn.width, (point.y - drawn.y) / drawn.height};
  if (share.x < 0 || share.y < 0 || share.x > 1 || share.y > 1) return 0;
  // The uv rectangle runs downwards but the frame upwards, so a share of 1, the top of the drawn
  // part, reads the row at uv.y.
  return pages::alphaAt(page, {uv.x + uv.width * share.x, uv.y + uv.height * (1 - share.y)});
}

bool Material::has(std::string_view name) const {
  return std::find(names_.begin(), names_.end(), name) != names_.end();
}

Colour Material::colour(std::string_view name) const {
  auto found = std::find(names_.begin(), names_.end(), name);
  return found == names_.end() ? Colour{} : values_[std::size_t(found - names_.begin())];
}

void Material::colour(std::string_view name, Colour value) {
  auto found = std::find(names_.begin(), names_.end(), name);
  if (found == names_.end()) {
    names_.emplace_back(name);
    // A value is found by the index of its name, so both lists must grow together.
    values_.push_back(value);
  } else {
    values_[std::size_t(found - names_.begin())] = value;
  }
}

float Material::number(std::string_view name) const { return has(name) ? colour(name).r : 0; }
void Material::number(std::string_view name, float value) { colour(name, {value, 0, 0, 0}); }

}  // namespace engine

#pragma once

#include "engine/core/asset.h"

namespace engine {

// A part of an atlas, found as "art/NAME". What is drawn can extend beyond the frame, which
// determines size and place.
class Picture : public Asset {
 public:
  Vec2 size{1, 1};         // of the frame, in cells or pixels of the interface
  Vec2 pivot{0.5f, 0.5f};  // 0 to 1 from the frame's lower left corner
  Rect drawn{0, 0, 1, 1};  // relative to the frame
  Rect uv{0, 0, 1, 1};     // of the drawn part, with y down
  float left = 0, top = 0, right = 0, bottom = 0;  // nine-slice borders, in units of `size`
  float angle = 0;  // direction of a weapon or a beast's head, in degrees
  int page = -1;    // see pages.h; -1: nothing to draw

  // Opacity at a point of the frame, 0 to 1 from the lower left corner.
  float alphaAt(Vec2 point) const;
};

// How something is drawn: a shader with its values. Sprites can share materials.
class Material : public Asset {
 public:
  NESTED_ENUM(Blend, Normal, Additive, Multiply)
  std::string shader = "sprite";  // a file of shaders/
  Blend blend = Blend::Normal;
  bool lit = true;  // affected by light

  // The shader's values, by name. Unset colours are white, and unset numbers 0.
  bool has(std::string_view name) const;
  Colour colour(std::string_view name) const;
  void colour(std::string_view name, Colour value);
  float number(std::string_view name) const;
  void number(std::string_view name, float value);

 private:
  friend struct Drawing;
  std::vector<std::string> names_;
  std::vector<Colour> values_;  // numbers are in the first component
};

}  // namespace engine

#pragma once

#include "engine/core/asset.h"

namespace engine {

// A piece of an atlas, found as "art/" and its name. Its frame is what counts for size and place;
// what is drawn can reach beyond it.
class Picture : public Asset {
 public:
  Vec2 size{1, 1};         // of the frame: cells, or pixels of the interface
  Vec2 pivot{0.5f, 0.5f};  // 0 to 1 from the frame's lower left
  Rect drawn{0, 0, 1, 1};  // in shares of the frame
  Rect uv{0, 0, 1, 1};     // of what is drawn; y down
  float left = 0, top = 0, right = 0, bottom = 0;  // borders that do not stretch, as `size`
  float angle = 0;  // where a weapon or a beast's head points, degrees
  int page = -1;    // see pages.h; -1: nothing to draw

  // How opaque a point of the frame is, 0 to 1 from the lower left.
  float alphaAt(Vec2 point) const;
};

// How things are drawn: a shader with its values. Many sprites can share one.
class Material : public Asset {
 public:
  NESTED_ENUM(Blend, Normal, Additive, Multiply)
  std::string shader = "sprite";  // a file of shaders/
  Blend blend = Blend::Normal;
  bool lit = true;  // takes the light of its place

  // Values of the shader by name; white or 0 where nobody set one.
  bool has(std::string_view name) const;
  Colour colour(std::string_view name) const;
  void colour(std::string_view name, Colour value);
  float number(std::string_view name) const;
  void number(std::string_view name, float value);

 private:
  friend struct Drawing;
  std::vector<std::string> names_;
  std::vector<Colour> values_;  // a number is the first part
};

}  // namespace engine

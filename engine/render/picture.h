#pragma once

#include "engine/core/asset.h"

namespace engine {

// A piece of an atlas, found as "art/" and its name.
class Picture : public Asset {
 public:
  int page = 0;                                    // which texture
  Rect uv;                                         // 0 to 1
  Vec2 size;                                       // world units at scale 1
  Vec2 pixels;                                     // the same in pixels of the interface
  Vec2 pivot{0.5f, 0.5f};                          // 0 to 1 from the lower left
  float left = 0, right = 0, top = 0, bottom = 0;  // borders that do not stretch, pixels

  // How opaque a point is, 0 to 1 from the lower left.
  float alphaAt(Vec2 point) const;
};

// How things are drawn: a shader with its values. Many sprites can share one.
class Material : public Asset {
 public:
  NESTED_ENUM(Blend, Normal, Additive, Multiply)
  std::string shader = "sprite";
  Blend blend = Blend::Normal;
  bool lit = true;  // takes the light of its place

  Colour colour(std::string_view name) const;
  void colour(std::string_view name, Colour value);
  float number(std::string_view name) const;
  void number(std::string_view name, float value);

 private:
  std::vector<std::string> names_;
  std::vector<Colour> values_;
};

}  // namespace engine

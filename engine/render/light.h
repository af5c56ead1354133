#pragma once

#include "engine/core/component.h"

namespace engine {

class Light : public Component {
 public:
  Colour colour;
  float radius = 4, intensity = 1;
  float flicker = 0;  // share by which it wavers
  bool shadows = true;

  void created() override;
};

// Walls that keep light out: closed outlines in the object's own axes.
class ShadowCaster : public Component {
 public:
  void shapes(std::vector<std::vector<Vec2>> outlines);
  const std::vector<std::vector<Vec2>>& shapes() const { return shapes_; }

 private:
  friend struct Lighting;
  std::vector<std::vector<Vec2>> shapes_;
  std::uint32_t version_ = 0;
};

namespace lighting {
Colour ambient();  // by cameras that have none of their own
void ambient(Colour colour);
bool shadows();
void shadows(bool on);
}  // namespace lighting

}  // namespace engine

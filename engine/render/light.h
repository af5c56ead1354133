#pragma once

#include "engine/core/component.h"

namespace engine {

class Land;

class Light : public Component {
 public:
  Colour colour{0, 0, 0, 0};  // alpha 0: that of the land's fire
  float radius = 4, intensity = 1;
  float flicker = 0;  // share by which the light varies; torches: 0.08
  bool shadows = true;
  float halo = 0;  // radius of the glow around the object; 0: none; torches: 1.15
  float haloAlpha = 0.36f;

  void enabled() override;
  void disabled() override;
};

// Walls that block light: closed outlines in local coordinates, with the wall on their left.
class ShadowCaster : public Component {
 public:
  void shapes(std::vector<std::vector<Vec2>> outlines);
  const std::vector<std::vector<Vec2>>& shapes() const { return shapes_; }

  void enabled() override;
  void disabled() override;

 private:
  std::vector<std::vector<Vec2>> shapes_;
};

namespace lighting {
void land(const Land& land);  // sets ambient light and fire
Colour ambient();             // for cameras without their own
void ambient(Colour colour);
Colour fire();
void fire(Colour colour);
bool shadows();
void shadows(bool on);
}  // namespace lighting

}  // namespace engine

#pragma once

#include "engine/core/component.h"

namespace engine {

class Land;

class Light : public Component {
 public:
  Colour colour{0, 0, 0, 0};  // alpha 0: the fire of the land
  float radius = 4, intensity = 1;
  float flicker = 0;  // share by which it wavers; torches: 0.08
  bool shadows = true;
  float halo = 0;  // radius of the shine round its object, 0: none; torches: 1.15
  float haloAlpha = 0.36f;

  void enabled() override;
  void disabled() override;
};

// Walls that keep light out: closed outlines in the object's own axes, the wall on their left.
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
void land(const Land& land);  // its ambient light and its fire
Colour ambient();             // for cameras that have none of their own
void ambient(Colour colour);
Colour fire();
void fire(Colour colour);
bool shadows();
void shadows(bool on);
}  // namespace lighting

}  // namespace engine

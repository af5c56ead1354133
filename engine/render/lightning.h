#pragma once

#include "engine/render/renderer.h"

namespace engine {

// A flash of lightning between two places in the world.
struct Bolt {
  Vec2 start, end;
  int generations = 5;  // number of times that each piece is split
  float lifetime = 0.1f, delay = 0;
  float chaos = 0.24f;      // how far a piece bends, relative to its length
  float forkedness = 0.8f;  // 0 to 2: how often branches leave the trunk
  float width = 0.07f;      // cells
  float glow = 0.2f;        // strength of the glow
  float glowWidth = 4.45f;  // relative to the width
  float fade = 0.15f;       // share of the lifetime for appearing, and for fading
  float growth = 0.15f;     // share of the lifetime until it reaches its end
  Colour colour;
};

// Draws flashes of lightning until they have faded.
class Lightning : public Renderer {
 public:
  Lightning() { sortingLayer = SortingLayer::Glow, glows = true; }
  void strike(const Bolt& bolt);

  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
  void disabled() override;

 private:
  struct Branch {
    std::vector<Vec2> points;
    float from;   // where it leaves the trunk, 0 to 1
    float width;  // relative to the trunk
  };
  struct Flash {
    Bolt bolt;
    double begins;
    std::vector<Branch> branches;  // the first is the trunk
  };
  std::vector<Flash> flashes_;
};

}  // namespace engine

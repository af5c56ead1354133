#pragma once

#include "engine/render/renderer.h"

namespace engine {

// One flash between two places in the world.
struct Bolt {
  Vec2 start, end;
  int generations = 5;  // how often its pieces are broken in two
  float lifetime = 0.1f, delay = 0;
  float chaos = 0.24f;      // how far a piece bends, in shares of its length
  float forkedness = 0.8f;  // how likely it is that a branch leaves a bend
  float width = 0.07f;      // cells
  float glow = 0.2f;        // strength of the shine round it
  float glowWidth = 4.45f;  // times the width
  float fade = 0.15f;       // share of its life in which it comes, and goes
  float growth = 0.15f;     // share of its life in which it reaches its end
  Colour colour;
};

// Draws flashes of lightning until they are over.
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
    float from;   // where on its bolt it leaves, 0 to 1
    float width;  // share of the bolt's
  };
  struct Flash {
    Bolt bolt;
    double begins;
    std::vector<Branch> branches;  // the first is the trunk
  };
  std::vector<Flash> flashes_;
};

}  // namespace engine

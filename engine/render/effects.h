#pragma once

#include "engine/render/renderer.h"

namespace engine {

// Fire that burns upward from its object, with sparks above it.
class Flame : public Renderer {
 public:
  float height = 0.5f;        // cells
  Colour colour{0, 0, 0, 0};  // alpha 0: the fire of the land

  Flame() { sortingLayer = SortingLayer::Front, glows = true; }
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

// The trail of a blade: a crescent round its object that fades towards the start of the swing.
class Slash : public Renderer {
 public:
  float radius = 1.2f;         // times the scale of its object
  float from = 109, to = -35;  // degrees above the object's own direction, left and right alike
  float seconds = 0.2f;        // until it is gone, from the time when it is switched on
  Colour colour = rgb(0xFF8A2C), edge = rgb(0xFFF6DC);

  Slash() { sortingLayer = SortingLayer::Glow, glows = true; }
  void enabled() override;
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;

 private:
  float extent() const;
  double began_ = 0;
};

// A ring on the ground, seen at an angle: under heroes and the locked target.
class Ring : public Renderer {
 public:
  float radius = 0.42f;
  Colour colour;
  float dash = 0, gap = 0;  // cells; 0: a closed line
  float share = 1;          // of a closed line that has its colour, from the left on

  Ring() { sortingLayer = SortingLayer::Marks; }
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

// A column of light over precious things, with sparks.
class Beam : public Renderer {
 public:
  float width = 0.42f, height = 1.9f;
  Colour colour;

  Beam() { sortingLayer = SortingLayer::Glow, glows = true; }
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

// Specks that hover in front of the camera.
class Dust : public Renderer {
 public:
  int count = 70;
  float strength = 1;  // 2: fireflies
  std::vector<Colour> colours{rgb(0xFFBE7A), rgb(0x9FB4E8)};

  Dust() { sortingLayer = SortingLayer::Front, glows = true; }
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

}  // namespace engine

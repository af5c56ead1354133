#pragma once

#include "engine/render/renderer.h"

namespace engine {

// Fire that burns upwards from its object, with sparks above.
class Flame : public Renderer {
 public:
  float height = 0.5f;        // cells
  Colour colour{0, 0, 0, 0};  // alpha 0: that of the land's fire

  Flame() { sortingLayer = SortingLayer::Front, glows = true; }
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

// The trail of a blade: a crescent around its object that fades towards the start of the swing.
class Slash : public Renderer {
 public:
  float radius = 1.2f;         // multiplied by the object's scale
  float from = 109, to = -35;  // degrees above the object's direction; mirrored if it looks left
  float seconds = 0.2f;        // duration, from when it is enabled
  Colour colour = rgb(0xFF8A2C), edge = rgb(0xFFF6DC);

  Slash() { sortingLayer = SortingLayer::Glow, glows = true; }
  void enabled() override;
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;

 private:
  float extent() const;
  double began_ = 0;
};

// A ring on the ground in perspective, for heroes and the locked target.
class Ring : public Renderer {
 public:
  float radius = 0.42f;
  Colour colour;
  float dash = 0, gap = 0;  // cells; 0: a solid line
  float share = 1;          // coloured part of a solid line, starting on the left

  Ring() { sortingLayer = SortingLayer::Marks; }
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

// A column of light with sparks, for valuable items.
class Beam : public Renderer {
 public:
  float width = 0.42f, height = 1.9f;
  Colour colour;

  Beam() { sortingLayer = SortingLayer::Glow, glows = true; }
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

// Specks of dust that float in front of the camera.
class Dust : public Renderer {
 public:
  int count = 70;
  float strength = 1;  // brightness; fireflies: 1.5
  std::vector<Colour> colours{rgb(0xFFBE7A), rgb(0x9FB4E8)};

  Dust() { sortingLayer = SortingLayer::Front, glows = true; }
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

}  // namespace engine

#pragma once

#include "engine/core/component.h"

namespace engine {

// Whatever cameras draw in the world. Order: sorting layer, order, then nearness to the camera's
// lower edge where the layer sorts by height, then the order in which things were made.
class Renderer : public Component {
 public:
  std::string sortingLayer = "Default";
  int order = 0;
  Ref<Material> material;  // none: the plain one

  virtual Rect bounds() const = 0;  // in the world
  bool visible() const;             // some camera drew it in the last frame
  // A copy of the shared material that only this renderer uses.
  Material& ownMaterial();
};

class Sprite : public Renderer {
 public:
  Ref<Picture> picture;
  Colour colour;
  bool flipX = false, flipY = false;
  Vec2 size;                 // world units; 0: the picture's own
  Colour flash{1, 1, 1, 0};  // mixed over the picture by its alpha: hits, blinking
  Colour outline{0, 0, 0, 0};

  void show() { setEnabled(true); }
  void hide() { setEnabled(false); }
  Rect bounds() const override;
};

class Line : public Renderer {
 public:
  std::vector<Vec2> points;
  float widthStart = 0.1f, widthEnd = 0.1f;
  Colour colourStart, colourEnd;
  Ref<Picture> picture;
  float textureOffset = 0, textureLength = 1;  // cells of line for one picture
  bool inWorld = true;                         // or relative to the object
  bool closed = false;

  Rect bounds() const override;
};

// A line that remembers where its object was.
class Trail : public Renderer {
 public:
  float seconds = 0.3f;
  float widthStart = 0.2f, widthEnd = 0;
  Colour colourStart, colourEnd{1, 1, 1, 0};
  bool emitting = true;

  void clear();
  Rect bounds() const override;

 private:
  friend struct Drawing;
  struct Point {
    Vec2 at;
    double born;
  };
  std::vector<Point> points_;
};

}  // namespace engine

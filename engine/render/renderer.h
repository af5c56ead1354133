#pragma once

#include "engine/core/component.h"

namespace engine {

class Batch;

// Back to front. Mob and Character are sorted together: those lower on the screen are in front.
ENUM(SortingLayer, Default, Environment, Marks, Mob, Character,
     Glow,   // over all bodies: light and magic
     Front)  // over the vignette: flames, dust and the like

// Anything that cameras draw in the world. Sorted by sorting layer, order, closeness to the camera
// (z), closeness to the lower edge of the screen (for Mob and Character), and age.
class Renderer : public Component {
 public:
  SortingLayer sortingLayer = SortingLayer::Default;
  int order = 0;
  Ref<Material> material;  // empty: the default
  bool glows = false;      // adds its light to what is below

  virtual Rect bounds() const = 0;  // in the world
  bool visible() const;             // drawn by a camera in the last frame
  // Returns a copy of the material that only this renderer uses.
  Material& ownMaterial();

  // Data for drawing a renderer.
  struct Look {
    Rect seen;                // by the camera
    Vec2 feet;                // the place whose light it takes
    std::uint8_t darkest;     // as Batch::Vertex wants it
    Colour flash;             // of the figure that it belongs to
    float pixel;              // cells
    Colour glow{1, 1, 1, 0};  // of the figure
    Colour rim{1, 1, 1, 0};   // if visible, a sprite draws only its outline
    bool paintsGround = false;

    // Whether renderers that can be painted on the ground should draw now.
    bool asksForPaint() const;
  };
  virtual void draw(Batch& batch, const Look& look) = 0;
  // For things on the ground that rarely change, so that they can be painted on it: returns a
  // number that is different after each change and never 0.
  virtual std::uint64_t paintVersion() const { return 0; }

  // Overrides of these must call them.
  void enabled() override;
  void disabled() override;

 private:
  friend struct Drawing;
  int drawnIn_ = -2;  // frame in which it was last drawn
  int place_ = -1;    // index in Drawing::renderers
};

class Sprite : public Renderer {
 public:
  Ref<Picture> picture;
  Colour colour;
  bool flipX = false, flipY = false;
  Vec2 size;                 // world units; 0: the picture's size
  Colour flash{1, 1, 1, 0};  // mixed over the picture by its alpha, for hits and blinking
  Colour outline{0, 0, 0, 0};
  float outlineWidth = 0.022f;

  void show() { setEnabled(true); }
  void hide() { setEnabled(false); }
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

class Line : public Renderer {
 public:
  std::vector<Vec2> points;
  float widthStart = 0.1f, widthEnd = 0.1f;
  Colour colourStart, colourEnd;
  Ref<Picture> picture;
  float textureOffset = 0, textureLength = 1;  // length of line covered by a picture, in cells
  bool inWorld = true;                         // false: relative to the object
  bool closed = false;

  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
};

// A line that follows the path of its object.
class Trail : public Renderer {
 public:
  float seconds = 0.3f;
  float widthStart = 0.2f, widthEnd = 0;
  Colour colourStart, colourEnd{1, 1, 1, 0};
  bool emitting = true;

  void clear();
  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
  void enabled() override;
  void disabled() override;

 private:
  friend struct Drawing;
  struct Point {
    Vec2 at;
    double born;
  };
  void remember();
  std::vector<Point> points_;
};

}  // namespace engine

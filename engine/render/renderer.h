#pragma once

#include "engine/core/component.h"

namespace engine {

class Batch;

// Back to front. Where bodies stand, in Mob and Character alike, those lower on the screen cover
// those above them.
ENUM(SortingLayer, Default, Environment, Marks, Mob, Character,
     Glow,   // over all bodies: light and magic
     Front)  // over the dark corners of the picture: flames, dust, what hangs before the camera

// Whatever cameras draw in the world. Order: sorting layer, order, nearness to the camera (z),
// height on the screen where bodies stand, then the order in which things were made.
class Renderer : public Component {
 public:
  SortingLayer sortingLayer = SortingLayer::Default;
  int order = 0;
  Ref<Material> material;  // none: the plain one
  bool glows = false;      // adds its own light to what lies below it

  virtual Rect bounds() const = 0;  // in the world
  bool visible() const;             // some camera drew it in the last frame
  // A copy of the shared material that only this renderer uses.
  Material& ownMaterial();

  // What a renderer has to know to draw itself.
  struct Look {
    Rect seen;                // by the camera
    Vec2 feet;                // the place whose light it takes
    std::uint8_t darkest;     // as Batch::Vertex wants it
    Colour flash;             // of the figure that it belongs to
    float pixel;              // cells
    Colour glow{1, 1, 1, 0};  // of the figure
    Colour rim{1, 1, 1, 0};   // if visible, a sprite draws only its outline
    bool paintsGround = false;

    // Whether this is the time for what can be painted onto the ground.
    bool asksForPaint() const;
  };
  virtual void draw(Batch& batch, const Look& look) = 0;
  // What lies on the ground and hardly ever changes is painted onto it. Then this is another number
  // after each change, and never 0.
  virtual std::uint64_t paintVersion() const { return 0; }

  // Classes that override these call them too.
  void enabled() override;
  void disabled() override;

 private:
  friend struct Drawing;
  int drawnIn_ = -2;  // frame
  int place_ = -1;    // among all renderers
};

class Sprite : public Renderer {
 public:
  Ref<Picture> picture;
  Colour colour;
  bool flipX = false, flipY = false;
  Vec2 size;                 // world units; 0: the picture's own
  Colour flash{1, 1, 1, 0};  // mixed over the picture by its alpha: hits, blinking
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
  float textureOffset = 0, textureLength = 1;  // cells of line for one picture
  bool inWorld = true;                         // or relative to the object
  bool closed = false;

  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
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

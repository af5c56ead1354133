#pragma once

#include "engine/core/component.h"

namespace engine {

class Batch;

// How a graphic gets onto the screen or into the world.
struct Painter {
  Batch& batch;
  Affine place;     // from the rectangle's own axes to the batch
  Rect rect;        // in those axes
  float pixel = 1;  // of the screen, in units of the batch

  bool isUpright() const { return place.b == 0 && place.c == 0; }
};

// Whatever the interface draws.
class Graphic : public Component {
 public:
  Colour colour;
  bool catchesPointer = true;
  Ref<Material> material;
  Colour tint;  // of its control's state; above 1 it becomes lighter

  virtual void paint(Painter&) const {}

 protected:
  Colour tinted() const { return colour * tint; }
};

class Image : public Graphic {
 public:
  NESTED_ENUM(Fill, None, Horizontal, Vertical,
              Radial)       // clockwise from the top
  Ref<Picture> picture;     // none: a plain rectangle
  bool keepAspect = false;  // and without a picture there is nothing to see
  bool soft = false;        // only a shape without edges, in one colour: a third of the work
  bool sliced = true;       // borders keep their width, when the picture has some
  float borders = 1;        // how wide they are then, against those of the picture
  Fill fill = Fill::None;
  bool fillFromEnd = false;
  Colour fillEdge{1, 1, 1, 0};  // a thin line where a horizontal fill ends
  Colour lowerColour;           // multiplied in towards the lower edge

  float fillAmount() const { return fillAmount_; }
  void fillAmount(float share) { fillAmount_ = std::clamp(share, 0.f, 1.f); }
  float alphaAt(Vec2 screen) const;  // how opaque the picture is there

  void paint(Painter&) const override;

 private:
  Rect place(const Rect& rect) const;
  float fillAmount_ = 1;
};

}  // namespace engine

#pragma once

#include "engine/core/component.h"

namespace engine {

class Batch;

// Where and how to draw a graphic.
struct Painter {
  Batch& batch;
  Affine place;     // from local coordinates to the batch
  Rect rect;        // in local coordinates
  float pixel = 1;  // size of a screen pixel in the batch

  bool isUpright() const { return place.b == 0 && place.c == 0; }
};

// Base class for everything that the interface draws.
class Graphic : public Component {
 public:
  Colour colour;
  bool catchesPointer = true;
  Ref<Material> material;
  Colour tint;  // shows the state of its control; values above 1 are brighter

  virtual void paint(Painter&) const {}

 protected:
  Colour tinted() const { return colour * tint; }
};

class Image : public Graphic {
 public:
  NESTED_ENUM(Fill, None, Horizontal, Vertical,
              Radial)       // clockwise from the top
  Ref<Picture> picture;     // empty: a plain rectangle
  bool keepAspect = false;  // if true, nothing is drawn without a picture
  bool soft = false;        // a blurred shape in one colour, three times as fast
  bool sliced = true;       // keeps the width of the picture's borders, if it has any
  float borders = 1;        // scale of these borders
  Fill fill = Fill::None;
  bool fillFromEnd = false;
  Colour fillEdge{1, 1, 1, 0};  // a thin line at the end of a horizontal fill
  Colour lowerColour;           // by which the colour is multiplied at the lower edge

  float fillAmount() const { return fillAmount_; }
  void fillAmount(float share) { fillAmount_ = std::clamp(share, 0.f, 1.f); }
  float alphaAt(Vec2 screen) const;  // opacity of the picture at this point

  void paint(Painter&) const override;

 private:
  Rect place(const Rect& rect) const;
  float fillAmount_ = 1;
};

}  // namespace engine

#pragma once

#include "engine/ui/rect_transform.h"

namespace engine {

// The root of a part of the interface. On the screen its units are pixels of a 720 high screen.
class Canvas : public Component {
 public:
  NESTED_ENUM(Space, Screen, World)
  Space space = Space::Screen;
  int order = 0;  // higher ones lie above
  float referenceHeight = 720;
  float scale() const;  // real pixels for one unit
};

class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true, blocksPointer = true;
};

// Whatever the interface draws.
class Graphic : public Component {
 public:
  Colour colour;
  bool catchesPointer = true;
  Ref<Material> material;
  // A component can refuse the pointer at a point of its rectangle.
  virtual bool accepts(Vec2 /*screen*/) const { return true; }
};

class Image : public Graphic {
 public:
  NESTED_ENUM(Fill, None, Horizontal, Vertical, Radial)
  Ref<Picture> picture;  // none: a plain rectangle
  bool keepAspect = false;
  bool sliced = true;  // borders keep their width, when the picture has some
  Fill fill = Fill::None;
  bool fillFromEnd = false;
  Colour lowerColour{1, 1, 1, 1};  // multiplied in towards the lower edge

  float fillAmount() const { return fillAmount_; }
  void fillAmount(float share) { fillAmount_ = std::clamp(share, 0.f, 1.f); }

 private:
  float fillAmount_ = 1;
};

// Plain or rich text. Tags in any letter case: color, size, b, i, u, link, sprite. They nest,
// cross and stay open; anything else in "<…>" shows as typed.
class Label : public Graphic {
 public:
  NESTED_ENUM(Face, Text, LongText, Numbers, Title)
  NESTED_ENUM(Align, Left, Centre, Right)
  NESTED_ENUM(Vertical, Top, Middle, Bottom)
  NESTED_ENUM(Overflow, Show, Cut, Ellipsis, Shrink)
  Face face = Face::Text;
  float fontSize = 18;
  Align align = Align::Left;
  Vertical vertical = Vertical::Middle;
  bool wrap = true, rich = true;
  Overflow overflow = Overflow::Show;
  float minFontSize = 10;  // Shrink
  float lineSpacing = 1;
  Colour outline{0, 0, 0, 0};
  float outlineWidth = 0.09f;      // share of the font size
  Vec2 drop{0, -1};                // dark copy below the text, pixels
  Colour lowerColour{1, 1, 1, 1};  // towards the lower edge of the letters
  LocalText term;                  // a fixed text that follows the language

  const std::string& text() const { return text_; }  // as it was set
  void text(std::string text);

  // Measured now
  float preferredWidth() const;
  float preferredHeight(float width) const;
  int lineCount() const;
  std::string linkAt(Vec2 screen) const;  // empty: none

  void created() override;
  void enabled() override;

 private:
  friend struct TextDrawing;
  std::string text_;
  std::shared_ptr<struct TextLayout> layout_;
};

// Text of other players, to be shown as typed.
std::string plainText(std::string_view text);

}  // namespace engine

#pragma once

#include "engine/ui/graphic.h"

namespace engine {

struct TextBlock;
struct TextLayout;

// Plain or rich text. Tags are color, size, b, i, u, link and sprite, in upper or lower case. They
// may be nested, overlap and stay open. Anything else in "<…>" is shown as it is.
class Label : public Graphic {
 public:
  static constexpr int createdOrder = 3;  // early: others may need the translated text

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
  float minFontSize = 10;  // for Overflow::Shrink
  float lineSpacing = 1;
  float bend = 0;  // how far the middle of a line is above its ends
  Colour outline{0, 0, 0, 0};
  float outlineWidth = 0.09f;  // relative to the font size
  Vec2 drop{0, -1};            // offset of the shadow behind text without outline
  Colour lowerColour;          // by which the colour is multiplied at the bottom of the letters
  LocalText term;              // replaces the text by its translation

  Label();
  ~Label() override;

  const std::string& text() const { return text_; }  // as set
  void text(std::string text);

  float shownSize() const;  // actual font size: phones have a minimum

  // Measured immediately
  float preferredWidth() const;
  float preferredHeight(float width) const;
  int lineCount() const;
  std::string linkAt(Vec2 screen) const;  // empty if there is none
  std::vector<std::string> links() const;

  // Positions between characters, as byte offsets in the visible text. For text fields.
  int placeAt(Vec2 screen) const;
  Rect caret(int place) const;  // a rectangle without width, in local coordinates

  void created() override;
  void enabled() override;
  void paint(Painter&) const override;

 private:
  void translate();
  TextLayout& layout() const;
  TextBlock block(const Rect& room) const;
  std::string text_;
  mutable std::unique_ptr<TextLayout> layout_;
};

// Escapes the text of other players, so that it is shown as typed.
std::string plainText(std::string_view text);

}  // namespace engine

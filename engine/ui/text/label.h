#pragma once

#include "engine/ui/graphic.h"

namespace engine {

struct TextBlock;
struct TextLayout;

// Plain or rich text. Tags in any letter case: color, size, b, i, u, link, sprite. They nest,
// cross and stay open; anything else in "<…>" shows as typed.
class Label : public Graphic {
 public:
  static constexpr int createdOrder = 3;  // other components find its translated text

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
  float bend = 0;  // how far the middle of a line lies above its ends
  Colour outline{0, 0, 0, 0};
  float outlineWidth = 0.09f;  // share of the font size
  Vec2 drop{0, -1};            // dark copy behind text without outline
  Colour lowerColour;          // multiplied in towards the foot of the letters
  LocalText term;              // a fixed text that follows the language

  Label();
  ~Label() override;

  const std::string& text() const { return text_; }  // as it was set
  void text(std::string text);

  float shownSize() const;  // of its letters: a phone shows none too small to read

  // Measured now
  float preferredWidth() const;
  float preferredHeight(float width) const;
  int lineCount() const;
  std::string linkAt(Vec2 screen) const;  // empty: none
  std::vector<std::string> links() const;

  // Places between characters, as bytes of the text as it is shown: for text fields.
  int placeAt(Vec2 screen) const;
  Rect caret(int place) const;  // a line without width, in the rectangle's own axes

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

// Text of other players, to be shown as typed.
std::string plainText(std::string_view text);

}  // namespace engine

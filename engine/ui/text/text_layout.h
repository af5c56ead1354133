#pragma once

#include "engine/ui/text/fonts.h"
#include "engine/ui/text/rich_text.h"

namespace engine {

class Picture;

// A label's text, shaped once and broken into lines for each width that is asked for. Lengths are
// units of the label.
struct TextLayout {
  struct Letter {
    fonts::Glyph glyph;
    float size;
    int run;
    const Picture* picture = nullptr;  // instead of a letter
    float advance() const { return glyph.advance * size; }
  };
  struct Line {
    int from, to;     // letters
    float width;      // without blanks at its end
    float top, base;  // below the upper edge of the text
    float height;
  };
  struct Lines {
    float width, spacing;  // what they were made for
    std::vector<Line> lines;
    Vec2 size;
    int letters;  // shown ones; then the ellipsis
    bool tearsWords = false;
  };

  // What it was made from
  std::string source;
  fonts::Font font;
  float fontSize;
  bool rich;

  RichText text;
  std::vector<Letter> letters;
  std::vector<char> breaks;  // for each byte: a line may end behind it, or must

  TextLayout(const std::string& source, fonts::Font font, float fontSize, bool rich);
  bool isFor(const std::string& source, fonts::Font font, float fontSize, bool rich) const;
  // Infinite width: lines end only where the text says so.
  const Lines& broken(float width, float spacing);
  // How much smaller the text must be to fit: 1, or less, but not below `least`.
  float shrinkage(Vec2 room, bool wrap, float spacing, float least);

 private:
  void shape();
  void addPicture(const RichText::Run& run, int index);
  Lines breakLines(float width, float spacing) const;
  std::vector<Lines> known_;
  struct {
    Vec2 room{-1, -1};
    float factor = 1;
  } shrunk_;
};

// A text within a rectangle, in the label's units, y up.
struct TextBlock {
  const TextLayout& layout;
  const TextLayout::Lines& lines;
  Rect room;
  float factor;           // of a text that was shrunk
  float align, vertical;  // 0 left or top, 1 right or bottom

  float left(const TextLayout::Line& line) const {
    return room.x + (room.width - line.width * factor) * align;
  }
  float top() const {
    return room.y + room.height - (room.height - lines.size.y * factor) * vertical;
  }
};

}  // namespace engine

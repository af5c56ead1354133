#pragma once

#include "engine/ui/text/fonts.h"
#include "engine/ui/text/rich_text.h"

namespace engine {

class Picture;

// The text of a label: shaped once, and broken into lines for each width. Lengths are in its units.
struct TextLayout {
  struct Letter {
    fonts::Glyph glyph;
    float size;
    int run;
    const Picture* picture = nullptr;  // instead of a letter
    float advance() const { return glyph.advance * size; }
  };
  struct Line {
    int from, to;     // indices of letters
    float width;      // without trailing spaces
    float top, base;  // distance from the top of the text
    float height;
  };
  struct Lines {
    float width, spacing;  // for which the lines were calculated
    std::vector<Line> lines;
    Vec2 size;
    int letters;  // without those replaced by the ellipsis
    bool tearsWords = false;
  };

  // Parameters of the constructor
  std::string source;
  fonts::Font font;
  float fontSize;
  bool rich;

  RichText text;
  std::vector<Letter> letters;
  std::vector<char> breaks;  // for each byte, whether a line may or must end after it

  TextLayout(const std::string& source, fonts::Font font, float fontSize, bool rich);
  bool isFor(const std::string& source, fonts::Font font, float fontSize, bool rich) const;
  // With an infinite width, lines only end at line feeds.
  const Lines& broken(float width, float spacing);
  // Returns the factor, from `least` to 1, by which the text must shrink to fit.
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

// The position of a text within a rectangle, in units of the label, y up.
struct TextBlock {
  const TextLayout& layout;
  const TextLayout::Lines& lines;
  Rect room;
  float factor;           // by which the text was shrunk
  float align, vertical;  // 0: left or top; 1: right or bottom

  float left(const TextLayout::Line& line) const {
    return room.x + (room.width - line.width * factor) * align;
  }
  float top() const {
    return room.y + room.height - (room.height - lines.size.y * factor) * vertical;
  }
};

}  // namespace engine

#pragma once

#include <string_view>
#include <vector>

#include "engine/core/maths.h"

namespace engine {
class Texture;
}

// The baked fonts: shaped text, and pictures of letters in the very size in which they are shown.
// Without fonts, as in tests of rules, every character is half as wide as its size.
namespace engine::fonts {

enum Font : int { Text, LongText, Numbers, Title, Count };

// For text of size 1.
struct Glyph {
  Font font;
  unsigned index;
  int from;       // byte of the text; a glyph can stand for several characters
  float advance;  // to the next one
  Vec2 shift;
};
// Characters that the font lacks come from another one.
void shape(std::string_view text, int from, int to, Font font, std::vector<Glyph>& glyphs);

// Pixels of the screen from the pen on the base line, y up.
struct Drawn {
  const Texture* page = nullptr;  // none: nothing to see, as of a blank
  Rect place, uv;                 // uv: y down
};
struct Look {
  float size;         // pixels
  float outline = 0;  // pixels around the letter, which is filled too
  int phase = 0;      // quarters of a pixel to the right
  bool slanted = false;
};
const Drawn& draw(const Glyph& glyph, const Look& look);
void beginFrame();  // forgets letters when there are too many

constexpr float ascent = 0.93f, descent = 0.27f;  // of a line of size 1

// The character that begins at a byte, and where the next one begins. Any bytes give some
// character.
char32_t decode(std::string_view text, int at, int& next);

}  // namespace engine::fonts

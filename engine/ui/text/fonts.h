#pragma once

#include <string_view>
#include <vector>

#include "engine/core/maths.h"

namespace engine {
class Texture;
}

// The baked fonts: lays out text, and provides pictures of letters at exactly the size in which
// they are shown. Without fonts, as in tests of rules, each character is half as wide as its size.
namespace engine::fonts {

enum Font : int { Text, LongText, Numbers, Title, Count };

// Measured for text of size 1.
struct Glyph {
  Font font;
  unsigned index;
  int from;       // first byte in the text; a glyph can represent several characters
  float advance;  // distance to the next glyph
  Vec2 shift;
};
// Characters that are not in the font are taken from another one.
void shape(std::string_view text, int from, int to, Font font, std::vector<Glyph>& glyphs);

// Position on the screen in pixels, relative to the start of the letter on the base line, y up.
struct Drawn {
  const Texture* page = nullptr;  // null: nothing to draw, e.g. a space
  Rect place, uv;                 // uv: y down
};
struct Look {
  float size;         // pixels
  float outline = 0;  // pixels around the letter, which remains filled
  int phase = 0;      // shift to the right, in quarters of a pixel
  bool slanted = false;
};
const Drawn& draw(const Glyph& glyph, const Look& look);
void beginFrame();  // removes letters if there are too many

constexpr float ascent = 0.93f, descent = 0.27f;  // for a line of size 1

// Returns the character at a byte, and where the next one starts. Accepts invalid bytes.
char32_t decode(std::string_view text, int at, int& next);

}  // namespace engine::fonts

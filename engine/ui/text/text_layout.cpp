/*
 * Turns a label's text into sized letters and breaks these into lines. The constructor parses the
 * source first, because the breaks and the shaping refer to bytes of the text without tags.
 * breakLines() then fills lines for one width without changing the letters; broken() keeps its
 * recent results, and shrinkage() tries several widths to find a size that fits. Advances are
 * multiples of the font size until Letter::advance() turns them into units.
 */
#include "engine/ui/text/text_layout.h"

#include <linebreak.h>

#include "engine/assets/resources.h"
#include "engine/render/picture.h"
#include "engine/storage/texts.h"

namespace engine {

namespace {

// Bold and light text use separate fonts.
fonts::Font bolder(fonts::Font font) {
  // A font that has no bolder one here is returned unchanged.
  return font == fonts::LongText ? fonts::Text : font == fonts::Text ? fonts::Numbers : font;
}

// The library crashes at halves of flags, and interprets U+FFFF as the end of the text.
utf32_t forBreaker(char32_t c) { return (c >= 0x1F1E6 && c <= 0x1F1FF) || c == 0xFFFF ? U'a' : c; }

// The library gets whole characters, since it would read broken bytes as any of them.
std::vector<char> findBreaks(const std::string& text) {
  static const bool ready = (init_linebreak(), true);
  (void)ready;
  std::vector<utf32_t> characters;
  std::vector<int> ends;
  for (int at = 0, next; at < int(text.size()); at = next) {
    characters.push_back(forBreaker(fonts::decode(text, at, next)));
    ends.push_back(next);
  }
  std::vector<char> found(characters.size()), breaks(text.size(), LINEBREAK_INSIDEACHAR);
  if (!text.empty()) set_linebreaks_utf32(characters.data(), characters.size(), "", found.data());
  // The answer for a character goes to its last byte. In "aéb" the characters end at 1, 3 and 4,
  // so bytes 0, 2 and 3 are filled and byte 1 stays marked as inside a character.
  for (std::size_t i = 0; i < found.size(); ++i) breaks[std::size_t(ends[i] - 1)] = found[i];
  return breaks;
}

bool isBlank(char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; }

}  // namespace

TextLayout::TextLayout(const std::string& source, fonts::Font font, float fontSize, bool rich)
    : source(source), font(font), fontSize(fontSize), rich(rich) {
  text = rich ? parseRichText(source) : asTyped(source);
  breaks = findBreaks(text.text);
  shape();
}

bool TextLayout::isFor(const std::string& s, fonts::Font f, float size, bool r) const {
  return font == f && fontSize == size && rich == r && source == s;
}

void TextLayout::addPicture(const RichText::Run& run, int index) {
  const Picture* picture = resources::find<Picture>("art/" + run.sprite).get();
  if (!picture) picture = resources::find<Picture>(run.sprite).get();
  float size = run.size > 0 ? run.size : fontSize, width = 0;
  // A multiple of the size, like the advance of a glyph: a picture of 64 by 32 gets 2 * 1.1 = 2.2,
  // or 44 units at size 20. A picture that isn't found takes no width but still adds a letter.
  if (picture && picture->size.y > 0) width = picture->size.x / picture->size.y * 1.1f;
  letters.push_back({{font, 0, run.from, width, {}}, size, index, picture});
}

void TextLayout::shape() {
  std::vector<fonts::Glyph> glyphs;
  for (int i = 0; i < int(text.runs.size()); ++i) {
    const RichText::Run& run = text.runs[std::size_t(i)];
    if (!run.sprite.empty()) {
      addPicture(run, i);
      continue;
    }
    glyphs.clear();
    fonts::shape(text.text, run.from, run.to, run.bold ? bolder(font) : font, glyphs);
    float size = run.size > 0 ? run.size : fontSize;
    for (fonts::Glyph& g : glyphs) {
      // Line feeds and tabs have no glyph.
      if (char c = text.text[std::size_t(g.from)]; c == '\n' || c == '\r' || c == '\t')
        g.index = 0, g.advance = c == '\t' ? 1.f : 0.f;
      letters.push_back({g, size, i});
    }
  }
}

TextLayout::Lines TextLayout::breakLines(float width, float spacing) const {
  Lines result{width, spacing, {}, {}, int(letters.size())};
  int count = int(letters.size());
  auto add = [&](int from, int to) {
    Line line{from, to, 0, result.size.y, 0, 0};
    float x = 0, size = 0;
    for (int i = from; i < to; ++i) {
      const Letter& l = letters[std::size_t(i)];
      x += l.advance();
      // Blanks add to x but not to the width until something visible follows, so trailing spaces
      // don't shift an aligned line.
      if (!isBlank(text.text[std::size_t(l.glyph.from)])) line.width = x;
      size = std::max(size, l.size);
    }
    // A line without letters is as high as the letter before it, or as the label's own size at the
    // start of the text.
    if (size == 0) size = from > 0 ? letters[std::size_t(from - 1)].size : fontSize;
    line.height = size * (fonts::ascent + fonts::descent) * spacing;
    // Centres the letters, so that extra spacing is split above and below. With a spacing of 1
    // this comes to top + size * ascent.
    line.base = line.top + line.height / 2 + size * (fonts::ascent - fonts::descent) / 2;
    result.size = {std::max(result.size.x, line.width), line.top + line.height};
    result.lines.push_back(line);
  };

  const auto characterAt = [&](int i) {
    int next;
    // Places outside the text count as spaces, so its first and last words need no special case.
    return i < 0 || i >= count ? U' '
                               : fonts::decode(text.text, letters[std::size_t(i)].glyph.from, next);
  };
  // A number and its unit, here seconds, share a line. In Russian print, a line doesn't end with a
  // word of one letter, except for such a unit, and doesn't begin with a dash.
  const auto isPoorBreak = [&](int blank) {
    if (characterAt(blank) != U' ') return false;
    const char32_t next = characterAt(blank + 1);
    // This holds for "5 s", but not for "5 sheep", where a letter follows the "s".
    const bool isBeforeUnit = texts::isDigit(characterAt(blank - 1)) &&
                              (next == U's' || next == U'с') &&
                              !texts::isLetter(characterAt(blank + 2));
    // The digit three places back spares units: in "5 s later", the line may end after the "s".
    const bool endsLoneLetter = texts::isLetter(characterAt(blank - 1)) &&
                                characterAt(blank - 2) == U' ' &&
                                !texts::isDigit(characterAt(blank - 3));
    return isBeforeUnit || endsLoneLetter || next == U'—';
  };

  // The current line starts at `from` and may end at lastBreak; sinceBreak is the width of the
  // letters after lastBreak.
  int from = 0, lastBreak = 0;
  float x = 0, sinceBreak = 0;
  for (int i = 0; i < count; ++i) {
    const Letter& l = letters[std::size_t(i)];
    int at = l.glyph.from,
        next = i + 1 < count ? letters[std::size_t(i + 1)].glyph.from : int(text.text.size());
    float advance = l.advance();
    // Blanks may hang over the edge and never cause a new line. A line gets at least one letter,
    // even one that is too wide. The small tolerance absorbs rounding.
    if (x + advance > width + 0.01f && i > from && !isBlank(text.text[std::size_t(at)])) {
      bool hasBreak = lastBreak > from;
      result.tearsWords |= !hasBreak;
      int end = hasBreak ? lastBreak : i;
      // The letters after the break move to the next line with their width. With letters of 10 and
      // a width of 100, the "d" of "hello world" would reach 110; the line ends after the space,
      // and "worl" gives the next one an x of 40.
      x = hasBreak ? sinceBreak : 0;
      add(from, end);
      from = lastBreak = end;
      sinceBreak = 0;
    }
    x += advance;
    sinceBreak += advance;
    // Letters can share their first byte. Only the last of them reaches the end of their
    // characters, where the break is stored.
    char after = next > at ? breaks[std::size_t(next - 1)] : char(LINEBREAK_NOBREAK);
    // Breaks demanded after other characters are dropped, so that only line feeds end a line when
    // the width is infinite.
    if (after == LINEBREAK_MUSTBREAK && text.text[std::size_t(next - 1)] == '\n') {
      add(from, i + 1);
      from = lastBreak = i + 1;
      x = sinceBreak = 0;
    } else if (after == LINEBREAK_ALLOWBREAK && !(lastBreak > from && isPoorBreak(i))) {
      // Even a poor break is accepted if the line has no earlier one, because the alternative
      // would be a torn word.
      lastBreak = i + 1;
      sinceBreak = 0;
    }
  }
  // A trailing line feed starts another line, as players expect while typing.
  if (from < count || count == 0 || text.text.back() == '\n') add(from, count);
  return result;
}

// The result lives in known_, so the reference holds only until a call with a new width or
// spacing.
const TextLayout::Lines& TextLayout::broken(float width, float spacing) {
  for (const Lines& l : known_)
    if (l.width == width && l.spacing == spacing) return l;
  if (known_.size() >= 4) known_.erase(known_.begin());
  return known_.emplace_back(breakLines(width, spacing));
}

float TextLayout::shrinkage(Vec2 room, bool wrap, float spacing, float least) {
  if (shrunk_.room.x == room.x && shrunk_.room.y == room.y) return shrunk_.factor;
  float low = std::min(least, 1.f), high = 1;
  bool mayTear = false;  // only if a word is too long at any size
  auto fits = [&](float factor) {
    // Instead of shrinking the letters, this widens the room: a factor of 0.5 and a room of 200
    // give lines of up to 400, whose size is then halved. Calling breakLines() directly leaves the
    // results in known_ alone.
    Lines lines = breakLines(wrap ? room.x / factor : infinity, spacing);
    Vec2 size = lines.size * factor;
    return size.x <= room.x + 0.1f && size.y <= room.y + 0.1f && (mayTear || !lines.tearsWords);
  };
  // Tries full size, then the least. If both fail, torn words are allowed and full size gets a
  // second chance.
  if (fits(1))
    low = 1;
  else if (!fits(low))
    mayTear = true, low = fits(1) ? 1 : low;
  // `low` fits, unless even the least factor failed. Six halvings narrow a range of 0.5 to less
  // than 0.01.
  for (int i = 0; i < 6 && low < high; ++i) {
    float middle = (low + high) / 2;
    (fits(middle) ? low : high) = middle;
  }
  shrunk_ = {room, low};
  return low;
}

}  // namespace engine

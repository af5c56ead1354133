#include "engine/render/batch.h"
#include "engine/render/picture.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_layout.h"

namespace engine {

namespace {

using Letter = TextLayout::Letter;
using Line = TextLayout::Line;

constexpr Colour shade = rgb(0x06040E, 0.85f);

struct Ink {
  Colour upper, lower;  // at the height of capitals and just below the base line
  float outline = 0;    // pixels

  Colour at(float height, float size) const {
    return lerp(lower, upper, inverseLerp(-0.1f * size, 0.75f * size, height));
  }
};

// Where the text is cut off for an ellipsis.
struct Cut {
  int lines, letters;
  std::optional<Letter> dots;
  float width = 0;  // of the last line, including the ellipsis
};

// Draws the letters of a label.
class Writer {
 public:
  Writer(const Label& label, Painter& painter, const TextBlock& block, Colour colour)
      : label(label),
        painter(painter),
        block(block),
        colour(colour),
        scale(Vec2(painter.place.a, painter.place.b).length() / painter.pixel) {}

  enum class Layer : int { Behind, Letters };
  void write(const Cut& cut, Layer layer) const {
    const std::vector<Letter>& letters = block.layout.letters;
    for (int n = 0; n < cut.lines; ++n) {
      Line line = block.lines.lines[std::size_t(n)];
      const bool isCut = cut.dots && n + 1 == cut.lines;
      if (isCut) line.width = cut.width;
      Vec2 pen{block.left(line), block.top() - line.base * block.factor};
      float end = pen.x + line.width * block.factor;
      int last = std::min(line.to, cut.letters);
      for (int i = line.from; i < last; ++i) write(letters[std::size_t(i)], pen, layer, end);
      if (isCut) write(*cut.dots, pen, layer, end);
    }
  }

 private:
  // Draws a letter and moves the pen. Spaces at the end of a line are not underlined.
  void write(const Letter& l, Vec2& pen, Layer layer, float end) const {
    const RichText::Run& run = block.layout.text.runs[std::size_t(l.run)];
    Colour c = run.colour ? run.colour->withAlpha(run.colour->a * colour.a) : colour;
    float size = l.size * block.factor, width = l.advance() * block.factor;
    if (c.a <= 0) {
      // Invisible text still takes up space.
    } else if (l.picture) {
      if (layer == Layer::Letters)
        draw(*l.picture, {pen.x, pen.y - size * 0.22f, width, size * 1.1f});
    } else if (layer == Layer::Letters) {
      letter(l, pen, size, {c, run.colour ? c : c * label.lowerColour});
      if (run.underlined && pen.x < end) underline(pen, width, size, c);
    } else if (label.outline.a > 0) {
      Colour ink = label.outline.withAlpha(label.outline.a * c.a);
      letter(l, pen, size, {ink, ink, std::max(1.f, size * label.outlineWidth * scale)});
    } else if (label.drop.squaredLength() > 0) {
      Colour dark = shade.withAlpha(shade.a * c.a);
      letter(l, pen + label.drop, size, {dark, dark});
    }
    pen.x += width;
  }

  void letter(const Letter& l, Vec2 pen, float size, const Ink& ink) const {
    // In some fonts, a line feed would be a box.
    if (const char c = block.layout.text.text[std::size_t(l.glyph.from)]; c >= 0 && c < ' ') return;
    // Only a few sizes, so that text that grows or shrinks can reuse letters.
    fonts::Look look{std::max(1.f, std::round(size * scale * 4) / 4), ink.outline};
    look.slanted = block.layout.text.runs[std::size_t(l.run)].italic;
    Vec2 from = pen + l.glyph.shift * size;
    from.y += lift(from.x);
    painter.isUpright() ? upright(l, from, look, ink) : turned(l, from, size, look, ink);
  }

  // The height of a curved line at this point.
  float lift(float x) const {
    if (label.bend == 0) return 0;
    const float aside = (x - block.room.centre().x) / (block.room.width / 2);
    return label.bend * (1 - aside * aside);
  }

  // Aligned to pixels.
  void upright(const Letter& l, Vec2 from, fonts::Look look, const Ink& ink) const {
    Vec2 at = painter.place.point(from) / painter.pixel;
    float left = std::floor(at.x);
    look.phase = std::min(3, int((at.x - left) * 4));
    const fonts::Drawn& d = fonts::draw(l.glyph, look);
    if (!d.page) return;
    Vec2 corner{left + d.place.x, std::round(at.y) + d.place.y};
    put(d, corner * painter.pixel, {d.place.width * painter.pixel, 0},
        {0, d.place.height * painter.pixel}, look.size, ink);
  }

  void turned(const Letter& l, Vec2 from, float size, const fonts::Look& look,
              const Ink& ink) const {
    const fonts::Drawn& d = fonts::draw(l.glyph, look);
    if (!d.page) return;
    float unit = size / look.size;  // units of the label per pixel of the letter
    put(d, painter.place.point(from + d.place.min() * unit),
        painter.place.direction({d.place.width * unit, 0}),
        painter.place.direction({0, d.place.height * unit}), look.size, ink);
  }

  void put(const fonts::Drawn& d, Vec2 corner, Vec2 right, Vec2 up, float size,
           const Ink& ink) const {
    Colour low = ink.at(d.place.y, size), high = ink.at(d.place.y + d.place.height, size);
    const Rect& uv = d.uv;
    painter.batch.letter({{{corner, {uv.x, uv.y + uv.height}, low},
                           {corner + right, {uv.x + uv.width, uv.y + uv.height}, low},
                           {corner + right + up, {uv.x + uv.width, uv.y}, high},
                           {corner + up, {uv.x, uv.y}, high}}},
                         *d.page);
  }

  Batch::Corners corners(const Rect& r, Colour c) const {
    const Affine& to = painter.place;
    return {{{to.point(r.min()), {0, 1}, c},
             {to.point({r.x + r.width, r.y}), {1, 1}, c},
             {to.point(r.max()), {1, 0}, c},
             {to.point({r.x, r.y + r.height}), {0, 0}, c}}};
  }
  // Only the drawn part of the frame, since other pictures are next to it in the atlas.
  void draw(const Picture& picture, const Rect& frame) const {
    const Rect& drawn = picture.drawn;
    const Rect place{frame.x + drawn.x * frame.width, frame.y + drawn.y * frame.height,
                     drawn.width * frame.width, drawn.height * frame.height};
    Batch::Corners all = corners(place, {1, 1, 1, colour.a});
    for (Batch::Corner& corner : all)
      corner.uv = {drawn.x + corner.uv.x * drawn.width,
                   1 - drawn.y - (1 - corner.uv.y) * drawn.height};
    painter.batch.quad(all, picture);
  }
  void underline(Vec2 pen, float width, float size, Colour c) const {
    float thick = std::max(1 / scale, size * 0.06f);
    painter.batch.quad(corners({pen.x, pen.y - size * 0.14f - thick, width, thick}, c));
  }

  const Label& label;
  Painter& painter;
  const TextBlock& block;
  const Colour colour;
  const float scale;  // screen pixels per unit of the label
};

Cut whole(const TextBlock& block) {
  return {int(block.lines.lines.size()), int(block.layout.letters.size()), {}};
}

// Leaves out lines that do not fit, and ends the last one with an ellipsis.
Cut cutOff(const TextBlock& block, float fontSize) {
  const std::vector<Line>& lines = block.lines.lines;
  Vec2 room = block.room.size();
  std::size_t shown = 1;
  while (shown < lines.size() && lines[shown].top + lines[shown].height <= room.y + 0.5f) ++shown;
  const Line& last = lines[shown - 1];
  if (last.to == last.from || (shown == lines.size() && last.width <= room.x + 0.5f))
    return whole(block);

  std::vector<fonts::Glyph> dots;
  fonts::shape("…", 0, 3, fonts::Text, dots);
  int end = last.from;
  float width = dots[0].advance * fontSize;
  while (end < last.to && (width += block.layout.letters[std::size_t(end)].advance()) <= room.x)
    ++end;
  int run = block.layout.letters[std::size_t(std::max(end - 1, last.from))].run;
  return {int(shown), end, Letter{dots[0], fontSize, run}, std::min(width, room.x)};
}

// Clips drawing to the label's rectangle. Returns false if none of it is visible.
bool clipTo(const Painter& painter) {
  Rect own = Rect::between(painter.place.point(painter.rect.min()),
                           painter.place.point(painter.rect.max()));
  if (const std::optional<Rect>& clip = painter.batch.clip()) {
    Vec2 low{std::max(own.x, clip->x), std::max(own.y, clip->y)};
    Vec2 high{std::min(own.x + own.width, clip->x + clip->width),
              std::min(own.y + own.height, clip->y + clip->height)};
    if (high.x <= low.x || high.y <= low.y) return false;
    own = Rect::between(low, high);
  }
  painter.batch.clip(own);
  return true;
}

}  // namespace

void Label::paint(Painter& painter) const {
  if (text_.empty() || colour.a <= 0) return;
  if (overflow == Overflow::Cut && painter.isUpright() && !clipTo(painter)) return;
  TextBlock block = this->block(painter.rect);
  Cut cut = overflow == Overflow::Ellipsis ? cutOff(block, shownSize()) : whole(block);
  Writer writer(*this, painter, block, tinted());
  writer.write(cut, Writer::Layer::Behind);
  writer.write(cut, Writer::Layer::Letters);
}

}  // namespace engine

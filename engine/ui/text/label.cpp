/*
 * Measures a label's text and converts between points on the screen and bytes of the visible text.
 * layout keeps the shaped letters until the text, font, size or rich changes; block breaks them
 * into lines for a given room and adds the scale and alignment. linkAt, placeAt and caret each
 * build such a block and add up the advances of the letters in one line.
 */
#include "engine/ui/text/label.h"

#include "engine/core/types/type.h"
#include "engine/platform/device.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/text_layout.h"

COMPONENT(engine::Label, face, fontSize, align, vertical, wrap, rich, overflow, minFontSize,
          lineSpacing, bend, outline, outlineWidth, drop, lowerColour, term, text_)

namespace engine {

TextBlock Label::block(const Rect& room) const {
  TextLayout& text = layout();
  float factor = 1;
  if (overflow == Overflow::Shrink)
    factor =
        text.shrinkage(room.size(), wrap, lineSpacing, minFontSize / std::max(1.f, shownSize()));
  // Lines are broken before scaling: at a factor of 0.5, a room of 200 takes lines of 400 units.
  float width = wrap ? room.width / factor : infinity;
  return {
      text, text.broken(width, lineSpacing), room, factor, float(align) / 2, float(vertical) / 2};
}

// Defined here, where TextLayout is complete, as the unique_ptr needs it to delete the layout.
Label::Label() = default;
Label::~Label() = default;

// Turns "<b>" into "&lt;b>"; a lone ">" can stay, as it opens no tag. For a typed "&lt;", only the
// "&" is handled at once, and the next rounds copy "lt;" after the invisible character.
std::string plainText(std::string_view text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    std::string_view rest = text.substr(i);
    if (rest[0] == '<')
      plain += "&lt;";
    else if (rest.starts_with("&lt;") || rest.starts_with("&gt;"))
      plain += "&\u2060";  // an invisible character prevents its interpretation as a bracket
    else
      plain += rest[0];
  }
  return plain;
}

void Label::text(std::string text) { text_ = std::move(text); }

void Label::created() { texts::onLanguageChanged.add(this, &Label::translate); }
void Label::enabled() { translate(); }
// With a term, this replaces whatever text() has set, each time the label is enabled or the
// language changes.
void Label::translate() {
  if (!term.term.empty()) text_ = term.text();
}

TextLayout& Label::layout() const {
  constexpr fonts::Font fontOf[] = {fonts::Text, fonts::LongText, fonts::Numbers, fonts::Title};
  fonts::Font font = fontOf[int(face)];
  const float size = shownSize();
  // Compared on each call, so setters need not discard the layout. Wrapping and line spacing are
  // missing here because broken takes them each time.
  if (!layout_ || !layout_->isFor(text_, font, size, rich))
    layout_ = std::make_unique<TextLayout>(text_, font, size, rich);
  return *layout_;
}

float Label::shownSize() const {
  return platform::device() == platform::Device::Phone ? std::max(fontSize, 17.f) : fontSize;
}

// Rounded up, so that rounding errors never wrap the line.
float Label::preferredWidth() const {
  return std::ceil(layout().broken(infinity, lineSpacing).size.x);
}
float Label::preferredHeight(float width) const {
  return layout().broken(wrap ? width : infinity, lineSpacing).size.y;
}

int Label::lineCount() const {
  RectTransform* rect = object().get<RectTransform>().get();
  float width = wrap && rect ? rect->realSize().x : infinity;
  return int(layout().broken(width, lineSpacing).lines.size());
}

std::vector<std::string> Label::links() const { return layout().text.links; }

// --- Places within the text ---

namespace {

using Letter = TextLayout::Letter;
using TextLine = TextLayout::Line;

struct Spot {
  const TextLine* line;
  float x;  // from the start of the line, in units of the layout
  bool isInside;
};

Spot spotAt(const TextBlock& block, Vec2 at) {
  const std::vector<TextLine>& lines = block.lines.lines;
  float down = (block.top() - at.y) / block.factor;
  std::size_t i = 0;
  while (i + 1 < lines.size() && down >= lines[i].top + lines[i].height) ++i;
  float x = (at.x - block.left(lines[i])) / block.factor;
  return {&lines[i], x, down >= 0 && down < block.lines.size.y && x >= 0 && x < lines[i].width};
}

}  // namespace

std::string Label::linkAt(Vec2 screen) const {
  const RectTransform* rect = object().get<RectTransform>().get();
  if (!rect) return {};
  TextBlock block = this->block(rect->rect());
  const TextLayout& text = block.layout;
  Spot spot = spotAt(block, rect->fromScreen(screen));
  if (!spot.isInside) return {};
  float x = 0;
  for (int i = spot.line->from; i < spot.line->to; ++i) {
    const Letter& letter = text.letters[std::size_t(i)];
    x += letter.advance();
    if (x <= spot.x) continue;
    int link = text.text.runs[std::size_t(letter.run)].link;
    return link >= 0 ? text.text.links[std::size_t(link)] : std::string();
  }
  return {};
}

int Label::placeAt(Vec2 screen) const {
  const RectTransform* rect = object().get<RectTransform>().get();
  if (!rect) return 0;
  TextBlock block = this->block(rect->rect());
  const TextLayout& text = block.layout;
  Spot spot = spotAt(block, rect->fromScreen(screen));
  float x = 0;
  for (int i = spot.line->from; i < spot.line->to; ++i) {
    const Letter& letter = text.letters[std::size_t(i)];
    // The nearer edge counts: with letters 10 wide, 4 gives the place before the first, 6 the one
    // before the second.
    if (spot.x < x + letter.advance() / 2) return letter.glyph.from;
    x += letter.advance();
  }
  // After the last letter, but before the line feed.
  int end = spot.line->to < int(text.letters.size())
                ? text.letters[std::size_t(spot.line->to)].glyph.from
                : int(text.text.text.size());
  // The place after a line feed belongs to the next line, so step back to stay on this one. An
  // empty line has no letters, and the line feed before it belongs to the line above.
  bool ends =
      end > 0 && spot.line->to > spot.line->from && text.text.text[std::size_t(end - 1)] == '\n';
  return ends ? end - 1 : end;
}

Rect Label::caret(int place) const {
  const RectTransform* rect = object().get<RectTransform>().get();
  if (!rect) return {};
  TextBlock block = this->block(rect->rect());
  const TextLayout& text = block.layout;
  // The last line that starts at or before the place wins, so a place at a wrap is shown at the
  // start of the lower line. An empty line at the end has no letter to compare.
  const TextLine* line = &block.lines.lines[0];
  for (const TextLine& l : block.lines.lines)
    if (l.from < int(text.letters.size()) && text.letters[std::size_t(l.from)].glyph.from <= place)
      line = &l;
    else if (l.from == int(text.letters.size()) && place == int(text.text.text.size()))
      line = &l;
  float x = 0;
  for (int i = line->from; i < line->to; ++i) {
    const Letter& letter = text.letters[std::size_t(i)];
    // A place inside a glyph for several characters is shown after it.
    if (letter.glyph.from >= place) break;
    x += letter.advance();
  }
  float low = block.top() - (line->top + line->height) * block.factor;
  return {block.left(*line) + x * block.factor, low, 0, line->height * block.factor};
}

}  // namespace engine

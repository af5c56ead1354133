/*
 * Turns a text with tags into plain text plus runs of formatting. parseRichText() goes through the
 * source once, handing plain stretches to Parser::text() and the insides of tags to Parser::tag();
 * the tags open at that moment decide the formatting of the text that follows. What isn't a known
 * tag stays in the text as it was written. Offsets count bytes of the text without tags, and each
 * run begins where the text ended before, which keeps the runs in order and without gaps.
 */
#include "engine/ui/text/rich_text.h"

#include <charconv>

#include "engine/storage/ascii.h"
#include "engine/storage/trimmed.h"

namespace engine {

namespace {

// Takes the place of a picture in the text, so that the picture has an offset of its own; it is
// three bytes long in UTF-8.
constexpr std::string_view pictureMark = "\uFFFC";

struct NamedColour {
  std::string_view name;
  Colour colour;
};
// Softened for the dark panels, except black, white and those whose names end with a number.
constexpr NamedColour named[] = {
    {"red", rgb(0xFF5A45)},      {"green", rgb(0x7BE06A)},   {"blue", rgb(0x6FA8FF)},
    {"yellow", rgb(0xFFE08A)},   {"orange", rgb(0xFFA040)},  {"white", rgb(0xFFFFFF)},
    {"black", rgb(0x000000)},    {"grey", rgb(0xA79D96)},    {"gray", rgb(0xA79D96)},
    {"magenta", rgb(0xFF60E0)},  {"cyan", rgb(0x5FE8FF)},    {"purple", rgb(0xC07AFF)},
    {"brown", rgb(0xB98546)},    {"lime", rgb(0x98FF00)},    {"silver", rgb(0xC3CCD8)},
    {"aqua", rgb(0x5FE8FF)},     {"fuchsia", rgb(0xFF60E0)}, {"lightblue", rgb(0xADD8E6)},
    {"darkblue", rgb(0x4A6AD0)}, {"navy", rgb(0x4A5AB0)},    {"teal", rgb(0x38A8A0)},
    {"maroon", rgb(0xB04048)},   {"olive", rgb(0xA0A040)}};

std::string_view unquoted(std::string_view s) {
  s = texts::trimmed(s);
  // A lone quote would be both the first and the last character, hence the check of the size.
  if (s.size() > 1 && (s[0] == '"' || s[0] == '\'') && s.back() == s[0])
    s = s.substr(1, s.size() - 2);
  return s;
}

// The whole value must be a number between 0 and 1000, both excluded: "24" passes, while "24px"
// stops before the end and is refused. The range is negated as a whole so that NaN, which fails
// both comparisons, is refused too.
std::optional<float> number(std::string_view s) {
  float value = 0;
  auto [end, error] = std::from_chars(s.data(), s.data() + s.size(), value);
  if (error != std::errc() || end != s.data() + s.size() || !(value > 0 && value < 1000)) return {};
  return value;
}

// Reads tags and keeps track of open ones. Each kind has its own stack, so that they can overlap.
class Parser {
 public:
  RichText result;

  void text(std::string_view part) {
    if (part.empty()) return;
    int from = int(result.text.size());
    result.text += part;
    RichText::Run run = current();
    run.from = from;
    run.to = int(result.text.size());
    // Text with equal formatting extends the last run, for example when "&lt;" has split a plain
    // sentence into several calls.
    if (!result.runs.empty() && isSame(result.runs.back(), run))
      result.runs.back().to = run.to;
    else
      result.runs.push_back(std::move(run));
  }

  // Handles the text between "<" and ">". Returns false if it is not a known tag.
  bool tag(std::string_view inside) {
    bool ends = inside.starts_with('/');
    if (ends) inside.remove_prefix(1);
    std::size_t split = std::min(inside.find_first_of("= "), inside.size());
    std::string name = ascii::lower(inside.substr(0, split));
    std::string_view value = inside.substr(split);
    // A closing tag has no value: "/color" closes, but "/color=red" stays in the text.
    if (ends) return value.empty() && end(name);
    if (name == "sprite") return sprite(value);
    if (value.empty()) return begin(name);
    return value[0] == '=' && begin(name, unquoted(value.substr(1)));
  }

 private:
  // A picture never joins another run, since its run must hold just its own character.
  // Neighbouring links to the same address stay apart too, as each opening tag gets a new index.
  static bool isSame(const RichText::Run& a, const RichText::Run& b) {
    return a.colour == b.colour && a.size == b.size && a.bold == b.bold && a.italic == b.italic &&
           a.underlined == b.underlined && a.link == b.link && a.sprite.empty() && b.sprite.empty();
  }

  RichText::Run current() const {
    RichText::Run run;
    if (!colours_.empty()) run.colour = colours_.back();
    if (!sizes_.empty()) run.size = sizes_.back();
    if (!links_.empty()) run.link = links_.back();
    run.bold = bold_ > 0, run.italic = italic_ > 0, run.underlined = underlined_ > 0;
    return run;
  }

  int* counter(std::string_view name) {
    return name == "b" ? &bold_ : name == "i" ? &italic_ : name == "u" ? &underlined_ : nullptr;
  }

  // Counting allows nesting: after two opening tags for bold, one closing tag leaves the text
  // bold. The null pointer for an unknown name turns into false.
  bool begin(const std::string& name) {
    int* count = counter(name);
    if (count) ++*count;
    return count;
  }

  // A value that can't be read opens nothing and returns false, which leaves the tag visible in
  // the text.
  bool begin(const std::string& name, std::string_view value) {
    if (name == "color") {
      std::optional<Colour> colour = colourOfTag(value);
      if (colour) colours_.push_back(*colour);
      return bool(colour);
    }
    if (name == "size") {
      std::optional<float> size = number(value);
      if (size) sizes_.push_back(*size);
      return bool(size);
    }
    if (name != "link") return false;
    links_.push_back(int(result.links.size()));
    result.links.emplace_back(value);
    return true;
  }

  // Closing tags without an opening one are ignored.
  bool end(const std::string& name) {
    // Returns true even for an empty stack, so that a stray closing tag disappears from the text.
    auto pop = [](auto& stack) {
      if (!stack.empty()) stack.pop_back();
      return true;
    };
    if (name == "color") return pop(colours_);
    if (name == "size") return pop(sizes_);
    if (name == "link") return pop(links_);
    int* count = counter(name);
    if (count && *count > 0) --*count;
    return count;
  }

  // Reads <sprite name="Arrows_Up"> or <sprite="Arrows_Up">.
  bool sprite(std::string_view value) {
    if (value.ends_with('/')) value.remove_suffix(1);
    value = texts::trimmed(value);
    // Without "name", both forms continue with "=" and the value.
    if (ascii::lower(value.substr(0, 4)) == "name") value = texts::trimmed(value.substr(4));
    if (!value.starts_with('=')) return false;
    std::string name(unquoted(value.substr(1)));
    if (name.empty()) return false;
    RichText::Run run = current();
    run.from = int(result.text.size());
    result.text += pictureMark;
    run.to = int(result.text.size());
    run.sprite = std::move(name);
    result.runs.push_back(std::move(run));
    return true;
  }

  std::vector<Colour> colours_;
  std::vector<float> sizes_;
  std::vector<int> links_;
  int bold_ = 0, italic_ = 0, underlined_ = 0;
};

}  // namespace

std::optional<Colour> colourOfTag(std::string_view value) {
  bool isHex = value.starts_with('#');
  std::string name = ascii::lower(isHex ? value.substr(1) : value);
  // Names are looked up before digits are considered, with the "#" already removed, which is why
  // "#red" works.
  for (const NamedColour& n : named)
    if (n.name == name) return n.colour;
  if (!isHex || name.find_first_not_of("0123456789abcdef") != name.npos) return {};
  if (name.size() == 3 || name.size() == 4) {  // short form: each digit is doubled
    std::string full;
    // "#F80" becomes "ff8800".
    for (char c : name) full += {c, c};
    name = full;
  }
  if (name.size() != 6 && name.size() != 8) return {};
  // Only hexadecimal digits are left here, eight at most, so the value fits in 32 bits and
  // from_chars can't fail.
  std::uint32_t hex = 0;
  std::from_chars(name.data(), name.data() + name.size(), hex, 16);
  // The last two of eight digits are alpha: "#FF800080" gives FF8000 with 128 / 255, about one
  // half.
  return name.size() == 6 ? rgb(hex) : rgb(hex >> 8, float(hex & 255) / 255);
}

RichText parseRichText(std::string_view source) {
  Parser parser;
  std::size_t plain = 0;  // start of the text that has not been added yet
  for (std::size_t at = 0; at < source.size();) {
    std::string_view rest = source.substr(at);
    // An escaped sign is added on its own and skipped, so it is never taken for the start of a
    // tag.
    if (rest.starts_with("&lt;") || rest.starts_with("&gt;")) {
      parser.text(source.substr(plain, at - plain));
      parser.text(rest[1] == 'l' ? "<" : ">");
      plain = at += 4;
    } else if (rest[0] == '<' && !(at > 0 && source[at - 1] == '\\')) {
      std::size_t end = rest.find_first_of("<>", 1);
      // With no ">" ahead, or another "<" before it, this sign is plain text and the search goes
      // on right behind it.
      if (end == rest.npos || rest[end] == '<') {
        ++at;
        continue;
      }
      parser.text(source.substr(plain, at - plain));
      // The pending text now starts at the tag itself. If the tag is refused, it is added later as
      // it stands; if it is accepted, the start moves behind it.
      plain = at;
      at += end + 1;
      if (parser.tag(rest.substr(1, end - 1))) plain = at;
    } else {
      ++at;
    }
  }
  parser.text(source.substr(plain));
  // Returning a member would copy it without the explicit move.
  return std::move(parser.result);
}

// Tags stay visible here: the text becomes a single run without formatting, or no run if it is
// empty.
RichText asTyped(std::string_view source) {
  Parser parser;
  parser.text(source);
  return std::move(parser.result);
}

}  // namespace engine

/*
 * Parses texts with tags and compares the resulting runs with a compact notation. The helper
 * written() puts the style of a run in brackets behind its characters, so one string shows the
 * visible text, where the runs end and how they look. A second test sends typed text through
 * plainText() first and expects that no tag in it takes effect.
 */
#include "engine/ui/text/rich_text.h"

#include <gtest/gtest.h>

#include "engine/ui/text/label.h"

using namespace engine;

namespace {

std::string hex(Colour c) {
  char text[12];
  // Adding 0.5 rounds to the nearest byte, as the conversion to int cuts off: 0.5 becomes 128 and
  // not 127.
  auto byte = [](float v) { return int(v * 255 + 0.5f); };
  std::snprintf(text, sizeof text, "%02X%02X%02X%02X", byte(c.r), byte(c.g), byte(c.b), byte(c.a));
  return text;
}

// Text as runs with their styles: "ab[b]" is "ab" in bold.
std::string written(const RichText& text) {
  std::string all;
  for (const RichText::Run& r : text.runs) {
    std::string style;
    if (r.colour) style += hex(*r.colour) + " ";
    if (r.size > 0) style += std::to_string(int(r.size)) + " ";
    if (r.bold) style += "b ";
    if (r.italic) style += "i ";
    if (r.underlined) style += "u ";
    // A link is an index into text.links, and a negative one means none.
    if (r.link >= 0) style += "link:" + text.links[std::size_t(r.link)] + " ";
    if (!r.sprite.empty()) style += "sprite:" + r.sprite + " ";
    if (!style.empty()) style.pop_back();
    all +=
        r.sprite.empty() ? text.text.substr(std::size_t(r.from), std::size_t(r.to - r.from)) : "";
    all += style.empty() ? "|" : "[" + style + "]";
  }
  return all;
}

}  // namespace

TEST(RichText, readsTagsAndShowsAllOtherText) {
  const struct {
    const char *source, *runs;
  } cases[] = {
      {"plain", "plain|"},
      {"", ""},
      // Tags can be nested, cross, or stay open.
      {"a<b>b<i>c</b>d</i>e", "a|b[b]c[b i]d[i]e|"},
      {"<COLOR=#F80>a<color=#00000000>b</Color>c", "a[FF8800FF]b[00000000]c[FF8800FF]"},
      {"<size=30>a<b>b</size>c", "a[30]b[30 b]c[b]"},
      // Closing tags without an opening one are removed.
      {"a</color></b></size></link>b", "ab|"},
      // Colours
      {"<color=#11223344>a</color><color=\"#red\">b", "a[11223344]b[FF5A45FF]"},
      // Unknown tags are shown as text.
      {"<empty> <Initial State> <color=nonsense>a <size=x>b</p>",
       "<empty> <Initial State> <color=nonsense>a <size=x>b</p>|"},
      {"1 < 2 <b>x", "1 < 2 |x[b]"},
      {"a <<b>b", "a <|b[b]"},
      {"open <b", "open <b|"},
      // Escaped brackets are shown.
      {"&lt;b&gt; &amp;", "<b> &amp;|"},
      {"\\<b>a", "\\<b>a|"},
      {"<link=2>here</link> <sprite name=\"Arrows_Up\">", "here[link:2] |[sprite:Arrows_Up]"},
  };
  // Neighbouring text of the same style has to come out as one run: "ab|" and not "a|b|". A
  // closing colour or size tag returns to the value before it, so c is FF8800FF again after the
  // inner colour ends.
  for (const auto& c : cases) EXPECT_EQ(written(parseRichText(c.source)), c.runs) << c.source;
}

TEST(RichText, showsTextsOfOtherPlayersAsTyped) {
  for (const char* typed : {"<color=red>Boss</color>", "a</b>", "&lt;b>", "\\<u>x", "1 < 2 > 0"}) {
    RichText text = parseRichText(plainText(typed));
    std::string seen;
    for (std::size_t i = 0; i < text.text.size(); ++i)  // without invisible joiners
      text.text.compare(i, 3, "\u2060") == 0 ? void(i += 2) : seen.push_back(text.text[i]);
    EXPECT_EQ(seen, typed);
    // A tag that took effect would split the text or remove characters from it.
    EXPECT_EQ(text.runs.size(), 1u) << typed;
  }
}

/*
 * Breaks texts into lines and checks their number and where they start and end. Odd and invalid
 * characters, long chains of marks, Russian typography, units behind numbers and words too long
 * for their room each have a test. Most lay out the text at a fixed size and derive the tested
 * width from a first, unbroken layout, so they don't depend on the exact widths of the letters.
 */
#include "engine/ui/text/text_layout.h"

#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"

using engine::TextLayout;

namespace {

class AnyText : public testing::Test {
 protected:
  engine::Game game{{.baked = "baked", .headless = true}};

  static int lines(const std::string& text, float width) {
    TextLayout layout(text, engine::fonts::Text, 20, true);
    return int(layout.broken(width, 1).lines.size());
  }
};

}  // namespace

TEST_F(AnyText, breaksBehindOddCharactersAndBrokenBytes) {
  // A decoder must not trust the length that a first byte announces: "\xE2\x82" asks for a third
  // byte, and taking the newline for it would leave two lines instead of three.
  for (const char* odd : {"\U0001F1FA\U0001F1E6", "\uFFFF", "\U0010FFFF", "\xF0\x07\x07\x26",
                          "\xF8\x9F\x87\xA6", "\xFF\xFF", "\x80", "\xE2\x82"})
    EXPECT_EQ(lines(odd + std::string("a\nb") + odd + "\n" + odd, engine::infinity), 3) << odd;
}

TEST_F(AnyText, everyCharacterOfTheFirstTwoPlanesHasItsLine) {
  constexpr int block = 0x1000;
  for (char32_t first = 0; first < 0x20000; first += block) {
    std::u32string text;
    // The newline itself becomes a space, so each character adds exactly one break, and 4,096
    // breaks make 4,097 lines.
    for (char32_t c = first; c < first + block; ++c) text += {c == '\n' ? U' ' : c, U'\n'};
    EXPECT_EQ(lines(engine::texts::fromCharacters(text), engine::infinity), block + 1)
        << int(first);
  }
}

// If this were laid out as a single piece, it would take minutes.
TEST_F(AnyText, aHundredThousandMarksStayOnTheirLine) {
  EXPECT_EQ(lines(engine::texts::fromCharacters(U"a" + std::u32string(100'000, 0x301)), 300), 1);
}

TEST_F(AnyText, avoidsALoneLetterAtALineEndAndADashAtItsStart) {
  const struct {
    std::string fits, rest, firstLine;
  } cases[] = {{"Лестница ведёт в", " погреб", "Лестница ведёт "},
               {"Один оборот", " — и ножи летят", "Один "},
               {"Держится 12 с", " половиной", "Держится 12 с "}};
  for (const auto& [fits, rest, firstLine] : cases) {
    const float width = TextLayout(fits, engine::fonts::Text, 20, true).broken(1e6, 1).size.x;
    TextLayout layout(fits + rest, engine::fonts::Text, 20, true);
    // There is room for all of `fits`, yet a lone letter moves on with the next word, and a word
    // moves on with the dash behind it. After a number the letter stays. Positions count
    // characters, not bytes, and include the space at the break.
    EXPECT_EQ(layout.broken(width + 1, 1).lines[0].to, engine::texts::length(firstLine)) << fits;
  }
}

TEST_F(AnyText, keepsANumberAndItsUnitOnOneLine) {
  for (const char* text : {"for 20 s", "for <b>20</b> s", "for 20 с"}) {
    TextLayout layout(text, engine::fonts::Text, 20, true);
    const float width = layout.broken(engine::infinity, 1).lines[0].width;
    // One unit too few forces a break. It must come before the number, at character 4 behind "for
    // ", with tags not counted.
    EXPECT_EQ(layout.broken(width - 1, 1).lines.at(1).from, 4) << text;
  }
}

// A word that is too long at any size is not shrunk, because it would only become tiny.
TEST_F(AnyText, shrinksRatherThanTearsAWord) {
  constexpr engine::Vec2 room{85, 60};
  TextLayout helmet("Zenturionenhelm", engine::fonts::Text, 14, true);
  const float factor = helmet.shrinkage(room, true, 1, 0.7f);
  // Dividing the room by the factor has the same effect as shrinking the letters: at 0.7, a width
  // of 85 holds what needs 121 at full size.
  EXPECT_EQ(helmet.broken(room.x / factor, 1).lines.size(), 1);
  TextLayout endless(std::string(30, 'n'), engine::fonts::Text, 14, true);
  EXPECT_EQ(endless.shrinkage(room, true, 1, 0.7f), 1);
}

TEST(Text, isNeverTooSmallToReadOnAPhone) {
  using engine::platform::Device;
  for (const Device device : {Device::PC, Device::Phone}) {
    engine::Game game({.headless = true, .device = device});
    engine::Label& label = engine::createObject("label")->add<engine::Label>();
    label.text("ab");
    label.fontSize = 10;
    // Two characters of half the font size are 10 wide at size 10. The 17 on a phone means that
    // the size was raised to 17.
    EXPECT_EQ(label.preferredWidth(), device == Device::Phone ? 17 : 10);
  }
}

/*
 * Checks how texts are looked up, formatted, sorted and changed in case. The first test builds a
 * Game over a scratch folder of JSON files and switches languages, while the others call the
 * functions directly. The language is shared state, so the tests that expect English separators
 * set "en" first.
 */
#include "engine/storage/texts.h"

#include "engine/core/asset.h"
#include "engine/core/types/values.h"
#include "engine/scene/game.h"
#include "engine/storage/alphabet.h"
#include "engine/storage/missing_texts.h"
#include "engine/storage/split.h"
#include "support.h"

using namespace engine;

TEST(Texts, termsAreReadInThePlayersLanguage) {
  Folder folder({{"texts/languages.json", R"({"en": "English", "de": "Deutsch"})"},
                 {"texts/items.en.json", R"({"Items": {"Sword_short": "sword", "Bow": "bow"}})"},
                 {"texts/ui.en.json", R"({"Start": "Start", "Empty": ""})"},
                 {"texts/things/items.de.json", R"({"Items/Sword_short": "Schwert"})"}});
  Game game({.content = folder.path(), .headless = true});
  // Differs from the key in the file only in the case of its letters, which the lookup ignores.
  EXPECT_EQ(LocalText{"items/sword_Short"}.text(), "sword");
  EXPECT_EQ(texts::translate("Items/Axe"), "");
  EXPECT_TRUE(texts::takeMissing().contains("Items/Axe"));
  // A term that no file holds gives nullopt, while one that is there but empty gives "".
  EXPECT_EQ(texts::tryTranslate("Items/Axe"), std::nullopt);
  EXPECT_EQ(texts::tryTranslate("Empty"), "");

  struct Reader : Asset {
    std::string seen;
    void read() { seen = texts::translate("Items/Sword_short"); }
  } reader;
  // The text is read inside the callback, so "Schwert" shows that the new language applies before
  // listeners are called.
  texts::onLanguageChanged.add(&reader, &Reader::read);
  texts::language("de");
  // languages.json doesn't list "fr", so "de" stays.
  texts::language("fr");
  EXPECT_EQ(texts::language(), "de");
  EXPECT_EQ(reader.seen, "Schwert");
  EXPECT_EQ(texts::number(1234567.5, "N1"), "1\u00A0234\u00A0567,5");
  EXPECT_EQ(texts::format("{0}", {2.5f}), "2,5");
  EXPECT_EQ(texts::plainNumber(1.5), "1.5");
  EXPECT_EQ(texts::translate("Items/Bow"), "bow");  // not translated yet
}

TEST(Texts, numbersReadAsPlayersExpect) {
  // Halves round away from zero, so -999.5 becomes -1,000, and -0.4 loses its sign with its
  // digits. 1.005f is stored slightly below 1.005 but must still give 1.01.
  const struct {
    double value;
    const char *form, *text;
  } cases[] = {
      {0, "", "0"},
      {-0.0, "", "0"},
      {0.1f, "", "0.1"},
      {1.f / 3, "", "0.3333333"},
      {2000.f / 3, "", "666.6667"},
      {0.00123f, "", "0.00123"},
      {12345678, "", "12345678"},
      {-2.5, "", "-2.5"},
      {0.5, "F0", "1"},
      {2.5, "F0", "3"},
      {-0.4, "F0", "0"},
      {1.005f, "F2", "1.01"},
      {99.96, "F1", "100.0"},
      {3, "F1", "3.0"},
      {0.04, "F1", "0.0"},
      {1234567, "N0", "1,234,567"},
      {-999.5, "N0", "-1,000"},
      {7, "00", "07"},
      {7, "0,0", "07"},
      {1234, "0,0", "1,234"},
      {0, "0.##", "0"},
      {1.5, "0.##", "1.5"},
      {1.239, "0.##", "1.24"},
      {0.2, "0.0", "0.2"},
      {12, "0.0", "12.0"},
      {42, "D4", "0042"},
      {10, "X2", "0A"},
      {-1, "X", "FFFFFFFF"},
      {1e285, "X", "FFFFFFFF"},
  };
  texts::language("en");
  for (auto [value, form, text] : cases)
    EXPECT_EQ(texts::number(value, form), text) << value << " as " << form;
}

TEST(Texts, onlyOwnBracesAreReplaced) {
  texts::language("en");
  EXPECT_EQ(texts::format("{0} hits {1} for {2:F1} ({0})", {"Rat", "hero", 2.25f}),
            "Rat hits hero for 2.3 (Rat)");
  // With one argument, {3} has nothing to insert, and the last {0 is never closed, so everything
  // stays as written.
  EXPECT_EQ(texts::format("{[STAT]} {x} {3} {} {0", {7}), "{[STAT]} {x} {3} {} {0");
  EXPECT_EQ(texts::format("{0:00}:{1:00}", {5, 59}), "05:59");
  // The last brace before "0}" opens the placeholder, so 99,999 of the first 100,000 remain.
  const std::string braces(100'000, '{');
  EXPECT_EQ(texts::format(braces + "0}" + braces, {7}), braces.substr(1) + "7" + braces);
}

TEST(Texts, areSortedAsTheirAlphabetSays) {
  for (const char* alphabet :
       {"а б в г ґ д е є ж з и і ї й к л м н о п р с т у ф х ц ч ш щ ь ю я",
        "д Её Ежи ёлка ель ж и й я", "Ägypter Ameise Axt Öl Ork Über Urne Zwerg",
        "aço Água ano ção coisa"}) {
    std::vector<std::string> words = texts::split(alphabet, ' ');
    // The words arrive in the expected order, so this undoes it before the sort that is tested.
    std::ranges::sort(words);  // by bytes
    std::ranges::sort(words, {}, texts::sortingKey);
    std::string sorted;
    for (const std::string& word : words) sorted += (sorted.empty() ? "" : " ") + word;
    EXPECT_EQ(sorted, alphabet);
  }
}

TEST(Texts, lettersOfAllLanguagesChangeTheirCase) {
  const struct {
    const char *lower, *upper;
  } cases[] = {{"крыса ёж", "КРЫСА ЁЖ"},
               {"щур її ґанок", "ЩУР ЇЇ ҐАНОК"},
               {"ação é três", "AÇÃO É TRÊS"},
               {"über öl", "ÜBER ÖL"}};
  for (auto [lower, upper] : cases) {
    EXPECT_EQ(texts::upper(lower), upper);
    EXPECT_EQ(texts::lower(upper), lower);
  }
  EXPECT_EQ(texts::upper("schließen"), "SCHLIESSEN");
  EXPECT_EQ(texts::length("щур🐀"), 4);
  // The rat lies outside the 16-bit range and takes two UTF-16 units: 3 + 2 = 5.
  EXPECT_EQ(texts::length16("щур🐀"), 5);
}

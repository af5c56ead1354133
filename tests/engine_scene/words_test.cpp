/*
 * Checks that the word filter covers listed words, also Cyrillic ones, and lowers shouted ones,
 * depending on the chosen check, and that it copes with empty text and broken UTF-8.
 */
#include <gtest/gtest.h>

#include "engine/core/word_filter.h"

using namespace engine;

TEST(WordFilter, findsWholeWordsInAnyLetterCaseAndShouting) {
  WordFilter filter;
  filter.add("darn\nЧёрт");
  using Check = WordFilter::Check;
  const struct {
    const char* text;
    Check check;
    const char* clean;
  } cases[] = {
      {"Darn, a darning needle!", Check::All, "****, a darning needle!"},
      {"ну чЁрт", Check::BadWords, "ну ****"},
      {"JACK is HERE AGAIN", Check::All, "JACK is HERE again"},
      {"JACK is HERE AGAIN", Check::BadWords, "JACK is HERE AGAIN"},
      {"darn SHOUTER", Check::Capitals, "darn shouter"},
      {"", Check::All, ""},
      {"\xff darn \xd1", Check::All, "\xff **** \xd1"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(filter.clean(c.text, c.check), c.clean);
    // `finds` must agree with `clean`: it is true exactly when cleaning would change the text. The
    // view makes this compare characters, not pointers.
    EXPECT_EQ(filter.finds(c.text, c.check), std::string_view(c.text) != c.clean) << c.text;
  }
  EXPECT_EQ(filter.mark("oh darn it", "<b>", "</b>"), "oh <b>darn</b> it");
}

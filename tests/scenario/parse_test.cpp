/*
 * Checks how texts typed by authors are understood: numbers, tokens in double braces, escapes, and
 * the target of a time condition. Most tests are tables or single strings with many cases, where
 * the refused inputs matter as much as the accepted ones.
 */
#include "game/scenario/model/parse.h"

#include <gtest/gtest.h>

#include <cmath>
#include <optional>

#include "game/scenario/model/condition_data.h"

using Numbers = QD_ScenarioNumberParse;
using Tokens = QD_ScenarioMessageTokens;

TEST(ScenarioParse, numbersAreReadAsAuthorsTypeThem) {
  // A comma between digits only groups them, so "2,5" is 25, and it may not follow the decimal
  // point. Whole numbers allow no point or exponent, not even in "5.", and 2147483648 is one more
  // than an int can hold.
  const std::tuple<const char*, std::optional<float>, std::optional<int>> cases[] = {
      {" 7 ", 7, 7},
      {"+3", 3, 3},
      {"-3", -3, -3},
      {"2.5", 2.5f, {}},
      {"2,5", 25, {}},
      {",5", 0.5f, {}},
      {"1,000.5", 1000.5f, {}},
      {"1e3", 1000, {}},
      {"5.", 5, {}},
      {"-.5e-1", -0.05f, {}},
      {"1e", {}, {}},
      {"1e99", {}, {}},
      {"", {}, {}},
      {".", {}, {}},
      {"+-3", {}, {}},
      {"1 2", {}, {}},
      {"wave", {}, {}},
      {"1.2,3", {}, {}},
      {"2147483648", 2147483648.f, {}}};
  for (const auto& [text, number, whole] : cases) {
    // Both start at 1, so that a failed reading is seen to set them to 0.
    float f = 1;
    int i = 1;
    EXPECT_EQ(Numbers::TryParseFloatConstant(text, f), number.has_value()) << text;
    EXPECT_FLOAT_EQ(f, number.value_or(0)) << text;
    EXPECT_EQ(Numbers::TryParseIntConstant(text, i), whole.has_value()) << text;
    EXPECT_EQ(i, whole.value_or(0)) << text;
  }
  // Infinity may be written out, whereas "1e99" above is refused for being too large.
  float endless;
  EXPECT_TRUE(Numbers::TryParseFloatConstant("-Infinity", endless) && std::isinf(endless));
}

TEST(ScenarioParse, onlyWholeTokensAreReplaced) {
  const auto mark = [](std::string_view id) { return "<" + std::string(id) + ">"; };
  // Spaces and tabs around an id are dropped, but those within it stay. A token that is empty,
  // unclosed or has a brace in its id is left as it was.
  EXPECT_EQ(
      Tokens::replaceAll(
          "{{hp}} {{ wave_2\t}} {{{a}}} {{}} {{ }} {{a{b}} {{a}b}} {{ gold teeth }} {{золото}} {{a",
          mark),
      "<hp> <wave_2> {<a>} {{}} {{ }} {{a{b}} {{a}b}} <gold teeth> <золото> {{a");
  EXPECT_EQ(Tokens::rename("{{ hp }} {{hp2}} {{h.p}} hp {{hp", "hp", "health"),
            "{{health}} {{hp2}} {{h.p}} hp {{hp");
  // The dot in the id is a plain character and not a pattern, so "hxp" does not match.
  EXPECT_EQ(Tokens::rename("{{hxp}} {{h.p}}", "h.p", "x"), "{{hxp}} {{x}}");
  // Two backslashes are no escape of their own. In "\\t" the first one stays and the rest becomes
  // a tab.
  EXPECT_EQ(Tokens::UnescapeDisplayText(R"(a\nb\\t\x\)"), "a\nb\\\t\\x\\");
}

TEST(ScenarioParse, theFirstGivenTimeIsTheTarget) {
  using Time = QD_ScenarioElapsedTimeCompareUtility;
  // Without a number in intParam the text counts, and a negative time becomes 0. Once intParam is
  // 30, it wins over the text "12.5".
  QD_ConditionData condition{.compareType = QD_CompareTypes::GreaterOrEqual, .compareValue = "-5"};
  EXPECT_EQ(Time::ResolveTargetSeconds(condition), 0);
  condition.compareValue = "12.5";
  EXPECT_EQ(Time::ResolveTargetSeconds(condition), 12.5f);
  condition.intParam = 30;
  EXPECT_EQ(Time::ResolveTargetSeconds(condition), 30);
  EXPECT_FALSE(Time::Evaluate(29.9f, condition));
  EXPECT_TRUE(Time::Evaluate(30, condition));
  EXPECT_EQ(Time::FormatTraceLine(31.25f, condition, true),
            "ElapsedTime >= 30s (elapsed=31.25s) → true");
}

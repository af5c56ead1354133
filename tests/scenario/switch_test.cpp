/*
 * Checks the rules for the constants of switch cases: which texts a variable's type admits, when
 * two constants count as the same, and which value a new, copied or pasted case gets. Other
 * functions apply such rules to a whole node when its variable changes. The last test covers the
 * text that explains which branch was taken.
 */
#include "game/scenario/model/switch_rules.h"

#include <gtest/gtest.h>

#include "game/scenario/model/spawn_list.h"
#include "tests/german.h"

namespace {

using Rules = QD_SwitchCaseFormValidation;
using Types = QD_ScenarioVariable::ValueTypes;

Rules::Cases cases(std::initializer_list<const char*> values) {
  Rules::Cases list;
  for (const char* value : values)
    list.push_back(
        std::make_shared<QD_SwitchCaseBlock>(QD_SwitchCaseBlock{.matchConstant = value}));
  return list;
}

std::string valuesOf(const QD_ActionNode& node) {
  std::string text;
  // The brackets keep empty values visible.
  for (const auto& block : node.switchCases) text += "[" + block->matchConstant + "]";
  return text;
}

}  // namespace

TEST(SwitchCases, typedValuesAreNormalisedOrRefused) {
  const std::tuple<const char*, Types, const char*> good[] = {
      {" 007 ", Types::Int, "7"},      {"+5", Types::Int, "5"},       {"1,5", Types::Float, "15"},
      {" TRUE ", Types::Bool, "true"}, {" a ", Types::String, " a "}, {"", Types::Object, ""}};
  // A comma is ignored as a separator within the number, so 1,5 becomes 15 and not one and a half.
  // Strings keep their blanks, and an Object accepts even the empty text.
  for (const auto& [raw, type, stored] : good) {
    const auto result = Rules::Validate(raw, type, Rules::For::Adding);
    EXPECT_TRUE(result.IsValid) << raw;
    EXPECT_EQ(result.NormalizedValue, stored);
  }
  const std::tuple<const char*, Types, const char*> bad[] = {
      {" ", Types::Int, "Пустое значение недопустимо для Int."},
      {"1.0", Types::Int, "Значение нельзя преобразовать к Int."},
      {"", Types::Bool, "Значение нельзя преобразовать к Bool. Используйте true или false."},
      {"", Types::String, "Пустое значение case нельзя добавить."}};
  for (const auto& [raw, type, message] : bad) {
    EXPECT_EQ(Rules::Validate(raw, type, Rules::For::Adding).ErrorMessage, message);
    expectGerman(message);
  }
}

TEST(SwitchCases, textsThatReadAsNumbersAreEqualAsNumbers) {
  const std::tuple<const char*, const char*, Types, bool> pairs[] = {
      {" 01", "1", Types::Int, true},     {"x", "x", Types::Int, true},
      {"1.0", "01", Types::String, true}, {"2,5", "25", Types::String, true},
      {"a", "A", Types::String, false},   {"", "0", Types::Int, false}};
  // Texts that are not numbers are compared exactly, even for Int, where x equals x. Strings that
  // read as numbers are compared by value, so 1.0 equals 01. An empty text is not taken for 0.
  for (const auto& [a, b, type, equal] : pairs)
    EXPECT_EQ(Rules::AreSwitchConstantsEquivalent(a, b, type), equal) << a << " and " << b;
  EXPECT_EQ(Rules::FindFirstDuplicateCaseIndex(cases({"1", "2", " 1"}), 2, Types::Int), 0);
  EXPECT_FALSE(Rules::HasAnyDuplicateCase(cases({"1", "2", "3"}), Types::Int));
  EXPECT_TRUE(Rules::HasAnyDuplicateCase(cases({"", ""}), Types::Int));
}

TEST(SwitchCases, anotherVariableKeepsTheValuesThatFit) {
  QD_ActionNode node{.kind = QD_ActionNodeKind::Switch,
                     .switchCases = cases({" 05", "boss", "", "7"})};
  const QD_ScenarioVariable number{.valueType = Types::Int};
  EXPECT_EQ(Rules::CountIncompatibleSwitchCases(node, &number), 1);
  EXPECT_EQ(Rules::CountIncompatibleSwitchCases(node, nullptr), 0);
  // Only " 05" changes, since 7 already has its stored form. Clearing then empties boss but keeps
  // its case, so four brackets remain; the case that was empty from the start is not counted as
  // incompatible.
  EXPECT_EQ(Rules::NormalizeCompatibleSwitchCaseValues(node, &number), 1);
  EXPECT_EQ(Rules::ClearIncompatibleSwitchCaseValues(node, &number), 1);
  EXPECT_EQ(valuesOf(node), "[5][][][7]");
}

TEST(SwitchCases, newCasesGetAFreeValue) {
  EXPECT_EQ(Rules::SuggestNextQuickIntCaseValue({}), "0");
  EXPECT_EQ(Rules::SuggestNextQuickIntCaseValue(cases({"5", "2"})), "3");
  EXPECT_EQ(Rules::SuggestNextQuickIntCaseValue(cases({"3", "2"})), "4");
  EXPECT_EQ(Rules::SuggestNextQuickIntCaseValue(cases({"2147483647"})), "2147483647");

  const QD_ScenarioVariable number{.valueType = Types::Int}, text{.valueType = Types::String};
  EXPECT_EQ(Rules::SuggestDuplicateMatchConstant("4", &number, cases({"4", "5"})), "6");
  EXPECT_EQ(Rules::SuggestDuplicateMatchConstant("a", &text, cases({"a"})), "a");
  bool cleared = false;
  EXPECT_EQ(Rules::SuggestPasteMatchConstant("boss", &number, {}, cleared), "");
  EXPECT_TRUE(cleared);
  // The flag still holds true from the call above and must be reset, because an empty value leaves
  // nothing to clear.
  EXPECT_EQ(Rules::SuggestPasteMatchConstant("", &number, {}, cleared), "");
  EXPECT_FALSE(cleared);
}

TEST(SwitchCases, theTraceTellsWhyABranchWasTaken) {
  using Trace = QD_ScenarioSwitchTraceUtility;
  using enum QD_VariableScopes;
  // Floats are rounded to three decimals. Without a value, as in the last call, the equals sign is
  // left out as well.
  EXPECT_EQ(Trace::FormatMatchedCaseTrace(Global, "wave", 1.23456f, "1.2"),
            "Switch: variable Global.wave = 1.235 → matched case \"1.2\"");
  EXPECT_EQ(Trace::FormatDefaultBranchTrace(Local, "open", true, "no case matched"),
            "Switch: variable Local.open = true → default branch (no case matched)");
  EXPECT_EQ(Trace::FormatDefaultBranchTrace(Local, "", {}, "empty variable id"),
            "Switch: variable Local. → default branch (empty variable id)");
}

/*
 * Holds the rules for the constants in the cases of a Switch: which texts are valid for the type
 * of the variable, when two of them count as equal, and what value a new case should get. Typed
 * text goes through validation, which also gives the spelling to store; stored text only gets
 * warnings until one of the functions that change a node is called. Duplicate checks and
 * suggestions rest on the same equality, which parses both texts and compares the values, so a
 * change there affects them all. The functions work on what they are given and keep no state.
 */
#include "game/scenario/model/switch_rules.h"

#include <algorithm>
#include <limits>

#include "engine/core/maths.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/scenario/model/parse.h"

using Rules = QD_SwitchCaseFormValidation;
using Numbers = QD_ScenarioNumberParse;
using Types = QD_ScenarioVariable::ValueTypes;
using Result = Rules::ValidationResult;

namespace {

constexpr int greatest = std::numeric_limits<int>::max();

// These three messages serve both typed and stored texts, so that the same mistake reads the same
// in both places.
constexpr const char* notInt = "Значение нельзя преобразовать к Int.";
constexpr const char* notFloat = "Значение нельзя преобразовать к Float.";
constexpr const char* notBool = "Значение нельзя преобразовать к Bool. Используйте true или false.";

// A missing block counts as an empty text.
std::string valueOf(const std::shared_ptr<QD_SwitchCaseBlock>& block) {
  return block ? block->matchConstant : "";
}

// Returns the first number, starting with this one, that no case uses.
std::optional<int> firstFree(std::int64_t number, const Rules::Cases& cases) {
  // The counter has 64 bits, so it can step past the greatest int and end the loop instead of
  // overflowing. If no number is left, the result is empty and callers need a fallback.
  for (; number <= greatest; ++number)
    if (!Rules::CaseListContainsEquivalent(cases, std::to_string(number), Types::Int))
      return int(number);
  return {};
}

// Returns the number of cases that were changed.
int changeCases(QD_ActionNode& node, const QD_ScenarioVariable* variable, auto change) {
  int changed = 0;
  for (const auto& block : node.switchCases) {
    // Without a variable there is no type to judge by, so all cases stay as they are and the
    // result is 0.
    if (!block || !variable) continue;
    const std::string before = block->matchConstant;
    change(block->matchConstant, variable->valueType);
    // Compares the texts before and after, so a case that the change left alone is not counted.
    changed += block->matchConstant != before;
  }
  return changed;
}

}  // namespace

// --- For typed texts ---

bool Rules::IsSupportedSwitchVariableType(Types type) {
  // Decides only which types a Switch accepts. Validation and comparison below still handle Float
  // and Bool.
  return type == Types::Int || type == Types::String;
}

std::string Rules::FormatUnsupportedSwitchVariableTypeMessage(Types type) {
  if (type == Types::Float)
    return "Float не поддерживается в Switch. Используйте If для числовых условий или Int для "
           "дискретных стадий.";
  if (type == Types::Bool)
    return "Bool не поддерживается в Switch. Используйте If/Else или выберите переменную Int или "
           "String.";
  return "Этот тип переменной не поддерживается в Switch. Используйте Int/String или If для "
         "условий.";
}

Result Rules::Validate(const std::string& raw, Types type, For purpose) {
  const bool isBlank = engine::texts::isBlank(raw);
  int whole;
  float number;
  bool flag;
  switch (type) {
    case Types::Int:
      if (isBlank) return Result::Invalid("Пустое значение недопустимо для Int.");
      // Reads the number and prints it again, so that different accepted spellings of one number
      // are stored alike.
      return Numbers::TryParseIntConstant(raw, whole) ? Result::Valid(std::to_string(whole))
                                                      : Result::Invalid(notInt);
    case Types::Float:
      if (isBlank) return Result::Invalid("Пустое значение недопустимо для Float.");
      return Numbers::TryParseFloatConstant(raw, number)
                 ? Result::Valid(engine::texts::plainNumber(number))
                 : Result::Invalid(notFloat);
    case Types::Bool:
      return Numbers::tryParseBool(raw, flag) ? Result::Valid(flag ? "true" : "false")
                                              : Result::Invalid(notBool);
    case Types::String:
      // Only a text with no characters is refused. Spaces alone are valid and are kept, because
      // they count when strings are compared. The purpose changes the message, not the outcome.
      if (raw.empty())
        return Result::Invalid(purpose == For::Adding ? "Пустое значение case нельзя добавить."
                                                      : "Пустое значение case недопустимо.");
      return Result::Valid(raw);
    default:
      return ValidateFreeText(raw);
  }
}

Result Rules::ValidateFreeText(const std::string& raw) { return Result::Valid(raw); }

// --- For stored texts ---

bool Rules::IsExistingBoolCaseValid(const std::string& raw) {
  bool flag;
  return Numbers::tryParseBool(raw, flag);
}

std::string Rules::GetExistingCaseParseWarning(const std::string& raw, Types type) {
  if (type == Types::String)
    return raw.empty() ? "Пустое значение case." : GetStringLeadingTrailingSpaceWarning(raw);
  QD_ScenarioValue parsed;
  // Types without a parser of their own always succeed here, so the line below is only reached for
  // Int, Float and Bool.
  if (TryParseForRuntimeComparison(raw, type, parsed)) return {};
  return type == Types::Int ? notInt : type == Types::Float ? notFloat : notBool;
}

std::string Rules::GetStringLeadingTrailingSpaceWarning(const std::string& raw) {
  // This is only a warning; the text itself stays untouched.
  if (engine::texts::trimmed(raw) == raw) return {};
  return "Строка содержит пробелы в начале или конце. Runtime будет сравнивать их как часть "
         "значения.";
}

bool Rules::IsCaseCompatibleWithVariableType(const std::string& raw, Types type) {
  // An empty text fits each type, although a warning exists for it. A case that was cleared
  // therefore no longer counts as incompatible.
  return raw.empty() || GetExistingCaseParseWarning(raw, type).empty();
}

// --- Equality ---

bool Rules::TryParseForRuntimeComparison(const std::string& raw, Types type,
                                         QD_ScenarioValue& parsed) {
  // The type of the start value decides what the result holds: 0 gives an int, 0.f a float and
  // false a bool. The result is written even if reading fails, so callers must check the returned
  // flag before they use it.
  const auto parse = [&](auto value, auto read) {
    const bool isRead = read(raw, value);
    parsed = value;
    return isRead;
  };
  if (type == Types::Int) return parse(0, Numbers::TryParseIntConstant);
  if (type == Types::Float) return parse(0.f, Numbers::TryParseFloatConstant);
  if (type == Types::Bool) return parse(false, Numbers::tryParseBool);
  parsed = raw;
  return true;
}

bool Rules::AreDiscriminantValuesEqual(const QD_ScenarioValue& discriminant,
                                       const QD_ScenarioValue& parsedConstant) {
  // Has to come before the conversion, which turns a missing value into 0. Without it, a variable
  // with no value would match the case 0. Two missing values are equal.
  if (isNothing(discriminant) || isNothing(parsedConstant))
    return isNothing(discriminant) == isNothing(parsedConstant);
  float a, b;
  // Compares as numbers whenever both sides can be read as such, even if their types differ: an
  // int 2 equals a float 2.0. This goes for strings too, so "1" and "1.0" match. Other pairs must
  // agree in type and content.
  if (TryConvertToFloat(discriminant, a) && TryConvertToFloat(parsedConstant, b))
    return engine::almostEqual(a, b);
  return discriminant == parsedConstant;
}

bool Rules::TryConvertToFloat(const QD_ScenarioValue& value, float& number) {
  number = 0;
  if (const int* whole = std::get_if<int>(&value)) number = float(*whole);
  if (const float* decimal = std::get_if<float>(&value)) number = *decimal;
  // The parser is only reached by values that are neither missing nor numbers already, so it
  // cannot overwrite what was set above.
  return isNothing(value) || std::holds_alternative<int>(value) ||
         std::holds_alternative<float>(value) ||
         Numbers::TryParseFloatConstant(textOf(value), number);
}

bool Rules::AreSwitchConstantsEquivalent(const std::string& rawA, const std::string& rawB,
                                         Types type) {
  QD_ScenarioValue a, b;
  // If either text cannot be parsed, the raw texts decide. Two empty cases are thus equivalent for
  // Int as well, while an empty one and "5" are not.
  if (TryParseForRuntimeComparison(rawA, type, a) && TryParseForRuntimeComparison(rawB, type, b))
    return AreDiscriminantValuesEqual(a, b);
  return rawA == rawB;
}

// --- Duplicates ---

int Rules::FindFirstDuplicateCaseIndex(const Cases& cases, int caseIndex, Types type) {
  // An index out of range or a missing block has no duplicate. Only earlier cases are searched, so
  // the first of several equal cases is not reported: for 1, 2, 1 the index 2 gives 0 and the
  // index 0 gives -1.
  if (caseIndex < 0 || caseIndex >= int(cases.size()) || !cases[caseIndex]) return -1;
  for (int i = 0; i < caseIndex; ++i)
    if (cases[i] && AreSwitchConstantsEquivalent(cases[i]->matchConstant,
                                                 cases[caseIndex]->matchConstant, type))
      return i;
  return -1;
}

bool Rules::HasAnyDuplicateCase(const Cases& cases, Types type) {
  // Starts at 1 because the first case has no earlier one to repeat.
  for (int i = 1; i < int(cases.size()); ++i)
    if (FindFirstDuplicateCaseIndex(cases, i, type) >= 0) return true;
  return false;
}

std::string Rules::FormatDuplicateWarning(int firstMatchingCaseIndex) {
  // Takes an index from 0 and shows a number from 1, so the index 0 becomes "#1".
  return "Дубликат case. Сработает case #" + std::to_string(firstMatchingCaseIndex + 1) + ".";
}

bool Rules::CaseListContainsEquivalent(const Cases& cases, const std::string& raw, Types type) {
  // Missing blocks take part as empty texts here, whereas the search for the first duplicate skips
  // them.
  return std::ranges::any_of(cases, [&](const auto& block) {
    return AreSwitchConstantsEquivalent(valueOf(block), raw, type);
  });
}

// --- When the variable changes ---

int Rules::CountIncompatibleSwitchCases(const QD_ActionNode& switchNode,
                                        const QD_ScenarioVariable* varInfo) {
  // Returns 0 without a variable, as the functions that change the cases do.
  return int(std::ranges::count_if(switchNode.switchCases, [&](const auto& block) {
    return block && varInfo &&
           !IsCaseCompatibleWithVariableType(block->matchConstant, varInfo->valueType);
  }));
}

int Rules::ClearIncompatibleSwitchCaseValues(QD_ActionNode& switchNode,
                                             const QD_ScenarioVariable* varInfo) {
  // Empties the text but leaves the block in the list, so the number and order of the cases do not
  // change.
  return changeCases(switchNode, varInfo, [](std::string& value, Types type) {
    if (!IsCaseCompatibleWithVariableType(value, type)) value.clear();
  });
}

int Rules::NormalizeCompatibleSwitchCaseValues(QD_ActionNode& switchNode,
                                               const QD_ScenarioVariable* varInfo) {
  return changeCases(switchNode, varInfo, [](std::string& value, Types type) {
    if (value.empty() || !IsCaseCompatibleWithVariableType(value, type)) return;
    const Result result = Validate(value, type, For::Editing);
    if (result.IsValid) value = result.NormalizedValue;
  });
}

// --- Values for new cases ---

std::string Rules::AdaptMatchConstantForTargetSwitch(const std::string& sourceMatchConstant,
                                                     const QD_ScenarioVariable* varInfo,
                                                     const Cases& existingCases,
                                                     WhenTaken whenTaken, bool& valueWasCleared) {
  const Result result = varInfo ? Validate(sourceMatchConstant, varInfo->valueType, For::Adding)
                                : Result::Invalid("");
  // Tells the caller that a text was lost. An empty source that is refused does not count, as
  // there was nothing to lose.
  valueWasCleared = !result.IsValid && !sourceMatchConstant.empty();
  // Also covers a missing variable, which was turned into an invalid result above, so the variable
  // can be read from here on.
  if (!result.IsValid) return {};
  const std::string& value = result.NormalizedValue;
  return CaseListContainsEquivalent(existingCases, value, varInfo->valueType)
             ? SuggestNextAvailableMatchConstant(value, varInfo->valueType, existingCases,
                                                 whenTaken)
             : value;
}

std::string Rules::SuggestNextAvailableMatchConstant(const std::string& sourceMatchConstant,
                                                     Types type, const Cases& existingCases,
                                                     WhenTaken whenTaken) {
  int number;
  // Only Int can count up. With the cases 3 and 4, a source of "3" gives "5". For other types, or
  // when no higher number is free, the value is returned even though it is taken, and the
  // duplicate remains.
  if (type == Types::Int && whenTaken == WhenTaken::CountUp &&
      Numbers::TryParseIntConstant(sourceMatchConstant, number))
    if (const std::optional<int> free = firstFree(std::int64_t(number) + 1, existingCases))
      return std::to_string(*free);
  return Validate(sourceMatchConstant, type, For::Adding).NormalizedValue;
}

std::string Rules::SuggestDuplicateMatchConstant(const std::string& sourceMatchConstant,
                                                 const QD_ScenarioVariable* varInfo,
                                                 const Cases& existingCases) {
  bool cleared;
  // Without a variable the copy keeps its text, while pasting gives an empty text and reports it
  // as cleared.
  return varInfo ? AdaptMatchConstantForTargetSwitch(sourceMatchConstant, varInfo, existingCases,
                                                     WhenTaken::CountUp, cleared)
                 : sourceMatchConstant;
}

std::string Rules::SuggestPasteMatchConstant(const std::string& clipboardMatchConstant,
                                             const QD_ScenarioVariable* varInfo,
                                             const Cases& existingCases, bool& valueWasCleared) {
  return AdaptMatchConstantForTargetSwitch(clipboardMatchConstant, varInfo, existingCases,
                                           WhenTaken::CountUp, valueWasCleared);
}

std::string Rules::SuggestNextQuickIntCaseValue(const Cases& existingCases) {
  std::int64_t candidate = 0;
  int number;
  // Each readable case overwrites the candidate, so the last one counts and not the greatest. The
  // cases 5 and 2 give 3; the cases 4, 5 and 3 start at 4 and, as 4 and 5 are taken, give 6. An
  // empty list gives 0.
  for (const auto& block : existingCases)
    if (Numbers::TryParseIntConstant(valueOf(block), number)) candidate = std::int64_t(number) + 1;
  // If nothing is free from the candidate upwards, the greatest int is returned, even if a case
  // already uses it.
  return std::to_string(firstFree(candidate, existingCases).value_or(greatest));
}

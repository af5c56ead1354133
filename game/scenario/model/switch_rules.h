#pragma once

#include <optional>
#include <string>

#include "game/scenario/model/records.h"
#include "game/scenario/model/value.h"

// Rules for the variables of a Switch and the values of its cases.
struct QD_SwitchCaseFormValidation {
  using Types = QD_ScenarioVariable::ValueTypes;
  using Cases = QD_List<QD_SwitchCaseBlock>;

  struct ValidationResult {
    bool IsValid = false;
    std::string NormalizedValue;  // the value to store
    std::string ErrorMessage;

    static ValidationResult Valid(std::string normalized) { return {true, std::move(normalized)}; }
    static ValidationResult Invalid(std::string message) { return {false, "", std::move(message)}; }
  };
  enum class For : int { Editing, Adding };

  // For typed texts
  static bool IsSupportedSwitchVariableType(Types type);
  static std::string FormatUnsupportedSwitchVariableTypeMessage(Types type);
  static ValidationResult Validate(const std::string& raw, Types type, For purpose);
  static ValidationResult ValidateFreeText(const std::string& raw);

  // For stored texts. The warning is empty if the text is valid.
  static bool IsExistingBoolCaseValid(const std::string& raw);
  static std::string GetExistingCaseParseWarning(const std::string& raw, Types type);
  static std::string GetStringLeadingTrailingSpaceWarning(const std::string& raw);
  static bool IsCaseCompatibleWithVariableType(const std::string& raw, Types type);

  // Equality as in the game: texts that look like numbers are compared as numbers
  static bool TryParseForRuntimeComparison(const std::string& raw, Types type,
                                           QD_ScenarioValue& parsed);
  static bool AreDiscriminantValuesEqual(const QD_ScenarioValue& discriminant,
                                         const QD_ScenarioValue& parsedConstant);
  static bool TryConvertToFloat(const QD_ScenarioValue& value, float& number);
  static bool AreSwitchConstantsEquivalent(const std::string& rawA, const std::string& rawB,
                                           Types type);

  // Duplicates: of equal cases, only the first can run
  static int FindFirstDuplicateCaseIndex(const Cases& cases, int caseIndex, Types type);  // or -1
  static bool HasAnyDuplicateCase(const Cases& cases, Types type);
  static std::string FormatDuplicateWarning(int firstMatchingCaseIndex);
  static bool CaseListContainsEquivalent(const Cases& cases, const std::string& raw, Types type);

  // When the variable changes. These return a number of cases, or 0 without a variable.
  static int CountIncompatibleSwitchCases(const QD_ActionNode& switchNode,
                                          const QD_ScenarioVariable* varInfo);
  static int ClearIncompatibleSwitchCaseValues(QD_ActionNode& switchNode,
                                               const QD_ScenarioVariable* varInfo);
  static int NormalizeCompatibleSwitchCaseValues(QD_ActionNode& switchNode,
                                                 const QD_ScenarioVariable* varInfo);

  // Values for new cases. If a value is already used, it is increased or kept.
  enum class WhenTaken : int { Keep, CountUp };
  static std::string AdaptMatchConstantForTargetSwitch(const std::string& sourceMatchConstant,
                                                       const QD_ScenarioVariable* varInfo,
                                                       const Cases& existingCases,
                                                       WhenTaken whenTaken, bool& valueWasCleared);
  static std::string SuggestNextAvailableMatchConstant(const std::string& sourceMatchConstant,
                                                       Types type, const Cases& existingCases,
                                                       WhenTaken whenTaken);
  static std::string SuggestDuplicateMatchConstant(const std::string& sourceMatchConstant,
                                                   const QD_ScenarioVariable* varInfo,
                                                   const Cases& existingCases);
  static std::string SuggestPasteMatchConstant(const std::string& clipboardMatchConstant,
                                               const QD_ScenarioVariable* varInfo,
                                               const Cases& existingCases, bool& valueWasCleared);
  static std::string SuggestNextQuickIntCaseValue(const Cases& existingCases);
};

#pragma once

#include <optional>
#include <string>

#include "game/scenario/model/records.h"
#include "game/scenario/model/value.h"

// Which variables a Switch can ask for, and what its cases may say.
struct QD_SwitchCaseFormValidation {
  using Types = QD_ScenarioVariable::ValueTypes;
  using Cases = QD_List<QD_SwitchCaseBlock>;

  struct ValidationResult {
    bool IsValid = false;
    std::string NormalizedValue;  // to be stored
    std::string ErrorMessage;

    static ValidationResult Valid(std::string normalized) { return {true, std::move(normalized)}; }
    static ValidationResult Invalid(std::string message) { return {false, "", std::move(message)}; }
  };
  enum class For : int { Editing, Adding };

  // Texts that an author types
  static bool IsSupportedSwitchVariableType(Types type);
  static std::string FormatUnsupportedSwitchVariableTypeMessage(Types type);
  static ValidationResult Validate(const std::string& raw, Types type, For purpose);
  static ValidationResult ValidateFreeText(const std::string& raw);

  // Texts that are stored. No warning: an empty one.
  static bool IsExistingBoolCaseValid(const std::string& raw);
  static std::string GetExistingCaseParseWarning(const std::string& raw, Types type);
  static std::string GetStringLeadingTrailingSpaceWarning(const std::string& raw);
  static bool IsCaseCompatibleWithVariableType(const std::string& raw, Types type);

  // Equality, as in play: texts that read as numbers are compared as numbers
  static bool TryParseForRuntimeComparison(const std::string& raw, Types type,
                                           QD_ScenarioValue& parsed);
  static bool AreDiscriminantValuesEqual(const QD_ScenarioValue& discriminant,
                                         const QD_ScenarioValue& parsedConstant);
  static bool TryConvertToFloat(const QD_ScenarioValue& value, float& number);
  static bool AreSwitchConstantsEquivalent(const std::string& rawA, const std::string& rawB,
                                           Types type);

  // Duplicates: only the first of equal cases ever runs
  static int FindFirstDuplicateCaseIndex(const Cases& cases, int caseIndex, Types type);  // or -1
  static bool HasAnyDuplicateCase(const Cases& cases, Types type);
  static std::string FormatDuplicateWarning(int firstMatchingCaseIndex);
  static bool CaseListContainsEquivalent(const Cases& cases, const std::string& raw, Types type);

  // A change of the variable. They return the number of cases; no variable: 0
  static int CountIncompatibleSwitchCases(const QD_ActionNode& switchNode,
                                          const QD_ScenarioVariable* varInfo);
  static int ClearIncompatibleSwitchCaseValues(QD_ActionNode& switchNode,
                                               const QD_ScenarioVariable* varInfo);
  static int NormalizeCompatibleSwitchCaseValues(QD_ActionNode& switchNode,
                                                 const QD_ScenarioVariable* varInfo);

  // Values for new cases. One that is taken counts upward from its source, or stays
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

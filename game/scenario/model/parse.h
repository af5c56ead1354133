#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/types/enums.h"

struct QD_ConditionData;

// Numbers that an author has typed. White space around them is allowed; a failure gives 0.
struct QD_ScenarioNumberParse {
  // A comma between digits parts thousands: "1,5" is 15. Only where that makes no sense (",5") it
  // is a decimal point.
  static bool TryParseFloatConstant(std::string_view raw, float& value);
  static bool TryParseIntConstant(std::string_view raw, int& value);
  // "true" or "false", in any letter case.
  static bool tryParseBool(std::string_view raw, bool& value);
};

// The member's value. Letter case does not matter, and any whole number counts.
std::optional<int> parseMember(const engine::EnumTable& table, std::string_view text);

// Message texts name variables as {{ id }}.
struct QD_ScenarioMessageTokens {
  // Turns \n, \r and \t, as typed, into what they stand for.
  static std::string UnescapeDisplayText(std::string_view text);
  // A token without a replacement stays as it was typed.
  using Replacement = std::function<std::optional<std::string>(std::string_view id)>;
  static std::string replaceAll(std::string_view text, const Replacement& replacement);
  // Works for every id, also for one that could not stand in a token.
  static std::string rename(std::string_view text, std::string_view oldId, std::string_view newId);
};

struct QD_ScenarioElapsedTimeCompareUtility {
  static float ResolveTargetSeconds(const QD_ConditionData& condition);
  static bool Evaluate(float elapsedSeconds, const QD_ConditionData& condition);
  static std::string FormatTraceLine(float elapsedSeconds, const QD_ConditionData& condition,
                                     bool result);
};

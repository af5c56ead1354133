#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/types/enums.h"

struct QD_ConditionData;

// Parses numbers typed by authors. Spaces around them are allowed. If it fails, the value is 0.
struct QD_ScenarioNumberParse {
  // Commas separate thousands: "1,5" is 15. Where that is impossible (",5"), it means 0.5.
  static bool TryParseFloatConstant(std::string_view raw, float& value);
  static bool TryParseIntConstant(std::string_view raw, int& value);
  // Accepts "true" and "false", in upper or lower case.
  static bool tryParseBool(std::string_view raw, bool& value);
};

// Returns the value of an enum's member, given by name in any case, or by any whole number.
std::optional<int> parseMember(const engine::EnumTable& table, std::string_view text);

// Variables in message texts are written as {{ id }}.
struct QD_ScenarioMessageTokens {
  // Replaces \n, \r and \t, as typed by authors, by the actual characters.
  static std::string UnescapeDisplayText(std::string_view text);
  // Tokens stay as they are if this returns nothing.
  using Replacement = std::function<std::optional<std::string>(std::string_view id)>;
  static std::string replaceAll(std::string_view text, const Replacement& replacement);
  // Also works for ids that are not allowed in tokens.
  static std::string rename(std::string_view text, std::string_view oldId, std::string_view newId);
};

struct QD_ScenarioElapsedTimeCompareUtility {
  static float ResolveTargetSeconds(const QD_ConditionData& condition);
  static bool Evaluate(float elapsedSeconds, const QD_ConditionData& condition);
  static std::string FormatTraceLine(float elapsedSeconds, const QD_ConditionData& condition,
                                     bool result);
};

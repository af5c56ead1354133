/*
 * Turns text typed by authors into numbers, flags and enum values, and rewrites the {{ id }}
 * tokens in their messages. Float parsing consumes the text piece by piece and builds a cleaned-up
 * number for the JSON reader. Both token functions share one scanner and differ only in how they
 * recognise an id and what they put in its place. The elapsed-time functions use the float parser
 * as the last source for their target.
 */
#include "game/scenario/model/parse.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/storage/json_reader.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/storage/whole_number.h"
#include "game/scenario/model/condition_data.h"
#include "game/scenario/model/queries.h"

using engine::texts::trimmed;

namespace {

constexpr std::string_view digits = "0123456789";

// Cuts the leading digits off `text` and returns them, possibly none. The result is a view into
// the caller's text and owns nothing.
std::string_view takeDigits(std::string_view& text) {
  const std::string_view taken = text.substr(0, text.find_first_not_of(digits));
  text.remove_prefix(taken.size());
  return taken;
}

bool take(std::string_view& text, std::string_view oneOf) {
  if (text.empty() || oneOf.find(text[0]) == oneOf.npos) return false;
  text.remove_prefix(1);
  return true;
}

// Rebuilds the number in the strict form of JSON, which allows no leading plus, no separators and
// no bare point. "1,234.5e+2" becomes "1234.5e2", and ".5" becomes "0.5". Nothing is returned if a
// piece is malformed.
std::optional<float> parseFloat(std::string_view text) {
  constexpr float infinity = std::numeric_limits<float>::infinity();
  if (text == "Infinity") return infinity;
  if (text == "-Infinity") return -infinity;
  if (text == "NaN") return std::numeric_limits<float>::quiet_NaN();

  std::string number = text.starts_with('-') ? "-" : "";
  take(text, "+-");
  // Separators count only after a first digit, and the size of the groups is not checked. ",5"
  // therefore stops at the comma and fails.
  std::string whole(takeDigits(text));
  while (!whole.empty() && take(text, ",")) whole += takeDigits(text);
  const std::string decimals(take(text, ".") ? takeDigits(text) : std::string_view());
  if (whole.empty() && decimals.empty()) return {};
  number += (whole.empty() ? "0" : whole) + "." + (decimals.empty() ? "0" : decimals);
  if (take(text, "eE")) {
    number += text.starts_with('-') ? "e-" : "e";
    take(text, "+-");
    const std::string_view exponent = takeDigits(text);
    if (exponent.empty()) return {};
    number += exponent;
  }
  const float value = engine::json::toFloat(number);
  // Leftover characters, as in "12abc", make the whole text invalid, and so does a result that is
  // not finite.
  return text.empty() && std::isfinite(value) ? std::optional(value) : std::nullopt;
}

// `idLength` returns the length of the id at the beginning of a text, or 0.
template <class IdLength, class Replacement>
std::string replaceTokens(std::string_view text, IdLength idLength, Replacement replacement) {
  const auto skipBlanks = [&](std::size_t at) {
    // Clamped to the size, because substr throws if it starts beyond the end.
    return std::min(text.find_first_not_of(" \t\r\n\v\f", at), text.size());
  };
  std::string result;
  while (true) {
    const std::size_t open = text.find("{{");
    result += text.substr(0, open);
    if (open == text.npos) return result;
    text.remove_prefix(open);
    const std::size_t id = skipBlanks(2), length = idLength(text.substr(id));
    const std::size_t close = skipBlanks(id + length);
    if (length && text.substr(close).starts_with("}}")) {
      const std::optional<std::string> now = replacement(text.substr(id, length));
      // The inserted text is not scanned again, so a value that itself contains {{ }} cannot cause
      // endless replacement.
      result += now ? std::string_view(*now) : text.substr(0, close + 2);
      text.remove_prefix(close + 2);
    } else {
      // Only one brace is passed over, so in "{{{id}}" the token starting at the second brace is
      // still found.
      result += '{';
      text.remove_prefix(1);
    }
  }
}

}  // namespace

// --- Numbers and names ---

bool QD_ScenarioNumberParse::TryParseFloatConstant(std::string_view raw, float& value) {
  const std::string_view text = trimmed(raw);
  std::optional<float> number = parseFloat(text);
  // Second attempt, with the comma as decimal point: ",5" becomes ".5" and gives 0.5. "1,5" never
  // gets here, as the first attempt read it as 15.
  if (!number && text.find('.') == text.npos) {
    std::string withPoint(text);
    std::ranges::replace(withPoint, ',', '.');
    number = parseFloat(withPoint);
  }
  value = number.value_or(0);
  return number.has_value();
}

bool QD_ScenarioNumberParse::TryParseIntConstant(std::string_view raw, int& value) {
  std::string_view text = trimmed(raw);
  // The plus of "+5" is dropped, but "+-5" is left whole so that it does not turn into -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  const std::optional<int> number = engine::texts::wholeNumber(text);
  value = number.value_or(0);
  return number.has_value();
}

bool QD_ScenarioNumberParse::tryParseBool(std::string_view raw, bool& value) {
  const std::string word = engine::texts::lower(trimmed(raw));
  // Text that is neither word also sets false, so only the return value tells it apart from
  // "false".
  value = word == "true";
  return value || word == "false";
}

std::optional<int> parseMember(const engine::EnumTable& table, std::string_view text) {
  const std::string lowered = engine::texts::lower(trimmed(text));
  // Names are tried before numbers. A number is not checked against the members, so callers can
  // get a value that the enum does not define.
  for (const auto& member : table.members)
    if (engine::texts::lower(member.name) == lowered) return member.value;
  int number;
  return QD_ScenarioNumberParse::TryParseIntConstant(text, number) ? std::optional(number)
                                                                   : std::nullopt;
}

// --- Message texts ---

std::string QD_ScenarioMessageTokens::UnescapeDisplayText(std::string_view text) {
  // The two strings are paired by position: the n at index 0 stands for the newline at index 0. A
  // backslash before any other character is kept.
  constexpr std::string_view escapes = "nrt", characters = "\n\r\t";
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const std::size_t escape =
        text[i] == '\\' && i + 1 < text.size() ? escapes.find(text[i + 1]) : escapes.npos;
    result += escape == escapes.npos ? text[i] : characters[escape];
    if (escape != escapes.npos) ++i;
  }
  return result;
}

std::string QD_ScenarioMessageTokens::replaceAll(std::string_view text,
                                                 const Replacement& replacement) {
  return replaceTokens(
      text,
      [](std::string_view rest) {
        // The id runs up to the next brace, without trailing blanks, so "{{ gold }}" gives a
        // length of 4 and ids may contain inner spaces.
        return trimmed(rest.substr(0, rest.find_first_of("{}"))).size();
      },
      replacement);
}

std::string QD_ScenarioMessageTokens::rename(std::string_view text, std::string_view oldId,
                                             std::string_view newId) {
  return replaceTokens(
      text, [&](std::string_view rest) { return rest.starts_with(oldId) ? oldId.size() : 0; },
      [&](std::string_view) { return std::optional("{{" + std::string(newId) + "}}"); });
}

// --- Time since the start of the map ---

float QD_ScenarioElapsedTimeCompareUtility::ResolveTargetSeconds(
    const QD_ConditionData& condition) {
  // The first positive source wins: floatParam, then intParam, then the compareValue text. Text
  // that cannot be parsed gives 0, and a negative number is raised to 0.
  if (condition.floatParam > 0) return condition.floatParam;
  if (condition.intParam > 0) return float(condition.intParam);
  float seconds;
  QD_ScenarioNumberParse::TryParseFloatConstant(condition.compareValue, seconds);
  return std::max(seconds, 0.f);
}

bool QD_ScenarioElapsedTimeCompareUtility::Evaluate(float elapsedSeconds,
                                                    const QD_ConditionData& condition) {
  return QD_ScenarioCompareUtility::CompareFloat(elapsedSeconds, ResolveTargetSeconds(condition),
                                                 condition.compareType);
}

std::string QD_ScenarioElapsedTimeCompareUtility::FormatTraceLine(float elapsedSeconds,
                                                                  const QD_ConditionData& condition,
                                                                  bool result) {
  // The target is resolved as in Evaluate, so the line shows the number that was compared.
  // `result` is printed as passed in.
  return "ElapsedTime " + QD_ScenarioCompareUtility::CompareTypeToSymbol(condition.compareType) +
         " " + engine::texts::plainNumber(ResolveTargetSeconds(condition), "0.###") +
         "s (elapsed=" + engine::texts::plainNumber(elapsedSeconds, "0.###") + "s) → " +
         (result ? "true" : "false");
}

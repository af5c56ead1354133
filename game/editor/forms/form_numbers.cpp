/*
 * Turns typed text into numbers and numbers into text. TryParse first normalizes the text, then
 * accepts it only if all of it is a number. The other functions limit, round and print values.
 */
#include "game/editor/forms/form_numbers.h"

#include <charconv>
#include <cmath>
#include <limits>

#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/storage/whole_number.h"

using Numbers = InEditor_DynamicFormNumberUtil;

std::string Numbers::NormalizeNumericInput(std::string_view text) {
  constexpr std::string_view hardSpace = "\u00A0";
  std::string plain;
  for (std::string_view rest = engine::texts::trimmed(text); !rest.empty();) {
    // A hard space takes two bytes and must be removed whole.
    const bool isHardSpace = rest.starts_with(hardSpace);
    // Each comma becomes a point, so "1,234.5" turns into "1.234.5", which TryParse rejects.
    if (!isHardSpace && rest[0] != ' ') plain += rest[0] == ',' ? '.' : rest[0];
    rest.remove_prefix(isHardSpace ? hardSpace.size() : 1);
  }
  return plain;
}

bool Numbers::TryParse(std::string_view text, bool isInteger, double& value) {
  value = 0;
  const std::string plain = NormalizeNumericInput(text);
  std::string_view digits = plain;
  // from_chars accepts no plus sign. "+5" is read as 5, but "+-5" keeps its plus and fails.
  if (digits.size() > 1 && digits[0] == '+' && digits[1] != '-') digits.remove_prefix(1);
  if (isInteger) {
    const std::optional<int> whole = engine::texts::wholeNumber(digits);
    value = whole.value_or(0);
    return whole.has_value();
  }
  double read = 0;
  const char* const end = digits.data() + digits.size();
  const auto [last, error] = std::from_chars(digits.data(), end, read);
  // Maps save single precision, without "inf" and "nan".
  if (error != std::errc() || last != end || !std::isfinite(float(read))) return false;
  value = read;
  return true;
}

double Numbers::Clamp(double value, const Spec& spec) {
  // The negated comparisons also catch NaN, which becomes the first limit that is set. If min
  // exceeds max, max wins.
  if (spec.hasMin && !(value > spec.min)) value = spec.min;
  if (spec.hasMax && !(value < spec.max)) value = spec.max;
  return value;
}

std::string Numbers::Format(double value, const Spec& spec) {
  return FormatInputValue(value, spec) + spec.suffix;
}

std::string Numbers::FormatInputValue(double value, const Spec& spec) {
  return spec.isInteger ? std::to_string(toInt(value))
                        : engine::texts::plainNumber(value, "0.####");
}

int Numbers::toInt(double value) {
  using Limits = std::numeric_limits<int>;
  // NaN would pass through the clamp, and converting it or an oversized value to int is undefined.
  if (std::isnan(value)) return 0;
  return int(std::nearbyint(std::clamp<double>(value, Limits::min(), Limits::max())));
}

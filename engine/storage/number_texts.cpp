/*
 * Writes numbers as people expect to read them and puts them into texts with placeholders. The
 * work is done on decimal digits instead of the double: Digits splits a value, rounds it and hands
 * out the parts before and after the point, and written() joins them with the marks. numberWith()
 * chooses the layout from a short form such as "F2" or a pattern such as "0.0#". number() and
 * format() follow the current language, while plainNumber() does not.
 */
#include <charconv>
#include <cmath>

#include "engine/storage/texts.h"

namespace engine::texts {

namespace {

// The decimal digits that people see: 2.675 must become 2.68, although the double is slightly less.
struct Digits {
  // The value is 0.digits times ten to the power of `point`, without zeros at the end: 1200 is
  // "12" with point 4, and 0.05 is "5" with point -1. Zero has no digits.
  bool negative = false;
  std::string digits;  // without leading zeros
  int point = 0;       // number of digits before it; negative: zeros after it

  explicit Digits(double value) {
    negative = std::signbit(value);
    char text[40];
    // 0.1f widened to a double would show as 0.10000000149011612; as a float it gives back just
    // "1e-01".
    auto single = float(value);
    // A value that was a float only has few digits as a float.
    char* end = double(single) == value ? std::to_chars(text, text + sizeof text, std::abs(single),
                                                        std::chars_format::scientific)
                                              .ptr
                                        : std::to_chars(text, text + sizeof text, std::abs(value),
                                                        std::chars_format::scientific)
                                              .ptr;
    char* mark = std::find(text, end, 'e');
    for (char* c = text; c != mark; ++c)
      if (*c != '.') digits += *c;
    int exponent = 0;
    // from_chars does not accept a plus sign, so it is stepped over; a minus is left for it to
    // read.
    std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, exponent);
    point = exponent + 1;
    trim();
  }

  // Rounds halves away from zero.
  void round(int decimals) {
    // The number of digits that stay. For 2.675 and two decimals that is 3, and the 5 behind them
    // turns 267 into 268. If it is negative, even the first digit lies too far behind to round up,
    // and the result is zero.
    int keep = point + decimals;
    if (keep >= int(digits.size())) return;
    bool up = keep >= 0 && digits[std::size_t(keep)] >= '5';
    digits.resize(std::size_t(std::max(keep, 0)));
    if (up) {
      std::size_t i = digits.size();
      while (i > 0 && digits[i - 1] == '9') digits[--i] = '0';
      if (i > 0) {
        ++digits[i - 1];
      } else {
        // All remaining digits were nines, or none remained: 9.96 with one decimal becomes "00",
        // then "100" with the point moved to 2, which is 10.
        digits.insert(digits.begin(), '1');
        ++point;
      }
    }
    trim();
  }

  std::string whole(int atLeast) const {
    // Zeros that trim() has removed are added again: "12" with point 4 gives "1200". With no
    // minimum, a value below 1 gives an empty text.
    std::string text = point > 0 ? digits.substr(0, std::size_t(point)) : std::string();
    if (point > int(text.size())) text.append(std::size_t(point) - text.size(), '0');
    if (int(text.size()) < atLeast) text.insert(0, std::size_t(atLeast) - text.size(), '0');
    return text;
  }

  std::string decimals(int atLeast) const {
    // A negative point stands for zeros before the first digit: "5" with point -1 gives "05".
    std::string text(std::size_t(std::max(-point, 0)), '0');
    if (digits.empty()) text.clear();
    if (point < int(digits.size())) text += digits.substr(std::size_t(std::max(point, 0)));
    if (int(text.size()) < atLeast) text.append(std::size_t(atLeast) - text.size(), '0');
    return text;
  }

 private:
  void trim() {
    while (!digits.empty() && digits.back() == '0') digits.pop_back();
    // Zero loses its sign, so -0.001 with two decimals is written as "0.00".
    if (digits.empty()) negative = false, point = 0;
  }
};

struct Form {
  int wholeDigits = 1, leastDecimals = 0, mostDecimals = 0;
  bool groups = false;
};

struct Marks {
  // A text rather than a char, because the no-break space takes two bytes in UTF-8.
  std::string_view thousands = ",";
  char decimals = '.';
};

std::string written(double value, const Form& form, const Marks& marks) {
  Digits number(value);
  // Must come before the parts are taken, since rounding can carry into the whole digits.
  number.round(form.mostDecimals);
  std::string text = number.whole(form.wholeDigits);
  // Goes from right to left, so that inserted marks do not shift the places still to come: 1234567
  // becomes 1234,567 and then 1,234,567.
  if (form.groups)
    for (int i = int(text.size()) - 3; i > 0; i -= 3) text.insert(std::size_t(i), marks.thousands);
  if (const std::string decimals = number.decimals(form.leastDecimals); !decimals.empty())
    text += marks.decimals + decimals;
  return number.negative ? "-" + text : text;
}

std::string withoutForm(double value, const Marks& marks) {
  Form form;
  // Fractions get about seven significant digits: 1234.5678 has four before the point, so three
  // decimals remain and it becomes 1234.568. Whole numbers are written in full.
  if (value != std::trunc(value)) {
    int before = std::abs(value) < 1 ? 0 : int(std::log10(std::abs(value))) + 1;
    form.mostDecimals = std::max(7 - before, 0);
    // Below 1, the zeros behind the point do not count: for 0.00123 the logarithm rounds up to -2,
    // which allows nine decimals instead of seven.
    if (!before) form.mostDecimals -= int(std::ceil(std::log10(std::abs(value))));
  }
  return written(value, form, marks);
}

// Reads patterns such as "00", "0.0##" and "#,##0.0".
Form pattern(std::string_view text) {
  Form form{0, 0, 0, false};
  bool behindPoint = false;
  for (char c : text) {
    if (c == '.') behindPoint = true;
    if (c == ',') form.groups = true;
    if (c == '0' && !behindPoint) ++form.wholeDigits;
    if ((c == '0' || c == '#') && behindPoint) ++form.mostDecimals;
    // The last 0 sets the minimum, including any # before it: "0.0##" means one to three decimals,
    // and "0.#0" exactly two.
    if (c == '0' && behindPoint) form.leastDecimals = form.mostDecimals;
  }
  return form;
}

std::string hexadecimal(double value, int digits) {
  char text[20];
  // The way through a signed 64-bit number gives negative values their two's complement, so -1
  // becomes FFFFFFFF. Fractions are cut off, and larger values are clamped.
  const auto bits = std::uint32_t(std::int64_t(std::clamp<double>(value, INT32_MIN, UINT32_MAX)));
  char* end = std::to_chars(text, text + sizeof text, bits, 16).ptr;
  std::string result(text, end);
  for (char& c : result) c = char(std::toupper(c));
  if (int(result.size()) < digits) result.insert(0, std::size_t(digits) - result.size(), '0');
  return result;
}

std::string numberWith(const Marks& marks, double value, std::string_view form) {
  // These have no digits to split, so they must be handled before Digits sees them.
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "∞" : "-∞";
  if (form.empty()) return withoutForm(value, marks);
  char kind = form[0];
  int digits = kind == 'F' || kind == 'N' ? 2 : 0;
  // If no number follows the letter, the default stays. "N1" writes 1234.56 as 1,234.6 with the
  // plain marks, and "D3" writes 7 as 007.
  if (form.size() > 1) std::from_chars(form.data() + 1, form.data() + form.size(), digits);
  digits = std::clamp(digits, 0, 99);
  switch (kind) {
    case 'F':
    case 'N':
      return written(value, {1, digits, digits, kind == 'N'}, marks);
    case 'D':
      return written(value, {std::max(digits, 1), 0, 0, false}, marks);
    case 'X':
      return hexadecimal(value, digits);
    default:
      return written(value, pattern(form), marks);
  }
}

}  // namespace

char decimalMark() { return language() == "en" ? '.' : ','; }

std::string number(double value, std::string_view form) {
  const char mark = decimalMark();
  // Where the comma is the decimal mark, thousands are parted by a no-break space, so that a
  // number is not torn apart at the end of a line.
  return numberWith({mark == '.' ? "," : "\u00A0", mark}, value, form);
}

std::string plainNumber(double value, std::string_view form) {
  return numberWith(Marks(), value, form);
}

// Replaces {0} or {0:F2} by the value with that index. Braces that fit no value stay as they are.
// Inserted texts are not searched again, so braces in them do no harm.
std::string format(std::string_view text, std::initializer_list<Argument> values) {
  std::string result;
  const char* end = nullptr;  // the next closing brace, searched only once
  while (true) {
    std::size_t open = text.find('{');
    result += text.substr(0, open);
    if (open == text.npos) return result;
    text.remove_prefix(open);
    // The brace found last is used until the text has moved past it; searching anew for each
    // opening brace could take quadratic time.
    if (!end || end < text.data()) {
      if (text.find('}') == text.npos) return result.append(text);
      end = text.data() + text.find('}');
    }
    // The index starts beyond the last value, so it stays out of range if no number can be read.
    std::size_t close = std::size_t(end - text.data()), index = values.size();
    auto [behind, error] = std::from_chars(text.data() + 1, end, index);
    bool isOurs =
        error == std::errc() && index < values.size() && (behind == end || *behind == ':');
    if (!isOurs) {
      result += '{';
      // Only the brace itself is passed over, so in "{{0}" the second one still starts a
      // placeholder.
      text.remove_prefix(1);
      continue;
    }
    const Argument& value = values.begin()[index];
    std::string_view form = behind == end
                                ? std::string_view()
                                : std::string_view(behind + 1, std::size_t(end - behind - 1));
    if (value.kind == Argument::Kind::Text)
      result += value.text;
    else if (value.kind != Argument::Kind::None)
      result += number(value.number, form);
    text.remove_prefix(close + 1);
  }
}

}  // namespace engine::texts

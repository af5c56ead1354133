/*
 * Reads JSON in one pass from front to back, without building a tree. A caller peeks at the kind
 * of the next value and takes it with the matching method; for a list or object it calls beginList
 * or beginObject, then element or member until that returns false. The position, the depth left
 * and first_, which tells whether a comma is due, carry over between calls. Broken syntax throws
 * Error with the position. Numbers come out as text, and the functions at the end convert them
 * without failing.
 */
#include "engine/storage/json_reader.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "engine/storage/ascii.h"

namespace engine::json {

using ascii::isDigit;

namespace {

// Writes one to four bytes, with six bits in each byte after the first. For example, 0xE9 becomes
// C3 A9.
void appendUtf8(std::string& out, std::uint32_t c) {
  if (c < 0x80) {
    out += char(c);
  } else if (c < 0x800) {
    out += char(0xC0 | c >> 6);
    out += char(0x80 | (c & 63));
  } else if (c < 0x10000) {
    out += char(0xE0 | c >> 12);
    out += char(0x80 | (c >> 6 & 63));
    out += char(0x80 | (c & 63));
  } else {
    out += char(0xF0 | c >> 18);
    out += char(0x80 | (c >> 12 & 63));
    out += char(0x80 | (c >> 6 & 63));
    out += char(0x80 | (c & 63));
  }
}

// Whether a number is out of range because it is too close to zero, not too large.
bool isTiny(std::string_view number) {
  const std::size_t e = std::min(number.find_first_of("eE"), number.size());
  const std::size_t point = std::min(number.find('.'), e);
  // A double, because the exponent can have more digits than a whole number could hold.
  double exponent = 0;
  for (char c : number.substr(e))
    if (isDigit(c)) exponent = exponent * 10 + (c - '0');
  if (number.find('-', e) != number.npos) exponent = -exponent;
  // Estimates the power of ten from the distance between the point and the first digit that is not
  // zero. 1e-400 gives 1 - 0 - 400 = -399, which is tiny, and 1e400 gives 401, which is not.
  return double(point) - double(number.find_first_of("123456789")) + exponent < 0;
}

// Accepts any text. If it is not a number, the result is 0.
template <class T>
T parse(std::string_view number) {
  T value{};
  auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
  // from_chars also accepts "inf" and "nan", which are not JSON numbers and become 0.
  if (error != std::errc::result_out_of_range) return std::isfinite(value) ? value : 0;
  // from_chars does not tell which end of the range was passed, so the text has to decide between
  // 0 and infinite.
  if (isTiny({number.data(), end})) return 0;
  T infinite = std::numeric_limits<T>::infinity();
  return number[0] == '-' ? -infinite : infinite;
}

}  // namespace

int lineOf(std::string_view text, std::size_t at) {
  return 1 + int(std::count(text.begin(), text.begin() + std::ptrdiff_t(std::min(at, text.size())),
                            '\n'));
}

const char* nameOf(Token token) {
  // Indexed by Token, so the order must be that of the enum.
  constexpr const char* names[] = {"null",   "true or false", "a number",
                                   "a text", "a list",        "an object"};
  return names[int(token)];
}

void Reader::fail(const std::string& message) const {
  throw Error(message, std::size_t(at_ - begin_));
}

void Reader::blanks() {
  while (at_ != end_) {
    char c = *at_;
    if (c == ' ' || c == '\n' || c == '\r' || c == '\t')
      ++at_;
    else if (c == '/' && dialect_ == Dialect::Commented)
      comment();
    else
      return;
  }
}

void Reader::comment() {
  std::string_view rest(at_, std::size_t(end_ - at_));
  std::size_t length;
  if (rest.starts_with("//"))
    length = std::min(rest.find('\n'), rest.size());
  else if (rest.starts_with("/*") && rest.find("*/", 2) != rest.npos)
    length = rest.find("*/", 2) + 2;
  else
    fail("a comment was expected");
  at_ += length;
}

// Judges by the first character alone and takes nothing but blanks. Whether the rest of the value
// is right only shows when it is read.
Token Reader::peek() {
  blanks();
  if (at_ == end_) fail("the text ends too early");
  switch (*at_) {
    case '{':
      return Token::Object;
    case '[':
      return Token::List;
    case '"':
      return Token::Text;
    case 't':
    case 'f':
      return Token::Bool;
    case 'n':
      return Token::Null;
    default:
      if (*at_ == '-' || isDigit(*at_)) return Token::Number;
      fail("a value was expected");
  }
}

std::size_t Reader::position() {
  blanks();
  return std::size_t(at_ - begin_);
}

void Reader::word(std::string_view expected) {
  if (std::string_view(at_, std::size_t(end_ - at_)).substr(0, expected.size()) != expected)
    fail("a value was expected");
  at_ += expected.size();
  // A value has been taken, so a comma is due before the next one. The other reading methods do
  // the same.
  first_ = false;
}

void Reader::null() {
  if (peek() != Token::Null) fail("null was expected");
  word("null");
}

bool Reader::boolean() {
  if (peek() != Token::Bool) fail("true or false was expected");
  bool value = *at_ == 't';
  word(value ? "true" : "false");
  return value;
}

std::string_view Reader::number() {
  if (peek() != Token::Number) fail("a number was expected");
  const char* from = at_;
  auto digits = [&] {
    // Each part needs at least one digit, so "-", "1." and "1e" are refused.
    if (at_ == end_ || !isDigit(*at_)) fail("a digit was expected");
    while (at_ != end_ && isDigit(*at_)) ++at_;
  };
  if (*at_ == '-') ++at_;
  digits();
  if (at_ != end_ && *at_ == '.') {
    ++at_;
    digits();
  }
  if (at_ != end_ && (*at_ == 'e' || *at_ == 'E')) {
    ++at_;
    if (at_ != end_ && (*at_ == '+' || *at_ == '-')) ++at_;
    digits();
  }
  first_ = false;
  return {from, std::size_t(at_ - from)};
}

// Without escapes, the result points straight into the text being read. With escapes it points
// into unescaped_, which the next escaped text overwrites, so it must be used or copied before
// reading on.
std::string_view Reader::text() {
  if (peek() != Token::Text) fail("a text was expected");
  const char* from = ++at_;
  while (at_ != end_ && *at_ != '"' && *at_ != '\\') ++at_;
  if (at_ == end_) fail("a text has no end");
  first_ = false;
  if (*at_ == '\\') return escaped(from);
  // The length is worked out before at_ steps over the closing quote.
  return {from, std::size_t(at_++ - from)};
}

std::string_view Reader::escaped(const char* from) {
  unescaped_.assign(from, at_);
  auto unit = [&]() -> std::uint32_t {
    std::uint32_t value = 0;
    // Checked first, so that from_chars cannot read beyond the end.
    if (end_ - at_ < 4) fail("a text has no end");
    auto [end, error] = std::from_chars(at_, at_ + 4, value, 16);
    if (end != at_ + 4) fail("four hexadecimal digits were expected");
    at_ += 4;
    return value;
  };
  while (true) {
    const char* plain = at_;
    while (at_ != end_ && *at_ != '"' && *at_ != '\\') ++at_;
    unescaped_.append(plain, at_);
    // A closing quote may be the very last character, but a backslash needs another one after it.
    if (end_ - at_ < 2 && (at_ == end_ || *at_ == '\\')) fail("a text has no end");
    if (*at_++ == '"') return unescaped_;
    switch (char c = *at_++) {
      case 'n':
        unescaped_ += '\n';
        break;
      case 't':
        unescaped_ += '\t';
        break;
      case 'r':
        unescaped_ += '\r';
        break;
      case 'b':
        unescaped_ += '\b';
        break;
      case 'f':
        unescaped_ += '\f';
        break;
      case 'u': {
        std::uint32_t first = unit();
        bool high = first >= 0xD800 && first < 0xDC00;
        if (high && end_ - at_ >= 6 && at_[0] == '\\' && at_[1] == 'u') {
          const char* before = at_;
          at_ += 2;
          std::uint32_t second = unit();
          if (second >= 0xDC00 && second < 0xE000) {
            appendUtf8(unescaped_, 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00));
            break;
          }
          // The second escape does not complete the pair, so it is read again as a character of
          // its own.
          at_ = before;
        }
        // Half of a surrogate pair is replaced.
        appendUtf8(unescaped_, first >= 0xD800 && first < 0xE000 ? 0xFFFD : first);
        break;
      }
      case '"':
      case '\\':
      case '/':
        unescaped_ += c;
        break;
      default:
        fail("an unknown escape");
    }
  }
}

void Reader::open(char bracket) {
  blanks();
  if (at_ == end_ || *at_ != bracket)
    fail(bracket == '{' ? "an object was expected" : "a list was expected");
  // Limits how deeply skip can call itself, so that a text of many brackets cannot exhaust the
  // stack. next gives the level back at the closing bracket.
  if (--depthLeft_ < 0) fail("nested too deeply");
  ++at_;
  first_ = true;
}

void Reader::beginList() { open('['); }
void Reader::beginObject() { open('{'); }

// Moves to the next entry, or over the closing bracket and returns false. After true, the caller
// must take the entry before calling again, because that is what clears first_.
bool Reader::next(char close) {
  blanks();
  if (at_ == end_) fail("the text ends too early");
  bool comma = *at_ == ',' && !first_;
  if (comma) {
    ++at_;
    blanks();
    if (at_ == end_) fail("the text ends too early");
  }
  // A comma just before the closing bracket, as in [1,], is only accepted in the commented
  // dialect.
  if (*at_ == close && (!comma || dialect_ == Dialect::Commented)) {
    ++at_;
    ++depthLeft_;
    first_ = false;
    return false;
  }
  if (!comma && !first_) fail("a comma was expected");
  return true;
}

bool Reader::element() { return next(']'); }

bool Reader::member(std::string_view& name) {
  if (!next('}')) return false;
  name = text();
  blanks();
  if (at_ == end_ || *at_ != ':') fail("a colon was expected");
  ++at_;
  return true;
}

// Checks the syntax of a whole value, nested ones included, and returns its text without the
// blanks around it.
std::string_view Reader::skip() {
  Token token = peek();
  const char* from = at_;
  std::string_view name;
  switch (token) {
    case Token::Null:
      null();
      break;
    case Token::Bool:
      boolean();
      break;
    case Token::Number:
      number();
      break;
    case Token::Text:
      text();
      break;
    case Token::List:
      beginList();
      while (element()) skip();
      break;
    case Token::Object:
      beginObject();
      while (member(name)) skip();
      break;
  }
  return {from, std::size_t(at_ - from)};
}

void Reader::finish() {
  blanks();
  if (at_ != end_) fail("nothing more was expected");
}

bool isWhole(std::string_view number) { return number.find_first_of(".eE") == number.npos; }

std::int64_t toWhole(std::string_view number) {
  std::int64_t value = 0;
  auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
  // A text such as "2.5" is not used up, as the digits end at the point. It goes through double
  // instead and gives 2.
  if (error == std::errc() && end == number.data() + number.size()) return value;
  double d = toDouble(number);
  constexpr auto least = std::numeric_limits<std::int64_t>::min();
  constexpr auto most = std::numeric_limits<std::int64_t>::max();
  // Converting a double outside the range would be undefined. double(most) rounds up to 2^63,
  // which no longer fits, hence >= and not >.
  return d <= double(least) ? least : d >= double(most) ? most : std::int64_t(d);
}

double toDouble(std::string_view number) { return parse<double>(number); }
float toFloat(std::string_view number) { return parse<float>(number); }

}  // namespace engine::json

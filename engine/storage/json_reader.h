#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine::json {

// Thrown for broken text and for values of the wrong type.
struct Error : std::runtime_error {
  std::size_t at;  // place in the text
  Error(const std::string& message, std::size_t at) : std::runtime_error(message), at(at) {}
};

int lineOf(std::string_view text, std::size_t at);  // starting from 1

enum class Token : int { Null, Bool, Number, Text, List, Object };
const char* nameOf(Token token);

// Reads JSON text without building a tree. All calls throw Error if the text is broken.
//
//   in.beginObject();
//   while (in.member(key)) in.skip();   // every value must be read or skipped
class Reader {
 public:
  // Commented also allows commas after the last entry.
  enum class Dialect : int { Plain, Commented };
  explicit Reader(std::string_view text, Dialect dialect = Dialect::Plain, int mostNesting = 512)
      : begin_(text.data()),
        at_(begin_),
        end_(begin_ + text.size()),
        dialect_(dialect),
        depthLeft_(mostNesting) {}

  Token peek();

  void null();
  bool boolean();
  std::string_view number();  // as written
  // Valid until the next text or member is read.
  std::string_view text();

  void beginList();
  bool element();  // false at the end of the list
  void beginObject();
  bool member(std::string_view& name);  // false at the end of the object

  std::string_view skip();  // the whole value, as written
  void finish();            // throws if any text is left

  std::size_t position();  // of the next value
  // Jumps to a value whose position is known.
  void seek(std::size_t position) {
    at_ = begin_ + position;
    first_ = false;
  }
  std::string_view source() const { return {begin_, std::size_t(end_ - begin_)}; }
  [[noreturn]] void fail(const std::string& message) const;

 private:
  void blanks();
  void comment();
  bool next(char close);
  void open(char bracket);
  std::string_view escaped(const char* from);
  void word(std::string_view expected);

  const char *begin_, *at_, *end_;
  Dialect dialect_;
  int depthLeft_;
  bool first_ = false;  // nothing has been read from the innermost list or object
  std::string unescaped_;
};

// Convert to the type of a field. Numbers out of range become the nearest possible one.
std::int64_t toWhole(std::string_view number);
double toDouble(std::string_view number);
float toFloat(std::string_view number);
bool isWhole(std::string_view number);

}  // namespace engine::json

/*
 * Splits UTF-8 text into words and looks them up in a set of lower-case words, or measures their
 * runs of capitals. The results carry byte ranges in text order, and the two rewriting methods
 * depend on that order: they copy the text between findings unchanged and replace or wrap the
 * rest.
 */
#include "engine/core/word_filter.h"

#include <utf8proc.h>

namespace engine {

namespace {

constexpr int mostCapitals = 4;  // in a row, so that names like "JACK" are allowed

// `begin` and `end` are byte offsets, with `end` just past the word. `capitals` is the run at the
// current letter, `longestRun` the greatest so far.
struct Word {
  std::size_t begin = 0, end = 0;
  std::string small, stars;
  int capitals = 0, longestRun = 0;
};

void append(std::string& text, utf8proc_int32_t letter) {
  utf8proc_uint8_t bytes[4];
  text.append(reinterpret_cast<char*>(bytes), std::size_t(utf8proc_encode_char(letter, bytes)));
}

bool isPartOfWord(utf8proc_int32_t letter) {
  // Depends on utf8proc numbering letters and combining marks consecutively. Punctuation ends a
  // word, so "don't" gives "don" and "t".
  utf8proc_category_t kind = utf8proc_category(letter);
  return (kind >= UTF8PROC_CATEGORY_LU && kind <= UTF8PROC_CATEGORY_ME) ||
         kind == UTF8PROC_CATEGORY_ND;
}

// Bytes that are not valid UTF-8 separate words.
std::vector<Word> split(std::string_view text) {
  std::vector<Word> words;
  bool inWord = false;
  for (std::size_t at = 0; at < text.size();) {
    utf8proc_int32_t letter;
    auto* start = reinterpret_cast<const utf8proc_uint8_t*>(text.data() + at);
    auto length = utf8proc_iterate(start, utf8proc_ssize_t(text.size() - at), &letter);
    // An invalid byte gives a negative length. Stepping over one byte keeps the loop moving.
    std::size_t next = at + std::size_t(std::max<utf8proc_ssize_t>(length, 1));
    if (length > 0 && isPartOfWord(letter)) {
      if (!inWord) words.emplace_back().begin = at;
      Word& word = words.back();
      word.end = next;
      word.stars += '*';
      append(word.small, utf8proc_tolower(letter));
      bool isCapital = utf8proc_category(letter) == UTF8PROC_CATEGORY_LU;
      word.capitals = isCapital ? word.capitals + 1 : 0;
      word.longestRun = std::max(word.longestRun, word.capitals);
      inWord = true;
    } else {
      inWord = false;
    }
    at = next;
  }
  return words;
}

}  // namespace

// Uses the same splitting and lower case as the search, so that both sides compare equal.
void WordFilter::add(std::string_view words) {
  for (Word& word : split(words)) words_.insert(std::move(word.small));
}

std::vector<WordFilter::Finding> WordFilter::search(std::string_view text, Check check) const {
  std::vector<Finding> found;
  for (Word& word : split(text)) {
    // Tested first, so under `All` a bad word in capitals gets stars. Otherwise "HELLO", with a
    // run of 5, becomes "hello", while "JACK" stays.
    if (check != Check::Capitals && words_.contains(word.small))
      found.push_back({word.begin, word.end, std::move(word.stars)});
    else if (check != Check::BadWords && word.longestRun > mostCapitals)
      found.push_back({word.begin, word.end, std::move(word.small)});
  }
  return found;
}

bool WordFilter::finds(std::string_view text, Check check) const {
  return !search(text, check).empty();
}

std::string WordFilter::clean(std::string_view text, Check check) const {
  std::string result;
  std::size_t done = 0;
  for (const Finding& f : search(text, check)) {
    result.append(text.substr(done, f.begin - done)).append(f.clean);
    done = f.end;
  }
  return result.append(text.substr(done));
}

std::string WordFilter::mark(std::string_view text, std::string_view before, std::string_view after,
                             Check check) const {
  std::string result;
  std::size_t done = 0;
  for (const Finding& f : search(text, check)) {
    result.append(text.substr(done, f.begin - done)).append(before);
    result.append(text.substr(f.begin, f.end - f.begin)).append(after);
    done = f.end;
  }
  return result.append(text.substr(done));
}

}  // namespace engine

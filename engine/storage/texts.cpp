/*
 * Looks up translated texts by term and offers helpers for UTF-8 strings. open() finds the
 * languages; the table of each is built from its JSON files when first needed and kept until the
 * next open(). A lookup tries the current language, then the first one, against which the terms of
 * the others are checked. Terms without a text in either are collected until takeMissing() hands
 * them over. The helpers that read UTF-8 share one decoding loop, so they treat invalid bytes
 * alike.
 */
#include "engine/storage/texts.h"

#include <utf8proc.h>

#include <filesystem>
#include <unordered_map>

#include "engine/assets/content.h"
#include "engine/core/log.h"
#include "engine/core/types/values.h"
#include "engine/storage/missing_texts.h"

namespace engine {

std::string LocalText::text() const { return texts::translate(term); }

namespace texts {

namespace fs = std::filesystem;

Event<> onLanguageChanged;

namespace {

// Bytes outside A to Z stay as they are, so upper and lower case match only in ASCII: "Ä" and "ä"
// are different terms.
constexpr char asciiLower(char c) { return c >= 'A' && c <= 'Z' ? char(c | 32) : c; }

struct Hash {
  using is_transparent = void;
  std::size_t operator()(std::string_view s) const {
    std::size_t hash = 14695981039346656037u;
    // Must fold case exactly as Same does, because equal keys need equal hashes: "Menu" and "menu"
    // find the same entry.
    for (char c : s) hash = (hash ^ static_cast<unsigned char>(asciiLower(c))) * 1099511628211u;
    return hash;
  }
};
struct Same {
  using is_transparent = void;
  bool operator()(std::string_view a, std::string_view b) const {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char x, char y) { return asciiLower(x) == asciiLower(y); });
  }
};
using Table = std::unordered_map<std::string, std::string, Hash, Same>;

struct State {
  std::string folder;
  std::vector<std::string> languages{"en"};
  // In a std::map, iterators to a table stay valid when another is added. tableOf() relies on this
  // when it reads the first language in between.
  std::map<std::string, Table> tables;  // read when first needed
  std::string language = "en";
};
State state;
std::set<std::string> missing;

class TableReader {
 public:
  // Every term must also exist in the first language.
  TableReader(const content::Source& source, Table& table, const Table* first)
      : source_(source),
        first_(first),
        table_(table),
        in_(source.text, json::Reader::Dialect::Commented) {}

  // Nested objects become paths: {"menu": {"start": "Go"}} gives the term "menu/start".
  void group(const std::string& path) {
    std::string_view name;
    in_.beginObject();
    while (in_.member(name)) {
      std::string term = path + std::string(name);
      std::size_t at = in_.position();
      if (in_.peek() == json::Token::Object) {
        group(term + "/");
      } else if (in_.peek() == json::Token::Text) {
        // The earlier text is kept, but the second is still read, which moves the reader past it.
        // Terms that differ only in ASCII case clash too.
        if (!table_.emplace(term, in_.text()).second)
          content::report(source_, at, term, "this term has a text already");
        else if (first_ && !first_->contains(term))
          content::report(source_, at, term, "this term has no text in the first language");
      } else {
        content::report(source_, at, term, "expected a text, found " + found());
        in_.skip();
      }
    }
  }

 private:
  std::string found() { return json::nameOf(in_.peek()); }

  const content::Source& source_;
  const Table* first_;
  Table& table_;
  json::Reader in_;
};

const Table& tableOf(const std::string& code) {
  auto [table, isNew] = state.tables.try_emplace(code);
  // An empty table counts as read too, so files added later are not seen until the next open().
  if (!isNew) return table->second;
  std::vector<std::string> files;
  std::error_code error;
  // Takes names such as menu.de.json, but not de.json, which has no dot before the code. A missing
  // folder gives no files.
  for (fs::recursive_directory_iterator f(state.folder, error), end; f != end; f.increment(error))
    if (f->path().filename().string().ends_with("." + code + ".json"))
      files.push_back(f->path().generic_string());
  // A folder is walked in no fixed order. Sorting makes it predictable which file wins if two have
  // the same term.
  std::sort(files.begin(), files.end());
  bool isFirst = code == state.languages.front();
  const Table* first = isFirst ? nullptr : &tableOf(state.languages.front());
  for (const std::string& file : files)
    if (const content::Source* source = content::readSource(file))
      TableReader(*source, table->second, first).group("");
  return table->second;
}

const std::string* find(const std::string& code, std::string_view term) {
  const Table& table = tableOf(code);
  auto found = table.find(term);
  return found == table.end() ? nullptr : &found->second;
}

void readLanguages() {
  const content::Source* source = content::readSource(state.folder + "/languages.json");
  if (!source) return;
  std::vector<std::string> codes;
  json::Reader in(source->text, json::Reader::Dialect::Commented);
  std::string_view name;
  in.beginObject();
  while (in.member(name)) {
    codes.emplace_back(name);
    in.skip();
  }
  // The list must never become empty, since front() is used without a check.
  if (!codes.empty()) state.languages = codes;
}

}  // namespace

void open(const std::string& contentFolder) {
  state = {};
  state.folder = contentFolder + "/texts";
  std::error_code error;
  if (fs::exists(state.folder + "/languages.json", error)) readLanguages();
  state.language = state.languages.front();
}

const std::vector<std::string>& languages() { return state.languages; }
const std::string& language() { return state.language; }

void language(std::string_view code) {
  if (code == state.language) return;
  if (std::find(state.languages.begin(), state.languages.end(), code) == state.languages.end())
    return log::warning("there is no language " + std::string(code));
  state.language = code;
  onLanguageChanged();
}

std::optional<std::string> tryTranslate(std::string_view term) {
  const std::string* text = find(state.language, term);
  // Only a missing term falls back to the first language; an empty text in the current one is
  // returned as it is.
  if (!text) text = find(state.languages.front(), term);
  return text ? std::optional(*text) : std::nullopt;
}

bool isKnown(std::string_view term) { return find(state.languages.front(), term); }

void readAll() {
  for (const std::string& code : state.languages) tableOf(code);
}

std::vector<std::string> terms(const std::string& language) {
  std::vector<std::string> all;
  for (const auto& [term, text] : tableOf(language)) all.push_back(term);
  std::sort(all.begin(), all.end());
  return all;
}

std::string translate(std::string_view term) {
  if (auto text = tryTranslate(term)) return *text;
  // If the first language has no texts at all, a missing term is neither logged nor collected.
  if (term.empty() || tableOf(state.languages.front()).empty()) return "";
  log::repeatedError("there is no text for the term " + std::string(term));
  missing.emplace(term);
  return "";
}

std::set<std::string> takeMissing() { return std::exchange(missing, {}); }

namespace {

// Calls the function with each character. Invalid bytes become U+FFFD.
template <class F>
void eachCharacter(std::string_view text, F&& function) {
  auto* at = reinterpret_cast<const utf8proc_uint8_t*>(text.data());
  auto left = utf8proc_ssize_t(text.size());
  while (left > 0) {
    utf8proc_int32_t c = 0;
    utf8proc_ssize_t bytes = utf8proc_iterate(at, left, &c);
    if (bytes <= 0) {
      c = 0xFFFD;
      // Going on by a single byte finds the next valid character and keeps the loop moving: "a", a
      // stray 0xFF and "b" give three characters.
      bytes = 1;
    }
    function(c);
    at += bytes;
    left -= bytes;
  }
}

void append(std::string& text, utf8proc_int32_t character) {
  utf8proc_uint8_t bytes[4];
  // The size is 0 for a value beyond U+10FFFF, and then nothing is appended.
  utf8proc_ssize_t size = utf8proc_encode_char(character, bytes);
  text.append(reinterpret_cast<const char*>(bytes), std::size_t(size));
}

template <class Change>
std::string mapCharacters(std::string_view text, Change change) {
  std::string result;
  result.reserve(text.size());
  eachCharacter(text, [&](utf8proc_int32_t c) { append(result, change(c)); });
  return result;
}

}  // namespace

std::string lower(std::string_view text) { return mapCharacters(text, utf8proc_tolower); }

std::string upper(std::string_view text) {
  constexpr std::string_view sharp = "ß";  // upper case in German is "SS"
  std::string result;
  // Converts the pieces between the sharp letters, as the mapping gives only one character for
  // each. "Straße" has 7 bytes: the first piece ends at 4 and gives "STRA", then "SS" follows, and
  // the rest from 6 gives "E". If the text ends with ß, the last piece is empty.
  for (std::size_t at = 0; at <= text.size();) {
    std::size_t end = std::min(text.find(sharp, at), text.size());
    result += mapCharacters(text.substr(at, end - at), utf8proc_toupper);
    if (end == text.size()) break;
    result += "SS";
    at = end + sharp.size();
  }
  return result;
}

std::u32string characters(std::string_view text) {
  std::u32string result;
  eachCharacter(text, [&](utf8proc_int32_t c) { result.push_back(char32_t(c)); });
  return result;
}

std::string fromCharacters(std::u32string_view characters) {
  std::string result;
  for (char32_t c : characters) append(result, utf8proc_int32_t(c));
  return result;
}

bool isLetter(char32_t character) {
  const auto category = utf8proc_category(utf8proc_int32_t(character));
  // The categories in this range are adjacent: upper, lower and title case, modifier and other
  // letters. Combining marks lie outside, so an accent stored as its own character is no letter.
  return category >= UTF8PROC_CATEGORY_LU && category <= UTF8PROC_CATEGORY_LO;
}

bool isDigit(char32_t character) {
  // Includes the decimal digits of other scripts, such as Arabic ones, so subtracting '0' does not
  // always give the value.
  return utf8proc_category(utf8proc_int32_t(character)) == UTF8PROC_CATEGORY_ND;
}

int length(std::string_view text) {
  int count = 0;
  // Counts code points, not visible signs: an e followed by a combining accent counts as 2.
  eachCharacter(text, [&](utf8proc_int32_t) { ++count; });
  return count;
}

int length16(std::string_view text) {
  int count = 0;
  // UTF-16 needs two units above U+FFFF: "a😀" gives 3 here, but 2 in length().
  eachCharacter(text, [&](utf8proc_int32_t c) { count += c > 0xFFFF ? 2 : 1; });
  return count;
}

}  // namespace texts
}  // namespace engine

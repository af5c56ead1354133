#include "game/foundation/players_language.h"

#include <algorithm>
#include <array>
#include <unordered_map>
#include <vector>

#include "engine/storage/texts.h"

namespace {

constexpr std::string_view group = "Quoted/", original = "ru";

// "Удалить «{0}»?": between the pieces there are values. "{0*}" is a text with a translation of
// its own.
class Sentence {
 public:
  struct Value {
    std::size_t number;
    bool isText;
  };
  std::string term;
  std::vector<std::string> pieces{""};
  std::vector<Value> values;
  std::size_t letters = 0;

  explicit Sentence(const std::string& term);
  // Empty: it is another sentence.
  std::vector<std::string> valuesIn(std::string_view text) const;
};

bool isDigit(char c) { return c >= '0' && c <= '9'; }

Sentence::Sentence(const std::string& term) : term(term) {
  for (std::string_view rest = std::string_view(term).substr(group.size()); !rest.empty();) {
    const bool isValue = rest[0] == '{' && rest.size() > 2 && isDigit(rest[1]);
    const bool isText = isValue && rest.substr(2).starts_with("*}");
    if (isText || (isValue && rest[2] == '}')) {
      values.push_back({std::size_t(rest[1] - '0'), isText});
      pieces.emplace_back();
      rest.remove_prefix(isText ? 4 : 3);
    } else {
      pieces.back() += rest[0];
      ++letters;
      rest.remove_prefix(1);
    }
  }
}

std::vector<std::string> Sentence::valuesIn(std::string_view text) const {
  const std::string &first = pieces.front(), &last = pieces.back();
  if (text.size() < letters || !text.starts_with(first) || !text.ends_with(last)) return {};
  text.remove_prefix(first.size());
  text.remove_suffix(last.size());
  std::vector<std::string> found;
  for (std::size_t i = 1; i + 1 < pieces.size(); ++i) {
    const std::size_t end = text.find(pieces[i]);
    if (end == text.npos) return {};
    found.emplace_back(text.substr(0, end));
    text.remove_prefix(end + pieces[i].size());
  }
  found.emplace_back(text);
  return found;
}

// Those that say most come first, so that no general one takes their place.
std::vector<Sentence> readSentences() {
  std::vector<Sentence> all;
  for (const std::string& term : engine::texts::terms(engine::texts::languages().front()))
    if (term.starts_with(group))
      if (Sentence sentence(term); !sentence.values.empty()) all.push_back(std::move(sentence));
  std::ranges::stable_sort(all, std::greater(), &Sentence::letters);
  return all;
}

std::string withValues(const std::string& text, const Sentence& sentence,
                       const std::vector<std::string>& values) {
  std::array<std::string, 10> ordered;
  for (std::size_t i = 0; i < values.size(); ++i) {
    const auto [number, isText] = sentence.values[i];
    ordered[number] = isText ? inPlayersLanguage(values[i]) : values[i];
  }
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const bool isValue =
        i + 2 < text.size() && text[i] == '{' && isDigit(text[i + 1]) && text[i + 2] == '}';
    if (isValue)
      result += ordered[std::size_t(text[i + 1] - '0')], i += 2;
    else
      result += text[i];
  }
  return result;
}

std::string translated(const std::string& text) {
  if (auto whole = engine::texts::tryTranslate(std::string(group) + text)) return *whole;
  static const std::vector<Sentence> sentences = readSentences();
  for (const Sentence& sentence : sentences)
    if (const auto values = sentence.valuesIn(text); !values.empty())
      return withValues(engine::texts::translate(sentence.term), sentence, values);
  const std::size_t line = text.find('\n');
  return line == text.npos ? text
                           : inPlayersLanguage(text.substr(0, line)) + '\n' +
                                 inPlayersLanguage(text.substr(line + 1));
}

bool hasCyrillic(std::string_view text) { return text.find_first_of("\xD0\xD1") != text.npos; }

}  // namespace

std::string inPlayersLanguage(const std::string& text) {
  if (engine::texts::language() == original || !hasCyrillic(text)) return text;
  return translated(text);
}

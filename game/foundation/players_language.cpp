#include "game/foundation/players_language.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "engine/storage/ascii.h"
#include "engine/storage/texts.h"

using engine::ascii::isDigit;

namespace {

constexpr std::string_view group = "Quoted/", original = "ru";

// Bytes. Longer lines come from maps with extremely long names, and would take too long.
constexpr std::size_t longestLine = 3000;

// Opening colour tags count 1, closing ones -1.
int openColourTags(std::string_view text) {
  int open = 0;
  for (std::size_t at = 0; (at = text.find("color", at)) != text.npos; ++at) {
    const std::string_view before = text.substr(0, at);
    open += before.ends_with("</") ? -1 : before.ends_with('<') ? 1 : 0;
  }
  return open;
}

// A sentence with values, such as "Удалить «{0}»?". Values never contain a line break. "{0*}" is a
// text with its own translation, "{0#}" an integer. Words by authors of maps are coloured; parts of
// the sentence are not searched there, unless they contain the end of a colour themselves.
class Sentence {
 public:
  struct Value {
    std::size_t number;
    char kind;  // '*', '#', or '}' for any other

    bool allows(std::string_view text) const {
      if (kind == '#') return !text.empty() && std::ranges::all_of(text, isDigit);
      return text.find('\n') == text.npos;
    }
  };
  std::string term;
  std::vector<std::string> pieces{""};
  std::vector<Value> values;
  std::size_t letters = 0;

  explicit Sentence(const std::string& term);
  // Returns an empty list if the text is another sentence.
  std::vector<std::string> valuesIn(std::string_view text) const;
};

Sentence::Sentence(const std::string& term) : term(term) {
  for (std::string_view rest = std::string_view(term).substr(group.size()); !rest.empty();) {
    const char kind = rest[0] == '{' && rest.size() > 2 && isDigit(rest[1]) ? rest[2] : ' ';
    const bool isMarked = (kind == '*' || kind == '#') && rest.substr(3).starts_with('}');
    if (isMarked || kind == '}') {
      values.push_back({std::size_t(rest[1] - '0'), kind});
      pieces.emplace_back();
      rest.remove_prefix(isMarked ? 4 : 3);
    } else {
      pieces.back() += rest[0];
      ++letters;
      rest.remove_prefix(1);
    }
  }
}

std::size_t placeOf(std::string_view piece, std::string_view text, int open) {
  std::size_t at = text.find(piece);
  if (at == text.npos) return at;
  const std::size_t end = piece.find("</color>");
  const bool endsColour = end != piece.npos && openColourTags(piece.substr(0, end)) == 0;
  while (at != text.npos && open + openColourTags(text.substr(0, at)) != int(endsColour))
    at = text.find(piece, at + 1);
  return at;
}

std::vector<std::string> Sentence::valuesIn(std::string_view text) const {
  const std::string &first = pieces.front(), &last = pieces.back();
  if (text.size() < letters || !text.starts_with(first) || !text.ends_with(last)) return {};
  text.remove_prefix(first.size());
  text.remove_suffix(last.size());
  std::vector<std::string> found;
  int open = openColourTags(first);
  for (std::size_t i = 0; i < values.size(); ++i) {
    const bool isLast = i + 1 == values.size();
    const std::size_t end = isLast ? text.size() : placeOf(pieces[i + 1], text, open);
    if (end == text.npos || !values[i].allows(text.substr(0, end))) return {};
    found.emplace_back(text.substr(0, end));
    if (isLast) break;
    open += openColourTags(text.substr(0, end + pieces[i + 1].size()));
    text.remove_prefix(end + pieces[i + 1].size());
  }
  return found;
}

// The most specific ones come first, so that general ones do not match instead.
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
    const auto [number, kind] = sentence.values[i];
    ordered[number] = kind == '*' ? inPlayersLanguage(values[i]) : values[i];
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

bool hasCyrillic(std::string_view text) { return text.find_first_of("\xD0\xD1") != text.npos; }

// Returns an empty result if there is no translation. In Russian, original Russian texts are kept,
// except for a few that have an improved version.
std::optional<std::string> translationOf(const std::string& quoted) {
  auto text = engine::texts::tryTranslate(std::string(group) + quoted);
  const bool isOriginal = engine::texts::language() == original && hasCyrillic(quoted);
  return text && isOriginal && !hasCyrillic(*text) ? std::nullopt : text;
}

// Returns an empty result if no sentence matches.
std::optional<std::string> translated(const std::string& text) {
  if (auto whole = translationOf(text)) return whole;
  static const std::vector<Sentence> sentences = readSentences();
  for (const Sentence& sentence : sentences)
    if (const auto values = sentence.valuesIn(text); !values.empty())
      if (const auto known = translationOf(sentence.term.substr(group.size())))
        return withValues(*known, sentence, values);
  return {};
}

}  // namespace

std::string inPlayersLanguage(const std::string& text) {
  const bool isEnglish = engine::texts::language() == engine::texts::languages().front();
  if (isEnglish && !hasCyrillic(text)) return text;
  if (text.size() <= longestLine)
    if (auto whole = translated(text)) return *whole;
  if (text.find('\n') == text.npos) return text;
  // Several messages, one per line.
  std::string lines;
  for (std::size_t from = 0, end; from <= text.size(); from = end + 1) {
    end = std::min(text.find('\n', from), text.size());
    if (from > 0) lines += '\n';
    lines += inPlayersLanguage(text.substr(from, end - from));
  }
  return lines;
}

std::string translatedMapText(std::string_view text, std::string_view mapId) {
  const std::string written(text);
  return engine::texts::tryTranslate("OwnMaps/" + std::string(mapId) + "/" + written)
      .value_or(written);
}

/*
 * Wraps PCRE2 regular expressions for UTF-8 text. The constructor compiles the pattern once,
 * find() runs it from a given place, and replace() calls find() repeatedly, copying the text
 * between the matches.
 */
#include "engine/storage/pattern.h"

#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <stdexcept>

namespace engine::texts {

Pattern::Pattern(const std::string& pattern, Case letters) {
  int error = 0;
  PCRE2_SIZE place = 0;
  // Letters, digits and case follow Unicode, and a dot also matches line breaks. Broken UTF-8 in a
  // searched text does not match, instead of making the search fail.
  const std::uint32_t options = PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF | PCRE2_DOTALL |
                                (letters == Case::Ignored ? PCRE2_CASELESS : 0);
  pcre2_code* code = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(pattern.data()), pattern.size(),
                                   options, &error, &place, nullptr);
  if (!code) throw std::invalid_argument("No regular expression: " + pattern);
  code_.reset(code, pcre2_code_free);
}

std::optional<Pattern::Match> Pattern::find(std::string_view text, std::size_t from) const {
  const std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> data(
      pcre2_match_data_create_from_pattern(code_.get(), nullptr), pcre2_match_data_free);
  // The whole text is passed with an offset, not a shortened view, so lookbehind and ^ still see
  // what comes before, and positions count from the start. Negative results, including errors,
  // count as no match.
  const int groups = pcre2_match(code_.get(), reinterpret_cast<PCRE2_SPTR>(text.data()),
                                 text.size(), from, 0, data.get(), nullptr);
  if (groups < 1) return {};
  const PCRE2_SIZE* ends = pcre2_get_ovector_pointer(data.get());
  Match match{ends[0], ends[1] - ends[0], {}};
  // Group 0 is the whole match. Groups after the last one that took part are missing from the
  // list: (a)|(b) gives two entries for "a" but three for "b", with an empty one in the middle.
  // The views point into the searched text, which must outlive them.
  for (int i = 0; i < groups; ++i)
    match.groups.emplace_back(ends[2 * i] == PCRE2_UNSET
                                  ? std::string_view()
                                  : text.substr(ends[2 * i], ends[2 * i + 1] - ends[2 * i]));
  return match;
}

std::string Pattern::replace(std::string_view text,
                             const std::function<std::string(const Match&)>& replacement) const {
  std::string result;
  std::size_t at = 0;
  while (const auto match = find(text, at)) {
    // An empty match would not move `at` and the loop would run forever, so replacing ends here
    // and the rest is copied.
    if (match->length == 0) break;
    result += text.substr(at, match->begin - at);
    result += replacement(*match);
    at = match->begin + match->length;
  }
  return result += text.substr(at);
}

// The replacement is inserted literally; "$1" has no special meaning.
std::string Pattern::replace(std::string_view text, const std::string& with) const {
  return replace(text, [&](const Match&) { return with; });
}

std::string Pattern::escaped(std::string_view text) {
  std::string result;
  for (const char c : text) {
    // PCRE2 takes a backslash before any ASCII character that is no letter or digit as that
    // character itself, so "a.b" becomes "a\.b". Space and # matter to patterns in extended mode.
    if (std::string_view("\\^$.|?*+()[]{}#-/ ").find(c) != std::string_view::npos) result += '\\';
    result += c;
  }
  return result;
}

}  // namespace engine::texts

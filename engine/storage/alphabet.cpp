/*
 * Turns a text into a key whose plain code point order is alphabetical: it is put in lower case,
 * Latin letters lose their marks, and some Cyrillic letters move next to their neighbours.
 */
#include "engine/storage/alphabet.h"

#include <utf8proc.h>

#include <algorithm>

#include "engine/storage/texts.h"

namespace engine::texts {

namespace {

constexpr char32_t firstBeyondLatin = 0x250;

// Cyrillic letters that Unicode places after all others, with the letter that they follow.
struct LetterBehind {
  char32_t letter, neighbour;
  std::size_t distance;
};
// The distance ranks letters behind the same neighbour: и, then і with one filler, then ї with
// two. At 0, ё sorts exactly like е.
constexpr LetterBehind lettersBehind[] = {
    {U'ґ', U'г', 1}, {U'ё', U'е', 0}, {U'є', U'е', 1}, {U'і', U'и', 1}, {U'ї', U'и', 2}};

}  // namespace

std::u32string sortingKey(std::string_view text) {
  std::u32string key;
  for (const char32_t c : characters(lower(text))) {
    const auto* own = std::ranges::find(lettersBehind, c, &LetterBehind::letter);
    if (own != std::end(lettersBehind)) {
      key += own->neighbour;
      key.append(own->distance, U'\uFFFF');
    } else if (c < firstBeyondLatin) {
      utf8proc_int32_t parts[4];
      int ignored = 0;
      // One letter can yield several, as ß gives ss. On an error the count is negative and the
      // letter is left out.
      const auto count = utf8proc_decompose_char(
          utf8proc_int32_t(c), parts, 4,
          utf8proc_option_t(UTF8PROC_DECOMPOSE | UTF8PROC_STRIPMARK | UTF8PROC_CASEFOLD), &ignored);
      for (utf8proc_ssize_t i = 0; i < count; ++i) key.push_back(char32_t(parts[i]));
    } else {
      key.push_back(c);
    }
  }
  return key;
}

}  // namespace engine::texts

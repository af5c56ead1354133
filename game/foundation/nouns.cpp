/*
 * Fits nouns and names into translated sentences by first letter, quotation marks and plural form,
 * according to the current language.
 */
#include "game/foundation/nouns.h"

#include <algorithm>
#include <cstdlib>

#include "engine/storage/split.h"

namespace {

std::size_t pluralIndex(int number) {
  const int count = std::abs(number), last = count % 10;
  const std::string& language = engine::texts::language();
  if (language != "ru" && language != "uk") return count == 1 ? 0 : 1;
  // 11 to 14 take the third form despite their last digit: 12 gives 2, while 22 gives 1 and 21
  // gives 0.
  if (last == 0 || last > 4 || count / 10 % 10 == 1) return 2;
  return last == 1 ? 0 : 1;
}

}  // namespace

std::string nameInside(const std::string& name) {
  const std::u32string letters = engine::texts::characters(name);
  if (letters.empty() || engine::texts::language() == "en") return name;
  const std::string rest = engine::texts::fromCharacters(letters.substr(1));
  if (engine::texts::lower(rest) != rest) return name;
  return nounInside(engine::texts::fromCharacters(letters.substr(0, 1))) + rest;
}

std::string quoted(const std::string& name) {
  return engine::texts::format(engine::texts::translate("UI/Words/Quoted"), {name});
}

std::string pluralForm(int number, std::string_view term) {
  const auto forms = engine::texts::split(engine::texts::translate(term), '|');
  // A term with fewer forms than the language needs uses its last one.
  return std::string(forms[std::min(pluralIndex(number), forms.size() - 1)]);
}

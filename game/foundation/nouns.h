#pragma once

#include <string>

#include "engine/storage/texts.h"

// Adapts a noun for use within a sentence: lower case, except in German.
inline std::string nounInside(const std::string& noun) {
  return engine::texts::language() == "de" ? noun : engine::texts::lower(noun);
}

// Returns the name as written after an adjective: "Проклятая булава". English and German keep the
// capital, and so do proper names, which have further capitals: "Дед Мороз".
std::string nameInside(const std::string& name);

// Returns the name between the language's quotation marks.
std::string quoted(const std::string& name);

// Returns the noun to write after a number. The term's text has forms for 1 and 2, or 1, 2 and 5:
// "gem|gems", "самоцвет|самоцвета|самоцветов".
std::string pluralForm(int number, std::string_view term);

#pragma once

#include <string>

#include "engine/storage/texts.h"

// A noun inside a sentence. German writes it as it does alone.
inline std::string nounInside(const std::string& noun) {
  return engine::texts::language() == "de" ? noun : engine::texts::lower(noun);
}

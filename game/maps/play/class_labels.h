#pragma once

#include <string>

#include "game/foundation/constants.h"

// What the heroes' classes are called in the windows of maps.
struct QD_MapCharacterClassUi {
  static std::string GetDisplayLabel(CharacterClasses cls);
  static bool IsKnownClass(CharacterClasses cls);
};

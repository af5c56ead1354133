#pragma once

#include <string>

#include "game/foundation/constants.h"

// Names of hero classes in the windows of maps.
struct QD_MapCharacterClassUi {
  static std::string GetDisplayLabel(CharacterClasses cls);
  static bool IsKnownClass(CharacterClasses cls);
};

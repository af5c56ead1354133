// The attributes of a hero: names, keys of the stored points, and effects.
#pragma once

#include <string>

#include "engine/core/types/values.h"
#include "game/foundation/constants.h"

struct AttributeKind {
  const char *term, *keyEnd;
  CharacterClasses mainOf[2];  // classes that benefit most
  std::string (*gives)(float points, bool isMain);

  bool isMainOf(CharacterClasses hero) const { return hero == mainOf[0] || hero == mainOf[1]; }
  std::string key(CharacterClasses hero) const;
};

std::string enduranceGives(float points, bool isMain);
std::string strengthGives(float points, bool isMain);
std::string agilityGives(float points, bool isMain);
std::string intelligenceGives(float points, bool isMain);

// In the order in which they are shown everywhere.
inline constexpr AttributeKind attributeKinds[] = {
    {"Characters/Stats/Stat_End",
     "_endurance",
     {CharacterClasses::WARRIOR, CharacterClasses::WARRIOR},
     enduranceGives},
    {"Characters/Stats/Stat_Str",
     "_strength",
     {CharacterClasses::BERSERKER, CharacterClasses::BERSERKER},
     strengthGives},
    {"Characters/Stats/Stat_Agl",
     "_agility",
     {CharacterClasses::ARCHER, CharacterClasses::HUNTER},
     agilityGives},
    {"Characters/Stats/Stat_Int",
     "_intelegence",
     {CharacterClasses::WIZARD, CharacterClasses::NECROM},
     intelligenceGives},
};

inline constexpr int mostAttributePoints = 50, attributePointsPerBuildingLevel = 10;
inline constexpr engine::Colour mainAttributeColour{1, 0.6f, 0, 1};

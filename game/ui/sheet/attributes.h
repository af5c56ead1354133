// The attributes of a hero: names, keys of the stored points, and effects.
#pragma once

#include <string>

#include "engine/core/types/values.h"
#include "game/foundation/constants.h"

// One row of the table below. Code that goes through the rows can show, store and explain an
// attribute without a case for each.
struct AttributeKind {
  // keyEnd is part of the stored keys. Changing it, even its spelling, would lose sight of the
  // points already stored.
  const char *term, *keyEnd;
  // Both places are compared, so an attribute with a single main class names that class twice.
  CharacterClasses mainOf[2];  // classes that benefit most
  std::string (*gives)(float points, bool isMain);

  bool isMainOf(CharacterClasses hero) const { return hero == mainOf[0] || hero == mainOf[1]; }
  std::string key(CharacterClasses hero) const;
};

// These match the type of gives. isMain is the answer of isMainOf for the hero and selects the
// higher rates.
std::string enduranceBonusText(float points, bool isMain);
std::string strengthBonusText(float points, bool isMain);
std::string agilityBonusText(float points, bool isMain);
std::string intelligenceBonusText(float points, bool isMain);

// In the order in which they are shown everywhere.
inline constexpr AttributeKind attributeKinds[] = {
    {"Characters/Stats/Stat_End",
     "_endurance",
     {CharacterClasses::WARRIOR, CharacterClasses::WARRIOR},
     enduranceBonusText},
    {"Characters/Stats/Stat_Str",
     "_strength",
     {CharacterClasses::BERSERKER, CharacterClasses::BERSERKER},
     strengthBonusText},
    {"Characters/Stats/Stat_Agl",
     "_agility",
     {CharacterClasses::ARCHER, CharacterClasses::HUNTER},
     agilityBonusText},
    {"Characters/Stats/Stat_Int",
     "_intelegence",
     {CharacterClasses::WIZARD, CharacterClasses::NECROM},
     intelligenceBonusText},
};

inline constexpr int mostAttributePoints = 50, attributePointsPerBuildingLevel = 10;
inline constexpr engine::Colour mainAttributeColour{1, 0.6f, 0, 1};

#pragma once

#include <string>

#include "engine/core/component.h"

// One of the perks that a player can choose from.
class PassiveSkillCard : public engine::Component {
 public:
  // Level 0 is "I"; beyond "V" there is none.
  static std::string GetRomanNumerals(int level) {
    constexpr const char* numerals[] = {"I", "II", "III", "IV", "V"};
    return level >= 0 && level < int(std::size(numerals)) ? numerals[level] : "";
  }
};

// The words and numbers that the lines of a skill are made of.
#pragma once

#include <string>

#include "game/skills/levels.h"

namespace skill_text {

std::string term(const std::string& name);  // a text below "Characters/SkillUpgrades/"
std::string perSecond();                    // "/s"
std::string levelTag(int lvl);              // " (lv. 3)"

// Writes values within a sentence: "3 > 4" for a skill that is learned, the first value for one
// that is not.
struct Growth {
  int lvl = 0;
  int limit = lastSkillLevel;
  bool showsNext = false;  // some text has compared two values

  struct Value {
    std::string now, next;
    bool changes = false;
    std::string sign, unit;
  };
  std::string text(const Value& value);
  std::string rising(float now, float next, const std::string& unit = "");
};

}  // namespace skill_text

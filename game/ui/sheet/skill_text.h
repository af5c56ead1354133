// Words and numbers for the lines about a skill.
#pragma once

#include <string>

#include "game/skills/levels.h"

namespace skill_text {

std::string term(const std::string& name);  // translates a term below "Characters/SkillUpgrades/"
std::string perSecond();                    // "/s"
std::string levelTag(int lvl);              // " (lv. 3)"

// Writes values within a sentence: "3 > 4" for a learnt skill, otherwise only the first value.
struct Growth {
  int lvl = 0;
  int limit = lastSkillLevel;
  bool showsNext = false;  // a text has compared two values

  struct Value {
    std::string now, next;
    bool changes = false;
    std::string sign, unit;
  };
  std::string text(const Value& value);
  std::string rising(float now, float next, const std::string& unit = "");
};

}  // namespace skill_text

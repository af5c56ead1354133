#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/foundation/constants.h"

// What a hero has done in his raid, put back when he leaves a map: that is no part of it.
// An author who tries out his map does not even keep the skill points that he has won, nor what he
// has spent them on.
class KeptRaidNumbers {
 public:
  explicit KeptRaidNumbers(CharacterClasses hero);
  ~KeptRaidNumbers();
  KeptRaidNumbers(const KeptRaidNumbers&) = delete;
  KeptRaidNumbers& operator=(const KeptRaidNumbers&) = delete;

 private:
  CharacterClasses hero_;
  std::vector<int> numbers_;
  std::map<std::string, int> points_;  // empty: he may win and spend some
};

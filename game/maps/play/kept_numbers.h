#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/foundation/constants.h"

// What a hero has done in his raid, and what the people of the camp have told him only once. It is
// put back when he leaves a map, which is no part of his raid or their story.
class KeptRaidNumbers {
 public:
  explicit KeptRaidNumbers(CharacterClasses hero);
  ~KeptRaidNumbers();
  KeptRaidNumbers(const KeptRaidNumbers&) = delete;
  KeptRaidNumbers& operator=(const KeptRaidNumbers&) = delete;

 private:
  CharacterClasses hero_;
  std::vector<int> numbers_;
  std::map<std::string, int> words_;
};

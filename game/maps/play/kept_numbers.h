#pragma once

#include <vector>

#include "game/foundation/constants.h"

// What a hero has done in his raid, put back when he leaves a map: that is no part of it.
class KeptRaidNumbers {
 public:
  explicit KeptRaidNumbers(CharacterClasses hero);
  ~KeptRaidNumbers();
  KeptRaidNumbers(const KeptRaidNumbers&) = delete;
  KeptRaidNumbers& operator=(const KeptRaidNumbers&) = delete;

 private:
  CharacterClasses hero_;
  std::vector<int> numbers_;
};

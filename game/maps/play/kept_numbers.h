#pragma once

#include <optional>
#include <vector>

#include "game/foundation/constants.h"

// What a hero has done in his raid, put back when he leaves a map: that is no part of it.
// An author who tries out his map does not even keep the skill points that he has won.
class KeptRaidNumbers {
 public:
  explicit KeptRaidNumbers(CharacterClasses hero);
  ~KeptRaidNumbers();
  KeptRaidNumbers(const KeptRaidNumbers&) = delete;
  KeptRaidNumbers& operator=(const KeptRaidNumbers&) = delete;

 private:
  CharacterClasses hero_;
  std::vector<int> numbers_;
  std::optional<int> points_;  // none: he may win some
};

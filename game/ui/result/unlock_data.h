#pragma once

// What the end of a run can present as newly unlocked: items, companion skills, tower modifiers,
// companions.
class IUnlockData {
 public:
  virtual ~IUnlockData() = default;
};

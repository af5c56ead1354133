#pragma once

// Base class of everything that the end of a run can show as newly unlocked: items, companions,
// companion skills, tower modifiers.
class IUnlockData {
 public:
  virtual ~IUnlockData() = default;
};

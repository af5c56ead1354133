#pragma once

#include "engine/core/component.h"

// A hero who fell in an earlier run. Its container holds what he wore, until somebody takes it.
class SavingObject_CharacterDeadBody : public engine::Component {
 public:
  static constexpr int startedOrder = -1;  // the container's start hides what it holds

  int charIndex = 0;  // his class

  void started() override { LoadItems(); }
  void LoadItems();

 private:
  std::string key() const;
  void forget();
};

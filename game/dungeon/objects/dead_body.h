#pragma once

#include <string>

#include "engine/core/component.h"

// A hero who fell in an earlier run. Its container holds what he wore, until somebody takes it.
class SavingObject_CharacterDeadBody : public engine::Component {
 public:
  static constexpr int startedOrder = -1;  // the container's start hides what it holds

  int charIndex = 0;  // his class

  void started() override { LoadItems(); }
  void LoadItems();
  // That a hero's gear was found; a moment later, when its things lie there.
  static void announce(const std::string& text);

 private:
  std::string key() const;
  void forget();
};

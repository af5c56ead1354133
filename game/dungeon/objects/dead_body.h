#pragma once

#include <string>

#include "engine/core/component.h"

// A hero who fell in an earlier run. The container has the hero's equipment until it is taken.
class SavingObject_CharacterDeadBody : public engine::Component {
 public:
  static constexpr int startedOrder = -1;  // before the container, which hides its loot

  int charIndex = 0;  // the hero's class

  void started() override { LoadItems(); }
  void LoadItems();
  // Shows, after a second, that a hero's equipment was found. By then, the things have dropped.
  static void announce(const std::string& text);

 private:
  std::string key() const;
  void markAsFound();
};

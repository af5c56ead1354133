#pragma once

#include "engine/core/ref.h"
#include "game/heroes/forward.h"

// Hands items that the account service granted to a hero.
class ItemsGrantApplier {
 public:
  static bool TryApplyPending(engine::Ref<Character> character);  // whether he got anything
  static void ResetDungeonSession();  // from now on the next hero can get some
};

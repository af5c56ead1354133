#pragma once

#include "engine/core/unbuilt.h"
#include "game/dungeon/usables/usable_object.h"

// A fountain that heals once.
class UO_HealMe : public IUO {
 public:
  bool used = false;

  void OnUse() override { UNBUILT(); }
  void DisableIUO() override { UNBUILT(); }
};

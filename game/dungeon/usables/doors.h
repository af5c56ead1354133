#pragma once

#include "game/dungeon/usables/usable_object.h"

// Opens and closes; some want a key.
class UO_Door : public IUO {
 public:
  bool opened = false;
  bool needKey = false;

  void OnUse() override;
};

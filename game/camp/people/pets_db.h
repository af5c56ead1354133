#pragma once

#include "engine/core/ref.h"
#include "engine/core/unbuilt.h"
#include "game/monsters/forward.h"

// The companions that a hero can own.
class PetsDB {
 public:
  static engine::Ref<MobPet> GetPet(int number) { return UNBUILT(); }  // its template, or none
};

#pragma once

#include "game/dungeon/usable_object.h"

// Belongs to a hero: another player holds the button there to revive him.
class UO_RessurectCreature : public IUOPress {
 public:
  engine::Ref<Creature> parentCreature;
};

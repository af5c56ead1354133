#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/camp/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"

// Conditions for a room, a line of dialogue or an offer.
struct HardCondition {
  std::vector<engine::Ref<SerializedVariable>> conditionVariables;
  bool conditionsMustBePerformed = true;
  std::vector<engine::Ref<MobPet>> mustHavePet;
  bool havePetInverse = false;
  std::vector<engine::Ref<SO_Item>> mustHaveItem;

  bool Check(engine::Ref<Character> character) const;
};

struct NpcCondition {
  bool merhantHasNoItems = false;

  bool Check(const NPC& npc) const;
};

#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/combat/forward.h"

// What a creature on offer can do, and what it costs.
class HiringController : public engine::Component {
 public:
  void ShowPetStats(engine::Ref<Creature> creature, bool fullHP) { UNBUILT(); }
  void ShowPetStats(engine::Ref<Creature> creature, int lvl) { UNBUILT(); }
  void UpdateBuyButtons(bool showBuyGold, bool showBuyGems) { UNBUILT(); }
};

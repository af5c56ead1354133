#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/combat/forward.h"

// A creature that a hero can hire.
class MercenaryController : public engine::Component {
 public:
  static void SetAsMercenary(engine::Ref<Creature> creature) { UNBUILT(); }
  static int GetHiringGemsPrice(engine::Ref<Creature> creature) { return UNBUILT(); }
};

#pragma once

#include "engine/core/component.h"
#include "game/combat/damage.h"
#include "game/monsters/forward.h"

// Tells every three seconds how much damage a training dummy has taken.
class DummyManager : public engine::Component {
 public:
  engine::Ref<Mob> dummyObject;  // none: the one on its own object
  float secondsTimer = 0;        // since the last report
  DamageStruct damageCounter;    // the same

  void started() override;
  void frame() override;
  void OnDamage(DamageStruct damage);
};

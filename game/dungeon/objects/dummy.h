#pragma once

#include "engine/core/component.h"
#include "game/combat/damage.h"
#include "game/monsters/forward.h"

// Reports every three seconds how much damage a training dummy has taken.
class DummyManager : public engine::Component {
 public:
  engine::Ref<Mob> dummyObject;  // empty: the one on this object
  float secondsTimer = 0;        // since the last report
  DamageStruct damageCounter;    // damage since the last report

  void started() override;
  void frame() override;
  void OnDamage(DamageStruct damage);
};

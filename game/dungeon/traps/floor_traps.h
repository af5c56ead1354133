#pragma once

#include "engine/core/values.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/constants.h"

// A place that hurts every creature in it, again and again. Creatures can carry one.
class TrapDamageContinus : public TrapObject {
 public:
  float timeCD = 0.2f;  // seconds between two hits, whoever is hit
  float damage = 0.3f;
  float currentTime = 0;  // game time of the next hit
  engine::LayerMask obstacles{1u << 8 | 1u << 21};
  c::Factions faction = c::Factions::_NoFaction;
  c::DamageTypes _damageType = c::DamageTypes::Fire;
  float myFactionDamageMod = 0.1f;          // on creatures of its own side; 0 or less spares them
  engine::Ref<engine::SceneObject> parent;  // who carries it
  float pushPower = 0;                      // away from the parent

  void triggerStayed(engine::Collider& other) override;
};

// Spikes, or the weapon of a boss: hurts whoever comes into it.
class TrapSpikesTrigger : public TrapObject {
 public:
  float damage = 1;
  bool ignoreTrapsPowerMod = false;  // neither the tower nor the depth makes it stronger

  void triggerEntered(engine::Collider& other) override;
};

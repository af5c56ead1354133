#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/combat/damage.h"
#include "game/combat/forward.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/constants.h"

// Spikes, or the weapon of a boss: hurts creatures that come into it. Clips switch it on and off.
class TrapSpikesTrigger : public TrapObject {
 public:
  // Damage
  float damage = 1;  // added to a share of the victim's health
  c::DamageTypes damageType = c::DamageTypes::Phys_slash;
  float containersDamageModifier = 1;  // damage to containers; 0: none
  int floorDmgModifierPercent = 100;   // percent of the bonus for the depth
  int floorDmgMaxDeep = 0;             // the depth where that bonus stops growing; 0: no limit
  bool ignoreTrapsPowerMod = false;    // no bonus for tower or depth
  bool damageOnlyAI = false;           // does not hurt heroes
  engine::Ref<Debuff> debuff;
  engine::Ref<Controller> ParentDamageSource;  // gets the credit for hits, and is not hurt
  DamageStruct damageStruct;                   // of the last hit

  // Rhythm
  bool animator = false;       // starts its parent's animator after a delay
  float customTimeOffset = 0;  // seconds before the animator starts; 0: random
  float customSpeed = 1;
  int customType = -1;  // the animator's "Index"; -1: 0 or 1, at random
  engine::Ref<engine::Animator> parent;

  void started() override;
  void enabled() override;
  void triggerEntered(engine::Collider& other) override;
  void StartParent();

 private:
  void startAfterRandomDelay();
  void strike(Creature& victim);
};

// Plays its attack when a creature comes near.
class StatueSpikesTrap : public engine::Component {
 public:
  float offset = 0;  // game time of the next possible attack

  void triggerEntered(engine::Collider& other) override;
};

// A place that hurts all creatures in it, again and again. Creatures can carry one.
class TrapDamageContinus : public TrapObject {
 public:
  float timeCD = 0.2f;  // seconds between two hits, for all creatures together
  float damage = 0.3f;
  float currentTime = 0;  // game time of the next hit
  engine::LayerMask obstacles{1u << 8 | 1u << 21};
  c::Factions faction = c::Factions::_NoFaction;
  c::DamageTypes _damageType = c::DamageTypes::Fire;
  float myFactionDamageMod = 0.1f;          // damage factor for its own faction; 0 or less: none
  engine::Ref<engine::SceneObject> parent;  // the creature that carries it
  float pushPower = 0;                      // away from the parent

  void enabled() override { currentTime = containersTime_ = 0; }
  void triggerStayed(engine::Collider& other) override;

 private:
  float containersTime_ = 0;  // separate, or they would take the hits of nearby creatures

  bool reaches(const engine::Collider& other) const;
  void burn(Creature& victim);
};

// A pad that gives a debuff to creatures that step on it.
class TrapDebuffOnEnter : public engine::Component {
 public:
  bool debuff_fire = false;  // sets them on fire instead
  engine::Ref<Debuff> debuff;
  float chance = 1;  // 0 to 1
  c::Factions ignoreFaction = c::Factions::_NoFaction;

  void triggerEntered(engine::Collider& other) override;
};

// Switches a trap on and off.
class TrapEnableDisable : public engine::Component {
 public:
  float firstActiveDelay = 0;  // seconds; also added twice to each phase
  float timeEnabled = 0;       // seconds that the trap is off after being on
  float timeDisabled = 0;      // seconds that the trap is on after being off
  engine::Ref<engine::SceneObject> ActivatedGo;
  float time = 0;  // game time of the next switch

  void physicsStep() override;
};

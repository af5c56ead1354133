#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/combat/damage.h"
#include "game/combat/forward.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/constants.h"

// Spikes, or the weapon of a boss: hurts whoever comes into it. Clips switch it on and off.
class TrapSpikesTrigger : public TrapObject {
 public:
  // Damage
  float damage = 1;  // on top of a share of the victim's health
  c::DamageTypes damageType = c::DamageTypes::Phys_slash;
  float containersDamageModifier = 1;  // the damage to containers; 0 spares them
  int floorDmgModifierPercent = 100;   // of what the depth adds
  int floorDmgMaxDeep = 0;             // where that stops growing; 0: nowhere
  bool ignoreTrapsPowerMod = false;    // neither the tower nor the depth makes it stronger
  bool damageOnlyAI = false;           // spares heroes
  engine::Ref<Debuff> debuff;
  engine::Ref<Controller> ParentDamageSource;  // whose hits they are; he is spared
  DamageStruct damageStruct;                   // of the last hit

  // Rhythm
  bool animator = false;       // it starts the animator above it, after a delay
  float customTimeOffset = 0;  // that delay; 0: a random one
  float customSpeed = 1;
  int customType = -1;  // the animator's "Index"; -1: 0 or 1
  engine::Ref<engine::Animator> parent;

  void started() override;
  void enabled() override;
  void triggerEntered(engine::Collider& other) override;
  void StartParent();

 private:
  void awaitRhythm();
  void strike(Creature& victim);
};

// Plays its attack when somebody comes near.
class StatueSpikesTrap : public engine::Component {
 public:
  float offset = 0;  // game time from which it can strike again

  void triggerEntered(engine::Collider& other) override;
};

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

  void enabled() override { currentTime = containersTime_ = 0; }
  void triggerStayed(engine::Collider& other) override;

 private:
  float containersTime_ = 0;  // theirs, or a jug would take the hits of whoever stands beside it

  bool reaches(const engine::Collider& other) const;
  void burn(Creature& victim);
};

// A pad that gives a debuff to whoever steps on it.
class TrapDebuffOnEnter : public engine::Component {
 public:
  bool debuff_fire = false;  // sets him on fire instead
  engine::Ref<Debuff> debuff;
  float chance = 1;  // share
  c::Factions ignoreFaction = c::Factions::_NoFaction;

  void triggerEntered(engine::Collider& other) override;
};

// Switches a trap on and off. Each time is named for the state that it follows.
class TrapEnableDisable : public engine::Component {
 public:
  float firstActiveDelay = 0;  // also makes every phase longer, by twice as much
  float timeEnabled = 0;       // seconds that it is off
  float timeDisabled = 0;      // seconds that it is on
  engine::Ref<engine::SceneObject> ActivatedGo;
  float time = 0;  // of the next switch

  void physicsStep() override;
};

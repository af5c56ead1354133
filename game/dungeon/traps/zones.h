#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/forward.h"
#include "game/dungeon/run/fixed_update.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/constants.h"
#include "game/foundation/dictionary.h"
#include "game/monsters/kinds.h"
#include "game/skills/effects/injector.h"

// A zone left by a skill: buffs for its own side, debuffs for all others. An aura belongs to the
// side of the creature that bears it.
class EffectZone : public engine::Component {
 public:
  std::vector<engine::Ref<Buff>> friendlyBuffs;
  std::vector<engine::Ref<Debuff>> debuffs;
  SerializedDictionary<BuffTypes, ConditionClass> buffConditions;  // no entry: no condition
  SerializedDictionary<DebuffTypes, ConditionClass> debuffConditions;
  bool removeOnExit = false;
  bool needBeVisible = false;  // not through walls
  bool showEffectsPopup = false;

  // State
  c::Factions parentFaction = c::Factions::Human;
  std::vector<engine::Ref<Creature>> creaturesWasGetEffect;  // once per effect
  int skillLvl = 0;
  int minLvl = 0;

  void Init(engine::Ref<Controller> source, c::Factions parentFaction, int lvl, int minLvl);
  void created() override;
  void physicsStep() override;
  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void disabled() override;  // for example, when its monster dies

 private:
  std::vector<engine::Ref<IEffect>> effectsFor(const Creature& creature) const;

  engine::Ref<Creature> bearer_;  // empty: a zone on the ground
};

// Gives a debuff to all creatures of other factions in it. If the bearer of an aura changes sides,
// for example by following a hero, so does the aura.
class DeBuffZone : public engine::Component {
 public:
  engine::Ref<Debuff> effect;
  bool removeOnExit = false;
  bool needBeVisible = false;  // not through walls
  c::Factions parentFaction = c::Factions::Human;
  std::vector<engine::Ref<Creature>> ignoreCreatures;  // and all others of their kinds

  void Init();  // makes its own copy of the effect, which can be changed
  void created() override;
  void physicsStep() override;
  void triggerEntered(engine::Collider& other) override;
  void triggerStayed(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void disabled() override;

 private:
  bool isFor(const Creature& creature) const;
  void release(const engine::Collider& other);

  engine::Ref<Creature> bearer_;                // empty: a zone on the ground
  c::Factions side_ = c::Factions::_NoFaction;  // that of the bearer
  bool helpsFriends_ = false;  // helps the bearer's friends instead of hurting enemies
};

// A zone that acts in every physics step, but only after its first visitor has come.
class VisitedZone : public engine::Component, public IFixedUpdate {
 public:
  bool _wasRegistered = false;

  void FixedUpdateFunction() override {}
  void disabled() override;

 protected:
  void wake();
};

// Gives something to the heroes in it.
class RegenZone : public VisitedZone {
 public:
  float speed = 0;  // per second
  std::vector<engine::Ref<Creature>> playerTargets;
  float _maxDistanceSqrt = 10;  // squared; creatures beyond it have left

  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void FixedUpdateFunction() override;
  void disabled() override;

 private:
  virtual void give(Creature&, float /*amount*/) {}
};

class HealthRegen : public RegenZone {
  void give(Creature& hero, float amount) override;
};

class ManaRegen : public RegenZone {
  void give(Creature& hero, float amount) override;
};

// Poisoned ground.
class PoisonOnStay : public engine::Component {
 public:
  std::vector<MobClassess> classes;  // classes of monsters that it poisons, besides heroes
  engine::Ref<Debuff> AttackDebuff;
  c::Factions exceptFaction = c::Factions::_NoFaction;

  void triggerStayed(engine::Collider& other) override;
};

// A puddle that poisons creatures standing in it.
class PoisonTrigger : public VisitedZone {
 public:
  std::vector<engine::Ref<Creature>> targets;
  std::vector<MobClassess> classes;  // classes of monsters that it poisons, besides heroes
  engine::Ref<Debuff> AttackDebuff;
  bool defaultPoison = false;  // `Init` turns it green
  bool UsePoisoning = false;
  c::Factions exceptFaction = c::Factions::_NoFaction;
  float _maxDistanceSqrt = 4;  // squared; creatures beyond it have left; 0: no limit

  void Init(bool defaultTargets);
  void AddClass(MobClassess mobClass) { classes.push_back(mobClass); }
  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void FixedUpdateFunction() override;
  void disabled() override;
};

// Pushes creatures away from its owner.
class PushOnTrigger : public engine::Component {
 public:
  engine::Ref<Controller> parentController;  // empty: away from its own centre
  float pushPower = 5;
  float containersDamage = 0;

  void created() override;
  void triggerEntered(engine::Collider& other) override;
};

// Gives an element to projectiles that fly through it, such as fire above a brazier.
class OnTriggerArrowDamageType : public engine::Component {
 public:
  c::DamageTypes damageType = c::DamageTypes::Fire;
  engine::Ref<engine::SceneObject> onActivate_go;  // shown when that happens
  bool moveOnActivate_toArrowPosition = true;
  std::vector<engine::Ref<engine::Sound>> onActivate_sfx;

  void Activate(ArrowController& arrow);
};

// Each particle of its object hurts the first creature or container that it hits, except the one
// that it comes from.
class RayParticleDamage : public TrapObject {
 public:
  c::Factions targets = c::Factions::Human;  // not read
  float damage = 0;

  void physicsStep() override;

 private:
  bool tryStrike(engine::Vec2 point);
};

// Uncovers a hidden room when a hero enters.
class HiddenZoneTrigger : public engine::Component {
 public:
  bool onlyMultiplayer = true;
  std::vector<engine::Ref<engine::Sprite>> hideZoneSprites;
  bool _wasShowed = false;

  void started() override;
  void disabled() override;
  void triggerEntered(engine::Collider& other) override;
  void putOutLamps();

 private:
  std::vector<engine::Ref<engine::SceneObject>> lamps_;  // lamps to switch on when it is uncovered
};

#pragma once

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"

class UsableObjectNetController;

class IUObject {
 public:
  virtual ~IUObject() = default;
  virtual void OnUse() = 0;
};

// What happens when a hero uses an object.
class IUO : public engine::Component, public IUObject {
 public:
  engine::Ref<UsableObject> UO;
  engine::LocalText titleLocalized;  // on the use button
  engine::Ref<UsableObjectNetController> NetController;

  // Caches
  engine::Ref<Creature> boundTarget;

  virtual engine::Ref<Creature> target() { return boundTarget; }  // the hero who can use it now
  virtual void target(engine::Ref<Creature> hero) { boundTarget = hero; }
  void OnUse() override {}
  virtual void Initialize() {}
  virtual bool Condition(engine::Ref<Creature> hero) { return true; }
  virtual float cooldownLeft() const { return 0; }    // seconds until it can be used again
  virtual bool hasPriority() const { return false; }  // offered before everything else nearby
  virtual engine::Ref<engine::Picture> icon(engine::Ref<Creature> hero) const;  // for the button
  // If the hero cannot use it now, shows why, and returns true.
  virtual bool showRefusal() { return false; }
  virtual void DisableIUO() {}
  virtual void OnEnter(engine::Ref<engine::SceneObject> hero) {}
  virtual void OnStay() {}
  virtual void StayWithoutTarget() {}
  virtual void OnExit() {}
  // For shared games: one flag that all players must know, such as a lock, and the effects of a use
  // that another game carries out.
  virtual bool sharedFlag() const { return false; }
  virtual void sharedFlag(bool) {}
  virtual void showUse() {}
  bool NetworkCondition(engine::Ref<Creature> hero);
  void physicsStep() override;
};

// For objects where the use button must be held.
class IUOPress : public IUO {
 public:
  float pressTimeRequired = 0;  // seconds
  float _pressTimer = 0;
  bool _pressed = false;

  float pressTimer() const { return _pressTimer; }
  void OnPress(bool pressed) { _pressed = pressed; }
  void ResetPress() { _pressTimer = 0; }
  void OnExit() override { _pressed = false; }
  void disabled() override { _pressed = false; }
  void physicsStep() override;
};

// What needs a rest after each use, and looks different meanwhile.
class RestingUse : public IUO {
 public:
  float timeUseOffset = 0;  // seconds of the rest
  float _time = 0;          // game time of its end
  bool used = false;

  bool Condition(engine::Ref<Creature> hero) override;
  float cooldownLeft() const override;

 protected:
  virtual void showUsed(bool isUsed) {}
  void rest();
};

// Adds to what a use does.
class IUO_Component : public engine::Component {
 public:
  virtual bool EnableChance() { return true; }
  virtual void Initialize() {}
  virtual bool Condition() { return true; }
  virtual void OnUse(engine::Ref<Character> hero) {}
};

// A person who talks or trades, and turns towards the hero.
class IUO_NPC : public IUO {
 public:
  bool useDefRotation = true;
  engine::Vec3 defaulRotation;

  // Caches
  engine::Ref<Controller> ctrl;

  void Initialize() override;
  void OnStay() override;
  void frame() override;
  void lateFrame() override;
  void RotateToInteractionTarget();
};

// Excludes its object from saves when it is disabled.
class UsableConnectionObject : public engine::Component {
 public:
  void disabled() override;
};

// An object that heroes can use from nearby. It has the area, and an `IUO` beside it the effect.
class UsableObject : public engine::Component {
 public:
  engine::Ref<engine::Picture> Icon;
  engine::Ref<engine::Sound> SFX_OnUse;
  engine::Ref<engine::Sound> SFX_OnAreaEnter;
  float sfx_onEnter_timeout = 0;
  bool AudioFromIUO = false;
  bool EDITOR_OBJECT = false;  // only a preview in the map editor
  engine::Ref<UsableObjectNetController> customUO_NetController;
  bool scenarioInteractionEnabled = true;
  engine::Event<> OnUseAction;

  // Caches
  float sft_onEnter_next = 0;
  engine::Ref<GameManager> GM;
  engine::Ref<IUO> _IUO;

  void created() override;
  void started() override;
  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void prepare();  // called before the first use, which may come from another game before `started`
  void OnUse();
  void OnUseRPC();
  void OverlapTarget();
  bool serves(engine::Ref<Creature> hero) const;  // whether it may be offered to the hero
  void offerTo(engine::Ref<Creature> hero);       // called when it is offered to the hero
  bool IsScenarioInteractionEnabled() const { return scenarioInteractionEnabled; }
  void SetScenarioInteractionEnabled(bool enabled);

 private:
  bool isPrepared_ = false;
};

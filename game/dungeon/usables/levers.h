#pragma once

#include <string>
#include <vector>

#include "game/dungeon/usables/usable_object.h"

// A lever without an effect of its own: the location's script listens to its use.
class UO_EVENT : public IUO {
 public:
  engine::Ref<engine::SceneObject> LeverAct;  // its two positions
  engine::Ref<engine::SceneObject> LeverDeact;
  bool defaultActive = false;

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
};

// A lever that switches objects: one after the other, with only one on at a time, or all at once.
class UO_Switch : public IUO {
 public:
  engine::Ref<engine::SceneObject> LeverAct;
  engine::Ref<engine::SceneObject> LeverDeact;
  std::vector<engine::Ref<engine::SceneObject>> objects;
  bool RandomDefaultIndex = false;
  bool RandomNextIndex = false;
  int index = 0;                  // of the next object to switch on; -1: none
  bool ignoreStartState = false;  // keeps the objects as they are in the template
  bool defaultActive = false;
  bool objectsQueue = true;  // false: each use toggles all of them
  bool useOnce = false;
  bool clearFloorOnActivate = false;

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
};

// Shows one object when it is ready, and another one while it rests.
class TimedUse : public RestingUse {
 public:
  engine::Ref<engine::SceneObject> disableOnUse;
  engine::Ref<engine::SceneObject> enableOnUse;

  void physicsStep() override;
  void OnUseDisable();  // also called when another player has used it

 protected:
  void showUsed(bool isUsed) override;
};

// Switches a component on for some time.
class UO_ActivateComponent : public TimedUse {
 public:
  engine::Ref<engine::Component> ActivatedComponent;
  float timeActivatedOffset = 0;  // seconds

  void OnUse() override;
  void showUse() override { OnUseDisable(); }
  void DisableComponent();
};

// Plays the clip of its object.
class UO_AnimationLegacy : public TimedUse {
 public:
  void OnUse() override;
  void showUse() override { OnUseDisable(); }
};

// Spawns a thing or a monster.
class UO_SpawnObject : public TimedUse {
 public:
  std::vector<engine::Ref<engine::SceneObject>> SpawnedTemplates;
  engine::Ref<engine::SceneObject> SpawnObjectPosition;
  bool RandomObject = false;  // false: always the second one, if there are several
  int mobLvlMod = 0;

  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
  void OnUseRPC();
  void DisableIUO() override;  // for saves: marks it as used

 private:
  engine::Vec2 freeSpawnPlace() const;
};

// The hero performs a short scene with it, such as stroking an animal, and a message follows.
class UO_AnimationContext : public IUO {
 public:
  std::string anim_bool_onStay_self;      // set while a hero is near
  std::string anim_trigger_onUse_target;  // for the hero's animator
  engine::Ref<engine::Animator> anim_self;
  engine::Ref<engine::Animator> anim_target;  // empty: the hero's
  bool rotateToTarget = false;
  bool rotateTargetToMe = false;
  engine::Vec2 targetOffset;  // where the hero is moved to; 0: nowhere
  engine::Ref<Controller> ctrl;
  engine::LocalText message_onUse;  // {NAME} is the creature of `ctrl`
  float message_delay = 2;          // seconds
  float message_showTime = 3;
  engine::Ref<engine::SceneObject> template_particles_onShowMessage;
  engine::Ref<engine::Sound> sfx_onShowMessage;
  bool routineActive = false;  // a message is about to appear
  engine::Vec3 defaulRotation;

  void Initialize() override;
  void physicsStep() override;
  void OnUse() override;
  engine::Routine ShowMessageRoutine();
};

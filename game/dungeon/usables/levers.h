#pragma once

#include <string>
#include <vector>

#include "game/dungeon/usables/usable_object.h"

// A lever that does nothing itself: the script of its place listens to the use.
class UO_EVENT : public IUO {
 public:
  engine::Ref<engine::SceneObject> LeverAct;  // its two positions
  engine::Ref<engine::SceneObject> LeverDeact;
  bool defaultActive = false;

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
};

// A lever that switches objects: one after the other, or all at once.
class UO_Switch : public IUO {
 public:
  engine::Ref<engine::SceneObject> LeverAct;
  engine::Ref<engine::SceneObject> LeverDeact;
  std::vector<engine::Ref<engine::SceneObject>> objects;
  bool RandomDefaultIndex = false;
  bool RandomNextIndex = false;
  int index = 0;                  // of the object that the next use switches on; -1: none
  bool ignoreStartState = false;  // the objects begin as they were authored
  bool defaultActive = false;
  bool objectsQueue = true;  // off: a use flips them all
  bool useOnce = false;
  bool clearFloorOnActivate = false;

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
};

// Shows by one object that it rests.
class TimedUse : public RestingUse {
 public:
  engine::Ref<engine::SceneObject> disableOnUse;
  engine::Ref<engine::SceneObject> enableOnUse;

  void physicsStep() override;
  void OnUseDisable();  // also what peers do who only hear of the use

 protected:
  void showUsed(bool isUsed) override;
};

// Switches a component on for a while.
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

// Makes a thing or a monster.
class UO_SpawnObject : public TimedUse {
 public:
  std::vector<engine::Ref<engine::SceneObject>> SpawnedTemplates;
  engine::Ref<engine::SceneObject> SpawnObjectPosition;
  bool RandomObject = false;  // off: always the second of several
  int mobLvlMod = 0;

  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
  void OnUseRPC();
  void DisableIUO() override;  // a save tells that it was used

 private:
  engine::Vec2 wayOut() const;
};

// Lets the hero act a little scene with it, such as stroking an animal, and tells of it.
class UO_AnimationContext : public IUO {
 public:
  std::string anim_bool_onStay_self;      // set while a hero stands here
  std::string anim_trigger_onUse_target;  // of the hero
  engine::Ref<engine::Animator> anim_self;
  engine::Ref<engine::Animator> anim_target;  // none: the hero's
  bool rotateToTarget = false;
  bool rotateTargetToMe = false;
  engine::Vec2 targetOffset;  // where the hero is put; zero: he stays
  engine::Ref<Controller> ctrl;
  engine::LocalText message_onUse;  // {NAME}: of ctrl's creature
  float message_delay = 2;          // seconds
  float message_showTime = 3;
  engine::Ref<engine::SceneObject> template_particles_onShowMessage;
  engine::Ref<engine::Sound> sfx_onShowMessage;
  bool routineActive = false;  // a message is on its way
  engine::Vec3 defaulRotation;

  void Initialize() override;
  void physicsStep() override;
  void OnUse() override;
  engine::Routine ShowMessageRoutine();
};

#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"
#include "game/monsters/kinds.h"

// Base class of abilities that a creature has as components.
class AI_Tag : public engine::Component {
 public:
  engine::Ref<AIController> _aiController;
  BEHAVIORS_INVOKABLE _beh = BEHAVIORS_INVOKABLE::_DEF;
  int value = 0;  // meaning depends on the ability

  BEHAVIORS_INVOKABLE GetBehavior() const { return _beh; }
  virtual void Initialize(engine::Ref<AIController> aiController) { _aiController = aiController; }
  virtual void Invoke() {}
  virtual bool IsActive() { return true; }

  // Asked by the controller in each step
  virtual bool ShouldIgnorePursuitDistanceLimit() { return false; }
  virtual bool ShouldSuppressNoTargetMidRangeFreeze() { return false; }
  virtual bool leadsPastEnemies() { return false; }  // ignores enemies while leading the creature
};

bool anyAddOn(const AIController& ai, bool (AI_Tag::*question)());

// Armour that lets `value` percent of each hit through, and breaks after `_armorHits` hits.
class AI_DestroyableArmor : public AI_Tag {
 public:
  engine::Ref<engine::SceneObject> _reactionPart;  // shakes when hit; hidden once broken
  float _shakeTime = 0.3f;
  float _shakePower = 0.3f;
  engine::Ref<engine::SceneObject> _particlesOnDestroyArmor;
  std::vector<engine::Ref<engine::Sound>> _sfxOnDamage;
  engine::Ref<engine::Sound> _sfxOnDestroyArmor;
  int _armorHits = 12;  // hits left until it breaks
  engine::Ref<Debuff> _effectWhileArmorActive;

  AI_DestroyableArmor() { _beh = BEHAVIORS_INVOKABLE::DESTROYABLE_ARMOR; }
  void Initialize(engine::Ref<AIController> aiController) override;
  bool IsActive() override { return _armorHits > 0; }
  void Invoke() override;

 private:
  void rattle();
  engine::Routine shake();

  engine::RoutineHandle shaking_;
  engine::Vec2 rest_;  // normal position of `_reactionPart`
};

// A stomp that raises dust, shakes the camera, and hurts and pushes everyone nearby.
class AI_ShakeScene : public AI_Tag {
 public:
  engine::Ref<engine::SceneObject> _dustTemplate;
  float _dustRange = 1;
  // Where the dust rises and the push comes from. In local coordinates: x is forward, y is left.
  // For the area that is hit, it grows with the creature.
  engine::Vec2 _dustOffsetLocal;
  int _dustMin = 3;
  int _dustMax = 5;  // exclusive, unless equal to the minimum
  float _shakePower = 0.2f;
  float _shakeTime = 0.2f;
  float _shakeMaxDistanceSqrt = 25;  // squared distance
  bool _damageIgnoreFaction = false;
  float _damageRange = 0;
  float _damagePercent = 1;  // factor on the creature's damage
  float _pushPower = 1;
  std::vector<engine::Ref<engine::Sound>> _sfx_onShake;

  AI_ShakeScene() { _beh = BEHAVIORS_INVOKABLE::SHAKE_AND_DUST; }
  void AnimatorEvent() { Invoke(); }
  void Invoke() override;
  engine::Vec2 centre() const;  // of the area that is hit

 private:
  engine::Vec2 offset() const;
  engine::Routine raiseDust(int puffs);
  void hit(const engine::Collider& thing);
};

// A roar that calls allies into the fight and makes everyone nearby flinch.
class AI_RoarCallAllies : public AI_Tag {
 public:
  engine::Ref<engine::SceneObject> template_roarParticles;
  engine::Vec2 offset_roarParticles;
  float callRange = 5;
  bool ignoreWalls = false;
  engine::Ref<Buff> addBuffAllies;
  engine::Ref<Debuff> addDebuffEnemies;
  float shakePower = 0.25f;
  float shakeTime = 0.2f;
  float shakeDistance = 30;  // squared
  engine::Ref<engine::Sound> sfx_roar;

  void CallAllies();
  void ShakeScene();

 private:
  void affect(Creature& listener);
};

// Makes the creature sleep until it has its first target. It only notices enemies very close by.
class AI_Sleeping : public AI_Tag {
 public:
  engine::Ref<RangeTrigger> rangeZone;
  engine::Ref<engine::SceneObject> go_audioSource;  // active while it sleeps
  float defRangeZone = 0;                           // radius of the zone when awake

  AI_Sleeping() { _beh = BEHAVIORS_INVOKABLE::SLEEPING; }
  void Initialize(engine::Ref<AIController> aiController) override;
  void Invoke() override;

 private:
  engine::Routine sleep();
  void setAsleep(bool isAsleep);
};

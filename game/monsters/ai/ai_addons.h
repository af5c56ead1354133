#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"
#include "game/monsters/kinds.h"

// Base of the abilities that a creature gets by carrying a component.
class AI_Tag : public engine::Component {
 public:
  engine::Ref<AIController> _aiController;
  BEHAVIORS_INVOKABLE _beh = BEHAVIORS_INVOKABLE::_DEF;
  int value = 0;  // for the ability's own use

  BEHAVIORS_INVOKABLE GetBehavior() const { return _beh; }
  virtual void Initialize(engine::Ref<AIController> aiController) { _aiController = aiController; }
  virtual void Invoke() {}
  virtual bool IsActive() { return true; }

  // What the controller asks in each of its steps
  virtual bool ShouldIgnorePursuitDistanceLimit() { return false; }
  virtual bool ShouldSuppressNoTargetMidRangeFreeze() { return false; }
  virtual bool leadsPastEnemies() { return false; }  // it neither chases them nor gives ground
};

bool anyAddOn(const AIController& ai, bool (AI_Tag::*question)());

// Plates that let `value` percent of each hit through, until they break.
class AI_DestroyableArmor : public AI_Tag {
 public:
  engine::Ref<engine::SceneObject> _reactionPart;  // shakes at each hit, and goes with the last
  float _shakeTime = 0.3f;
  float _shakePower = 0.3f;
  engine::Ref<engine::SceneObject> _particlesOnDestroyArmor;
  std::vector<engine::Ref<engine::Sound>> _sfxOnDamage;
  engine::Ref<engine::Sound> _sfxOnDestroyArmor;
  int _armorHits = 12;  // that it still bears
  engine::Ref<Debuff> _effectWhileArmorActive;

  AI_DestroyableArmor() { _beh = BEHAVIORS_INVOKABLE::DESTROYABLE_ARMOR; }
  void Initialize(engine::Ref<AIController> aiController) override;
  bool IsActive() override { return _armorHits > 0; }
  void Invoke() override;

 private:
  void rattle();
  engine::Routine shake();

  engine::RoutineHandle shaking_;
  engine::Vec2 rest_;  // of the part
};

// A stomp: it raises dust, shakes the picture, and hurts and pushes those who stand near.
class AI_ShakeScene : public AI_Tag {
 public:
  engine::Ref<engine::SceneObject> _dustTemplate;
  float _dustRange = 1;
  engine::Vec2 _dustOffsetLocal;  // ahead and to the left
  int _dustMin = 3;
  int _dustMax = 5;  // excluded, unless both are equal
  float _shakePower = 0.2f;
  float _shakeTime = 0.2f;
  float _shakeMaxDistanceSqrt = 25;  // squared
  bool _damageIgnoreFaction = false;
  float _damageRange = 0;
  float _damagePercent = 1;  // factor on the creature's damage
  float _pushPower = 1;
  std::vector<engine::Ref<engine::Sound>> _sfx_onShake;

  AI_ShakeScene() { _beh = BEHAVIORS_INVOKABLE::SHAKE_AND_DUST; }
  void AnimatorEvent() { Invoke(); }
  void Invoke() override;
  engine::Vec2 centre() const;  // of the ground that it strikes

 private:
  engine::Vec2 offset() const;
  engine::Routine raiseDust(int puffs);
  void hit(const engine::Collider& thing);
};

// A roar: its own side joins the fight, and all who hear it flinch.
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
  void reach(Creature& listener);
};

// Sleeps, and notices only those who come very near, until it has its first target.
class AI_Sleeping : public AI_Tag {
 public:
  engine::Ref<RangeTrigger> rangeZone;
  engine::Ref<engine::SceneObject> go_audioSource;  // on while it sleeps
  float defRangeZone = 0;                           // the zone's radius when it is awake

  AI_Sleeping() { _beh = BEHAVIORS_INVOKABLE::SLEEPING; }
  void Initialize(engine::Ref<AIController> aiController) override;
  void Invoke() override;

 private:
  engine::Routine sleep();
  void setAsleep(bool isAsleep);
};

#pragma once

#include "engine/core/component.h"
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
};

// Eats what heroes drop, and becomes their friend for it.
class AI_DropItemFriend : public AI_Tag {
 public:
  // Walks to food or eats it. False: it has none. The distance is squared, to its target.
  bool goForFood(float distance);
};

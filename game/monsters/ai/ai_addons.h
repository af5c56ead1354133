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

  // What the controller asks in each of its steps. The distance is squared, to the target.
  virtual bool TakesStep(float /*distance*/) { return false; }  // it acted in place of the AI
  virtual bool ShouldIgnorePursuitDistanceLimit() { return false; }
  virtual bool ShouldSuppressNoTargetMidRangeFreeze() { return false; }
};

#pragma once

#include "engine/animation/animator.h"

// States of bosses' animators.

// The boss cannot walk or turn.
class MB_Staing : public engine::StateBehaviour {
 public:
  bool lockOnUpdate = false;  // again in each frame, even if something else releases it
  bool usePathfinder = true;  // stops its path agent instead of its controller
  bool useOnEnter = true, useOnExit = true;

  void entered(engine::Animator&) override;
  void frame(engine::Animator&) override;
  void left(engine::Animator&) override;

 private:
  void hold(engine::Animator& animator, bool isHeld) const;
};

// A charge that ends at any obstacle.
class MB_StaingRunAttack : public MB_Staing {
 public:
  bool ready = false;  // it has hit an obstacle

  void entered(engine::Animator&) override;
  void frame(engine::Animator&) override;
  void left(engine::Animator&) override;
};

// Ends the Butcher's entrance.
class MB_StartFight : public engine::StateBehaviour {
 public:
  void left(engine::Animator&) override;
};

// The Zombie Guardian throws his spear or takes it back.
class MB_ZG_ThrowSpear : public engine::StateBehaviour {
 public:
  NESTED_ENUM(events, throwSpear = 0, getSpear = 1)
  events Evnt = events::throwSpear;

  void entered(engine::Animator&) override;
};

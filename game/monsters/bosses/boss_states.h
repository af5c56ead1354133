#pragma once

#include "engine/animation/animator.h"

// What states of animators do to the bosses that are in them.

// It neither walks nor turns.
class MB_Staing : public engine::StateBehaviour {
 public:
  bool lockOnUpdate = false;  // again in every frame, whatever has freed it
  bool usePathfinder = true;  // its agent is stopped, not its controller
  bool useOnEnter = true, useOnExit = true;

  void entered(engine::Animator&) override;
  void frame(engine::Animator&) override;
  void left(engine::Animator&) override;

 private:
  void hold(engine::Animator& animator, bool isHeld) const;
};

// A charge, which ends at whatever stands in its way.
class MB_StaingRunAttack : public MB_Staing {
 public:
  bool ready = false;  // it has run into something

  void entered(engine::Animator&) override;
  void frame(engine::Animator&) override;
  void left(engine::Animator&) override;
};

// Ends the butcher's entrance.
class MB_StartFight : public engine::StateBehaviour {
 public:
  void left(engine::Animator&) override;
};

// The zombie guardian throws his spear, or takes it back.
class MB_ZG_ThrowSpear : public engine::StateBehaviour {
 public:
  NESTED_ENUM(events, throwSpear = 0, getSpear = 1)
  events Evnt = events::throwSpear;

  void entered(engine::Animator&) override;
};

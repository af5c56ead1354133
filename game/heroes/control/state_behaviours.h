#pragma once

#include <optional>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/core/types/values.h"
#include "game/combat/forward.h"

// Effects of animator states on creatures.

// Hits do not interrupt the creature.
class HyperArmor : public engine::StateBehaviour {
 public:
  bool useOnEnter = true, useOnExit = true;

  void entered(engine::Animator&) override;
  void left(engine::Animator&) override;
};

// The creature is invulnerable at the start of the state.
class ImmortalFrames : public engine::StateBehaviour {
 public:
  float normalizedEnd = 0.5f;  // share of the state
  float duration = 0;          // seconds; above 0: used instead of the share

  void entered(engine::Animator&) override;
  void frame(engine::Animator&) override;
  void left(engine::Animator&) override;

 private:
  void end();

  engine::Ref<Creature> _creature;
  bool _active = false;
  float _endTime = 0;
};

// The clip moves the creature, which cannot walk meanwhile. Walls stop it.
class LockMove : public engine::StateBehaviour {
 public:
  bool changeBodyType = false;  // keeps the creature in place
  bool damageOnCollisionEnter = false;
  bool freezeConstraints = false;
  bool lockRotation = true;
  bool disableOnExit = true;               // false: LockMoveDisable must end it
  bool autoCheckObstaclesTeleport = true;  // moves it back from behind walls
  bool stopOnObstacles = false;
  float overlapRange = 0;

  void entered(engine::Animator&) override;
  bool takeMovement(engine::Animator&, engine::Vec2 step) override;
  void left(engine::Animator&) override;

 private:
  struct Freeze {
    bool position, rotation;
  };
  struct Way {
    engine::Vec2 end;
    engine::Ref<engine::Collider> obstacle;  // empty: nothing was in the way
  };
  Way ClampMovement(engine::SceneObject& object, engine::Vec2 from, engine::Vec2 step);
  void meetWall(engine::SceneObject& object, const Way& way);
  void touchNeighbours(engine::SceneObject& object, bool counts);  // each only once
  void freeze(engine::Body& body);
  void thaw(engine::Body& body);
  void returnFromBehindWalls(engine::SceneObject& object);

  engine::Vec2 oldPosition;  // last free position
  std::optional<Freeze> defConst;
  std::vector<engine::Ref<engine::SceneObject>> touched;  // during this state
  float carried = 0;                                      // distance moved, in cells
};

// Not used: LockMove ends by itself. Ends a LockMove that was not ended by its state.
class LockMoveDisable : public engine::StateBehaviour {
 public:
  bool changeBodyType = false;

  void entered(engine::Animator&) override;
};

// The creature walks slowly and starts no other attack.
class MovementSlowdown : public engine::StateBehaviour {
 public:
  float speedModOnEnter = 0.3f;

  void entered(engine::Animator&) override;
  void left(engine::Animator&) override;
};

// Deactivates a window after it has closed.
class DisableOnExit : public engine::StateBehaviour {
 public:
  void left(engine::Animator&) override;
};

// Ends a hero's skill after its animation, even if that was interrupted.
class Skill_OnExit : public engine::StateBehaviour {
 public:
  bool needReset = false;  // the state has been left before

  void entered(engine::Animator&) override;
  void left(engine::Animator&) override { needReset = true; }
};

#pragma once

#include <optional>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/core/types/values.h"
#include "game/combat/forward.h"

// What states of animators do to the creatures that are in them.

// Hits do not interrupt it.
class HyperArmor : public engine::StateBehaviour {
 public:
  bool useOnEnter = true, useOnExit = true;

  void entered(engine::Animator&) override;
  void left(engine::Animator&) override;
};

// Nothing hurts it at the beginning of the state.
class ImmortalFrames : public engine::StateBehaviour {
 public:
  float normalizedEnd = 0.5f;  // share of the state
  float duration = 0;          // seconds; above 0: in place of the share

  void entered(engine::Animator&) override;
  void frame(engine::Animator&) override;
  void left(engine::Animator&) override;

 private:
  void end();

  engine::Ref<Creature> _creature;
  bool _active = false;
  float _endTime = 0;
};

// The movement carries it, not its feet; walls stop it.
class LockMove : public engine::StateBehaviour {
 public:
  bool changeBodyType = false;  // nothing pushes it, and it stays where it is
  bool damageOnCollisionEnter = false;
  bool freezeConstraints = false;
  bool lockRotation = true;
  bool disableOnExit = true;  // it is free again at the end, not only in a LockMoveDisable state
  bool autoCheckObstaclesTeleport = true;  // back from behind a wall
  bool stopOnObstacles = false;
  float overlapRange = 0;

  void entered(engine::Animator&) override;
  bool moves(engine::Animator&, engine::Vec2 step) override;
  void left(engine::Animator&) override;

 private:
  struct Freeze {
    bool position, rotation;
  };
  struct Way {
    engine::Vec2 end;
    engine::Ref<engine::Collider> obstacle;  // none: nothing cut it short
  };
  Way ClampMovement(engine::SceneObject& object, engine::Vec2 from, engine::Vec2 step);
  void meetWall(engine::SceneObject& object, const Way& way);
  void touchThoseBeside(engine::SceneObject& object, bool counts);  // each once
  void freeze(engine::Body& body);
  void thaw(engine::Body& body);
  void returnFromBehindWalls(engine::SceneObject& object);

  engine::Vec2 oldPosition;  // on free ground
  std::optional<Freeze> defConst;
  std::vector<engine::Ref<engine::SceneObject>> touched;  // in this state
  float carried = 0;                                      // how far, in cells
};

// Not used: LockMove lets go by itself. Ends a lock that its own state has left in place.
class LockMoveDisable : public engine::StateBehaviour {
 public:
  bool changeBodyType = false;

  void entered(engine::Animator&) override;
};

// It walks slowly and begins no other attack.
class MovementSlowdown : public engine::StateBehaviour {
 public:
  float speedModOnEnter = 0.3f;

  void entered(engine::Animator&) override;
  void left(engine::Animator&) override;
};

// Switches a window off once it has closed.
class DisableOnExit : public engine::StateBehaviour {
 public:
  void left(engine::Animator&) override;
};

// Ends a hero's skill when its movement is over, however it ended.
class Skill_OnExit : public engine::StateBehaviour {
 public:
  bool needReset = false;  // the state has been left before

  void entered(engine::Animator&) override;
  void left(engine::Animator&) override { needReset = true; }
};

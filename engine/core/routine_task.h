#pragma once

#include "engine/core/component.h"

namespace engine {

struct RoutineTask : std::enable_shared_from_this<RoutineTask> {
  Component* owner = nullptr;
  RoutineTask *previous = nullptr, *next = nullptr;  // of the same owner
  std::shared_ptr<RoutineTask> self;                 // keeps the task alive until it has ended
  Routine::Frame outermost, innermost;
  bool running = false;  // its code is on the stack
  bool stopped = false;  // while running: it will end at its next wait
  bool over = false;

  static RoutineHandle start(Component& owner, Routine routine);
  static void stop(const RoutineHandle& handle);
  static void stopAll(Component& owner);

  void resume();
  void end();

  // Resume waiting routines, at these points of a frame.
  static void afterFrameCallbacks();
  static void afterPhysicsStep();
  static void afterDrawing();
  static void forgetAll();
};

}  // namespace engine

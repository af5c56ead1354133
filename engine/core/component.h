#pragma once

#include "engine/core/object.h"
#include "engine/core/routine.h"

namespace engine {

enum class Clock : int { Game, Real };

// A part of a scene object. The engine calls those of its callbacks that a class overrides. An
// exception that leaves one is logged, and the game continues.
//
// Callbacks run in the order of these numbers, which a class can declare as `static constexpr int`:
// `createdOrder` (1 for the services of a game, 4 by default), `startedOrder` (0 by default), and
// `frameOrder` for those of each frame and physics step (createdOrder by default).
class Component : public Object {
 public:
  SceneObject& object() const { return *object_; }

  bool isEnabled() const { return enabled_; }
  void setEnabled(bool on);
  // Whether the component is enabled and its object is active in the hierarchy.
  bool isActiveAndEnabled() const;

  // Callbacks
  virtual void created() {}
  virtual void enabled() {}
  virtual void started() {}
  virtual void frame() {}
  virtual void lateFrame() {}
  virtual void physicsStep() {}
  virtual void disabled() {}
  virtual void destroyed() {}
  virtual void triggerEntered(Collider&) {}
  virtual void triggerStayed(Collider&) {}
  virtual void triggerLeft(Collider&) {}
  virtual void contactBegan(Collider&) {}
  virtual void focusChanged(bool /*hasFocus*/) {}
  virtual void quitting() {}
  virtual void resized() {}   // the object's UI rectangle has changed size
  virtual void attached() {}  // added to an object, even in a template; for engine classes only

  // Routines run until their first wait inside `start`. They end when the component is destroyed or
  // its object becomes inactive.
  RoutineHandle start(Routine routine);
  void stop(const RoutineHandle& routine);
  void stopAllRoutines();

  // Calls a function after a delay, never inside `later` itself, and even if the object is inactive
  // by then. The key is for `cancel` and `isWaiting`.
  void later(std::string key, double seconds, std::function<void()> function,
             Clock clock = Clock::Game);
  void cancel(std::string_view key);
  bool isWaiting(std::string_view key) const;

  // Same as object().get<T>().
  template <class T>
  Ref<T> get() const;

 private:
  friend class SceneObject;
  friend struct Lifecycle;
  friend struct TreeBuilder;

  friend struct RoutineTask;

  SceneObject* object_ = nullptr;
  RoutineTask* routines_ = nullptr;  // head of the list of those running
  std::uint32_t place_ = 0;          // index in the list of its class
  bool enabled_ = true;
  std::uint8_t stage_ = 0;  // flags of Lifecycle::Stage
};

}  // namespace engine

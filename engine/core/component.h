#pragma once

#include "engine/core/object.h"
#include "engine/core/routine.h"

namespace engine {

enum class Clock : int { Game, Real };

// A part of a scene object. The engine calls those of its callbacks that a class overrides; an
// exception that leaves one is logged, and the game goes on.
//
// A class can order its callbacks among others by `static constexpr int createdOrder` (the
// services of a game are first, 1; ordinary classes are 4), `startedOrder` (ordinary: 0) and
// `frameOrder`, for those of each frame and step (ordinary: as createdOrder).
class Component : public Object {
 public:
  SceneObject& object() const { return *object_; }

  bool isEnabled() const { return enabled_; }
  void setEnabled(bool on);
  // Switched on itself, on an object that is active in the hierarchy.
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
  virtual void resized() {}   // the object's own UI rectangle has another size
  virtual void attached() {}  // the object has it now, perhaps in a template: for the engine's own

  // Routines. They end with the component, and when its object is switched off in the hierarchy.
  // The first stretch runs inside the call.
  RoutineHandle start(Routine routine);
  void stop(const RoutineHandle& routine);
  void stopAllRoutines();

  // Calls a function later, never inside this call, even when the object is switched off by then.
  // The key names it for cancelling.
  void later(std::string key, double seconds, std::function<void()> function,
             Clock clock = Clock::Game);
  void cancel(std::string_view key);
  bool isWaiting(std::string_view key) const;

  // Of the object: see SceneObject.
  template <class T>
  Ref<T> get() const;

 private:
  friend class SceneObject;
  friend struct Lifecycle;
  friend struct TreeBuilder;

  friend struct RoutineTask;

  SceneObject* object_ = nullptr;
  RoutineTask* routines_ = nullptr;  // the first of those that it runs
  std::uint32_t place_ = 0;          // in the list of its class
  bool enabled_ = true;
  std::uint8_t stage_ = 0;  // how far its callbacks have come: see lifecycle.h
};

}  // namespace engine

#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "engine/core/event.h"

namespace engine {

// A started routine, together with those it awaits.
struct RoutineTask;

// A coroutine that can wait for frames, seconds, conditions and other routines. It does nothing
// until a component starts it or another routine awaits it. Pass parameters by value.
class Routine {
 public:
  struct promise_type {
    std::coroutine_handle<promise_type> parent;  // null in the outermost
    RoutineTask* task = nullptr;
    std::exception_ptr exception;

    Routine get_return_object() {
      return Routine(std::coroutine_handle<promise_type>::from_promise(*this));
    }
    std::suspend_always initial_suspend() noexcept { return {}; }
    struct Finish {
      bool await_ready() noexcept { return false; }
      std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept;
      void await_resume() noexcept {}
    };
    Finish final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { exception = std::current_exception(); }
  };
  using Frame = std::coroutine_handle<promise_type>;

  Routine() = default;
  Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, {})) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(frame_, other.frame_);
    return *this;
  }
  ~Routine() {
    if (frame_) frame_.destroy();
  }

  // Awaiting a routine runs it as a part of the caller, which also gets its exceptions.
  struct Child {
    Frame frame;
    bool await_ready() const { return !frame; }
    std::coroutine_handle<> await_suspend(Frame parent);
    void await_resume();
    Child(Frame frame) : frame(frame) {}
    Child(const Child&) = delete;
    ~Child() {
      if (frame) frame.destroy();
    }
  };
  Child operator co_await() && { return Child(std::exchange(frame_, {})); }

  Frame release() { return std::exchange(frame_, {}); }

 private:
  explicit Routine(Frame frame) : frame_(frame) {}
  Frame frame_;
};

// Identifies a started routine, and can be kept after the routine has ended.
class RoutineHandle {
 public:
  bool running() const;
  explicit operator bool() const { return running(); }
  friend bool operator==(const RoutineHandle& a, const RoutineHandle& b) {
    return !a.task_.owner_before(b.task_) && !b.task_.owner_before(a.task_);
  }

 private:
  friend struct RoutineTask;
  friend class Component;
  friend struct Wait;
  std::weak_ptr<RoutineTask> task_;
};

// What a routine can wait for: `co_await seconds(0.5f);`
struct Wait {
  enum class For {
    Frame,
    GameFrame,
    FrameEnd,
    PhysicsStep,
    Seconds,
    RealSeconds,
    Condition,
    Routine
  };
  For what = For::Frame;
  double amount = 0;
  std::function<bool()> condition = {};
  RoutineHandle routine = {};
  std::exception_ptr error = {};  // thrown by the condition

  bool await_ready() const;
  void await_suspend(Routine::Frame frame);
  void await_resume() const {
    if (error) std::rethrow_exception(error);
  }
};

inline Wait nextFrame() { return {}; }
// Like nextFrame, but waits while the game is paused.
inline Wait nextGameFrame() { return {Wait::For::GameFrame}; }
// Until after layout and drawing.
inline Wait frameEnd() { return {Wait::For::FrameEnd}; }
inline Wait nextPhysicsStep() { return {Wait::For::PhysicsStep}; }
// Game time. Zero still waits for the next frame.
inline Wait seconds(double amount) { return {Wait::For::Seconds, amount}; }
inline Wait realSeconds(double amount) { return {Wait::For::RealSeconds, amount}; }
inline Wait until(std::function<bool()> condition) {
  return {Wait::For::Condition, 0, std::move(condition)};
}
// Until a started routine has finished, failed or been stopped.
inline Wait ended(RoutineHandle routine) { return {Wait::For::Routine, 0, {}, std::move(routine)}; }

// Runs a function whenever a routine ends: normally, when stopped, or by an exception.
template <class F>
struct OnExit {
  F function;
  explicit OnExit(F f) : function(std::move(f)) {}
  OnExit(const OnExit&) = delete;
  ~OnExit() { guarded("clean-up of a routine", nullptr, function); }
};

}  // namespace engine

#include "engine/core/routine.h"

#include "engine/core/clock.h"
#include "engine/core/routine_task.h"
#include "engine/core/time.h"
#include "engine/scene/lifecycle.h"

namespace engine {

namespace {

// Holds the task until the wait is over, even if the task has ended: such entries are skipped.
struct Waiting {
  std::shared_ptr<RoutineTask> task;
  Wait* wait;  // part of the waiting routine's frame
  Wait::For what;
  double due;  // in seconds of the clock that it waits for
  int since;   // number of the frame or physics step in which the wait began
};

std::vector<Waiting> frameWaits, stepWaits, drawingWaits;
std::vector<Waiting> routineWaits;  // only checked when a routine has ended
bool anyEnded = false;

bool conditionHolds(Wait& wait) {
  try {
    return !wait.condition || wait.condition();
  } catch (...) {
    wait.error = std::current_exception();  // rethrown inside the routine
    return true;
  }
}

// Waits for frames, seconds and conditions never end in the frame in which they began: a loop that
// waits 0 seconds would not end.
bool isDue(const Waiting& w) {
  const ClockState& c = clockState;
  switch (w.what) {
    case Wait::For::PhysicsStep:
      return c.steps > w.since;
    case Wait::For::FrameEnd:
      return true;
    case Wait::For::Frame:
      return c.frame > w.since;
    case Wait::For::GameFrame:
      return c.frame > w.since && c.scale != 0;
    case Wait::For::Seconds:
      return c.frame > w.since && c.scale != 0 && c.now + roundingError >= w.due;
    case Wait::For::RealSeconds:
      return c.frame > w.since && c.unscaledNow + roundingError >= w.due;
    case Wait::For::Condition:
      return c.frame > w.since && conditionHolds(*w.wait);
    case Wait::For::Routine:
      return !w.wait->routine.running();
  }
  return false;
}

// Resumes the waits that are due, but none that are added meanwhile. The others keep their order.
void resumeDue(std::vector<Waiting>& list) {
  std::size_t count = list.size(), kept = 0;
  for (std::size_t i = 0; i < count; ++i) {
    if (list[i].task->over) continue;
    // Routines of a destroyed object stand still, because it may yet be revived.
    if (!list[i].task->owner->isGone() && isDue(list[i])) {
      std::shared_ptr<RoutineTask> task = std::move(list[i].task);
      task->resume();  // may add to the list
    } else if (kept++ != i) {
      list[kept - 1] = std::move(list[i]);
    }
  }
  list.erase(list.begin() + std::ptrdiff_t(kept), list.begin() + std::ptrdiff_t(count));
}

// Resumes routines that waited for another one, in the frame in which that one ended.
void resumeParents() {
  while (std::exchange(anyEnded, false)) resumeDue(routineWaits);
}

}  // namespace

std::coroutine_handle<> Routine::promise_type::Finish::await_suspend(Frame self) noexcept {
  promise_type& p = self.promise();
  if (!p.parent) return std::noop_coroutine();
  p.task->innermost = p.parent;
  return p.parent;
}

std::coroutine_handle<> Routine::Child::await_suspend(Frame parent) {
  frame.promise().parent = parent;
  frame.promise().task = parent.promise().task;
  frame.promise().task->innermost = frame;
  return frame;
}

void Routine::Child::await_resume() {
  if (frame && frame.promise().exception)
    std::rethrow_exception(std::exchange(frame.promise().exception, {}));
}

bool RoutineHandle::running() const {
  std::shared_ptr<RoutineTask> task = task_.lock();
  return task && !task->over && !task->stopped;
}

bool Wait::await_ready() const { return what == For::Routine && !routine.running(); }

void Wait::await_suspend(Routine::Frame frame) {
  RoutineTask& task = *frame.promise().task;
  task.innermost = frame;
  double due = what == For::RealSeconds ? clockState.unscaledNow + amount : time::now() + amount;
  bool inStep = what == For::PhysicsStep;
  std::vector<Waiting>& list = inStep                  ? stepWaits
                               : what == For::FrameEnd ? drawingWaits
                               : what == For::Routine  ? routineWaits
                                                       : frameWaits;
  list.push_back({task.self, this, what, due, inStep ? clockState.steps : clockState.frame});
}

RoutineHandle RoutineTask::start(Component& owner, Routine routine) {
  if (!Lifecycle::canRunRoutines(owner)) return {};  // the parameter frees the coroutine
  Routine::Frame frame = routine.release();
  if (!frame) return {};
  auto task = std::make_shared<RoutineTask>();
  task->self = task;
  task->owner = &owner;
  task->outermost = task->innermost = frame;
  frame.promise().task = task.get();
  task->next = owner.routines_;
  if (task->next) task->next->previous = task.get();
  owner.routines_ = task.get();

  RoutineHandle handle;
  handle.task_ = task;
  task->resume();
  return handle;
}

void RoutineTask::resume() {
  std::shared_ptr<RoutineTask> held = self;
  running = true;
  innermost.resume();
  running = false;
  if (stopped || outermost.done()) end();
}

void RoutineTask::stop(const RoutineHandle& handle) {
  std::shared_ptr<RoutineTask> task = handle.task_.lock();
  if (!task || task->over) return;
  task->stopped = true;
  if (!task->running) task->end();
}

void RoutineTask::stopAll(Component& owner) {
  std::vector<std::shared_ptr<RoutineTask>> all;
  for (RoutineTask* t = owner.routines_; t; t = t->next) all.push_back(t->self);
  for (auto t = all.rbegin(); t != all.rend(); ++t) {  // in the order in which they were started
    if ((*t)->over) continue;
    (*t)->stopped = true;
    if (!(*t)->running) (*t)->end();
  }
}

void RoutineTask::end() {
  if (over) return;
  over = anyEnded = true;
  (previous ? previous->next : owner->routines_) = next;
  if (next) next->previous = previous;
  Routine::Frame frame = std::exchange(outermost, {});
  if (frame.promise().exception)
    guarded("routine", owner,
            [&] { std::rethrow_exception(std::exchange(frame.promise().exception, {})); });
  frame.destroy();  // runs the OnExit functions of the whole chain
  self.reset();
}

void RoutineTask::afterFrameCallbacks() {
  resumeDue(frameWaits);
  resumeParents();
}

void RoutineTask::afterPhysicsStep() {
  resumeDue(stepWaits);
  resumeParents();
}

void RoutineTask::afterDrawing() {
  resumeDue(drawingWaits);
  resumeParents();
}

void RoutineTask::forgetAll() {
  frameWaits.clear();
  stepWaits.clear();
  drawingWaits.clear();
  routineWaits.clear();
}

}  // namespace engine

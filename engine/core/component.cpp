/*
 * Passes a component's switching, routines and delayed calls on to Lifecycle, RoutineTask and the
 * delayed queues, with the component itself as their owner.
 */
#include "engine/core/component.h"

#include "engine/core/later.h"
#include "engine/core/routine_task.h"
#include "engine/scene/lifecycle.h"

namespace engine {

void Component::setEnabled(bool on) {
  if (enabled_ == on) return;
  // Set before Lifecycle is told, so that whatever runs from there already sees the new state.
  // Setting the same value again has no effect.
  enabled_ = on;
  on ? Lifecycle::switchOn(*this) : Lifecycle::switchOff(*this);
}

bool Component::isActiveAndEnabled() const { return enabled_ && object_->isActiveInHierarchy(); }

RoutineHandle Component::start(Routine routine) {
  return RoutineTask::start(*this, std::move(routine));
}
void Component::stop(const RoutineHandle& routine) { RoutineTask::stop(routine); }
void Component::stopAllRoutines() { RoutineTask::stopAll(*this); }

void Component::later(std::string key, double seconds, std::function<void()> function,
                      Clock clock) {
  delayed::add(Ref<Object>(this), std::move(key), seconds, std::move(function), clock);
}
void Component::cancel(std::string_view key) { delayed::cancel(*this, key); }
bool Component::isWaiting(std::string_view key) const { return delayed::isWaiting(*this, key); }

}  // namespace engine

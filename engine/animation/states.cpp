/*
 * Moves an animator's layers through their states and turns the result into a pose. An update goes
 * through the layers in order: due transitions are taken, time runs on in pieces with body
 * movement and events, and at the end used triggers are cleared and the pose is written.
 * Behaviours and events may restart or replace the running data in the middle of this. Hence the
 * shared pointers held across calls and the `changes` counter, which begin() and leave() raise:
 * callers note it first and stop if canContinue() is false.
 */
#include "engine/animation/animation.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"

// How an animator moves through its states.
namespace engine {

namespace {

constexpr int mostChanges = 16;  // states entered in one update

std::unique_ptr<StateBehaviour> make(const StateBehaviourSetup& setup, int layer,
                                     const AnimatorGraph& graph) {
  const Type* type = Type::find(setup.className);
  Object* made = type && type->make && type->kind == Type::Kind::Record &&
                         type->derivesFrom("engine::StateBehaviour")
                     ? static_cast<Object*>(type->make())
                     : nullptr;
  if (!made) {
    reportMissingName(graph, "Unknown state behaviour", setup.className);
    return nullptr;
  }
  std::unique_ptr<StateBehaviour> b(static_cast<StateBehaviour*>(made));
  b->layer = layer;
  // The cast to void* gives the start of the complete object, which can differ from the
  // StateBehaviour pointer if the class has several bases.
  setup.apply(*type, dynamic_cast<void*>(b.get()));
  return b;
}

}  // namespace

// --- Transitions ---

bool Animation::isMet(const Running& r, const Transition& t, int layer) {
  using Test = AnimatorCondition::Test;
  for (const AnimatorPlan::Condition& c : t.conditions) {
    std::size_t p = std::size_t(c.parameter);
    float value = r.parameters[p];
    // A set trigger counts as 1 until this layer has used it, then as 0. With takenBy at binary
    // 10, layer 1 sees 0 while layer 0 still sees 1.
    if (r.plan->parameters[p].kind == AnimatorParameter::Kind::Trigger)
      value = r.triggers[p].set && !(r.triggers[p].takenBy >> layer & 1);
    bool met = c.test == Test::Is       ? value != 0
               : c.test == Test::IsNot  ? value == 0
               : c.test == Test::Above  ? value > c.value
               : c.test == Test::Below  ? value < c.value
               : c.test == Test::Equals ? value == c.value
                                        : value != c.value;
    if (!met) return false;
  }
  return true;
}

// The state's own transitions come first, then those from any state. In each list the first one
// that is due wins.
const Animation::Transition* Animation::dueTransition(const Running& r, int layer) {
  const Layer& l = r.layers[std::size_t(layer)];
  const AnimatorPlan::State& s = r.stateOf(l);
  float length = s.motion.length;
  // With a share of 0.9 and a motion of 2 seconds, the transition waits until 1.8. A negative
  // share means no waiting.
  auto isLate = [&](float share) { return share < 0 || l.passed >= share * length; };
  for (const Transition& t : s.out)
    if (isLate(t.atEnd) && isMet(r, t, layer)) return &t;

  bool holds = s.holds < 0 || l.passed < s.holds * length;
  const std::vector<Transition>& fromAny = r.plan->layers[std::size_t(layer)].fromAny;
  for (std::size_t i = 0; i < fromAny.size(); ++i) {
    const Transition& t = fromAny[i];
    if (holds && !t.interrupts) continue;
    // Without a trigger, conditions can stay true for many frames. Such a transition must not
    // enter its own target again and again, nor may one listed after the state's rank pull it
    // away.
    if (!t.byTrigger && (t.to == l.state || i > s.rank)) continue;
    if (isLate(t.atEnd) && isMet(r, t, layer)) return &t;
  }
  return nullptr;
}

// --- States ---

float Animation::speedOf(const Running& r, const AnimatorPlan::State& s) {
  float speed = s.speed;
  for (int p : s.speedParameters) speed *= r.parameters[std::size_t(p)];
  // Negative products become 0: marks and events rely on time not running backwards.
  return std::max(speed, 0.f);
}

template <class F>
void Animation::tell(Animator& a, int layer, const char* callback, F&& call) {
  std::shared_ptr<Running> r = a.running_;  // keeps it alive, since callbacks may replace it
  Layer& l = r->layers[std::size_t(layer)];
  const AnimatorPlan::State& s = r->stateOf(l);
  if (s.behaviours.empty()) return;
  auto& all = l.behaviours[std::size_t(l.state)];
  // Made at the first callback that the state gets in this layer, and kept for later ones.
  if (all.empty())
    for (const StateBehaviourSetup& setup : s.behaviours)
      if (auto made = make(setup, layer, *a.graph)) all.push_back(std::move(made));
  for (const std::unique_ptr<StateBehaviour>& b : all) guarded(callback, &a, [&] { call(*b); });
}

void Animation::leaveState(Animator& a, int layer) {
  // The flag is cleared before the calls, so a nested leave does not report the same state twice.
  if (std::exchange(a.running_->layers[std::size_t(layer)].entered, false))
    tell(a, layer, "state left", [&a](StateBehaviour& b) { b.left(a); });
}

bool Animation::enter(Animator& a, int layer, int state, float blend, double passed) {
  std::shared_ptr<Running> r = a.running_;
  Layer& l = r->layers[std::size_t(layer)];
  std::uint32_t changes = r->changes;
  leaveState(a, layer);
  if (r->changes != changes) return false;
  l.state = state;
  l.passed = passed;
  const Motion& m = r->stateOf(l).motion;
  // `began` is when the current round started: in a loop of 2 seconds entered at 5, the clip is at
  // 1 and the round began at 4.
  l.began = m.loop ? passed - clipTime(m, passed) : 0;
  l.nextEvent = 0;
  // Skips events before the entry point. One exactly at that point still runs with the next step.
  while (l.nextEvent < m.events.size() && l.began + m.events[l.nextEvent].time < passed)
    ++l.nextEvent;
  // The blend belongs to the whole animator, so a state change in one layer restarts it for all.
  r->moved.blendFromHere();
  r->blend = blend;
  r->blended = 0;
  if (!Lifecycle::getsCallbacks(a)) return false;  // it starts when it is enabled
  l.entered = true;
  tell(a, layer, "state entered", [&a](StateBehaviour& b) { b.entered(a); });
  return canContinue(a, *r, changes);
}

void Animation::leave(Animator& a) {
  std::shared_ptr<Running> r = a.running_;
  if (!r) return;
  ++r->changes;
  for (std::size_t i = 0; i < r->layers.size() && a.running_ == r; ++i) leaveState(a, int(i));
  r->resetParameters();
}

// entered() is first called in the next update, when the components it may need are enabled.
void Animation::begin(Animator& a) {
  Running* r = a.running();
  if (!r) return;
  ++r->changes;
  std::fill(r->triggers.begin(), r->triggers.end(), Running::Trigger{});
  if (!r->isBound) r->moved.bind(a.object(), r->plan->values);
  r->isBound = true;
  r->blend = r->blended = 0;
  for (Layer& l : r->layers) l.begin();
  pose(a, *r, 0);
}

// --- One update ---

void Animation::moveBody(Animator& a, Running& r, int layer, double from, double to) {
  const Motion& m = r.stateOf(r.layers[std::size_t(layer)]).motion;
  Vec2 step;
  if (m.movesBody) {
    // Distance since the state began, with full rounds. For an even walk of 3 units in a loop of 2
    // seconds, the step from 1.5 to 2.5 is 0.75 + 3 - 2.25 = 1.5; without the rounds it would jump
    // back.
    auto travelled = [&m](double passed) {
      auto way = [&m](float t) {
        return Vec2{m.clip->forwardMotion.at(t), m.clip->sideMotion.at(t)};
      };
      float rounds = m.loop ? float(std::floor(passed / m.length)) : 0;
      return way(clipTime(m, passed)) + (way(m.length) - way(0)) * rounds;
    };
    step = (travelled(to) - travelled(from)).turned(a.object().angle());
  }
  bool taken = false;
  tell(a, layer, "body's movement", [&](StateBehaviour& b) { taken |= b.takeMovement(a, step); });
  if (!taken && m.movesBody) a.object().position(a.object().position() + Vec3(step));
}

// Plays a state up to a point in time, with its movement and events.
bool Animation::run(Animator& a, Running& r, int layer, double to) {
  Layer& l = r.layers[std::size_t(layer)];
  const Motion& m = r.stateOf(l).motion;
  std::uint32_t changes = r.changes;
  // The new time is stored before the calls, so behaviours and events already see it.
  double from = std::exchange(l.passed, to);
  if (a.appliesMotion) moveBody(a, r, layer, from, to);
  if (!canContinue(a, r, changes)) return false;
  for (;;) {
    while (l.nextEvent < m.events.size() && l.began + m.events[l.nextEvent].time <= to) {
      callOperation(a, *a.graph, m.events[l.nextEvent++]);
      if (!canContinue(a, r, changes)) return false;
    }
    // Exactly at the end of a round the next one starts, so its events at time 0 run in this step
    // too.
    if (!m.loop || to < l.began + m.length) return true;
    l.began += m.length;
    l.nextEvent = 0;
  }
}

bool Animation::advance(Animator& a, Running& r, int layer, float delta) {
  Layer& l = r.layers[std::size_t(layer)];
  std::uint32_t changes = r.changes;
  if (!l.entered) {
    l.entered = true;
    tell(a, layer, "state entered", [&a](StateBehaviour& b) { b.entered(a); });
    if (!canContinue(a, r, changes)) return false;
  }
  // Each pass takes one transition or plays one piece of time. Without the limit, states whose
  // conditions lead in a circle would switch forever.
  for (int i = 0; i < mostChanges; ++i) {
    if (const Transition* t = dueTransition(r, layer)) {
      // The trigger stays set for other layers; this layer's bit keeps it from causing a second
      // transition here.
      for (const AnimatorPlan::Condition& c : t->conditions)
        r.triggers[std::size_t(c.parameter)].takenBy |= 1u << layer;
      if (!enter(a, layer, t->to, t->blend)) return false;
      continue;
    }
    // Comes after the transitions, so that one falling due at the very end of the step is still
    // taken now.
    if (delta <= 0) break;
    // Stops at the next moment when a transition may become possible.
    const AnimatorPlan::State& s = r.stateOf(l);
    float speed = speedOf(r, s);
    double to = l.passed + double(delta) * speed;
    // At 0.5 with speed 2 and 0.4 seconds to go, the goal is 1.3. A mark at 0.9 cuts the step
    // there: it costs 0.2 seconds, and the other 0.2 go to whichever state follows. A mark between
    // now and the goal implies a speed above 0, so the division holds.
    auto mark = std::upper_bound(s.marks.begin(), s.marks.end(), l.passed);
    if (mark != s.marks.end() && *mark < to) {
      delta -= float((*mark - l.passed) / speed);
      to = *mark;
    } else {
      delta = 0;
    }
    if (!run(a, r, layer, to)) return false;
  }
  tell(a, layer, "state", [&a](StateBehaviour& b) { b.frame(a); });
  return canContinue(a, r, changes);
}

void Animation::pose(Animator& a, Running& r, float delta) {
  r.blended += delta;
  for (const Layer& l : r.layers) {
    if (l.weight <= 0) continue;
    const Motion& m = r.stateOf(l).motion;
    r.moved.pose(m, clipTime(m, l.passed), l.weight);
  }
  std::uint32_t changes = r.changes;
  r.moved.write(r.blend > 0 ? r.blended / r.blend : 1,
                [&] { return r.changes == changes && !a.isGone(); });
}

void Animation::advance(Animator& a, float delta, int stepFrame) {
  a.running();
  std::shared_ptr<Running> r = a.running_;
  if (!r) return;
  r->stepFrame = stepFrame;
  delta *= a.speed;
  if (delta <= 0) return;
  for (std::size_t i = 0; i < r->layers.size(); ++i) {
    Layer& l = r->layers[i];
    if (l.weight > 0) {
      advance(a, *r, int(i), delta);
    } else if (l.entered) {
      // A layer without weight is reset, so that it starts afresh when it gets weight again.
      leaveState(a, int(i));
      l.begin();
    }
    if (a.running_ != r || !Lifecycle::getsCallbacks(a)) return;
  }
  // Cleared after the last layer, so that one trigger can serve several layers in the same update.
  // One that no layer took stays set.
  for (Running::Trigger& t : r->triggers)
    if (t.takenBy) t = {};
  pose(a, *r, delta);
}

}  // namespace engine

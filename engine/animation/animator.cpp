/*
 * Gives game code access to an animator's parameters, layers and states, and connects it to the
 * update in Animation. The running data is created from the graph on first use and shared by all
 * methods; without a graph, getters return neutral values and setters change nothing. Enabling
 * adds the animator to the roster and enters its first states, and disabling reverses this.
 * rebind() discards the running data so that it is built again.
 */
#include "engine/animation/animator.h"

#include "engine/animation/animation.h"
#include "engine/core/types/type.h"

COMPONENT(engine::Animator, graph, speed, timing, appliesMotion)

namespace engine {

using Kind = AnimatorParameter::Kind;

Animator::Running* Animator::running() const {
  // Built on demand, so parameters can already be set before the animator is enabled.
  if (!running_ && graph) {
    running_ = std::make_shared<Running>();
    running_->plan = AnimatorPlan::of(*graph);
    running_->resetParameters();
    for (const AnimatorPlan::Layer& layer : running_->plan->layers) {
      Running::Layer& l = running_->layers.emplace_back();
      l.weight = layer.weight;
      // One list of behaviours per state, indexed by the state's number.
      l.behaviours.resize(layer.states.size());
    }
  }
  return running_.get();
}

void Animator::Running::resetParameters() {
  parameters.clear();
  for (const AnimatorPlan::Parameter& p : plan->parameters) parameters.push_back(p.value);
  // Triggers use the same indices as parameters, so both must have the same size.
  triggers.assign(parameters.size(), {});
}

// --- Parameters ---

namespace {

// Returns the index of a parameter of this kind, or -1.
int numberOf(const AnimatorPlan& plan, const AnimatorGraph& graph, std::string_view name,
             Kind kind) {
  int number = plan.parameter(name);
  if (number < 0) {
    reportMissingName(graph, "Unknown parameter", name);
    return -1;
  }
  if (plan.parameters[std::size_t(number)].kind == kind) return number;
  reportMissingName(graph, "Parameter of another kind", name);
  return -1;
}

}  // namespace

// All kinds are stored as floats in one array, so the kind is checked by name here. The pointer is
// only for immediate use, because rebind() drops the array.
float* Animator::parameter(std::string_view name, Kind kind) const {
  Running* r = running();
  int number = r ? numberOf(*r->plan, *graph, name, kind) : -1;
  return number < 0 ? nullptr : &r->parameters[std::size_t(number)];
}

void Animator::set(std::string_view name, bool value) {
  if (float* p = parameter(name, Kind::Bool)) *p = value;
}
void Animator::set(std::string_view name, int value) {
  // A float holds whole numbers exactly only up to 16777216; larger ones may be rounded.
  if (float* p = parameter(name, Kind::Int)) *p = float(value);
}
void Animator::set(std::string_view name, float value) {
  if (float* p = parameter(name, Kind::Float)) *p = value;
}

// Covers a share of the remaining way that depends on the time passed. From 0 to 10 with damping
// and delta both 0.1, the share is 1 - 1/e, so the value becomes about 6.32. Without damping it
// jumps to the target, and a negative delta counts as 0.
void Animator::ease(std::string_view name, float value, float damping, float delta) {
  float* p = parameter(name, Kind::Float);
  if (!p) return;
  float way = value - *p;
  *p += damping > 0 ? way * (1 - std::exp(-std::max(delta, 0.f) / damping)) : way;
  // The curve alone would only come closer and closer. The tolerance grows with the target: 0.001
  // up to 1, and 0.01 for 10.
  if (std::abs(value - *p) < 1e-3f * std::max(1.f, std::abs(value))) *p = value;
}

bool Animator::getBool(std::string_view name) const {
  const float* p = parameter(name, Kind::Bool);
  return p && *p != 0;
}
int Animator::getInt(std::string_view name) const {
  const float* p = parameter(name, Kind::Int);
  return p ? int(*p) : 0;
}
float Animator::getFloat(std::string_view name) const {
  const float* p = parameter(name, Kind::Float);
  return p ? *p : 0;
}

void Animator::trigger(std::string_view name) {
  if (float* p = parameter(name, Kind::Trigger)) {
    std::size_t number = std::size_t(p - running_->parameters.data());
    // Clearing the layer bits lets layers that already used the trigger in this update take it
    // again.
    running_->triggers[number] = {true, 0};
    if (!running_->plan->parameters[number].used)
      reportMissingName(*graph, "No state takes the trigger", name);
  }
  // Listeners are told even if there is no graph or it does not know the name.
  onTrigger.raise(std::string(name));
}
void Animator::resetTrigger(std::string_view name) {
  if (float* p = parameter(name, Kind::Trigger))
    running_->triggers[std::size_t(p - running_->parameters.data())] = {};
}

bool Animator::has(std::string_view name) const {
  Running* r = running();
  return r && r->plan->parameter(name) >= 0;
}

// --- Layers and states ---

float Animator::layerWeight(int layer) const {
  Running* r = running();
  return r && r->has(layer) ? r->layers[std::size_t(layer)].weight : 0;
}
void Animator::layerWeight(int layer, float weight) {
  if (Running* r = running(); r && r->has(layer))
    r->layers[std::size_t(layer)].weight = std::clamp(weight, 0.f, 1.f);
}

const std::string& Animator::state(int layer) const {
  // The method returns a reference, so the empty result has to outlive the call.
  static const std::string none;
  Running* r = running();
  return r && r->has(layer) ? r->stateOf(r->layers[std::size_t(layer)]).name : none;
}

float Animator::stateTime(int layer) const {
  Running* r = running();
  if (!r || !r->has(layer)) return 0;
  const Running::Layer& l = r->layers[std::size_t(layer)];
  float length = r->stateOf(l).motion.length;
  // The time is not wrapped: 5 s in a state whose clip lasts 2 s give 2.5. A state without length
  // counts as finished.
  return length > 0 ? float(l.passed / length) : 1;
}

void Animator::play(std::string_view name, int layer, float atShare) {
  Running* r = running();
  if (!r || !r->has(layer)) return;
  const std::vector<AnimatorPlan::State>& states = r->plan->layers[std::size_t(layer)].states;
  for (std::size_t i = 0; i < states.size(); ++i) {
    if (states[i].name != name) continue;
    // An update that is in progress compares this counter and stops, so it does not go on with the
    // state that is being left.
    ++r->changes;
    // Enters without a blend. A share of 0.5 in a clip of 2 s starts at 1 s.
    Animation::enter(*this, layer, int(i), 0, double(atShare) * states[i].motion.length);
    return;
  }
  reportMissingName(*graph, "Unknown state", name);
}

// --- Life ---

void Animator::enabled() {
  Animation::animators.add(*this);
  Animation::begin(*this);
}

void Animator::disabled() {
  Animation::animators.remove(*this);
  Animation::leave(*this);
}

void Animator::rebind() {
  // A negative place means that the animator is not in the roster, so there are no states to leave
  // or enter. The next use builds the data from the current graph.
  if (place_ < 0) {
    running_.reset();
    return;
  }
  Animation::leave(*this);
  // The original values must be back before the new data poses anything, or it would record the
  // animated ones as original.
  if (running_) running_->moved.release();
  running_.reset();
  Animation::begin(*this);
}

}  // namespace engine

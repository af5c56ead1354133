/*
 * Prepares clips and animator graphs for playing, with indices in place of names. AnimatorPlan::of
 * builds a plan at first use and keeps it in the graph. build merges the graph with its bases,
 * numbers the parameters and then adds the layers; within a layer, the states come before the
 * transitions, which look them up by name. A mistake in a transition or speed parameter costs only
 * that entry, because useParameter and stateNamed throw and reportInvalid logs it.
 */
#include "engine/animation/plan.h"

#include <set>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/storage/json_reader.h"
#include "engine/storage/json_values.h"

RECORD(engine::ClipTrack, path, what, field, curve, added)
RECORD(engine::ClipPictures, path, perSecond, pictures)
RECORD(engine::ClipEvent, time, operation, argument)
ASSET(engine::Clip, length, loop, tracks, pictures, events, forwardMotion, sideMotion)
RECORD(engine::AnimatorParameter, name, kind, value)
RECORD(engine::AnimatorCondition, parameter, test, value)
RECORD(engine::AnimatorTransition, from, to, conditions, atEnd, blend, interrupts)
RECORD(engine::AnimatorState, name, clip, length, events, speed, speedParameters, behaviours, holds,
       on, then, blend, interrupts)
RECORD(engine::AnimatorLayer, name, weight, states, transitions)
ASSET(engine::AnimatorGraph, builtOn, parameters, layers)

namespace engine {

// --- State behaviours in files ---

std::string StateBehaviourSetup::toJson() const {
  std::string name = "\"" + className + "\"";
  // `fields` holds the whole object including "is", so it can be returned as it stands.
  return fields.empty() ? name : fields;
}

void StateBehaviourSetup::fromJson(std::string_view json) {
  json::Reader in(json, json::Reader::Dialect::Commented);
  *this = {};
  if (in.peek() == json::Token::Text) {
    className = in.text();
    return;
  }
  if (in.peek() != json::Token::Object) in.fail("expected a class's name or an object");
  std::string_view name;
  in.beginObject();
  while (in.member(name))
    if (name == "is" && in.peek() == json::Token::Text)
      className = in.text();
    else
      in.skip();
  if (className.empty()) in.fail("expected \"is\": the class of a state behaviour");
  fields = json;
  // Filling a trial instance reveals wrong fields while the file is being read. If the class is
  // not found, this check is left out.
  if (const Type* type = Type::find(className); type && type->make) {
    std::unique_ptr<Object> trial(static_cast<Object*>(type->make()));
    // The cast gives the address of the complete object, whatever class the pointer was declared
    // with.
    apply(*type, dynamic_cast<void*>(trial.get()));
  }
}

void StateBehaviourSetup::apply(const Type& type, void* behaviour) const {
  // Throws on mistakes, so that fromJson finds them when the file is read.
  struct Strict : json::ValueReader {
    using ValueReader::ValueReader;
    void complain(std::size_t at, const std::string& message) override {
      throw json::Error(message, at);
    }
    // "is" names the class and is not one of its fields, so it alone is let through.
    void unknownMember(const Type&, std::string_view name) override {
      if (name != "is") in.fail("there is no field \"" + std::string(name) + "\"");
    }
  };
  if (fields.empty()) return;
  json::Reader in(fields, json::Reader::Dialect::Commented);
  Strict(in, json::ValueReader::Form::Content).fields(type, behaviour);
}

// --- Clips ---

Motion MovedValues::add(const Ref<Clip>& clip, const std::vector<ClipEvent>& moreEvents,
                        float length) {
  Motion m;
  m.clip = clip;
  m.length = length;
  if (clip) {
    m.length = std::max(clip->length, 0.f);
    // A clip without length must not loop: ClipPlayer moves on by the length after each round and
    // would never finish.
    m.loop = clip->loop && m.length > 0;
    m.movesBody = !clip->forwardMotion.keys.empty() || !clip->sideMotion.keys.empty();
    m.events = clip->events;
    for (const ClipTrack& t : clip->tracks) {
      // With a field, `what` has no meaning and is not compared. Without one, two tracks on the
      // same path are the same value only if `what` agrees.
      auto same = [&t](const ClipTrack& o) {
        return o.path == t.path && o.field == t.field && (!t.field.empty() || o.what == t.what);
      };
      auto found = std::find_if(tracks.begin(), tracks.end(), same);
      // For a new value, the distance to the end is the index that push_back gives it next: with
      // four values known, it is 4. The pointer to the curve leads into the clip, so the clip's
      // tracks must stay in place while the motion is used.
      m.tracks.push_back({int(found - tracks.begin()), &t.curve, t.added});
      if (found == tracks.end()) tracks.push_back({t.path, t.what, t.field});
    }
    for (const ClipPictures& p : clip->pictures) {
      if (p.pictures.empty()) continue;
      auto found = std::find(pictures.begin(), pictures.end(), p.path);
      m.pictures.push_back({int(found - pictures.begin()), &p});
      if (found == pictures.end()) pictures.push_back(p.path);
    }
  }
  m.events.insert(m.events.end(), moreEvents.begin(), moreEvents.end());
  // An event beyond the end still happens: time 3 in a clip of 2 seconds becomes 2.
  for (ClipEvent& e : m.events) e.time = std::clamp(e.time, 0.f, m.length);
  // Stable, so that at equal times the clip's own events come before the additional ones, and both
  // keep their order.
  std::stable_sort(m.events.begin(), m.events.end(),
                   [](const ClipEvent& a, const ClipEvent& b) { return a.time < b.time; });
  return m;
}

// --- Graphs ---

const std::shared_ptr<const AnimatorPlan>& AnimatorPlan::of(AnimatorGraph& graph) {
  // An existing plan is returned without looking at the graph again, so edits made after the first
  // use do not reach it.
  if (!graph.plan_) {
    auto plan = std::make_shared<AnimatorPlan>();
    plan->build(graph);
    graph.plan_ = plan;
  }
  return graph.plan_;
}

int AnimatorPlan::parameter(std::string_view name) const {
  auto found = numbers.find(name);
  return found == numbers.end() ? -1 : found->second;
}

int AnimatorPlan::useParameter(std::string_view name) {
  int number = parameter(name);
  if (number < 0) throw std::invalid_argument("no parameter \"" + std::string(name) + "\"");
  parameters[std::size_t(number)].used = true;
  return number;
}

namespace {

int stateNamed(const AnimatorPlan::Layer& layer, const std::string& name) {
  for (std::size_t i = 0; i < layer.states.size(); ++i)
    if (layer.states[i].name == name) return int(i);
  throw std::invalid_argument("no state \"" + name + "\"");
}

// Logs a mistake in the file and continues with the next entry.
template <class F>
void reportInvalid(const AnimatorGraph& graph, const std::string& layer, F&& add) {
  try {
    add();
  } catch (const std::invalid_argument& e) {
    log::error("Animator graph \"" + graph.path() + "\", layer \"" + layer + "\": " + e.what());
  }
}

}  // namespace

// Names are resolved before the transition is stored. If one is unknown, the exception leaves the
// lists of transitions as they were.
void AnimatorPlan::addTransition(const AnimatorTransition& from, Layer& layer) {
  Transition t{stateNamed(layer, from.to), {}, from.atEnd, from.blend, from.interrupts, false};
  for (const AnimatorCondition& c : from.conditions) {
    t.conditions.push_back({useParameter(c.parameter), c.test, c.value});
    const Parameter& p = parameters[std::size_t(t.conditions.back().parameter)];
    // One trigger among the conditions is enough.
    t.byTrigger |= p.kind == AnimatorParameter::Kind::Trigger;
  }
  if (from.from.empty())
    layer.fromAny.push_back(std::move(t));
  else
    layer.states[std::size_t(stateNamed(layer, from.from))].out.push_back(std::move(t));
}

// Example: a state "Run" with `on` the bool "running" and `then` "Idle" is entered from any state
// while "running" is true, and left for "Idle" once it is false. If `on` is not a bool, it is left
// when the clip has played once. An unknown `on` throws at the start, so the transition to `then`
// is lost too.
void AnimatorPlan::addShorthandTransitions(const AnimatorState& from, Layer& layer, State& state) {
  bool isSwitch = false;
  if (!from.on.empty()) {
    isSwitch = parameters[std::size_t(useParameter(from.on))].kind == AnimatorParameter::Kind::Bool;
    // Must come before addTransition, which appends the transition at exactly this index.
    if (isSwitch) state.rank = layer.fromAny.size();
    AnimatorTransition in{.to = from.name, .blend = from.blend, .interrupts = from.interrupts};
    in.conditions = {{from.on}};
    addTransition(in, layer);
  }
  if (from.then.empty()) return;
  AnimatorTransition out{.from = from.name, .to = from.then, .blend = from.blend};
  if (isSwitch)
    out.conditions = {{from.on, AnimatorCondition::Test::IsNot}};
  else
    out.atEnd = 1;
  addTransition(out, layer);
}

void AnimatorPlan::addLayer(const AnimatorGraph& graph, const AnimatorLayer& from) {
  Layer& layer = layers.emplace_back();
  layer.weight = from.weight;
  for (const AnimatorState& s : from.states) {
    State state{
        s.name, values.add(s.clip, s.events, s.length), s.speed, {}, s.behaviours, s.holds, {}, {}};
    for (const std::string& p : s.speedParameters)
      reportInvalid(graph, from.name, [&] { state.speedParameters.push_back(useParameter(p)); });
    layer.states.push_back(std::move(state));
  }
  // Gives even an empty layer an initial state, without a name or clip.
  if (layer.states.empty()) layer.states.emplace_back();

  // Written transitions are added first and so precede the short forms in the lists.
  for (const AnimatorTransition& t : from.transitions)
    reportInvalid(graph, from.name, [&] { addTransition(t, layer); });
  // layer.states has the same order as from.states, so one index serves both.
  for (std::size_t i = 0; i < from.states.size(); ++i)
    reportInvalid(graph, from.name,
                  [&] { addShorthandTransitions(from.states[i], layer, layer.states[i]); });

  // Converts shares into seconds: for a length of 2, `holds` 0.25 and `atEnd` 1 give the marks 0.5
  // and 2. Shares of 0 or less need no mark.
  for (State& s : layer.states) {
    if (s.holds > 0) s.marks.push_back(s.holds * s.motion.length);
    for (const auto* list : {&s.out, &layer.fromAny})
      for (const Transition& t : *list)
        if (t.atEnd > 0) s.marks.push_back(t.atEnd * s.motion.length);
    std::sort(s.marks.begin(), s.marks.end());
  }
}

namespace {

// A replaced entry keeps its place, so an initial state that is replaced remains the initial one.
template <class T>
void replaceOrAdd(std::vector<T>& all, const T& one) {
  auto same =
      std::find_if(all.begin(), all.end(), [&one](const T& o) { return o.name == one.name; });
  same == all.end() ? void(all.push_back(one)) : void(*same = one);
}

struct Content {
  std::vector<AnimatorParameter> parameters;
  std::vector<AnimatorLayer> layers;
};

Content withBase(const AnimatorGraph& graph, int depth = 0) {
  // The limit on depth ends the recursion if graphs are built on each other in a circle.
  if (!graph.builtOn || depth > 16) return {graph.parameters, graph.layers};
  Content c = withBase(*graph.builtOn, depth + 1);
  for (const AnimatorParameter& p : graph.parameters) replaceOrAdd(c.parameters, p);
  for (const AnimatorLayer& layer : graph.layers) {
    auto base = std::find_if(c.layers.begin(), c.layers.end(),
                             [&layer](const AnimatorLayer& l) { return l.name == layer.name; });
    if (base == c.layers.end()) {
      c.layers.push_back(layer);
      continue;
    }
    for (const AnimatorState& s : layer.states) replaceOrAdd(base->states, s);
    // The graph's own transitions go before those of its base, so they are found first in the
    // lists.
    base->transitions.insert(base->transitions.begin(), layer.transitions.begin(),
                             layer.transitions.end());
  }
  return c;
}

}  // namespace

void AnimatorPlan::build(const AnimatorGraph& graph) {
  Content content = withBase(graph);
  for (const AnimatorParameter& p : content.parameters)
    parameters.push_back({p.name, p.kind, p.value});
  // The keys are views of the names inside `parameters`. That list must be complete by now,
  // because growing it could move the names and leave the keys dangling.
  for (std::size_t i = 0; i < parameters.size(); ++i) numbers[parameters[i].name] = int(i);
  for (const AnimatorLayer& layer : content.layers) addLayer(graph, layer);
}

// --- What is named in vain ---

namespace {
std::set<std::pair<int, std::string>> inVain;
}

void reportMissingName([[maybe_unused]] const Object& about, [[maybe_unused]] std::string_view what,
                       [[maybe_unused]] std::string_view name) {
#ifndef NDEBUG
  std::string text = std::string(what) + " \"" + std::string(name) + "\"";
  // The object's id is part of the key, so the same name is logged again for another object.
  if (inVain.emplace(about.id(), text).second) log::info(text, &about);
#endif
}
void forgetReportedNames() { inVain.clear(); }

}  // namespace engine

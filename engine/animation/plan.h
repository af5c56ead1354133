#pragma once

#include <unordered_map>

#include "engine/animation/animator.h"

namespace engine {

// A clip prepared for playing: events are sorted, and tracks refer to values by index.
struct Motion {
  struct Track {
    int value;
    const Curve* curve;
    bool added;
  };
  struct Pictures {
    int value;
    const ClipPictures* pictures;
  };

  Ref<Clip> clip;  // empty: nothing is animated
  float length = 0;
  bool loop = false;
  std::vector<Track> tracks;
  std::vector<Pictures> pictures;
  std::vector<ClipEvent> events;
  bool movesBody = false;
};

// All values that the clips of one animator or player animate, without duplicates.
struct MovedValues {
  std::vector<ClipTrack> tracks;  // without curves
  std::vector<std::string> pictures;

  // The length is used if there is no clip.
  Motion add(const Ref<Clip>& clip, const std::vector<ClipEvent>& moreEvents = {},
             float length = 0);
};

// A graph with indices instead of names, shared by all its animators.
struct AnimatorPlan {
  struct Parameter {
    std::string name;
    AnimatorParameter::Kind kind;
    float value;
    bool used = false;  // by a transition or speed
  };
  struct Condition {
    int parameter;
    AnimatorCondition::Test test;
    float value;
  };
  struct Transition {
    int to;
    std::vector<Condition> conditions;
    float atEnd, blend;
    bool interrupts, byTrigger;
  };
  struct State {
    std::string name;
    Motion motion;
    float speed;
    std::vector<int> speedParameters;
    std::vector<StateBehaviourSetup> behaviours;
    float holds;
    std::vector<Transition> out;
    std::vector<float> marks;  // seconds after which another transition becomes possible
    // If several bools are true at once, the state listed first wins.
    std::size_t rank = ~std::size_t(0);  // index in Layer::fromAny
  };
  struct Layer {
    std::vector<State> states;
    std::vector<Transition> fromAny;
    float weight;
  };

  std::vector<Parameter> parameters;
  std::unordered_map<std::string_view, int> numbers;
  std::vector<Layer> layers;
  MovedValues values;

  static const std::shared_ptr<const AnimatorPlan>& of(AnimatorGraph& graph);
  int parameter(std::string_view name) const;  // -1: unknown

 private:
  void build(const AnimatorGraph& graph);
  void addLayer(const AnimatorGraph& graph, const AnimatorLayer& layer);
  void addTransition(const AnimatorTransition& from, Layer& to);
  void addShorthandTransitions(const AnimatorState& from, Layer& to, State& state);
  int useParameter(std::string_view name);
};

// In debug builds, logs each unknown name in a graph or clip once.
void reportMissingName(const Object& about, std::string_view what, std::string_view name);
void forgetReportedNames();

}  // namespace engine

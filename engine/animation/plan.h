#pragma once

#include <unordered_map>

#include "engine/animation/animator.h"

namespace engine {

// A clip with its events in order, and its tracks by the number of the value that each one moves.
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

  Ref<Clip> clip;  // none: nothing moves
  float length = 0;
  bool loop = false;
  std::vector<Track> tracks;
  std::vector<Pictures> pictures;
  std::vector<ClipEvent> events;
  bool movesBody = false;
};

// Every value that the clips of one animator or player move, each once.
struct MovedValues {
  std::vector<ClipTrack> tracks;  // without curves
  std::vector<std::string> pictures;

  // The length counts without a clip.
  Motion add(const Ref<Clip>& clip, const std::vector<ClipEvent>& moreEvents = {},
             float length = 0);
};

// A graph with numbers in place of names. All animators of the graph share it.
struct AnimatorPlan {
  struct Parameter {
    std::string name;
    AnimatorParameter::Kind kind;
    float value;
    bool used = false;  // by some transition or speed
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
    std::vector<float> marks;  // seconds in the state at which another transition comes due
    // Of several bools that are set at once, the first one's state wins: the others wait.
    std::size_t rank = ~std::size_t(0);  // in Layer::fromAny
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
  int parameter(std::string_view name) const;  // -1: none

 private:
  void build(const AnimatorGraph& graph);
  void addLayer(const AnimatorGraph& graph, const AnimatorLayer& layer);
  void addTransition(const AnimatorTransition& from, Layer& to);
  void addUsualWays(const AnimatorState& from, Layer& to, State& state);
  int used(std::string_view name);
};

// Logs what a graph or clip names in vain, once each, in debug builds.
void reportInVain(const Object& about, std::string_view what, std::string_view name);
void forgetInVain();

}  // namespace engine

#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace engine {

// One value that a clip changes over time.
struct ClipTrack {
  NESTED_ENUM(What, X, Y, Angle, ScaleX, ScaleY, Alpha, Red, Green, Blue, Active, UiX, UiY, UiWidth,
              UiHeight)
  std::string path;  // of an object below; its name is enough. Empty: the animator's own object
  What what = What::X;
  std::string field;   // instead of `what`: "Class.field", a number of a component there or below
  Curve curve;         // over time in seconds
  bool added = false;  // to the value of the object or of lower layers, instead of replacing it
};

// A sequence of pictures.
struct ClipPictures {
  std::string path;
  float perSecond = 12;
  std::vector<Ref<Picture>> pictures;
};

// Calls an operation by name on every component of the animator's object.
struct ClipEvent {
  float time = 0;  // seconds
  std::string operation;
  Argument argument;
};

// An animation: values that change over time, and operations called at certain times.
class Clip : public Asset {
 public:
  float length = 1;  // seconds
  bool loop = false;
  std::vector<ClipTrack> tracks;
  std::vector<ClipPictures> pictures;
  std::vector<ClipEvent> events;
  Curve forwardMotion, sideMotion;  // own movement: cells ahead and to the left
};

// Code for a state of an animator. Each instance lives as long as the animator. Its fields are
// described by `RECORD(Class, fields…)`.
class StateBehaviour : public Object {
 public:
  int layer = 0;  // of its state

  virtual void entered(Animator&) {}
  virtual void frame(Animator&) {}
  // Returns true if it has handled the clip's movement itself. `step` is in world coordinates, and
  // zero if the clip has no movement.
  virtual bool takeMovement(Animator&, Vec2 /*step*/) { return false; }
  virtual void left(Animator&) {}  // also when the state was interrupted
};

// In files: "Class", or {"is": "Class", its fields…}.
struct StateBehaviourSetup {
  std::string className, fields;

  std::string toJson() const;
  void fromJson(std::string_view json);
  void apply(const Type& type, void* behaviour) const;
};

struct AnimatorParameter {
  NESTED_ENUM(Kind, Bool, Int, Float, Trigger)
  std::string name;
  Kind kind = Kind::Trigger;
  float value = 0;  // at the start
};

struct AnimatorCondition {
  NESTED_ENUM(Test, Is, IsNot, Above, Below, Equals, Differs)
  std::string parameter;
  Test test = Test::Is;
  float value = 0;
};

struct AnimatorTransition {
  std::string from;  // empty: from any state, but into the current one only by a trigger
  std::string to;
  std::vector<AnimatorCondition> conditions;
  float atEnd = -1;         // share of the clip that must have played; below 0: any time
  float blend = 0;          // seconds
  bool interrupts = false;  // from any state: even from one that `holds`
};

struct AnimatorState {
  std::string name;
  Ref<Clip> clip;
  float length = 0;               // seconds, if there is no clip
  std::vector<ClipEvent> events;  // in addition to the clip's
  float speed = 1;
  std::vector<std::string> speedParameters;  // multiply the speed
  std::vector<StateBehaviourSetup> behaviours;
  // Share of the clip during which transitions from any state must wait; below 0: always.
  float holds = 0;

  // A short form for the usual transitions. If `on` is a trigger, it leads here from any state, and
  // the end of the clip leads to `then`. If it is a bool, the state lasts while it is true.
  std::string on;
  std::string then;
  float blend = 0;          // seconds, for both transitions
  bool interrupts = false;  // for the transition to this state
};

struct AnimatorLayer {
  std::string name = "Base";
  float weight = 1;                   // 0: off
  std::vector<AnimatorState> states;  // the first is the initial one
  std::vector<AnimatorTransition> transitions;
};

// The states of an animator. Values that the current clip does not animate return to what they
// were. Higher layers cover lower ones, according to their weight.
class AnimatorGraph : public Asset {
 public:
  Ref<AnimatorGraph> builtOn;  // base graph; entries of the same name here replace its own
  std::vector<AnimatorParameter> parameters;
  std::vector<AnimatorLayer> layers;

 private:
  friend struct AnimatorPlan;
  std::shared_ptr<const struct AnimatorPlan> plan_;
};

// Animates its object and those below according to its graph. Unknown parameters are ignored,
// because all creatures get the same calls.
class Animator : public Component {
 public:
  static constexpr int createdOrder = 0;  // first: others may set triggers when enabled

  NESTED_ENUM(Timing, Game, Real, Physics)
  Ref<AnimatorGraph> graph;
  float speed = 1;  // 0 also stops events and transitions
  Timing timing = Timing::Game;
  bool appliesMotion = true;  // the clips' own movement moves the object

  void set(std::string_view name, bool value);
  void set(std::string_view name, int value);
  void set(std::string_view name, float value);
  // Approaches the value by two thirds in `damping` seconds, and finally reaches it exactly.
  void ease(std::string_view name, float value, float damping, float delta);
  bool getBool(std::string_view name) const;
  int getInt(std::string_view name) const;
  float getFloat(std::string_view name) const;
  // Stays set until a transition uses it.
  void trigger(std::string_view name);
  void resetTrigger(std::string_view name);
  bool has(std::string_view name) const;
  Event<std::string> onTrigger;  // raised for every trigger, to send it to other players

  float layerWeight(int layer) const;
  void layerWeight(int layer, float weight);
  const std::string& state(int layer = 0) const;
  float stateTime(int layer = 0) const;  // 1: the clip has played once
  void play(std::string_view state, int layer = 0, float atShare = 0);
  // Returns to the initial states and parameters, and finds all animated objects again.
  void rebind();

  void enabled() override;
  void disabled() override;

 private:
  friend struct Animation;
  struct Running;
  Running* running() const;                                                     // or null
  float* parameter(std::string_view name, AnimatorParameter::Kind kind) const;  // or null
  int place_ = -1;                                                              // in the roster
  mutable std::shared_ptr<Running> running_;
};

// Plays clips by name, without states. Animated values keep their last value.
class ClipPlayer : public Component {
 public:
  std::vector<Ref<Clip>> clips;
  Ref<Clip> first;  // played by play() without a name; empty: the first of `clips`
  bool playOnEnable = false;
  float speed = 1;
  bool realTime = false;

  void play(std::string_view name = {});   // from its start
  void queue(std::string_view name = {});  // after the current clip and those already waiting
  void stop();
  bool isPlaying(std::string_view name = {}) const;

  void enabled() override;
  void disabled() override;

 private:
  friend struct Animation;
  struct Running;
  int numberOf(std::string_view name);
  void begin();
  int place_ = -1;
  std::shared_ptr<Running> running_;
};

}  // namespace engine
